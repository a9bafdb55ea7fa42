// `npm run bench` measures what the game demands of a player's phone. Each part prints a table with the figures of this
// run.
import { installPackages, root } from './setup.mjs';

// Has to run before the packages are loaded. Static imports would be resolved before this call,
// which is why the ones below are dynamic.
installPackages();
const { findChromium, installChromium } = await import('./chromium.mjs');
// Must finish before the launch below, which needs a browser; if the installation fails, the
// process exits here.
await installChromium();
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
/**
 * Port 0 lets the system choose a free port, so the real one is known only once the server
 * listens.
 */
const origin = `http://localhost:${server.httpServer.address().port}`;
const browser = await chromium.launch({ executablePath: findChromium() });

begin('Flings through a list of 1,000 rows, compared with native scrolling');
console.table(await benchScroll(browser, origin));
console.log(`Loading another page of a list of 5,000 rows: ${await benchPaging(browser, origin)} ms`);

// Only the two list measurements use the development server. Everything after this runs against
// the built game.
await server.close();

begin('Building the game');
// The development server has set this to "development".
process.env.NODE_ENV = 'production';
await build({ root, logLevel: 'warn' });
/**
 * Serves the result of the build, so it can only start after it, again on a free port.
 */
const built = await preview({ root, logLevel: 'warn', preview: { port: 0, strictPort: false } });
const game = `http://localhost:${built.httpServer.address().port}`;

begin('Startup for a returning player, step by step');
/**
 * `script` is divided by 1024 for the output, so it is in bytes: 204,800 would print as 200 KB.
 */
const start = await benchStart(browser, game);
console.table(start.times);
console.log(`${start.files} files, with ${Math.round(start.script / 1024)} KB of compressed scripts`);

begin('Startup on a phone with 1.6 Mbit/s and a latency of 150 ms');
console.table(await benchPhone(browser, game));

// The parts run strictly one after another in the same browser, so that they do not compete for
// the CPU and distort each other's times.
begin('Screens with few and with many items, with the CPU slowed down 6 times');
const screens = await benchGame(browser, game);
console.table(screens.times);
console.log(`From a tap on a plot to its dialog: ${screens.tap} ms`);
console.log(`Memory that is not released after opening farm, barn and store: ${screens.leaked} KB`);

begin('Frame times of animations, compared with an empty page, with the CPU slowed down 4 times');
console.table(await benchMotion(browser, game));

begin('The farm, compared with the theoretical minimum, or with the memory after five visits');
console.table(await benchFarm(browser, game));

begin('Frames per second of an idle farm');
console.table(await benchIdle(browser, game));

begin('A derby with eight players, compared with a native animation, with the CPU slowed down 4 times');
console.table(await benchDerby(browser, game));

await browser.close();
// The preview server is still listening and would keep the process alive.
process.exit(0);

/** Prints the title before the part starts, since a part can take minutes. */
function begin(title) {
  console.log(`\n${title} ...`);
}
