import { expect, type Locator, type Page } from '@playwright/test';

export type Touch = 'touchStart' | 'touchMove' | 'touchEnd' | 'touchCancel';

/** In milliseconds. */
const HEARD = 3000;

/** Now and then, the browser never says that the page has heard of a touch. No finger waits for that. */
const unlessForgotten = (page: Page, touch: Promise<unknown>): Promise<unknown> =>
  Promise.race([touch, page.waitForTimeout(HEARD)]);

export interface Hand {
  down(x: number, y: number): Promise<void>;
  move(x: number, y: number): Promise<void>;
  up(): Promise<void>;
  /** The page's time stands still otherwise, so that a busy machine makes no hold of a tap. */
  wait(ms: number): Promise<void>;
}

export async function handOf(page: Page, kind: 'mouse' | 'touch'): Promise<Hand> {
  const wait = (ms: number): Promise<void> => page.clock.runFor(ms);
  if (kind === 'mouse') {
    const down = async (x: number, y: number): Promise<void> => {
      await page.mouse.move(x, y);
      await page.mouse.down();
    };
    return { down, move: (x, y) => page.mouse.move(x, y), up: () => page.mouse.up(), wait };
  }
  const client = await page.context().newCDPSession(page);
  const send = async (type: Touch, touchPoints: { x: number; y: number }[]): Promise<void> => {
    await unlessForgotten(page, client.send('Input.dispatchTouchEvent', { type, touchPoints }));
  };
  return {
    down: (x, y) => send('touchStart', [{ x, y }]),
    move: (x, y) => send('touchMove', [{ x, y }]),
    up: () => send('touchEnd', []),
    wait,
  };
}

/** Longer than a press must stay to be a hold. */
const HOLD = 600;
const HOLD_FRAMES = 3;
const STEPS = 8;

/** Players have a finger on a phone, else the mouse. */
const touches = (page: Page): Promise<boolean> => page.evaluate(() => navigator.maxTouchPoints > 0);

const ownHand = async (page: Page): Promise<Hand> => handOf(page, (await touches(page)) ? 'touch' : 'mouse');

/** A place that never stands still is met where it is. */
export async function tap(place: Locator, { moves = false } = {}): Promise<void> {
  const page = place.page();
  if (!(await touches(page))) return place.click({ force: moves });
  if (!moves) await place.tap({ trial: true });
  await unlessForgotten(page, place.tap({ force: moves }));
}

/** Where a finger meets a place that may still be moving. While one screen gives way to the next, it would meet neither. */
async function middleOf(place: Locator): Promise<{ x: number; y: number }> {
  await place.click({ trial: true });
  const box = await place.boundingBox();
  if (!box) throw new Error('There is nothing to touch.');
  return { x: box.x + box.width / 2, y: box.y + box.height / 2 };
}

/** Stays on a place, and lets go. */
export async function hold(place: Locator): Promise<void> {
  const page = place.page();
  const hand = await ownHand(page);
  const { x, y } = await middleOf(place);
  await hand.down(x, y);
  await page.waitForTimeout(HOLD);
  // A busy page takes its time to tell a hold, and players let go once they see it.
  await page.evaluate((frames) => {
    const wait = (left: number, done: () => void): unknown =>
      left ? requestAnimationFrame(() => wait(left - 1, done)) : done();
    return new Promise<void>((done) => setTimeout(wait, 0, frames, done));
  }, HOLD_FRAMES);
  await hand.up();
}

/** Presses in the middle of a place, and moves on from there: to another place, or so far. */
export async function drag(place: Locator, to: Locator | { dx?: number; dy?: number }): Promise<void> {
  const page = place.page();
  const hand = await ownHand(page);
  const from = await middleOf(place);
  const end = 'page' in to ? await middleOf(to) : { x: from.x + (to.dx ?? 0), y: from.y + (to.dy ?? 0) };
  await hand.down(from.x, from.y);
  for (let step = 1; step <= STEPS; step++) {
    const way = step / STEPS;
    await hand.move(from.x + (end.x - from.x) * way, from.y + (end.y - from.y) * way);
    // As fast as a screen draws.
    await page.waitForTimeout(16);
  }
  await hand.up();
}

/**
 * Does something while the page's time stands still, so that a busy machine makes no hold of a swipe. The play has to
 * install the page's clock.
 */
export async function atOnce(page: Page, deed: () => Promise<unknown>): Promise<void> {
  // Time goes on until the page hears of it, and may then be beyond that.
  await expect(async () => page.clock.pauseAt((await page.evaluate(() => Date.now())) + 1000)).toPass();
  await deed();
  await page.clock.resume();
}
