import { dialog, expect, fail, money, play, press, test } from './game.ts';

test('the player pays for gifts and their delivery, and the friend unwraps them @phone', async ({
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
  // Three gifts cost 40 each. The price of the delivery doubles with each gift, and is 40 in total.
  await dialog(page).getByRole('radio', { name: '40' }).click();
  await press(page, 'Buy');
  await expect(page.getByText('What an awesome gift!')).toBeVisible();
  await expect(money(page)).toHaveText('340');

  await moss.locator('#s_2_4').click();
  await press(moss, 'Open gifts');
  const gift = moss.locator('.gift').filter({ hasText: 'Fern' }).last();
  await gift.getByRole('button', { name: 'Unwrap' }).click();
  await expect(gift).toContainText('Cockerel ×3');
  // The response is lost, but the server has processed the request: the gift is in the barn once.
  await fail(moss, '/move', 0);
  const sent = moss.waitForRequest(/\/move\b/);
  await gift.getByRole('button', { name: 'Move to barn' }).click();
  await sent;
  await moss.waitForTimeout(1000);
  await moss.goto('/fyn5/#/zedo');
  await expect(moss.locator('.storeButton').filter({ hasText: 'Cockerel' })).toHaveText(/×3/);
});

test('a late response does not open a dialog on another screen @phone', async ({ page }) => {
  await play(page);
  await page.locator('#s_1_0').click();
  await page.request.post('/local/fail', { data: { path: '/buyList', status: 200, delay: 1500 } });
  await press(page, 'Change land');
  await page.evaluate(() => location.assign('#/zedo'));
  await page.waitForTimeout(2500);
  await expect(page.locator('.shelves')).toBeVisible();
  await expect(page.getByRole('dialog')).toHaveCount(0);
});
