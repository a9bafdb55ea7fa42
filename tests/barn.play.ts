import type { Page } from '@playwright/test';
import { expect, fail, menu, money, play, press, test } from './game.ts';

async function openBarn(page: Page): Promise<void> {
  await play(page);
  await menu(page, 'zedo');
  await page.locator('.shelves .storeButton').first().waitFor();
}

test('sold items bring money, and can be bought back for the same amount', async ({ page }) => {
  await openBarn(page);
  const carrot = page.locator('.shelves .storeButton', { hasText: 'Carrot' });
  await carrot.click();
  await press(page, 'Sell');
  await press(page, 'Sell');
  await expect(carrot).toHaveCount(0);
  await expect(money(page, 'bb')).toHaveText('505');

  await page.getByRole('button', { name: 'Buy back' }).click();
  await press(page, /Carrot/);
  await expect(page.locator('#confirmModal .msg')).toContainText(/for \s*5\?/);
  await press(page, 'OK');
  await expect(carrot).toBeVisible();
  await expect(money(page, 'bb')).toHaveText('500');
});

test('items whose sale has counted for a trophy cannot be bought back', async ({ page }) => {
  await page.request.post('/local/give', { data: { to: 'fern', items: { Egg: 4 } } });
  await openBarn(page);
  const eggs = page.locator('.shelves .storeButton', { hasText: 'Egg' });
  await eggs.click();
  await press(page, 'Sell');
  await press(page, 'Sell');
  await press(page, 'OK');
  await expect(money(page, 'bb')).toHaveText('548');
  await page.getByRole('button', { name: 'Buy back' }).click();
  await press(page, /Egg/);
  await expect(page.locator('#smokey')).toContainText('trophy');
  await expect(page.getByRole('dialog')).toHaveCount(1);
  await expect(eggs).toHaveCount(0);
});

test('a sale happens once if the player taps twice and the response is lost', async ({ page, console }) => {
  await openBarn(page);
  await page.request.post('/local/fail', { data: { path: '/sell/', status: 0, silent: true } });
  await page.locator('.shelves .storeButton', { hasText: 'Carrot' }).click();
  await press(page, 'Sell');
  await page.locator('#submit').dblclick();
  await expect(page.locator('#smokey')).toContainText('may have worked');
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await page.reload();
  await expect(page.locator('.shelves .storeButton').first()).toBeVisible();
  await expect(page.locator('.shelves .storeButton', { hasText: 'Carrot' })).toHaveCount(0);
  await expect(money(page, 'bb')).toHaveText('505');
  console.splice(0);
});

test('items in the barn that do not match the filter are faded', async ({ page }) => {
  await page.request.post('/local/give', { data: { to: 'fern', items: { ExtraPlantingLimit: 1 } } });
  await openBarn(page);
  const faded = page.locator('.shelves .storeButton.fade');
  const filters = page.locator('.filters');
  await filters.selectOption('For sale');
  await expect(faded).toHaveText([/More seeds/]);
  await filters.selectOption('Public');
  await expect(faded).toHaveCount(5);
  await filters.selectOption('All');
  await expect(faded).toHaveCount(0);
});

test('the barn can be enlarged for credits', async ({ page }) => {
  await openBarn(page);
  await expect(page.locator('.zedoStatus .detail')).toHaveText('4/20');
  await page.locator('.zedoStatus').click();
  await press(page, 'More room');
  await page.locator('#inventoryUpgrade .storeButton').first().click();
  await press(page, 'OK');
  await expect(page.locator('.zedoStatus .detail')).toHaveText('4/30');
  await expect(money(page, 'credits')).toHaveText('95');
});

test('a token turns a carrot into an heirloom for credits, even if the response is lost', async ({
  page,
  console,
}) => {
  await page.request.post('/local/give', { data: { to: 'fern', items: { MysteriousToken: 2 } } });
  await openBarn(page);
  const craft = async (): Promise<void> => {
    await page.locator('.shelves .storeButton', { hasText: 'Mysterious token' }).click();
    await press(page, 'Use');
    await press(page, /Carrot/);
    await press(page, 'OK');
  };
  await craft();
  await expect(page.getByRole('dialog').last()).toContainText('An heirloom!');
  await expect(page.locator('.shelves .storeButton', { hasText: 'Purple carrot' })).toHaveCount(1);
  await expect(money(page, 'credits')).toHaveText('96');
  await page.locator('#notification').click();

  await fail(page, '/craft/', 0);
  await craft();
  await expect(page.locator('#smokey')).toContainText('may have worked');
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await expect(page.locator('.shelves .storeButton', { hasText: 'Mysterious token' })).toHaveCount(0);
  await expect(money(page, 'credits')).toHaveText('92');
  console.splice(0);
});

test('several stacks can be sold at once, with one line for each', async ({ page }) => {
  // Nobody buys this item, so it stays in the barn.
  await page.request.post('/local/give', { data: { to: 'fern', items: { ExtraPlantingLimit: 1 } } });
  await openBarn(page);
  await page.getByRole('button', { name: 'Select', exact: true }).click();
  const dialog = page.locator('#batchItems');
  await expect(dialog.getByRole('button', { name: 'Sell' })).toBeHidden();
  await expect(dialog.locator('.storeButton', { hasText: 'Carrot' }).locator('.price')).toHaveText('5');
  for (const name of ['Bug spray', 'More seeds', 'Carrot'])
    await dialog.locator('.storeButton', { hasText: name }).click();
  await dialog.getByRole('button', { name: 'Sell' }).click();
  await press(page, 'OK');
  await expect(page.locator('#smokey p')).toHaveText([/Bug spray ×2/, /Carrot ×5/]);
  await expect(page.locator('.zedoStatus .detail')).toHaveText('3/20');
  await expect(money(page, 'bb')).toHaveText('507');
});

test('items that are sold in another tab disappear from the barn, and the dialog for selling them closes', async ({
  page,
  tab: other,
  console,
}) => {
  await openBarn(page);
  await openBarn(other);
  for (const tab of [page, other]) {
    await tab.locator('.shelves .storeButton', { hasText: 'Carrot' }).click();
    await press(tab, 'Sell');
    await tab.locator('#submit').waitFor();
  }
  await press(other, 'Sell');
  await expect(page.locator('.shelves .storeButton', { hasText: 'Carrot' })).toHaveCount(0);
  await expect(page.getByRole('dialog')).toHaveCount(0);
  console.splice(0);
});

test('a friend can request an item that a farmer has made public', async ({ page, other: moss }) => {
  // The game starts twice.
  test.slow();
  const farm = await play(page);
  const headers = { 'api-key': 'fern' };
  const barn = await page.request.get(`/fynapi/1/user/${farm}/inventory`, { headers });
  const [carrots] = (await barn.json()).zedo.idList;
  await page.request.post(`/fynapi/1/inventory/slot/${carrots}/public`, { headers, data: { isPublic: 1 } });

  await play(moss, 'moss');
  await moss.evaluate((id) => location.assign(`#/user/${id}`), farm);
  await moss.locator('#freehold_zedo').click();
  await press(moss, /Carrot/);
  await press(moss, 'OK');
  await expect(moss.locator('#zedoDisplay')).toContainText('Requested');

  await menu(page, 'zedo');
  // The farmer is notified a moment later.
  await expect(async () => {
    await page.keyboard.press('Escape');
    await page.locator('.shelves .storeButton', { hasText: 'Carrot' }).click();
    await expect(page.getByRole('dialog')).toContainText('Friends who would like this', { timeout: 1000 });
  }).toPass({ timeout: 20_000 });
});
