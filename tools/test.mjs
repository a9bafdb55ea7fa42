// The whole check, in the order in which it finds faults soonest.
import { needPackages, run } from './setup.mjs';

needPackages();
const { needChromium } = await import('./chromium.mjs');
await needChromium();

const steps = [
  ['Format and lint', 'biome', 'check', '--error-on-warnings'],
  ['Types', 'tsc'],
  ['Tests', 'vitest', 'run'],
  ['Build', 'vite', 'build', '--logLevel', 'warn'],
  ['Plays', 'playwright', 'test'],
];

for (const [name, ...command] of steps) {
  const start = Date.now();
  console.log(`\n== ${name}`);
  if (!run('npx', command)) {
    console.error(`\n${name} failed.`);
    process.exit(1);
  }
  console.log(`== ${name}: ${((Date.now() - start) / 1000).toFixed(1)} s`);
}
