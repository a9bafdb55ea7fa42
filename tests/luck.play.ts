import type { Page } from '@playwright/test';
import { expect, fail, money, play, press, test } from './game.ts';
import { drag, hold } from './pointerInput.ts';

const go = (page: Page, screen: string): Promise<void> =>
  page.evaluate((hash) => location.assign(hash), `#/${screen}`);

/** Returns the number of all items in the barn, plus the barn bucks. */
async function owned(page: Page): Promise<number> {
  await go(page, 'zedo');
  const things = page.locator('.shelves .storeButton');
  await expect(things.first()).toBeVisible();
  const counts = (await things.allTextContents()).map((text) => Number(/×(\d+)/.exec(text)?.[1] ?? 1));
  return counts.reduce((sum, count) => sum + count, Number(await money(page).textContent()));
}

test('a spin, a card and a calendar stamp bring their reward once, even if the player leaves early @phone', async ({
  page,
  console,
}) => {
  await play(page);
  let before = await owned(page);

  await go(page, 'spin');
  await press(page, 'Okay');
  const knob = page.getByRole('button', { name: 'Daily spin' });
  await drag(knob, { dy: 40 });
  await expect(page.locator('.counter')).toHaveText('Now');
  await drag(knob, { dy: 200 });
  await expect(page.locator('.win')).toBeVisible();
  await hold(page.locator('#loots'));
  // The button depends on whether the spin has won something.
  await press(page, /Awesome!|Okay/);
  await expect(page.locator('.counter')).toHaveText(/\d\d:\d\d/);

  // A super spin always wins. The player leaves before the reels stop.
  before = await owned(page);
  await go(page, 'spin');
  await page.getByRole('button', { name: 'Super spin' }).click();
  const spun = page.waitForResponse(/spins\/super/);
  await knob.press('Enter');
  await spun;
  await expect.poll(() => owned(page)).toBeGreaterThan(before);

  before = await owned(page);
  await go(page, 'workshop');
  const card = page.locator('.card').first();
  const turned = page.waitForResponse(/workshop\/spin/);
  await card.dblclick();
  await turned;
  await expect.poll(() => owned(page)).toBeGreaterThan(before);
  await go(page, 'workshop');
  await expect(page.locator('.numGremlins')).toHaveText('2');

  // The response is lost: the game reloads the calendar, which contains the stamp.
  before = await owned(page);
  await go(page, 'calendar');
  const today = page.locator('.today > .nonVip');
  await expect(today).toBeVisible();
  await fail(page, '/2/calendar', 0);
  await today.click();
  await expect(page.locator('#smokey')).toContainText('may have worked');
  await expect(today).toHaveClass(/completed/);
  await expect.poll(() => owned(page)).toBeGreaterThan(before);
  // The console contains the simulated failure.
  console.splice(0);
});
