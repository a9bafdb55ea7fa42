import { dialog, expect, fail, money, play, press, test } from './game.ts';

test('gifts are paid with their delivery, and found by the friend who unwraps them @phone', async ({
  page,
  other: moss,
}) => {
  const owner = await play(moss, 'moss');

  await play(page);
  await page.goto(`/fyn5/#/user/${owner}`);
  await page.locator('#s_2_4').click();
  await press(page, 'Give a gift');
  await press(page, /Cockerel/);
  const more = dialog(page).getByRole('button', { name: '+' });
  await more.click();
  await more.click();
  await press(page, 'Buy');
  await expect(page.getByText('Please choose how to pay for the delivery.')).toBeVisible();
  // The delivery doubles with each gift: 3 for 40 each, and 40 for all of them.
  await dialog(page).getByRole('radio', { name: '40' }).click();
  await press(page, 'Buy');
  await expect(page.getByText('What an awesome gift!')).toBeVisible();
  await expect(money(page)).toHaveText('340');

  await moss.locator('#s_2_4').click();
  await press(moss, 'Open gifts');
  const gift = moss.locator('.gift').filter({ hasText: 'Fern' }).last();
  await gift.getByRole('button', { name: 'Unwrap' }).click();
  await expect(gift).toContainText('Cockerel ×3');
  // What is lost on the way has happened all the same: the gift is in the barn once.
  await fail(moss, '/move', 0);
  const sent = moss.waitForRequest(/\/move\b/);
  await gift.getByRole('button', { name: 'Move to barn' }).click();
  await sent;
  await moss.waitForTimeout(1000);
  await moss.goto('/fyn5/#/zedo');
  await expect(moss.locator('.storeButton').filter({ hasText: 'Cockerel' })).toHaveText(/×3/);
});

test('what a slow service brings late does not follow the player elsewhere @phone', async ({ page }) => {
  await play(page);
  await page.locator('#s_1_0').click();
  await page.request.post('/local/fail', { data: { path: '/buyList', status: 200, delay: 1500 } });
  await press(page, 'Change land');
  await page.evaluate(() => location.assign('#/zedo'));
  await page.waitForTimeout(2500);
  await expect(page.locator('.shelves')).toBeVisible();
  await expect(page.getByRole('dialog')).toHaveCount(0);
});
