// `npm test` runs all checks. The quick ones come first and end it if they fail. The Vitest tests then run in parallel
// with the build and the end-to-end tests.
import { spawn, spawnSync } from 'node:child_process';
import { readFileSync, writeFileSync } from 'node:fs';
import { constants, setPriority } from 'node:os';
import { join } from 'node:path';
import { needPackages, root, run } from './setup.mjs';

// From now on, hundreds of threads share the processor. With batch scheduling, if the system has it, they do not
// interrupt one another.
spawnSync('chrt', ['--batch', '--pid', '0', String(process.pid)]);
needPackages();
const { needChromium } = await import('./chromium.mjs');
await needChromium();
const { fetchOldChromiums } = await import('./oldChromium.mjs');

const failed = [];
const quick = [
  ['Format and lint', 'npx', 'biome', 'check', '--error-on-warnings'],
  ['Architecture', 'node', 'tools/floors.mjs'],
  ['Types', 'npx', 'tsc'],
];
for (const [name, program, ...args] of quick) {
  const end = begin(name);
  if (!end(run(program, args))) process.exit(1);
}

const secondTries = join(root, 'node_modules', '.secondTries');
writeFileSync(secondTries, '');
process.env.SECOND_TRIES = secondTries;
const noteThem = './tools/secondTries.mjs';
// Exit normally on a signal, so that the started programs are ended, too.
for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.on(signal, () => process.exit(1));
const testsSince = Date.now();
const tests = inBackground(['vitest', 'run', '--reporter=default', `--reporter=${noteThem}`]);
const oldChromiums = fetchOldChromiums();
await tellWhile('Build', ['vite', 'build', '--logLevel', 'warn'], async () => {
  await oldChromiums;
  await tellWhile('Browser tests', ['playwright', 'test', `--reporter=list,${noteThem}`]);
});
const end = begin('Unit tests, run in parallel', testsSince);
end(await tests.told());
const byChance = readFileSync(secondTries, 'utf8');
if (byChance) console.error(`\nFlaky tests, which passed only on a retry:\n${byChance.trimEnd()}`);
if (failed.length) console.error(`\nFailed: ${failed.join(', ')}.`);
process.exit(failed.length ? 1 : 0);

/** Prints the heading of a step, and returns a function that prints its result. */
function begin(name, start = Date.now()) {
  console.log(`\n== ${name}`);
  return (succeeded) => {
    const seconds = ((Date.now() - start) / 1000).toFixed(1);
    if (succeeded) console.log(`== ${name}: ${seconds} s`);
    else console.error(`\n${name} failed.`);
    if (!succeeded) failed.push(name);
    return succeeded;
  };
}

/** Runs a step and prints its output at once. If it succeeds, runs `next`. */
async function tellWhile(name, args, next) {
  const end = begin(name);
  const succeeded = await new Promise((done) =>
    start(args, 'inherit')
      .on('error', () => done(false))
      .on('close', (status) => done(status === 0)),
  );
  if (end(succeeded)) await next?.();
}

/** Runs a step and keeps its output until `told` is called, so that it does not mix with the output of another step. */
function inBackground(args) {
  const lines = [];
  const program = start(args, ['ignore', 'pipe', 'pipe']);
  // The end-to-end tests take longer, and leave enough processor time for this step.
  if (program.pid) setPriority(program.pid, constants.priority.PRIORITY_LOW);
  for (const stream of [program.stdout, program.stderr]) stream.on('data', (data) => lines.push(data));
  const ended = new Promise((done) => {
    program.on('error', () => done(false)).on('close', (status) => done(status === 0));
  });
  return {
    told: async () => {
      const succeeded = await ended;
      process.stdout.write(Buffer.concat(lines));
      return succeeded;
    },
  };
}

function start([name, ...args], stdio) {
  const file = join('node_modules', '.bin', name);
  const program = spawn(file, args, { cwd: root, stdio, shell: process.platform === 'win32' });
  process.on('exit', () => program.kill());
  return program;
}
