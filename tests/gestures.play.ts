import { expect, type Page, test } from '@playwright/test';
import { toolkitPage } from '../playwright.config.ts';

interface Hand {
  down(x: number, y: number): Promise<void>;
  move(x: number, y: number): Promise<void>;
  up(): Promise<void>;
}

const PRESS = ['focus', 'start'];
const TAP = [...PRESS, 'blur', 'end', 'click', 'native click'];
const middle = { claimed: 50, free: 250, held: 450 };

/** What a hand does on one of the buttons, and what the button hears. */
const gestures: [string, keyof typeof middle, (hand: Hand, y: number) => Promise<void>, string[]][] = [
  ['a tap on what claims it', 'claimed', tap, TAP],
  ['a tap on what does not', 'free', tap, TAP],
  ['a tremble is still a tap', 'claimed', (hand, y) => drag(hand, y, [103, 101]), TAP],
  ['a drag', 'claimed', (hand, y) => drag(hand, y, [110, 130, 150]), [...PRESS, 'blur', 'blur', 'end']],
  ['a hold that is taken', 'held', hold, [...PRESS, 'hold', 'blur', 'end']],
  ['a hold that is not', 'free', hold, [...PRESS, 'hold', 'blur', 'end', 'click', 'native click']],
];

for (const [name, id, gesture, heard] of gestures) {
  for (const kind of ['mouse', 'touch'] as const) {
    test(`${name}, by ${kind} @phone`, async ({ page }) => {
      await page.goto(toolkitPage('gestures'));
      await gesture(await handOf(page, kind), middle[id]);
      await expect.poll(() => soundsOf(page, id)).toEqual(heard);
    });
  }
}

test('moves add up to a fling', async ({ page }) => {
  await page.goto(toolkitPage('gestures'));
  await drag(await handOf(page, 'mouse'), middle.claimed, [110, 130, 170]);
  expect(await soundsOf(page, 'flung')).toEqual(['by 70']);
});

test('the keyboard taps, and the wheel turns @desktop', async ({ page }) => {
  await page.goto(toolkitPage('gestures'));
  await page.keyboard.press('Tab');
  await page.keyboard.press('Enter');
  await page.keyboard.press('Space');
  expect((await soundsOf(page, 'claimed')).sort()).toEqual([
    'click',
    'click',
    'native click',
    'native click',
  ]);
  await page.mouse.move(100, middle.free);
  await page.mouse.wheel(0, 20);
  await expect.poll(() => soundsOf(page, 'free')).toEqual(['wheel']);
});

test('a second finger changes nothing, and a cancelled touch leaves nothing behind @phone', async ({
  page,
}) => {
  await page.goto(toolkitPage('gestures'));
  const client = await page.context().newCDPSession(page);
  const touch = (type: Touch, ...touchPoints: { x: number; y: number; id: number }[]) =>
    client.send('Input.dispatchTouchEvent', { type, touchPoints });
  const first = { x: 100, y: middle.claimed, id: 1 };
  const second = { x: 100, y: middle.free, id: 2 };
  await touch('touchStart', first);
  await touch('touchStart', first, second);
  await touch('touchMove', first, { ...second, x: 190 });
  await touch('touchCancel');
  expect(await soundsOf(page, 'claimed')).toEqual([...PRESS, 'blur', 'end']);
  expect(await soundsOf(page, 'free')).toEqual([]);

  await tap(await handOf(page, 'touch'), middle.free);
  await expect.poll(() => soundsOf(page, 'free')).toEqual(TAP);
  expect(await soundsOf(page, 'claimed')).toHaveLength(4);
});

type Touch = 'touchStart' | 'touchMove' | 'touchEnd' | 'touchCancel';

async function tap(hand: Hand, y: number): Promise<void> {
  await hand.down(100, y);
  await hand.up();
}

async function hold(hand: Hand, y: number): Promise<void> {
  await hand.down(100, y);
  await new Promise((done) => setTimeout(done, 400));
  await hand.up();
}

async function drag(hand: Hand, y: number, path: number[]): Promise<void> {
  await hand.down(100, y);
  for (const x of path) await hand.move(x, y);
  await hand.up();
}

async function handOf(page: Page, kind: 'mouse' | 'touch'): Promise<Hand> {
  if (kind === 'mouse') {
    const down = async (x: number, y: number): Promise<void> => {
      await page.mouse.move(x, y);
      await page.mouse.down();
    };
    return { down, move: (x, y) => page.mouse.move(x, y), up: () => page.mouse.up() };
  }
  const client = await page.context().newCDPSession(page);
  const send = async (type: Touch, touchPoints: { x: number; y: number }[]): Promise<void> => {
    await client.send('Input.dispatchTouchEvent', { type, touchPoints });
  };
  return {
    down: (x, y) => send('touchStart', [{ x, y }]),
    move: (x, y) => send('touchMove', [{ x, y }]),
    up: () => send('touchEnd', []),
  };
}

/** What the page's log says of one element. */
function soundsOf(page: Page, id: string): Promise<string[]> {
  return page.evaluate((start) => {
    const log: string[] = Reflect.get(window, 'log');
    return log.filter((line) => line.startsWith(start)).map((line) => line.slice(start.length));
  }, `${id} `);
}
