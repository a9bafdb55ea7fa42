// A fling through 1,000 rows of the game's list, beside the same rows in a natively scrolled element.

const SWIPES = 6;

/** Measures both, and gives one row of figures for each. */
export async function benchScroll(browser, origin) {
  const rows = [];
  for (const [name, hash] of [
    ['gc_scrollex', ''],
    ['native', '#native'],
  ]) {
    const context = await browser.newContext({
      viewport: { width: 390, height: 844 },
      hasTouch: true,
      isMobile: true,
    });
    const page = await context.newPage();
    await page.goto(`${origin}/tests/bench/scroll.html${hash}`);
    await page.waitForFunction(() => document.querySelectorAll('.row').length === 1000);
    await page.waitForTimeout(300);
    rows.push({ name, ...(await measure(page)) });
    await context.close();
  }
  return rows;
}

async function measure(page) {
  const client = await page.context().newCDPSession(page);
  await client.send('Performance.enable');
  const swipe = (yDistance) =>
    client.send('Input.synthesizeScrollGesture', {
      x: 195,
      y: yDistance < 0 ? 700 : 150,
      yDistance,
      speed: 4000,
      preventFling: false,
      gestureSourceType: 'touch',
    });
  await swipe(-500);

  const before = await metrics(client);
  await page.evaluate(recordFrames);
  for (let i = 0; i < SWIPES; i++) await swipe(-500);
  const frames = (await page.evaluate(() => window.stopFrames())).sort((a, b) => a - b);
  const after = await metrics(client);

  const heapBefore = await heap(client);
  for (let i = 0; i < 10; i++) {
    await swipe(-500);
    await swipe(500);
  }
  const heapAfter = await heap(client);
  return {
    'median frame ms': frames[frames.length >> 1].toFixed(1),
    'worst frame ms': frames.at(-1).toFixed(1),
    'script ms per frame': ((1000 * (after.ScriptDuration - before.ScriptDuration)) / frames.length).toFixed(
      2,
    ),
    'layout and style ms per frame': (
      (1000 *
        (after.LayoutDuration +
          after.RecalcStyleDuration -
          before.LayoutDuration -
          before.RecalcStyleDuration)) /
      frames.length
    ).toFixed(2),
    'memory before KB': Math.round(heapBefore / 1024),
    'memory after KB': Math.round(heapAfter / 1024),
  };
}

function recordFrames() {
  const frames = [];
  let last = performance.now();
  let going = true;
  const frame = (now) => {
    frames.push(now - last);
    last = now;
    if (going) requestAnimationFrame(frame);
  };
  requestAnimationFrame(frame);
  window.stopFrames = () => {
    going = false;
    return frames.slice(1);
  };
}

async function metrics(client) {
  const { metrics } = await client.send('Performance.getMetrics');
  return Object.fromEntries(metrics.map(({ name, value }) => [name, value]));
}

async function heap(client) {
  await client.send('HeapProfiler.collectGarbage');
  return (await metrics(client)).JSHeapUsedSize;
}
