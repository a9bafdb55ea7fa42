import type { Route } from '@playwright/test';
import { dialog, expect, expectFarm, menu, money, play, press, settled, test } from './game.ts';

test('skipping a quest, moving plots and auctioning an item cost the price that was displayed, in the same currency', async ({
  page,
}) => {
  // All of this can be paid without barn bucks.
  await page.request.post('/local/player', { data: { to: 'fern', bb: 0, fc: 3 } });
  await play(page);
  await page.locator('#farmSummary').click();
  await settled(page);
  await page.getByRole('tab', { name: 'Quests' }).click();
  const skip = dialog(page).getByRole('button', { name: 'Skip' }).first();
  await expect(skip).toHaveAccessibleName('Skip');
  await skip.click();
  await expect(skip).toHaveAccessibleName('Skip Crop coins 1');
  await skip.click();
  await press(page, 'OK');
  await expect(money(page, 'cropCoins')).toHaveText('2');
  await page.keyboard.press('Escape');

  await page.getByRole('button', { name: 'Empty plot' }).first().click();
  await press(page, 'Move plots');
  const plots = dialog(page).locator('.sector');
  const price = dialog(page).locator('.creditcnt');
  for (const [from, to] of [
    [0, 3],
    [1, 5],
  ] as const) {
    await plots.nth(from).click();
    await plots.nth(to).click();
    await expect(price).toHaveText(String(from + 1));
  }
  await press(page, 'Done');
  await expect(dialog(page)).toHaveAccessibleName(/moved 4 plots for Crop coins 2/);
  await expect(money(page, 'cropCoins')).toHaveText('0');
  await page.keyboard.press('Escape');
  await expect(page.locator('#s_0_3')).toHaveAccessibleName(/^Corn/);

  await menu(page, 'zedo');
  await page.locator('.shelves .storeButton', { hasText: 'Carrot' }).click();
  await press(page, 'Auction');
  await dialog(page).getByRole('radio', { name: 'Credits' }).click();
  await expect(dialog(page).getByRole('button', { name: 'Fee' })).toHaveAccessibleName('Fee Credits 5');
  await press(page, 'Auction');
  await expect(money(page, 'credits')).toHaveText('95');
  await expect(page.locator('.shelves .storeButton', { hasText: 'Carrot' })).toHaveCount(0);
});

test('if a price has risen on another device, the player sees and confirms the new one before they pay @phone', async ({
  page,
}) => {
  await play(page);
  const headers = { 'api-key': 'fern' };
  const elsewhere = (path: string) => page.request.get(`/fynapi/${path}`, { headers });
  await page.locator('#s_3_0').tap();
  await expect(dialog(page)).toContainText('50');
  await elsewhere('plot/3_1/bbUnlock');
  await press(page, 'OK');
  await expect(dialog(page)).toContainText(/100.*The price has changed/);
  await press(page, 'OK');
  // After the player has confirmed, the purchase is complete even if they leave the screen.
  await menu(page, 'zedo');
  await expect(money(page)).toHaveText('350');

  await page.locator('.zedoStatus').tap();
  await press(page, 'More room');
  await dialog(page).getByRole('button', { name: 'Credits 5' }).tap();
  await elsewhere('inventory/zedo/upgrade?payType=vc&size=10');
  await press(page, 'OK');
  await expect(dialog(page)).toContainText(/bigger.*10.*The price has changed/);
  await press(page, 'OK');
  await expect(money(page, 'credits')).toHaveText('85');

  await menu(page, 'myfarm');
  await page.locator('#s_0_3').tap();
  await press(page, /land/i);
  await press(page, /Field/);
  await press(page, /Meadow.*25/);
  await expect(dialog(page)).toContainText(/new land\?.*25/);
  await page.request.post('/fynapi/1/plot/1_1/buyLand/2', { headers, data: { payType: 'bb' } });
  await press(page, 'OK');
  await expect(dialog(page)).toContainText(/new land\?.*50.*The price has changed/);
  await press(page, 'OK');
  await expect(money(page)).toHaveText('275');
});

test('the price of the next plot is correct even if the response to the previous purchase is late @phone', async ({
  page,
}) => {
  await play(page);
  const unlock = async (crd: string): Promise<void> => {
    await page.locator(`#s_${crd}`).tap();
    await press(page, 'OK');
  };
  const late = { path: 'bbUnlock', status: 200, late: 5000 };
  await page.request.post('/local/fail', { data: late });
  await unlock('3_0');
  await page.locator('#s_3_1').tap();
  await expect(dialog(page)).toContainText('100');

  // The reloaded page never receives the response.
  const sent: Route[] = [];
  await page.route('**/3_1/bbUnlock**', (route) => void sent.push(route));
  await press(page, 'OK');
  await expect.poll(() => sent.length).toBe(1);
  await page.reload();
  await expectFarm(page);
  await unlock('3_2');
  await sent[0]?.fetch();
  await expect(dialog(page)).toContainText(/200.*The price has changed/);
  await press(page, 'OK');
  await expect(money(page)).toHaveText('150');
});
