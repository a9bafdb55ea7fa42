import { execFile } from 'node:child_process';
import { createHash } from 'node:crypto';
import { existsSync } from 'node:fs';
import { mkdir, mkdtemp, readFile, rename, rm, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { promisify } from 'node:util';
import { brotliDecompress } from 'node:zlib';
import { root } from './setup.mjs';

/** Holds the browser itself. Only the plays need it, so it is none of the packages that `npm start` waits for. */
const PACKAGE = '@sparticuz/chromium@111.0.0';
const SHA512 = 'h68PUvW3tz3vZxYa/XxpHdudZ65p6zejBcBdW6qwsJ3xHR4d6myclK+E3stQd3epnPNVZAf/rDf37njG1VjNWg==';
const FOLDER = join(root, 'node_modules/.cache/furrowfen-chromium');
const FILE = join(FOLDER, 'chromium-111');
const start = promisify(execFile);

/** The oldest Chromium that can run the game, once `npm test` has fetched it. */
export const findOldChromium = () => (existsSync(FILE) ? FILE : undefined);

/** Without it, its plays are left out. */
export async function fetchOldChromium() {
  if (findOldChromium()) return;
  try {
    if (process.platform !== 'linux' || process.arch !== 'x64') throw Error('it needs Linux on x64');
    console.log('Fetching Chromium 111 for the plays ...');
    // Whoever was stopped on the way has left half of it.
    await rm(FOLDER, { recursive: true, force: true });
    await mkdir(FOLDER, { recursive: true });
    const draft = await mkdtemp(`${FILE}-`);
    await fetchInto(draft).finally(() => rm(draft, { recursive: true }));
  } catch (error) {
    console.warn(`The plays in Chromium 111 are left out: ${error.message.split('\n', 1)}`);
  }
}

async function fetchInto(folder) {
  // What npm has fetched once, it finds without a network; and whether there is one, it knows after two short waits.
  const patience = ['--prefer-offline', '--fetch-retry-mintimeout=1000', '--fetch-retry-maxtimeout=3000'];
  const { stdout } = await start('npm', ['pack', PACKAGE, ...patience], { cwd: folder });
  const archive = join(folder, stdout.trim());
  const hash = createHash('sha512').update(await readFile(archive));
  if (hash.digest('base64') !== SHA512) throw Error('its package is not the one that is known');
  await start('tar', ['-xzf', archive, '-C', folder]);
  const packed = await readFile(join(folder, 'package/bin/chromium.br'));
  const browser = join(folder, 'chromium');
  await writeFile(browser, await promisify(brotliDecompress)(packed), { mode: 0o755 });
  await tryOut(browser);
  // Whole or not at all.
  await rename(browser, FILE);
}

/** It may lack a library that this machine's usual one brings along. */
async function tryOut(executablePath) {
  const { chromium } = await import('playwright');
  await (await chromium.launch({ executablePath })).close();
}
