// `npm test` runs all checks. The quick ones come first and end it if they fail. The Vitest tests then run in parallel
// with the build and the end-to-end tests.
import { spawn, spawnSync } from 'node:child_process';
import { readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { installPackages, root, run } from './setup.mjs';

// From now on, hundreds of threads share the processor. With batch scheduling, if the system has it, they do not
// interrupt one another.
spawnSync('chrt', ['--batch', '--pid', '0', String(process.pid)]);
installPackages();
const { installChromium } = await import('./chromium.mjs');
await installChromium();
const { fetchOldChromiums } = await import('./oldChromium.mjs');

const failed = [];
const quick = [
  ['Format and lint', 'npx', 'biome', 'check', '--error-on-warnings'],
  ['Architecture', 'node', 'tools/layers.mjs'],
  ['Types', 'npx', 'tsc'],
];
for (const [name, program, ...args] of quick) {
  const end = begin(name);
  if (!end(run(program, args))) process.exit(1);
}

const flakyTests = join(root, 'node_modules', '.flakyTests');
writeFileSync(flakyTests, '');
process.env.FLAKY_TESTS = flakyTests;
const flakyReporter = './tools/flakyReporter.mjs';
// Exit normally on a signal, so that the started programs are ended, too.
for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.on(signal, () => process.exit(1));
const unitTestsStart = Date.now();
const unitTests = startInBackground(['vitest', 'run', '--reporter=default', `--reporter=${flakyReporter}`]);
const oldChromiums = fetchOldChromiums();
await runStep('Build', ['vite', 'build', '--logLevel', 'warn'], async () => {
  await oldChromiums;
  await runStep('Browser tests', ['playwright', 'test', `--reporter=list,${flakyReporter}`]);
});
const end = begin('Unit tests, run in parallel', unitTestsStart);
end(await unitTests.finish());
const flaky = readFileSync(flakyTests, 'utf8');
if (flaky) console.error(`\nFlaky tests, which passed only on a retry:\n${flaky.trimEnd()}`);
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

/** Runs a step and prints its output immediately. If it succeeds, runs `next`. */
async function runStep(name, args, next) {
  const end = begin(name);
  const succeeded = await new Promise((done) =>
    start(args, 'inherit')
      .on('error', () => done(false))
      .on('close', (status) => done(status === 0)),
  );
  if (end(succeeded)) await next?.();
}

/** Runs a step and keeps its output until `finish` is called, so that it does not mix with that of another step. */
function startInBackground(args) {
  const lines = [];
  const program = start(args, ['ignore', 'pipe', 'pipe']);
  for (const stream of [program.stdout, program.stderr]) stream.on('data', (data) => lines.push(data));
  const ended = new Promise((done) => {
    program.on('error', () => done(false)).on('close', (status) => done(status === 0));
  });
  return {
    finish: async () => {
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
