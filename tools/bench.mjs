// `npm run bench` measures what the game demands of a player's phone. Each part prints a table with the figures of this
// run.
import { needPackages, root } from './setup.mjs';

needPackages();
const { findChromium, needChromium } = await import('./chromium.mjs');
await needChromium();
const { chromium } = await import('playwright');
const { build, createServer, preview } = await import('vite');
const { benchDerby } = await import('../tests/bench/derby.mjs');
const { benchFarm, benchIdle } = await import('../tests/bench/farm.mjs');
const { benchGame } = await import('../tests/bench/game.mjs');
const { benchMotion } = await import('../tests/bench/motion.mjs');
const { benchPaging, benchScroll } = await import('../tests/bench/scroll.mjs');
const { benchPhone, benchStart } = await import('../tests/bench/start.mjs');

// A file that is changed during the run must not reload the pages.
const server = await createServer({
  root,
  logLevel: 'warn',
  server: { port: 0, strictPort: false, hmr: false },
});
await server.listen();
const origin = `http://localhost:${server.httpServer.address().port}`;
const browser = await chromium.launch({ executablePath: findChromium() });

console.log('\nFlings through 1,000 rows of a list, in the game and by the browser itself');
console.table(await benchScroll(browser, origin));
console.log(`A further page of a list of 5,000 rows: ${await benchPaging(browser, origin)} ms`);

await server.close();

await build({ root, logLevel: 'warn' });
const built = await preview({ root, logLevel: 'warn', preview: { port: 0, strictPort: false } });
const game = `http://localhost:${built.httpServer.address().port}`;
const start = await benchStart(browser, game);
console.log('\nThe start of a known player, step by step');
console.table(start.times);
console.log(`${start.files} files, of them ${Math.round(start.script / 1024)} KB of compressed script`);

console.log('\nThe start on a phone: 1.6 Mbit/s, 150 ms to each answer');
console.table(await benchPhone(browser, game));

const screens = await benchGame(browser, game);
console.log('\nScreens with few things and with many, on a processor six times slower');
console.table(screens.times);
console.log(`From a tap on a plot to its dialog: ${screens.tap} ms`);
console.log(`Memory that farm, barn and store keep each time they are opened: ${screens.grown} KB`);

console.log('\nWhat moves, on a processor four times slower: how long its frames are, beside an empty page');
console.table(await benchMotion(browser, game));

console.log('\nThe farm; what it is compared with is set by hand, or was there after five changes');
console.table(await benchFarm(browser, game));

console.log('\nFrames a second of a farm where nobody does anything');
console.table(await benchIdle(browser, game));

console.log(
  '\nA derby of eight, and the same picture moved by the browser alone, on a processor four times slower',
);
console.table(await benchDerby(browser, game));

await browser.close();
process.exit(0);
