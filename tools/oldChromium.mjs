import { execFile } from 'node:child_process';
import { createHash } from 'node:crypto';
import { existsSync } from 'node:fs';
import { mkdir, readFile, rename, rm, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { promisify } from 'node:util';
import { brotliDecompress } from 'node:zlib';
import { root } from './setup.mjs';

/**
 * This package contains the browser, in the version of the same number. Only the end-to-end tests need it, so it is not
 * one of the packages that `npm start` installs.
 */
const PACKAGE = '@sparticuz/chromium';
/**
 * The oldest version that can run the game, and one between it and the current one, with the SHA-512 hashes of their
 * packages.
 */
const VERSIONS = {
  111: 'h68PUvW3tz3vZxYa/XxpHdudZ65p6zejBcBdW6qwsJ3xHR4d6myclK+E3stQd3epnPNVZAf/rDf37njG1VjNWg==',
  119: 'wwc3E552woNUMBVDM57YGvxBTqpSSjtjeybZIgILsxAeqMKnQw0WYY6Aiy9NzUs2Dtf5Q6LS4emfDtTxntl4xA==',
};
const FOLDER = join(root, 'node_modules/.cache/furrowfen-chromium');
const start = promisify(execFile);
const fileOf = (version) => join(FOLDER, `chromium-${version}`);

/** Returns the path of an old Chromium, if `npm test` has downloaded it. */
export const findOldChromium = (version) => (existsSync(fileOf(version)) ? fileOf(version) : undefined);

/** Downloads the old versions. If one of them cannot run, its tests are skipped. */
export const fetchOldChromiums = () => Promise.all(Object.keys(VERSIONS).map(fetchOne));

async function fetchOne(version) {
  if (findOldChromium(version)) return;
  const draft = `${fileOf(version)}-draft`;
  try {
    if (process.platform !== 'linux' || process.arch !== 'x64')
      throw Error('it is only available for Linux on x64');
    console.log(`Downloading Chromium ${version} for the browser tests ...`);
    // Remove what an interrupted download has left.
    await rm(draft, { recursive: true, force: true });
    await mkdir(draft, { recursive: true });
    await fetchInto(draft, version).finally(() => rm(draft, { recursive: true }));
  } catch (error) {
    console.warn(`Skipping the browser tests in Chromium ${version}: ${error.message.split('\n', 1)}`);
  }
}

async function fetchInto(folder, version) {
  // npm uses its cache if it has the package. Otherwise, two short retries show whether there is a network.
  const patience = ['--prefer-offline', '--fetch-retry-mintimeout=1000', '--fetch-retry-maxtimeout=3000'];
  const { stdout } = await start('npm', ['pack', `${PACKAGE}@${version}.0.0`, ...patience], { cwd: folder });
  const archive = join(folder, stdout.trim());
  const hash = createHash('sha512').update(await readFile(archive));
  if (hash.digest('base64') !== VERSIONS[version]) throw Error('the hash of the downloaded package is wrong');
  await start('tar', ['-xzf', archive, '-C', folder]);
  const packed = await readFile(join(folder, 'package/bin/chromium.br'));
  const browser = join(folder, 'chromium');
  await writeFile(browser, await promisify(brotliDecompress)(packed), { mode: 0o755 });
  await tryOut(browser);
  // Moved at the end, so that an incomplete file is never used.
  await rename(browser, fileOf(version));
}

/** Starts the browser once, since it may need a library that is missing on this machine. */
async function tryOut(executablePath) {
  const { chromium } = await import('playwright');
  await (await chromium.launch({ executablePath })).close();
}
