import { expect, type Locator, type Page } from '@playwright/test';

export type Touch = 'touchStart' | 'touchMove' | 'touchEnd' | 'touchCancel';

/** Milliseconds to wait until the browser confirms a touch. */
const TOUCH_TIMEOUT = 3000;

/** Sometimes the browser never confirms that the page has received a touch. The test then continues without it. */
const withTouchTimeout = (page: Page, touch: Promise<unknown>): Promise<unknown> =>
  Promise.race([touch, page.waitForTimeout(TOUCH_TIMEOUT)]);

export interface Pointer {
  down(x: number, y: number): Promise<void>;
  move(x: number, y: number): Promise<void>;
  up(): Promise<void>;
  /**
   * Advances the page's clock, which otherwise stands still, so that a slow machine does not turn a tap into a hold.
   */
  wait(ms: number): Promise<void>;
}

export async function createPointer(page: Page, kind: 'mouse' | 'touch'): Promise<Pointer> {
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
    await withTouchTimeout(page, client.send('Input.dispatchTouchEvent', { type, touchPoints }));
  };
  return {
    down: (x, y) => send('touchStart', [{ x, y }]),
    move: (x, y) => send('touchMove', [{ x, y }]),
    up: () => send('touchEnd', []),
    wait,
  };
}

/** Milliseconds. A press that lasts this long is a hold. */
const HOLD = 600;
const HOLD_FRAMES = 3;
const STEPS = 8;

/** Returns true on a phone, where the player uses a finger instead of the mouse. */
const isTouchDevice = (page: Page): Promise<boolean> => page.evaluate(() => navigator.maxTouchPoints > 0);

const devicePointer = async (page: Page): Promise<Pointer> =>
  createPointer(page, (await isTouchDevice(page)) ? 'touch' : 'mouse');

/** Taps an element. With `moves`, it does not wait until the element stands still. */
export async function tap(place: Locator, { moves = false } = {}): Promise<void> {
  const page = place.page();
  if (!(await isTouchDevice(page))) return place.click({ force: moves });
  if (!moves) await place.tap({ trial: true });
  await withTouchTimeout(page, place.tap({ force: moves }));
}

/**
 * Returns the centre of an element, once it stands still. During a transition between screens, a touch would hit
 * neither of them.
 */
async function centreOf(place: Locator): Promise<{ x: number; y: number }> {
  await place.click({ trial: true });
  const box = await place.boundingBox();
  if (!box) throw new Error('The element is not visible.');
  return { x: box.x + box.width / 2, y: box.y + box.height / 2 };
}

/** Presses an element, and releases it after the hold has taken effect. */
export async function hold(place: Locator): Promise<void> {
  const page = place.page();
  const pointer = await devicePointer(page);
  const { x, y } = await centreOf(place);
  await pointer.down(x, y);
  await page.waitForTimeout(HOLD);
  // A busy page reports a hold late, and players release only when they see its effect.
  await page.evaluate((frames) => {
    const wait = (left: number, done: () => void): unknown =>
      left ? requestAnimationFrame(() => wait(left - 1, done)) : done();
    return new Promise<void>((done) => setTimeout(wait, 0, frames, done));
  }, HOLD_FRAMES);
  await pointer.up();
}

/** Drags from the centre of an element to that of another one, or by a distance. */
export async function drag(place: Locator, to: Locator | { dx?: number; dy?: number }): Promise<void> {
  const page = place.page();
  const pointer = await devicePointer(page);
  const from = await centreOf(place);
  const end = 'page' in to ? await centreOf(to) : { x: from.x + (to.dx ?? 0), y: from.y + (to.dy ?? 0) };
  await pointer.down(from.x, from.y);
  for (let step = 1; step <= STEPS; step++) {
    const share = step / STEPS;
    await pointer.move(from.x + (end.x - from.x) * share, from.y + (end.y - from.y) * share);
    // The duration of one frame.
    await page.waitForTimeout(16);
  }
  await pointer.up();
}

/**
 * Runs a gesture while the page's clock stands still, so that a slow machine does not turn a swipe into a hold. The
 * test has to install the page's clock first.
 */
export async function withPausedClock(page: Page, gesture: () => Promise<unknown>): Promise<void> {
  // The clock still runs until the page receives this call, and may then have passed the chosen time.
  await expect(async () => page.clock.pauseAt((await page.evaluate(() => Date.now())) + 1000)).toPass();
  await gesture();
  await page.clock.resume();
}
