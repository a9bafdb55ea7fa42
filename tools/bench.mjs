// `npm run bench`: what the player's phone has to do. Each part gives rows of figures, measured in this one run.
import { needPackages, root } from './setup.mjs';

needPackages();
const { findChromium, needChromium } = await import('./chromium.mjs');
await needChromium();
const { chromium } = await import('playwright');
const { createServer } = await import('vite');
const { benchScroll } = await import('../tests/bench/scroll.mjs');

// A file that changes meanwhile must not load the pages anew.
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

await browser.close();
await server.close();
process.exit(0);
