import { availableParallelism } from 'node:os';
import { defineConfig } from '@playwright/test';
import { findChromium } from './tools/chromium.mjs';
import { findOldChromium } from './tools/oldChromium.mjs';

/** Milliseconds. On a busy machine, a server may need more than the default minute to start. */
const START = 300_000;
const phone = { viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true };

/**
 * End-to-end tests, called plays. `npm test` builds the game first. Each test runs on the phone and on the desktop,
 * unless its title names one of them, or an old Chromium: "@phone", "@desktop", "@oldest", "@older".
 */
export default defineConfig({
  testDir: 'tests',
  testMatch: '**/*.play.ts',
  fullyParallel: true,
  // Tests spend half of their time waiting for responses and animations, so there are as many workers as processors.
  workers: availableParallelism(),
  // On a busy CI machine, a test that needs a retry is reported, but does not fail the run.
  retries: process.env.CI ? 2 : 0,
  reporter: 'list',
  // Eight games that start at once slow one another down. The longest tests take a quarter of this time even alone.
  timeout: 120_000,
  expect: { timeout: 20_000 },
  use: {
    baseURL: `http://localhost:${process.env.GAME_PORT}`,
    // A missing element does not use up the time of the whole test.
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
  // Each run has its own servers and ports. The group names in these patterns become the environment variables that are
  // used above and below.
  webServer: [
    { command: 'node tests/serve.mjs', wait: { stdout: /Port (?<game_port>\d+)/ }, timeout: START },
    { command: 'node tests/serve.mjs sources', wait: { stdout: /Port (?<pages_port>\d+)/ }, timeout: START },
  ],
});

/** Returns the address of a plain page that loads one part of the toolkit. */
export const toolkitPage = (name: string): string =>
  `http://localhost:${process.env.PAGES_PORT}/tests/pages/${name}.html`;
