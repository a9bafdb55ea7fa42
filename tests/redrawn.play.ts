import { expect, type Page } from '@playwright/test';
import { openToolkit } from './game.ts';
import { type Hand, handOf } from './hand.ts';
import { test } from './kept.ts';

type Place = 'list' | 'strip' | 'card' | 'tiles';
const middle: Record<Place, number> = { list: 75, strip: 275, card: 450, tiles: 650 };

test.beforeEach(({ page }) => openToolkit(page, 'redrawn'));

for (const kind of ['mouse', 'touch'] as const) {
  test(`what is drawn anew under a press gets its tap, once, by ${kind} @phone`, async ({ page }) => {
    const hand = await handOf(page, kind);
    for (const place of ['list', 'strip', 'card', 'tiles'] as const) {
      await hand.down(20, middle[place]);
      await redraw(page, place);
      await hand.up();
    }
    const heard = ['1', 'a', 'card', 'x'].flatMap((name) => [`tap ${name}`, `click ${name}`]);
    await expect.poll(() => log(page)).toEqual(heard);
  });

  test(`a drag goes on with what is drawn anew, by ${kind} @phone`, async ({ page }) => {
    const hand = await handOf(page, kind);
    await drag(page, hand, 'list', [0, -60]);
    expect(await page.evaluate(() => window.stage.scrolls.list.position().top)).toBeLessThan(-50);
    await drag(page, hand, 'strip', [-200, 0]);
    expect(await page.evaluate(() => window.stage.scrolls.strip.pageX())).toBe(1);
    await drag(page, hand, 'card', [40, 0]);
    expect(await page.locator('#card').boundingBox()).toMatchObject({ x: 40, y: 400 });
    expect(await log(page)).toEqual([]);
  });

  test(`a tap on a row that has moved on under the press goes nowhere, by ${kind} @phone`, async ({
    page,
  }) => {
    const hand = await handOf(page, kind);
    for (const place of ['list', 'tiles'] as const) {
      await hand.down(20, middle[place]);
      await redraw(page, place, 1);
      await hand.up();
    }
    await hand.down(20, middle.strip);
    await hand.up();
    await expect.poll(() => log(page)).toEqual(['tap a', 'click a']);
  });
}

test('a touch that stops a list taps nothing, and the next one does @phone', async ({ page }) => {
  const hand = await handOf(page, 'touch');
  await hand.down(20, 140);
  for (const y of [110, 80, 50, 20]) await hand.move(20, y);
  await hand.up();
  for (let i = 0; i < 2; i++) {
    await hand.down(20, middle.list);
    await hand.up();
    if (i === 0) expect(await log(page)).toEqual([]);
  }
  await expect.poll(() => log(page)).toHaveLength(2);
});

/** Drags with a redraw in the middle, and rests before it lets go. */
async function drag(page: Page, hand: Hand, place: Place, [dx, dy]: [number, number]): Promise<void> {
  const y = middle[place];
  await hand.down(20 + Math.max(-dx, 0), y);
  await hand.move(20 + Math.max(-dx, 0) + dx / 2, y + dy / 2);
  await redraw(page, place);
  await hand.move(20 + Math.max(-dx, 0) + dx, y + dy);
  await hand.up();
}

function redraw(page: Page, place: Place, first = 0): Promise<void> {
  return page.evaluate(([name, skip]) => void window.stage.draw[name](skip), [place, first] as const);
}

const log = (page: Page): Promise<string[]> => page.evaluate(() => window.stage.log);
