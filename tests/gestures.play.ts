import { expect, type Page } from '@playwright/test';
import { openToolkit } from './game.ts';
import { createPointer, type Pointer, type Touch } from './pointerInput.ts';
import { test } from './sharedPages.ts';

const PRESS = ['focus', 'start'];
const TAP = [...PRESS, 'blur', 'end', 'click', 'native click'];
const middle = { claimed: 50, free: 250, link: 330, held: 450, closing: 650, off: 750 };

/** Gestures on one of the elements, and the events that it receives. */
const gestures: [string, keyof typeof middle, (pointer: Pointer, y: number) => Promise<void>, string[]][] = [
  ['a tap on an element that claims it', 'claimed', tap, TAP],
  ['a tap on an element that does not', 'free', tap, TAP],
  ['a tap with a slight movement', 'claimed', (pointer, y) => drag(pointer, y, [103, 101]), TAP],
  ['a drag', 'claimed', (pointer, y) => drag(pointer, y, [110, 130, 100]), [...PRESS, 'blur', 'blur', 'end']],
  ['a hold that is handled', 'held', hold, [...PRESS, 'hold', 'blur', 'end']],
  ['a hold that is not handled', 'free', hold, [...PRESS, 'hold', 'blur', 'end', 'click', 'native click']],
];

test.beforeEach(async ({ page }) => {
  await page.clock.install({ time: 0 });
  await openToolkit(page, 'gestures');
  await page.clock.pauseAt(3_600_000);
});

for (const [name, id, gesture, events] of gestures) {
  for (const kind of ['mouse', 'touch'] as const) {
    test(`${name}, by ${kind} @phone`, async ({ page }) => {
      await gesture(await createPointer(page, kind), middle[id]);
      await expect.poll(() => eventsOf(page, id)).toEqual(events);
    });
  }
}

test('touch and mouse can be used in turn on one device @phone', async ({ page }) => {
  const [finger, mouse] = [await createPointer(page, 'touch'), await createPointer(page, 'mouse')];
  for (const pointer of [finger, mouse, finger, mouse]) {
    await tap(pointer, middle.free);
    await tap(pointer, middle.claimed);
  }
  await expect.poll(() => eventsOf(page, 'free')).toEqual([...TAP, ...TAP, ...TAP, ...TAP]);
  expect(await eventsOf(page, 'claimed')).toEqual([...TAP, ...TAP, ...TAP, ...TAP]);

  await mouse.down(100, middle.held);
  await tap(finger, middle.free);
  await mouse.up();
  await expect.poll(() => eventsOf(page, 'held')).toEqual(TAP);
  expect(await eventsOf(page, 'free')).toHaveLength(4 * TAP.length);
});

test('taps still work after the browser’s own drag of a picture @phone', async ({ page }) => {
  const [finger, mouse] = [await createPointer(page, 'touch'), await createPointer(page, 'mouse')];
  await page.locator('#free').evaluate((element) => element.setAttribute('draggable', 'true'));
  await mouse.down(100, middle.free);
  for (const x of [110, 130, 150]) await mouse.move(x, middle.free);
  await expect.poll(() => eventsOf(page, 'free')).toEqual([...PRESS, 'blur', 'blur', 'end']);
  await mouse.up();
  await tap(finger, middle.claimed);
  await expect.poll(() => eventsOf(page, 'claimed')).toEqual(TAP);
});

test('only elements that claim a press prevent scrolling and text selection @phone', async ({ page }) => {
  const scrolled = () => page.evaluate(() => scrollY);
  const selected = () => page.evaluate(() => String(getSelection()));
  const [finger, mouse] = [await createPointer(page, 'touch'), await createPointer(page, 'mouse')];
  const across = async (line: number): Promise<void> => {
    await mouse.down(20, line);
    await mouse.move(150, line);
    await mouse.up();
  };
  await across(middle.held - 40);
  expect(await selected()).toBe('');
  await across(middle.free - 40);
  expect(await selected()).not.toBe('');

  const up = async (from: number): Promise<void> => {
    await finger.down(100, from);
    for (let distance = 10; distance <= 50; distance += 10) await finger.move(100, from - distance);
    await finger.up();
  };
  await up(middle.claimed);
  expect(await scrolled()).toBe(0);
  await up(middle.free);
  await expect.poll(scrolled).toBeGreaterThan(0);
});

test('only the last moves before the release add up to a fling', async ({ page }) => {
  const pointer = await createPointer(page, 'mouse');
  await pointer.down(100, middle.claimed);
  await pointer.move(130, middle.claimed);
  await pointer.wait(250);
  await pointer.move(150, middle.claimed);
  await pointer.move(170, middle.claimed);
  await pointer.up();
  expect(await eventsOf(page, 'flung')).toEqual(['by 40']);
});

test('a link works directly after a drag', async ({ page }) => {
  const pointer = await createPointer(page, 'mouse');
  await pointer.down(100, middle.claimed);
  await pointer.move(100, middle.free);
  await pointer.up();
  await page.mouse.click(100, middle.link);
  await expect(page).toHaveURL(/#there$/);
});

test('a tap that closes an element does not reach what lies below it, and a disabled button ignores taps @phone', async ({
  page,
}) => {
  const pointer = await createPointer(page, 'touch');
  await tap(pointer, middle.closing);
  await tap(pointer, middle.off);
  await tap(pointer, middle.claimed);
  await expect.poll(() => eventsOf(page, 'claimed')).toEqual(TAP);
  expect(await eventsOf(page, 'closing')).toEqual(TAP);
  expect(await eventsOf(page, 'beneath')).toEqual([]);
  expect(await eventsOf(page, 'off')).toEqual([...PRESS, 'blur', 'end']);
});

test('the keyboard triggers the same clicks as a tap @desktop', async ({ page }) => {
  await page.keyboard.press('Tab');
  await page.keyboard.press('Enter');
  await page.keyboard.press('Space');
  const twice = ['click', 'native click', 'click', 'native click'];
  expect(await eventsOf(page, 'claimed')).toEqual(twice);
  // A key that is held down repeats itself.
  for (let i = 0; i < 3; i++) await page.keyboard.down('Enter');
  await page.keyboard.up('Enter');
  expect(await eventsOf(page, 'claimed')).toEqual([...twice, 'click', 'native click']);
});

test('a tap reports its position on the page, the wheel its position in the window @desktop', async ({
  page,
}) => {
  await page.evaluate(() => scrollTo(0, 100));
  await page.mouse.click(100, 150);
  await page.mouse.wheel(0, 20);
  await expect.poll(() => eventsOf(page, 'turned')).toEqual(['at 100, 150']);
  expect(await eventsOf(page, 'tapped')).toEqual(['at 100, 250']);
  expect(await eventsOf(page, 'free')).toEqual([...TAP, 'wheel']);
});

test('a tap counts if a busy browser cancels the touch and then reports it as mouse events @phone', async ({
  page,
}) => {
  const client = await page.context().newCDPSession(page);
  const at = { x: 100, y: middle.free };
  await client.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [at] });
  await client.send('Input.dispatchTouchEvent', { type: 'touchCancel', touchPoints: [] });
  await page.locator('#free').evaluate((element, { x, y }) => {
    const options = { clientX: x, clientY: y, bubbles: true, cancelable: true };
    for (const type of ['mousedown', 'mouseup', 'click'])
      element.dispatchEvent(new MouseEvent(type, options));
  }, at);
  await expect.poll(() => eventsOf(page, 'free')).toEqual([...PRESS, 'blur', 'end', ...TAP]);
});

test('a second finger has no effect, and a cancelled touch does not affect later ones @phone', async ({
  page,
}) => {
  const client = await page.context().newCDPSession(page);
  const touch = (type: Touch, ...touchPoints: { x: number; y: number; id: number }[]) =>
    client.send('Input.dispatchTouchEvent', { type, touchPoints });
  const first = { x: 100, y: middle.claimed, id: 1 };
  const second = { x: 100, y: middle.free, id: 2 };
  await touch('touchStart', first);
  await touch('touchStart', first, second);
  await touch('touchEnd', first);
  await touch('touchEnd');
  await expect.poll(() => eventsOf(page, 'claimed')).toEqual(TAP);

  await touch('touchStart', first);
  await touch('touchStart', first, second);
  await touch('touchMove', first, { ...second, x: 190 });
  await touch('touchCancel');
  await expect.poll(() => eventsOf(page, 'claimed')).toEqual([...TAP, ...PRESS, 'blur', 'end']);
  expect(await eventsOf(page, 'free')).toEqual([]);

  const pointer = await createPointer(page, 'touch');
  await pointer.down(100, middle.held);
  await page.locator('#held').evaluate((element) => element.remove());
  await pointer.up();
  await tap(pointer, middle.link);
  await expect(page).toHaveURL(/#there$/);
  await tap(pointer, middle.free);
  await expect.poll(() => eventsOf(page, 'free')).toEqual(TAP);
  expect(await eventsOf(page, 'claimed')).toHaveLength(TAP.length + 4);
  expect(await eventsOf(page, 'held')).not.toContain('click');
});

async function tap(pointer: Pointer, y: number): Promise<void> {
  await pointer.down(100, y);
  await pointer.up();
}

async function hold(pointer: Pointer, y: number): Promise<void> {
  await pointer.down(100, y);
  await pointer.wait(400);
  await pointer.up();
}

async function drag(pointer: Pointer, y: number, path: number[]): Promise<void> {
  await pointer.down(100, y);
  for (const x of path) await pointer.move(x, y);
  await pointer.up();
}

/** Returns what the page has logged for one element. */
function eventsOf(page: Page, id: string): Promise<string[]> {
  return page.evaluate((start) => {
    const log: string[] = Reflect.get(window, 'log');
    return log.filter((line) => line.startsWith(start)).map((line) => line.slice(start.length));
  }, `${id} `);
}
