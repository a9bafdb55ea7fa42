import { spawnSync } from 'node:child_process';
import { existsSync, readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';

export const root = fileURLToPath(new URL('..', import.meta.url));

/**
 * Installs the packages of the lock file, unless they are installed already. Exits if this Node.js version does not support
 * all of them.
 */
export function installPackages() {
  const { node } = read('package.json').engines;
  if (!node.split(' || ').some(includesCurrent)) {
    console.error(`Furrowfen needs Node.js ${node}, but this is ${process.versions.node}.`);
    process.exit(1);
  }
  if (isInstalled()) return;
  console.log('Installing the packages ...');
  if (run('npm', ['ci', '--no-audit', '--no-fund'])) return;
  console.error('Installing the packages has failed. See the messages above.');
  process.exit(1);
}

/** Runs a program in the project's folder and returns whether it succeeded. */
export function run(command, args, stdio = 'inherit') {
  return spawnSync(command, args, { cwd: root, stdio, shell: process.platform === 'win32' }).status === 0;
}

/** Whether a range such as "^20.19.0" or ">=22.12.0" includes the running Node.js version. */
function includesCurrent(range) {
  const [major, minor] = process.versions.node.split('.').map(Number);
  const [from, fromMinor] = range.match(/\d+/g).map(Number);
  return major === from ? minor >= fromMinor : major > from && range.startsWith('>=');
}

function isInstalled() {
  const lockFile = 'node_modules/.package-lock.json';
  if (!existsSync(root + lockFile)) return false;
  const wanted = read('package-lock.json').packages;
  const installed = read(lockFile).packages;
  return Object.entries(wanted).every(
    ([path, { version, optional }]) => path === '' || installed[path]?.version === version || optional,
  );
}

const read = (file) => JSON.parse(readFileSync(root + file, 'utf8'));
