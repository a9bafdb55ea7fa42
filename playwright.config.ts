import { defineConfig } from '@playwright/test';
import { findChromium } from './tools/chromium.mjs';

/** The game's port; the next one serves the bare pages. */
const GAME = Number(process.env.PLAY_PORT ?? 8090);
const PAGES = GAME + 1;
/** Milliseconds. On a busy machine, a server takes more than the usual minute until it answers. */
const START = 300_000;
const phone = { viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true };

/**
 * Plays in a real browser. `npm test` has built the game before. A play runs on the phone and on the desktop, unless
 * its title names one of them: "@phone", "@desktop".
 */
export default defineConfig({
  testDir: 'tests',
  testMatch: '**/*.play.ts',
  fullyParallel: true,
  // A play waits half of its time: for answers, and for what moves.
  workers: '100%',
  // Whoever checks a change on a busy machine is told of a play that needs a second try, and not stopped by it.
  retries: process.env.CI ? 2 : 0,
  reporter: 'list',
  // Eight games that start at once keep one another waiting, and the longest plays take a quarter of that alone.
  timeout: 120_000,
  expect: { timeout: 20_000 },
  use: {
    baseURL: `http://localhost:${GAME}`,
    launchOptions: { executablePath: findChromium() },
  },
  projects: [
    { name: 'phone', use: phone, grepInvert: /@desktop/ },
    {
      name: 'desktop',
      use: { viewport: { width: 1280, height: 800 }, contextOptions: { reducedMotion: 'reduce' } },
      grepInvert: /@phone/,
    },
  ],
  // A server that a developer has running meanwhile is no hindrance.
  webServer: [
    { command: `npx vite preview --port ${GAME} --strictPort --bypass-lock`, port: GAME, timeout: START },
    { command: `npx vite --port ${PAGES} --strictPort --bypass-lock`, port: PAGES, timeout: START },
  ],
});

/** Bare pages that load a piece of the toolkit on its own. */
export const toolkitPage = (name: string): string => `http://localhost:${PAGES}/tests/pages/${name}.html`;
