import { accessSync, constants } from 'node:fs';
import { delimiter, join } from 'node:path';
import { run } from './setup.mjs';

/** The shell has no windows to draw: tests run in it with half the work. */
const NAMES = [
  'chromium-headless-shell',
  'chromium',
  'chromium-browser',
  'google-chrome-stable',
  'google-chrome',
];

/** The Chromium that tests run in: the one the CHROMIUM variable names, else one on PATH, else Playwright's own. */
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

/** Makes sure that there is a Chromium, or ends with a sentence that says what to install. */
export async function needChromium() {
  if (findChromium() || (await hasOwnChromium())) return;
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

async function hasOwnChromium() {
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
