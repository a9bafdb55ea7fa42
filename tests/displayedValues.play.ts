/*
 * Opens single screens of the running game and checks how values are ordered, labelled and given
 * units. Each test goes through a shared helper that starts the game first and then changes the
 * address's hash, which does not load the page again.
 */
import type { Page } from '@playwright/test';
import { dialog, expect, play, test } from './game.ts';

async function open(page: Page, screen: string): Promise<void> {
  await play(page);
  await page.evaluate((hash) => location.assign(hash), `#/${screen}`);
}

test("the trades with the most left come first, or last after a tap on the column's title @phone", async ({
  page,
}) => {
  await open(page, 'trade');
  const trades = page.getByRole('main').getByRole('listitem').getByRole('button');
  // A list of patterns requires exactly as many buttons in this order, so an additional trade
  // would fail too.
  await expect(trades).toHaveText([/50 left/, /20 left/, /10 left/, /3 left/, /Traded/]);
  await page.getByRole('button', { name: 'In stock' }).click();
  await expect(trades).toHaveText([/Traded/, /3 left/, /10 left/, /20 left/, /50 left/]);
});

test('the rewards of the next levels are displayed in the right currency @phone', async ({ page }) => {
  const body = [
    { level: 2, type: 'bbs', count: 50 },
    // In this response, "vc" means crop coins.
    { level: 3, type: 'vc', count: 4 },
  ];
  // Ordered before the game starts, so that even an early request gets this response.
  await page.request.post('/local/fail', { data: { path: 'getNextLevelRewards', status: 200, body } });
  await open(page, 'blings');
  await page.getByRole('button', { name: /level 2 Barn bucks 50/ }).click();
  const next = dialog(page).getByRole('listitem').filter({ hasText: 'Level 3' });
  await expect(next.getByRole('img', { name: 'Crop coins' })).toBeVisible();
});

test('the newsletter shows weights for fishing, and plain numbers for everything else @phone', async ({
  page,
}) => {
  await open(page, 'newsletter');
  const best = page.getByRole('main').locator('section');
  await expect(best.filter({ hasText: 'Best at fishing' })).toContainText(/\d kg/);
  for (const title of ['Highest level', 'Team farming']) {
    await expect(best.filter({ hasText: title })).toContainText(/\d/);
    // The check for a digit has to come first: an empty section has no "kg" either and would pass
    // before its content has arrived.
    await expect(best.filter({ hasText: title })).not.toContainText('kg');
  }
});
