// Measures how long a player waits on a farm, and the memory after some visits. For comparison, it also measures the
// theoretical minimum: inserting the same markup directly, and a single frame.
import { heapOf, startGame } from './player.mjs';

const CPU_SLOWDOWN = 4;
const RUNS = 9;
const FEW = 5;
const MANY = 50;

export async function benchFarm(browser, origin) {
  const { page, context, session, friends } = await startGame(browser, origin, CPU_SLOWDOWN);
  const [drawn, inserted, memory] = [[], [], []];
  for (let change = 1; change <= MANY; change++) {
    const time = await page.evaluate(openFarm, `#/user/${friends[change % 2]}`);
    if (change <= RUNS) {
      drawn.push(time);
      inserted.push(await page.evaluate(insertMarkup));
    }
    if (change === FEW || change === MANY) memory.push(Math.round(await heapOf(session)));
  }
  await context.close();
  return {
    'from the response to the painted farm, ms': { measured: median(drawn), minimum: median(inserted) },
    'frames from a tap to its visible effect': {
      measured: await framesUntilEffect(browser, origin, 1),
      minimum: 1,
    },
    [`the same, with the CPU slowed down ${CPU_SLOWDOWN} times`]: {
      measured: await framesUntilEffect(browser, origin, CPU_SLOWDOWN),
      minimum: 1,
    },
    [`memory after ${MANY} farms, and after ${FEW}, KB`]: { measured: memory[1], minimum: memory[0] },
  };
}

/**
 * Counts the frames per second that a farm draws while the player does nothing. If nothing else moves, a countdown
 * needs one.
 */
export async function benchIdle(browser, origin) {
  const { page, context } = await startGame(browser, origin);
  const frames = async (seconds) => {
    await browser.startTracing(page, { categories: ['disabled-by-default-devtools.timeline.frame'] });
    await page.waitForTimeout(seconds * 1000);
    const { traceEvents } = JSON.parse(await browser.stopTracing());
    return Number((traceEvents.filter(({ name }) => name === 'DrawFrame').length / seconds).toFixed(1));
  };
  const initial = await frames(60);
  await page.evaluate(() => {
    const now = performance.now.bind(performance);
    performance.now = () => now() + 120_000;
  });
  // Animations that are still running end in the meantime.
  await page.waitForTimeout(15_000);
  const later = await frames(10);
  await context.close();
  return { 'at first': initial, 'after two minutes': later };
}

/**
 * Counts the frames until a tap has a visible effect, on a plot that is watered and on one that opens its dialog.
 * Returns the slower one.
 */
async function framesUntilEffect(browser, origin, cpuSlowdown) {
  const { page, context } = await startGame(browser, origin, cpuSlowdown);
  // The other screens are loaded while the page is idle.
  await page.waitForTimeout(3000);
  const frames = [];
  for (const plot of ['#s_0_1', '#s_0_3']) {
    const counted = page.evaluate(countFrames);
    await page.locator(plot).tap();
    frames.push(await counted);
  }
  await context.close();
  return Math.max(...frames);
}

/** Returns the time from the server's response until the farm is painted. */
function openFarm(hash) {
  performance.clearResourceTimings();
  document.querySelector('.sectors').remove();
  location.hash = hash;
  return new Promise((done) => {
    const look = () => {
      if (!document.querySelector('.sectors > .sector')) return requestAnimationFrame(look);
      setTimeout(() => {
        const painted = performance.now();
        const answers = performance
          .getEntriesByType('resource')
          .filter(({ name }) => name.includes('full=1'));
        done(painted - answers.at(-1).responseEnd);
      });
    };
    requestAnimationFrame(look);
  });
}

function insertMarkup() {
  const place = document.querySelector('.farmContainer').parentElement;
  const markup = place.innerHTML;
  place.textContent = '';
  const painted = () => new Promise((done) => requestAnimationFrame(() => setTimeout(done)));
  return painted().then(() => {
    const begin = performance.now();
    place.innerHTML = markup;
    return painted().then(() => performance.now() - begin);
  });
}

/** Counts the frames from the end of a touch until its effect is visible. */
function countFrames() {
  return new Promise((done) => {
    let frames = 0;
    const look = () => {
      frames++;
      if (document.querySelector('.sector > .wait, .modal-container, .gc_busy')) done(frames);
      else requestAnimationFrame(look);
    };
    addEventListener('pointerup', () => requestAnimationFrame(look), { once: true, capture: true });
  });
}

const median = (values) => Math.round(values.toSorted((a, b) => a - b)[values.length >> 1]);
