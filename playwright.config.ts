import { availableParallelism } from 'node:os';
import { defineConfig } from '@playwright/test';
import { findChromium } from './tools/chromium.mjs';
import { findOldChromium } from './tools/oldChromium.mjs';

/** Milliseconds. On a busy machine, a server takes more than the usual minute until it answers. */
const START = 300_000;
const phone = { viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true };

/**
 * Plays in a real browser. `npm test` has built the game before. A play runs on the phone and on the desktop, unless
 * its title names one of them, or an old Chromium: "@phone", "@desktop", "@oldest", "@older".
 */
export default defineConfig({
  testDir: 'tests',
  testMatch: '**/*.play.ts',
  fullyParallel: true,
  // A play waits half of its time: for answers, and for what moves.
  workers: availableParallelism(),
  // Whoever checks a change on a busy machine is told of a play that needs a second try, and not stopped by it.
  retries: process.env.CI ? 2 : 0,
  reporter: 'list',
  // Eight games that start at once keep one another waiting, and the longest plays take a quarter of that alone.
  timeout: 120_000,
  expect: { timeout: 20_000 },
  use: {
    baseURL: `http://localhost:${process.env.GAME_PORT}`,
    // What is not there to be tapped does not use up the time of the whole play.
    actionTimeout: 60_000,
    launchOptions: { executablePath: findChromium() },
  },
  projects: [
    {
      name: 'oldest',
      use: { ...phone, launchOptions: { executablePath: findOldChromium(111) } },
      grep: /@oldest/,
    },
    {
      name: 'older',
      use: { ...phone, launchOptions: { executablePath: findOldChromium(119) } },
      grep: /@older/,
    },
    { name: 'phone', use: phone, grepInvert: /@desktop|@old/ },
    {
      name: 'desktop',
      use: { viewport: { width: 1280, height: 800 }, contextOptions: { reducedMotion: 'reduce' } },
      grepInvert: /@phone|@old/,
    },
  ],
  // Each run has servers and ports of its own. The names within the patterns are those of the variables above and below.
  webServer: [
    { command: 'node tests/serve.mjs', wait: { stdout: /Port (?<game_port>\d+)/ }, timeout: START },
    { command: 'node tests/serve.mjs sources', wait: { stdout: /Port (?<pages_port>\d+)/ }, timeout: START },
  ],
});

/** Bare pages that load a piece of the toolkit on its own. */
export const toolkitPage = (name: string): string =>
  `http://localhost:${process.env.PAGES_PORT}/tests/pages/${name}.html`;
