import { spawnSync } from 'node:child_process';
import { existsSync, readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';

export const root = fileURLToPath(new URL('..', import.meta.url));

/** Installs the packages, unless the ones that the lock file names are there. */
export function needPackages() {
  if (sameAsLock()) return;
  console.log('Installing the packages ...');
  if (run('npm', ['ci', '--no-audit', '--no-fund'])) return;
  console.error('The packages could not be installed: see the lines above.');
  process.exit(1);
}

/** Runs a program in the project's folder and tells whether it succeeded. */
export function run(command, args, stdio = 'inherit') {
  return spawnSync(command, args, { cwd: root, stdio, shell: process.platform === 'win32' }).status === 0;
}

function sameAsLock() {
  const installed = `${root}node_modules/.package-lock.json`;
  if (!existsSync(installed)) return false;
  const wanted = packages(`${root}package-lock.json`);
  const present = packages(installed);
  return Object.entries(wanted).every(
    ([path, { version, optional }]) => path === '' || present[path]?.version === version || optional,
  );
}

function packages(file) {
  return JSON.parse(readFileSync(file, 'utf8')).packages;
}
