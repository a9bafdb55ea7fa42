// Measures the time from opening the address to the first screen of a known player, with an empty and with a warm
// cache. For comparison, it measures a bare page that loads the same files, five at a time. It also measures new and
// known players on a phone's connection.
import { randomBytes } from 'node:crypto';
import { createServer } from 'node:http';
import { gzipSync } from 'node:zlib';

const RUNS = 5;
/** 1.6 Mbit/s, with a latency of 150 ms. */
const BYTES_A_SECOND = 200_000;
const CONNECTION = {
  offline: false,
  latency: 150,
  downloadThroughput: BYTES_A_SECOND,
  uploadThroughput: BYTES_A_SECOND,
};
const phone = { viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true };

export async function benchStart(browser, origin) {
  const visits = [];
  for (let run = 0; run < RUNS; run++) {
    const context = await browser.newContext(phone);
    const empty = await visit(context, origin);
    const warm = await visit(context, origin);
    await context.close();
    visits.push({ empty, warm, bare: await loadBare(browser, origin, empty.files) });
  }
  const [{ empty: first }] = visits;
  const column = (cache) => (name) => median(visits.map((one) => one[cache].steps[name]));
  const row = (name) => ({
    'empty cache, ms': column('empty')(name),
    'warm cache, ms': column('warm')(name),
  });
  const times = Object.fromEntries(Object.keys(first.steps).map((name) => [name, row(name)]));
  times['the same files on a bare page'] = {
    'empty cache, ms': median(visits.map(({ bare }) => bare.empty)),
    'warm cache, ms': median(visits.map(({ bare }) => bare.warm)),
  };
  return { times, files: first.files.length, script: await scriptSize(first.files) };
}

/** The first screen: the carousel for a new player, the farm for a known one. */
const PLAYERS = {
  'a new player': { address: '/fyn5/', shown: '#frame' },
  'a known player': { address: '/fyn5/?apiKey=fern', shown: '.sectors > .sector' },
};

/**
 * Measures the first and the second visit of each player. For comparison, it measures a single file that is as large as
 * everything the first visit loads.
 */
export async function benchPhone(browser, origin) {
  const rows = {};
  for (const [name, player] of Object.entries(PLAYERS)) {
    const visits = [];
    for (let run = 0; run < RUNS; run++) {
      const context = await browser.newContext(phone);
      const first = await visitSlowly(context, origin, player);
      const second = await visitSlowly(context, origin, player);
      visits.push({ first, second, file: await loadOneFile(context, first.bytes) });
      await context.close();
    }
    const row = (visit) => ({
      'first paint, ms': median(visits.map((one) => one[visit].painted)),
      'first screen, ms': median(visits.map((one) => one[visit].shown)),
      'with its pictures, ms': median(visits.map((one) => one[visit].pictured)),
      'loaded, KB': median(visits.map((one) => one[visit].bytes / 1000)),
    });
    rows[`first visit of ${name}`] = row('first');
    rows[`second visit of ${name}`] = row('second');
    rows[`one file as large, for ${name}`] = { 'first screen, ms': median(visits.map(({ file }) => file)) };
  }
  return rows;
}

async function visitSlowly(context, origin, { address, shown }) {
  const page = await slowPage(context);
  await page.goto(origin + address, { waitUntil: 'commit' });
  const seen = await page.waitForFunction(
    (place) => document.querySelector(place)?.checkVisibility() && performance.now(),
    shown,
  );
  const opened = await seen.jsonValue();
  await page.waitForFunction((place) => {
    const pictures = [...document.querySelectorAll(`${place} img`)];
    return pictures.every(({ complete }) => complete);
  }, shown);
  const visit = await page.evaluate(() => ({
    pictured: performance.now(),
    painted: performance.getEntriesByName('first-contentful-paint')[0].startTime,
    bytes: performance
      .getEntries()
      .map(({ transferSize = 0 }) => transferSize)
      .reduce((sum, size) => sum + size),
  }));
  await page.close();
  return { ...visit, shown: opened };
}

async function loadOneFile(context, size) {
  const server = createServer(({ url }, response) => {
    response.setHeader('Content-Type', 'text/html');
    response.end(url === '/file' ? randomBytes(size) : '');
  });
  await new Promise((listening) => server.listen(0, listening));
  const page = await slowPage(context);
  await page.goto(`http://localhost:${server.address().port}/`);
  const time = await page.evaluate(async () => {
    const begin = performance.now();
    await (await fetch('/file')).arrayBuffer();
    return performance.now() - begin;
  });
  await page.close();
  server.close();
  return time;
}

async function slowPage(context) {
  const page = await context.newPage();
  const session = await context.newCDPSession(page);
  await session.send('Network.emulateNetworkConditions', CONNECTION);
  return page;
}

/** Opens the game as a known player. Returns the duration of each step, and the files that were loaded. */
async function visit(context, origin) {
  const page = await context.newPage();
  await page.addInitScript(recordSteps);
  await page.goto(`${origin}/fyn5/?apiKey=fern`);
  await page.waitForFunction(() => window.firstScreen);
  const recorded = await page.evaluate(() => ({
    marks: [...window.steps, ['', window.firstScreen]],
    files: performance
      .getEntriesByType('resource')
      .filter(({ responseEnd }) => responseEnd <= window.firstScreen)
      .map(({ name }) => name)
      .filter((name) => /\.\w+(\?|$)/.test(name)),
  }));
  await page.close();
  const { marks, files } = recorded;
  const steps = { 'page and script': marks[0][1] };
  for (const [i, [name, at]] of marks.slice(0, -1).entries()) steps[name] = marks[i + 1][1] - at;
  steps['all, to the first screen'] = marks.at(-1)[1];
  return { steps, files };
}

function recordSteps() {
  performance.setResourceTimingBufferSize(1000);
  const steps = [];
  let current = '';
  Object.defineProperty(window, 'g_step', {
    get: () => current,
    set: (name) => {
      current = name;
      steps.push([name, performance.now()]);
    },
  });
  window.steps = steps;
  const look = () => {
    const ready = document.readyState !== 'loading' && !document.getElementById('loading');
    if (ready) window.firstScreen = performance.now();
    else requestAnimationFrame(look);
  };
  requestAnimationFrame(look);
}

async function loadBare(browser, origin, files) {
  const context = await browser.newContext(phone);
  const page = await context.newPage();
  await page.goto(`${origin}/licences.txt`);
  const load = () =>
    page.evaluate(async (addresses) => {
      const begin = performance.now();
      const waiting = [...addresses];
      const lane = async () => {
        for (let next = waiting.shift(); next; next = waiting.shift())
          await (await fetch(next)).arrayBuffer();
      };
      await Promise.all(Array.from({ length: 5 }, lane));
      return performance.now() - begin;
    }, files);
  const times = { empty: await load(), warm: await load() };
  await context.close();
  return times;
}

async function scriptSize(files) {
  const scripts = files.filter((name) => /\.js(\?|$)/.test(name));
  const sizes = await Promise.all(
    scripts.map(async (name) => gzipSync(Buffer.from(await (await fetch(name)).arrayBuffer())).length),
  );
  return sizes.reduce((sum, size) => sum + size, 0);
}

function median(values) {
  const sorted = values.toSorted((a, b) => a - b);
  return Math.round(sorted[sorted.length >> 1]);
}
