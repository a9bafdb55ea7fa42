import { playwright } from '@vitest/browser-playwright';
import { defineConfig } from 'vitest/config';
import { localServices } from './services/plugin.ts';
import { findChromium } from './tools/chromium.mjs';
import { clientCredential } from './tools/clientCredential.ts';
import { styles } from './tools/styles.ts';

const executablePath = findChromium();

/** A machine that is busy with other things is no fault. Whatever a test waits for has a shorter limit of its own. */
const patience = {
  testTimeout: 120_000,
  hookTimeout: 120_000,
  retry: process.env.CI ? 1 : 0,
  expect: { poll: { timeout: 25_000 } },
};

/**
 * Each file of tests has a page of its own, and most of them import the same modules. One that stays open for whoever
 * edits these asks for them again.
 */
const lasting: Record<string, string> = process.argv.includes('run')
  ? { 'Cache-Control': 'max-age=600' }
  : {};

export default defineConfig({
  test: {
    // What a test that passes writes hides what one that fails has to say.
    silent: 'passed-only',
    // Only here it counts for the browser of the pages, which waits while eight plays start theirs.
    browser: { connectTimeout: 300_000 },
    projects: [
      {
        test: {
          name: 'logic',
          ...patience,
          // What all of them import is then loaded once for each process: most of the time went there.
          isolate: false,
          unstubGlobals: true,
          include: ['{src,services,art}/**/*.test.ts'],
          exclude: ['**/*.page.test.ts'],
          setupFiles: ['tests/pages/patience.ts'],
        },
      },
      {
        plugins: [localServices(), styles()],
        server: { headers: lasting },
        define: {
          'import.meta.env.VITE_CLIENT_CREDENTIAL': JSON.stringify(clientCredential()),
          'import.meta.env.VITE_REVISION': JSON.stringify(''),
        },
        test: {
          name: 'page',
          ...patience,
          include: ['src/**/*.page.test.ts'],
          setupFiles: ['tests/pages/styles.ts', 'tests/pages/patience.ts'],
          browser: {
            enabled: true,
            headless: true,
            screenshotFailures: false,
            provider: playwright({ launchOptions: executablePath ? { executablePath } : {} }),
            instances: [{ browser: 'chromium', viewport: { width: 390, height: 844 } }],
          },
        },
      },
    ],
  },
});
