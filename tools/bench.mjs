// `npm run bench`: what the player's phone has to do. Each part gives rows of figures, measured in this one run.
import { needPackages, root } from './setup.mjs';

needPackages();
const { findChromium, needChromium } = await import('./chromium.mjs');
await needChromium();
const { chromium } = await import('playwright');
const { createServer } = await import('vite');
const { benchScroll } = await import('../tests/bench/scroll.mjs');

const server = await createServer({ root, logLevel: 'warn', server: { port: 0, strictPort: false } });
await server.listen();
const origin = `http://localhost:${server.httpServer.address().port}`;
const browser = await chromium.launch({ executablePath: findChromium() });

console.log('\nA fling through 1,000 rows, and memory around ten rounds up and down');
console.table(await benchScroll(browser, origin));

await browser.close();
await server.close();
process.exit(0);
