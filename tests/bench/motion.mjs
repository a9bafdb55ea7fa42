// Measures the frames of animations with the speed of a phone's processor: coins that fly into the money box, the
// reels, and the bags that they fill. For comparison, it measures a box that the browser moves on an empty page, which
// is the theoretical minimum.
import { startGame } from './player.mjs';

const CPU_SLOWDOWN = 4;
/** Other programs can delay frames, too, so the best of several runs counts. */
const RUNS = 5;
const EMPTY = `<style>@keyframes go { to { transform: translateX(300px) } }
  i { display: block; width: 90px; height: 90px; background: #693; animation: go 1s infinite alternate }</style><i></i>`;

export async function benchMotion(browser, origin) {
  const rows = {};
  for (let run = 0; run < RUNS; run++) {
    for (const [name, frames] of Object.entries(await playOnce(browser, origin))) {
      const [median, worst] = [frames[frames.length >> 1], frames.at(-1)].map((time) =>
        Number(time.toFixed(1)),
      );
      const best = rows[name]?.['worst frame, ms'] ?? Number.POSITIVE_INFINITY;
      if (worst < best) rows[name] = { 'median frame, ms': median, 'worst frame, ms': worst };
    }
  }
  return rows;
}

async function playOnce(browser, origin) {
  const { page, context, session } = await startGame(browser, origin, CPU_SLOWDOWN);
  // The other screens are loaded while the page is idle.
  await page.waitForTimeout(3000);
  const go = (hash) => page.evaluate((to) => location.assign(to), hash);
  const times = {};

  await go('#/zedo');
  await page.locator('.shelves .storeButton').first().click();
  await page.locator('#sellItem').click();
  const coins = page.evaluate(framesBetween, ['.flying', 'body:not(:has(.flying))']);
  await page.locator('#submit').click();
  times.coins = await coins;

  await go('#/spin');
  await page.locator('#buttonReward').click();
  await page.waitForTimeout(1000);
  const reels = page.evaluate(framesBetween, ['#silo.busy', '#silo:not(.busy):has(.locked)']);
  await page.locator('.knob').press('Enter');
  times.reels = await reels;
  // Between the two measurements, the next bag is created and nothing moves.
  times['arriving bags'] = await page.evaluate(framesBetween, ['.bags', '.win']);
  times['an opening bag'] = await page.evaluate(framesBetween, ['.win > *', '.leaving']);

  await page.goto('about:blank');
  await page.setContent(EMPTY);
  await session.send('Emulation.setCPUThrottlingRate', { rate: CPU_SLOWDOWN });
  times['a box on an empty page'] = await page.evaluate(framesBetween, ['i', 'none']);
  await context.close();
  return times;
}

/**
 * Returns the durations of all frames, the longest last, from the appearance of one element to that of another, or for
 * some seconds.
 */
function framesBetween([first, last]) {
  const frames = [];
  let before;
  return new Promise((done) => {
    const look = (now) => {
      if (before) frames.push(now - before);
      if (frames.length > 1 && (document.querySelector(last) || (last === 'none' && frames.length > 300)))
        return done(frames.slice(0, -1).sort((a, b) => a - b));
      if (before || document.querySelector(first)) before = now;
      requestAnimationFrame(look);
    };
    requestAnimationFrame(look);
  });
}
