/*
 * Follows money and items between the plots, the sale, the store and the barn, first in one page,
 * then in two tabs and finally between two players. The results are read from what the pages show:
 * the balance, the shelves and the plots. Where two pages are involved, one stays open while the
 * other acts, so the change has to reach it without a reload.
 */
import type { Locator, Page } from '@playwright/test';
import { dialog, expect, menu, money, play, press, test } from './game.ts';

const plot = (page: Page, crd: string): Locator => page.locator(`#s_${crd}`);

test('a harvest can be sold to buy seeds for the empty plot', async ({ page }) => {
  await play(page);
  await plot(page, '0_0').click();
  await press(page, /^Harvest$/);
  // The plot must be seen empty here, because the end of the test plants the bought tomato in the
  // same place.
  await expect(plot(page, '0_0').locator('.itemImage')).toHaveCount(0);

  await menu(page, 'zedo');
  const corn = page.locator('.shelves .storeButton', { hasText: 'Corn' });
  await corn.click();
  await expect(dialog(page)).toContainText('Super gift: 1 of 20 harvests');
  // Selling takes two steps, each with a button named "Sell".
  await press(page, 'Sell');
  await press(page, 'Sell');
  await expect(corn).toHaveCount(0);
  // textContent reads once without retrying, so the test first waits until the balance has left
  // 500. Otherwise it could store the old amount, and the comparison after the purchase would
  // prove nothing.
  await expect(money(page)).not.toHaveText('500');
  const earned = await money(page).textContent();

  await menu(page, 'store');
  await page.getByText('Crops').click();
  await page.locator('.offers .storeButton', { hasText: 'Tomato' }).click();
  await press(page, /Buy one/);
  await expect(money(page)).not.toHaveText(earned ?? '');
  // The money changes before the items arrive in the barn.
  await expect(page.getByRole('dialog')).toHaveCount(0);

  await menu(page, 'myfarm');
  await plot(page, '0_0').click();
  await press(page, 'From barn');
  await press(page, /Tomato/);
  await expect(plot(page, '0_0').locator('.itemImage')).toBeVisible();
});

test('an item sold in one tab disappears in the other, which also shows the money @desktop', async ({
  page,
  tab: other,
  console,
}) => {
  await play(page);
  await menu(page, 'zedo');
  const carrot = page.locator('.shelves .storeButton', { hasText: 'Carrot' });
  // The carrot must have been on this shelf before the sale. On a list that is still loading, the
  // later count of 0 would pass at once.
  await expect(carrot).toBeVisible();
  await play(other);
  await menu(other, 'zedo');
  await other.locator('.shelves .storeButton', { hasText: 'Carrot' }).click();
  await press(other, 'Sell');
  await press(other, 'Sell');
  await expect(carrot).toHaveCount(0);
  await expect(money(page)).toHaveText('505');
  // The newer tab has taken over the message channel.
  console.splice(0);
});

test('a gift appears on a friend’s open farm, and can be moved to their barn @desktop', async ({
  page,
  other: moss,
}) => {
  test.slow();
  await play(page);
  const userId = await play(moss, 'moss');

  await page.goto(`/fyn5/#/user/${userId}`);
  await plot(page, '2_4').click();
  await press(page, 'Give a gift');
  await press(page, /Herbal tea/);
  await page.getByRole('radio', { name: '10' }).click();
  await press(page, 'Buy');
  await expect(money(page)).toHaveText('482');

  // This page was opened before the gift was bought and is not reloaded in between.
  await plot(moss, '2_4').click();
  await press(moss, 'Open gifts');
  // The new gift is expected at the end of the list. The locator is evaluated anew at each use, so
  // it still finds the entry once its button has changed from "Unwrap" to "Move to barn".
  const present = moss.locator('#farmGiftsList .gift').last();
  await present.getByRole('button', { name: 'Unwrap' }).click();
  await expect(present).toContainText('Herbal tea');
  await present.getByRole('button', { name: 'Move to barn' }).click();
  await moss.keyboard.press('Escape');
  await moss.keyboard.press('Escape');
  await menu(moss, 'zedo');
  await expect(moss.locator('.shelves .storeButton', { hasText: 'Herbal tea' })).toBeVisible();
});
