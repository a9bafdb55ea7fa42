/*
 * Presses, drags and scrolls elements of a small stage page while they are redrawn, gliding or
 * handled late, and checks which of these count as a tap. The pointer aims at fixed coordinates,
 * not at elements, so it meets whatever lies at that point at that moment. The page changes
 * through `window.stage.draw` and `window.stage.scrolls`. Most results are read from
 * `window.stage.log`, where a successful touch leaves a tap entry followed by a click entry.
 */
import { expect, type Page } from '@playwright/test';
import { openToolkit } from './game.ts';
import { createPointer, type Pointer, type Touch } from './pointerInput.ts';
import { test } from './sharedPages.ts';

type Place = 'list' | 'strip' | 'card' | 'tiles';
/**
 * Vertical positions in pixels that hit each place on the stage. They must agree with its layout:
 * the card, for example, begins at y 400, so 450 lies inside it.
 */
const middle: Record<Place, number> = { list: 75, strip: 275, card: 450, tiles: 650 };

test.beforeEach(({ page }) => openToolkit(page, 'redrawn'));

for (const kind of ['mouse', 'touch'] as const) {
  test(`an element that is redrawn during a press gets the tap once, by ${kind} @phone`, async ({ page }) => {
    const pointer = await createPointer(page, kind);
    for (const place of ['list', 'strip', 'card', 'tiles'] as const) {
      await pointer.down(20, middle[place]);
      await redraw(page, place);
      await pointer.up();
    }
    const events = ['1', 'a', 'card', 'x'].flatMap((name) => [`tap ${name}`, `click ${name}`]);
    await expect.poll(() => log(page)).toEqual(events);
  });

  test(`a drag continues after its element is redrawn, by ${kind} @phone`, async ({ page }) => {
    const pointer = await createPointer(page, kind);
    await drag(page, pointer, 'list', [0, -60]);
    expect(await page.evaluate(() => window.stage.scrolls.list.position().top)).toBeLessThan(-50);
    // A drag to the left starts far enough to the right to end at x 20. With -200, the pointer
    // goes down at 220, moves to 120, and reaches 20 after the redraw.
    await drag(page, pointer, 'strip', [-200, 0]);
    expect(await page.evaluate(() => window.stage.scrolls.strip.pageX())).toBe(1);
    await drag(page, pointer, 'card', [40, 0]);
    expect(await page.locator('#card').boundingBox()).toMatchObject({ x: 40, y: 400 });
    expect(await log(page)).toEqual([]);
  });

  test(`a tap has no effect if another row has moved under it, by ${kind} @phone`, async ({ page }) => {
    const pointer = await createPointer(page, kind);
    for (const place of ['list', 'tiles'] as const) {
      await pointer.down(20, middle[place]);
      await redraw(page, place, 1);
      await pointer.up();
    }
    // The strip was not redrawn, so this press must work. Its two entries being the only ones
    // proves that the log works and that both earlier presses left nothing in it.
    await pointer.down(20, middle.strip);
    await pointer.up();
    await expect.poll(() => log(page)).toEqual(['tap a', 'click a']);
  });
}

/** Makes the list glide and pauses the animation, so that the touch comes before its end, even on a slow machine. */
const glide = (page: Page): Promise<void> =>
  page.evaluate(() => {
    window.stage.scrolls.list.scroll(0, -200, true);
    for (const animation of document.getAnimations()) animation.pause();
  });

test('a touch that stops a gliding list is not a tap, but the next one is @phone', async ({ page }) => {
  const pointer = await createPointer(page, 'touch');
  await glide(page);
  for (let touch = 0; touch < 2; touch++) {
    await pointer.down(20, middle.list);
    await pointer.up();
  }
  // At y 75, row 5 is expected instead of row 1, because the list has been scrolled by -200. A
  // single pair of entries means that only the second touch counted.
  await expect.poll(() => log(page)).toEqual(['tap 5', 'click 5']);
});

test('a touch that stops a gliding list is not a tap, even if a busy browser reports it as mouse events @phone', async ({
  page,
}) => {
  const client = await page.context().newCDPSession(page);
  const touch = (type: Touch, ...touchPoints: { x: number; y: number }[]) =>
    client.send('Input.dispatchTouchEvent', { type, touchPoints });
  await glide(page);
  await touch('touchStart', { x: 20, y: middle.list });
  await touch('touchCancel');
  // Only mousedown and mouseup are sent. Scripted events like these cause no click by themselves,
  // so an entry in the log would be a tap that the page derived from them.
  await page.evaluate((clientY) => {
    const at = { clientX: 20, clientY, bubbles: true, detail: 1 };
    for (const type of ['mousedown', 'mouseup'])
      document.elementFromPoint(20, clientY)?.dispatchEvent(new MouseEvent(type, at));
  }, middle.list);
  expect(await log(page)).toEqual([]);
});

test('a touch that stops the browser’s own scrolling is not a tap, but the next one is @phone', async ({
  page,
}) => {
  const pointer = await createPointer(page, 'touch');
  // Starts to listen before the swipe and is awaited only later, so that the event cannot be
  // missed. Capturing is needed because `scrollend` does not bubble from an element.
  const scrollEnd = page.evaluate(
    () => new Promise((done) => document.addEventListener('scrollend', done, { capture: true, once: true })),
  );
  await fling(page, 340);
  // A busy page learns late what the browser does in the meantime.
  const busy = page.evaluate((ms) => {
    const end = performance.now() + ms;
    while (performance.now() < end);
  }, 400);
  // The page is blocked for 400 ms, so a touch after 200 ms arrives in the middle and is handled
  // late.
  await page.waitForTimeout(200);
  for (let touch = 0; touch < 2; touch++) {
    await pointer.down(340, 300);
    await pointer.up();
    await Promise.all([busy, scrollEnd]);
  }
  await expect.poll(async () => (await log(page)).at(-1)).toContain('click');
  const events = await log(page);
  expect(events.at(-2)).toBe(events.at(-1)?.replace('click', 'tap'));
  // The browser decides which touches are clicks. On a slow machine, the first touch may already be one.
  const count = (kind: string): number => events.filter((event) => event.startsWith(kind)).length;
  // A tap without a click is the failure: two taps and one click do not pass, but two complete
  // pairs do.
  expect(count('tap')).toBeLessThanOrEqual(count('click'));
});

test('a press that has moved while the page was busy is not a hold @phone', async ({ page }) => {
  const holds = await page
    .locator('#tiles button')
    .first()
    .evaluate(async (tile) => {
      let holds = 0;
      document.addEventListener('gc.drag.hold', () => holds++);
      const send = (type: string, clientX: number): boolean =>
        tile.dispatchEvent(new MouseEvent(type, { bubbles: true, buttons: 1, clientX, clientY: 650 }));
      send('mousedown', 20);
      // Browsers report moves together with the next frame.
      requestAnimationFrame(() => send('mousemove', 90));
      // Blocks the page for 300 ms while the move waits for the next frame. A timer that has come
      // due by then can run before the page hears of the move.
      const end = performance.now() + 300;
      while (performance.now() < end);
      await new Promise((done) => setTimeout(done, 300));
      send('mouseup', 90);
      return holds;
    });
  expect(holds).toBe(0);
});

/** Swipes up so fast, according to the timestamps of the events, that the content glides for seconds. */
async function fling(page: Page, x: number): Promise<void> {
  const client = await page.context().newCDPSession(page);
  const begun = Date.now() / 1000;
  const send = (type: Touch, step: number, y?: number) =>
    client.send('Input.dispatchTouchEvent', {
      type,
      timestamp: begun + step / 200,
      touchPoints: y === undefined ? [] : [{ x, y }],
    });
  await send('touchStart', 0, 700);
  // Eight steps of 60 pixels, 5 ms apart by their timestamps, go from y 700 to 220 in 40 ms. The
  // end has the timestamp of the last move, so the finger does not seem to rest before it lifts.
  for (let step = 1; step <= 8; step++) await send('touchMove', step, 700 - step * 60);
  await send('touchEnd', 8);
}

/** Drags an element that is redrawn halfway. */
async function drag(page: Page, pointer: Pointer, place: Place, [dx, dy]: [number, number]): Promise<void> {
  const y = middle[place];
  await pointer.down(20 + Math.max(-dx, 0), y);
  await pointer.move(20 + Math.max(-dx, 0) + dx / 2, y + dy / 2);
  await redraw(page, place);
  await pointer.move(20 + Math.max(-dx, 0) + dx, y + dy);
  await pointer.up();
}

function redraw(page: Page, place: Place, first = 0): Promise<void> {
  return page.evaluate(([name, skip]) => void window.stage.draw[name](skip), [place, first] as const);
}

const log = (page: Page): Promise<string[]> => page.evaluate(() => window.stage.log);
