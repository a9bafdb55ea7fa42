import { accessSync, constants } from 'node:fs';
import { delimiter, join } from 'node:path';
import { run } from './setup.mjs';

/** The headless shell comes first: it draws no windows, which halves the work of the tests. */
const NAMES = [
  'chromium-headless-shell',
  'chromium',
  'chromium-browser',
  'google-chrome-stable',
  'google-chrome',
];

/**
 * Returns the Chromium for the tests: the one in the variable CHROMIUM, or else one on PATH. If undefined, Playwright
 * uses its own.
 */
export function findChromium() {
  if (process.env.CHROMIUM) return process.env.CHROMIUM;
  for (const folder of (process.env.PATH ?? '').split(delimiter)) {
    for (const name of NAMES) {
      const file = join(folder, name);
      if (canRun(file)) return file;
    }
  }
  return undefined;
}

/** Installs Chromium if there is none. If that fails, exits with a message. */
export async function installChromium() {
  if (findChromium() || (await playwrightHasChromium())) return;
  if (process.getuid?.() === 0 && run('apt-get', ['--version'], 'ignore')) {
    console.log('Installing Chromium for the tests ...');
    run('apt-get', ['update'], 'ignore');
    if (run('apt-get', ['install', '-y', '--no-install-recommends', 'chromium-headless-shell'], 'ignore'))
      return;
  }
  if (run('npx', ['playwright', 'install', 'chromium'])) return;
  console.error('The tests need Chromium: install it, or set CHROMIUM to the path of its program.');
  process.exit(1);
}

async function playwrightHasChromium() {
  const { chromium } = await import('playwright');
  return canRun(chromium.executablePath());
}

function canRun(file) {
  try {
    accessSync(file, constants.X_OK);
    return true;
  } catch {
    return false;
  }
}
