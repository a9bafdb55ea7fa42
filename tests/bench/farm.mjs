// What the player waits for on a farm, beside the least that it could be: the same markup set by hand, the next frame, and
// the memory after a few visits.
import { enter, heapOf } from './player.mjs';

const SLOWED = 4;
const RUNS = 9;
const FEW = 5;
const MANY = 50;

export async function benchFarm(browser, origin) {
  const { page, context, session, friends } = await enter(browser, origin, SLOWED);
  const [drawn, byHand, memory] = [[], [], []];
  for (let change = 1; change <= MANY; change++) {
    const time = await page.evaluate(openFarm, `#/user/${friends[change % 2]}`);
    if (change <= RUNS) {
      drawn.push(time);
      byHand.push(await page.evaluate(drawByHand));
    }
    if (change === FEW || change === MANY) memory.push(Math.round(await heapOf(session)));
  }
  await context.close();
  return {
    'from the answer to the painted farm, ms': { measured: median(drawn), least: median(byHand) },
    'frames from a tap to what is seen of it': {
      measured: await framesToAnswer(browser, origin, 1),
      least: 1,
    },
    [`the same, processor slowed ${SLOWED} times`]: {
      measured: await framesToAnswer(browser, origin, SLOWED),
      least: 1,
    },
    [`memory after ${MANY} farms, and after ${FEW}, KB`]: { measured: memory[1], least: memory[0] },
  };
}

/** How many frames a second a farm draws while nobody does anything. Where nothing else moves, a countdown needs one. */
export async function benchIdle(browser, origin) {
  const { page, context } = await enter(browser, origin);
  const frames = async (seconds) => {
    await browser.startTracing(page, { categories: ['disabled-by-default-devtools.timeline.frame'] });
    await page.waitForTimeout(seconds * 1000);
    const { traceEvents } = JSON.parse(await browser.stopTracing());
    return Number((traceEvents.filter(({ name }) => name === 'DrawFrame').length / seconds).toFixed(1));
  };
  const watched = await frames(60);
  await page.evaluate(() => {
    const now = performance.now.bind(performance);
    performance.now = () => now() + 120_000;
  });
  // What moves already comes to its end.
  await page.waitForTimeout(15_000);
  const alone = await frames(10);
  await context.close();
  return { 'at first': watched, 'after two minutes': alone };
}

/** On a plot that is watered, and on one that opens its dialog: the slower of both. */
async function framesToAnswer(browser, origin, slowed) {
  const { page, context } = await enter(browser, origin, slowed);
  // The other rooms arrive when the page is idle.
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

/** Tells how long it takes from the service's answer until a farm is painted. */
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

function drawByHand() {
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

/** From the finger that leaves until something new is seen. */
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
