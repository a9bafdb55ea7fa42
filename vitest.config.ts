import { playwright } from '@vitest/browser-playwright';
import { defineConfig } from 'vitest/config';
import { localServices } from './services/plugin.ts';
import { findChromium } from './tools/chromium.mjs';
import { clientCredential } from './tools/clientCredential.ts';
import { styles } from './tools/styles.ts';

const executablePath = findChromium();

/**
 * Long timeouts, so that no test fails because the machine is busy. Waiting inside a test has its own, shorter limits.
 */
const timeouts = {
  testTimeout: 120_000,
  hookTimeout: 120_000,
  retry: process.env.CI ? 1 : 0,
  expect: { poll: { timeout: 25_000 } },
};

/**
 * Each test file has its own page, and most of them import the same modules, so a single run caches them. In watch
 * mode, changed modules have to be loaded again.
 */
const cacheHeaders: Record<string, string> = process.argv.includes('run')
  ? { 'Cache-Control': 'max-age=600' }
  : {};

export default defineConfig({
  test: {
    // The output of passing tests would hide that of failing ones.
    silent: 'passed-only',
    // This timeout has no effect in the projects below. The browser of the page tests starts at the same time as eight
    // end-to-end tests.
    browser: { connectTimeout: 300_000 },
    projects: [
      {
        test: {
          name: 'logic',
          ...timeouts,
          // Loads the common imports once for each process. Loading them for each file took most of the time.
          isolate: false,
          unstubGlobals: true,
          include: ['{src,services,art,tools}/**/*.test.ts'],
          exclude: ['**/*.page.test.ts'],
          setupFiles: ['tests/pages/timeouts.ts'],
        },
      },
      {
        plugins: [localServices(), styles()],
        server: { headers: cacheHeaders },
        define: {
          'import.meta.env.VITE_CLIENT_CREDENTIAL': JSON.stringify(clientCredential()),
          'import.meta.env.VITE_REVISION': JSON.stringify(''),
        },
        test: {
          name: 'page',
          ...timeouts,
          include: ['src/**/*.page.test.ts'],
          setupFiles: ['tests/pages/storage.ts', 'tests/pages/styles.ts', 'tests/pages/timeouts.ts'],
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
