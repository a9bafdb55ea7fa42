// Measures fast scrolling through 1,000 rows in the game's list, compared to an element that the browser scrolls.

const FLINGS = 4;
const ROUNDS = 10;
const phone = { viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true };

/** Returns the figures by name, for both variants. */
export async function benchScroll(browser, origin) {
  const ours = await measure(browser, `${origin}/tests/bench/scroll.html`);
  const native = await measure(browser, `${origin}/tests/bench/scroll.html#native`);
  return Object.fromEntries(
    Object.keys(ours).map((name) => [name, { gc_scrollex: ours[name], native: native[name] }]),
  );
}

async function measure(browser, address) {
  const context = await browser.newContext(phone);
  const page = await context.newPage();
  await page.goto(address);
  await page.waitForFunction(() => document.querySelectorAll('.row').length === 1000);
  await page.waitForTimeout(300);
  const client = await context.newCDPSession(page);
  await client.send('Performance.enable');
  const figures = { ...(await measureFrames(page, client)), ...(await measureMemory(client)) };
  await context.close();
  return figures;
}

/** Returns how long the page is busy when 25 rows are added to a list of 5,000, in milliseconds. */
export async function benchPaging(browser, origin) {
  const context = await browser.newContext(phone);
  const page = await context.newPage();
  await page.goto(`${origin}/tests/bench/scroll.html#long`);
  await page.waitForFunction(() => document.querySelectorAll('.row').length === 5000);
  await page.waitForTimeout(1000);
  const times = await page.evaluate(async () => {
    const times = [];
    for (let i = 0; i < 10; i++) {
      await new Promise((done) => setTimeout(done, 100));
      await new Promise(requestAnimationFrame);
      const before = performance.now();
      window.nextPage();
      // A timeout that follows the next frame runs only after it is painted.
      await new Promise(requestAnimationFrame);
      await new Promise((done) => setTimeout(done, 0));
      times.push(performance.now() - before);
    }
    return times;
  });
  await context.close();
  times.sort((a, b) => a - b);
  return round(times[times.length >> 1], 1);
}

async function measureFrames(page, client) {
  await page.evaluate(recordFrames);
  await fling(page, client);
  const frames = await page.evaluate(() => window.stopFrames());
  frames.sort((a, b) => a - b);
  // Scrolls again, because recording the frames adds work to each of them.
  const before = await metrics(client);
  await fling(page, client);
  const after = await metrics(client);
  const perFrame = (...names) => {
    const seconds = names.reduce((sum, name) => sum + after[name] - before[name], 0);
    return round((1000 * seconds) / frames.length, 2);
  };
  return {
    'median frame, ms': round(frames[frames.length >> 1], 1),
    'worst frame, ms': round(frames.at(-1), 1),
    'script per frame, ms': perFrame('ScriptDuration'),
    'style and layout per frame, ms': perFrame('RecalcStyleDuration', 'LayoutDuration'),
    'all work per frame, ms': perFrame('TaskDuration'),
  };
}

async function fling(page, client) {
  for (let i = 0; i < FLINGS; i++) {
    await swipe(client, -500);
    // The list continues to glide.
    await page.waitForTimeout(600);
  }
}

async function measureMemory(client) {
  // The first time, the browser still compiles the code.
  await upAndDown(client);
  const before = await heap(client);
  await upAndDown(client);
  return { 'memory before, KB': before, 'memory after ten times up and down, KB': await heap(client) };
}

async function upAndDown(client) {
  for (let i = 0; i < ROUNDS; i++) {
    await swipe(client, -500);
    await swipe(client, 500);
  }
}

function swipe(client, yDistance) {
  return client.send('Input.synthesizeScrollGesture', {
    x: 195,
    y: yDistance < 0 ? 700 : 150,
    yDistance,
    speed: 4000,
    preventFling: false,
    gestureSourceType: 'touch',
  });
}

function recordFrames() {
  const frames = [];
  let last = 0;
  let going = true;
  const frame = (now) => {
    if (last) frames.push(now - last);
    last = now;
    if (going) requestAnimationFrame(frame);
  };
  requestAnimationFrame(frame);
  window.stopFrames = () => {
    going = false;
    return frames;
  };
}

async function metrics(client) {
  const { metrics } = await client.send('Performance.getMetrics');
  return Object.fromEntries(metrics.map(({ name, value }) => [name, value]));
}

async function heap(client) {
  await client.send('HeapProfiler.collectGarbage');
  return round((await metrics(client)).JSHeapUsedSize / 1024, 0);
}

const round = (value, digits) => Number(value.toFixed(digits));
