import type { Page } from '@playwright/test';
import { agreeToRefills, expect, expectFarm, lastPin, menu, money, play, press, test } from './game.ts';

async function openWallet(page: Page): Promise<void> {
  await page.locator('.moneyBox').click();
  await page.locator('#walletView .btnBuy').first().waitFor();
}

test('credits and gifts appear in all tabs once the payment is complete', async ({
  page,
  tab: second,
  console,
}) => {
  // Either tab can receive the address of the payment page, but the tab that has started the payment must open it.
  const connected = second.waitForRequest('**/1/tubes/*');
  await play(second);
  await connected;
  second.on('popup', () => {
    throw new Error('The payment page has opened in the wrong tab.');
  });
  await play(page);
  await page.request.post('/local/fail', { data: { path: '/1/subscription', status: 200, delay: 1000 } });
  await openWallet(page);
  // Content that appears late would move under the player's finger.
  expect(await page.locator('.PP .btnSetup').count()).toBe(1);
  const opened = page.waitForEvent('popup');
  await page.locator('.PP .btnBuy[data-kind="default"]', { hasText: /^9.99/ }).click();
  const payment = await opened;
  await expect(money(page, 'credits')).toHaveText('100');
  await payment.getByRole('button', { name: 'Pay', exact: true }).click();
  await expect(money(page, 'credits')).toHaveText('210');
  await expect(money(second, 'credits')).toHaveText('210');

  await menu(page, 'zedo');
  await expect(page.locator('.shelves .storeButton', { hasText: 'Magic wand' })).toBeVisible();
  await page.evaluate(() => {
    location.hash = '#/trans';
  });
  await expect(page.locator('.moneyList .green')).toHaveText('110');
  await page.getByRole('tab', { name: 'Payments' }).click();
  await expect(page.locator('.moneyList')).toContainText('9.99');
  await expect(page.locator('.moneyList')).toContainText('Paid');
  // The tabs take over the message channel from each other.
  console.splice(0);
});

test('a tab that is still starting shows purchases and payments made in another tab', async ({
  page,
  tab,
}) => {
  const connected = page.waitForRequest('**/1/tubes/*');
  await play(page);
  await connected;
  // The second tab waits for its texts, but has already read the player's money.
  let release = (): void => {};
  const released = new Promise<void>((done) => {
    release = done;
  });
  await tab.route('**/dictionaries/**', async (route) => {
    await released;
    await route.continue();
  });
  const farmRead = tab.waitForResponse(/\/fynapi\/user\b/);
  await tab.goto('/fyn5/');
  await (await farmRead).finished();

  await page.bringToFront();
  await menu(page, 'store');
  await page.getByRole('tab', { name: 'Crops' }).click();
  await page.locator('.offers .storeButton', { hasText: 'Tomato' }).first().click();
  await press(page, /Buy 10/);
  await expect(money(page)).toHaveText('446');
  await page.request.post('/local/player', { data: { to: 'fern', points: 210 } });
  const message = { system: { wallet: 1, status: 200 } };
  await page.request.post('/local/message', { data: { to: 'fern', message } });
  await expect(money(page, 'credits')).toHaveText('210');
  release();
  await tab.bringToFront();
  await expectFarm(tab);
  await expect(money(tab)).toHaveText('446');
  await expect(money(tab, 'credits')).toHaveText('210');
});

test('after an agreement, a refill takes one tap, and counts even if its response is lost', async ({
  page,
  console,
}) => {
  await play(page);
  await openWallet(page);
  await page.locator('.btnRefillNow').first().click();
  await expect(page.locator('#smokey')).toContainText('set up your refill');
  const opened = page.waitForEvent('popup');
  await page.getByRole('button', { name: 'Set up' }).click();
  const payment = await opened;
  await payment.getByRole('button', { name: 'Pay', exact: true }).click();
  await payment.getByText('Thank you').waitFor();

  // As long as it is unknown whether there is an agreement, the game does not offer to set up another one.
  await page.request.post('/local/fail', { data: { path: '/ec/reference/user', status: 500 } });
  await openWallet(page);
  await expect(page.getByRole('button', { name: 'Set up' })).toHaveCount(0);
  await page.keyboard.press('Escape');
  await openWallet(page);
  const refill = async (credits: string): Promise<void> => {
    await page.locator('.btnRefillNow', { hasText: '4.99' }).click();
    await page.getByRole('dialog').last().getByRole('button', { name: 'OK' }).click();
    await expect(page.locator('#smokey')).toContainText('went through');
    await expect(money(page, 'credits')).toHaveText(credits);
  };
  await refill('150');
  // A payment within half a second of the previous one counts as an accidental repetition, and is not made. The toast
  // stays longer than that.
  await expect(page.locator('#smokey')).toHaveCount(0);
  await openWallet(page);
  await page.request.post('/local/fail', { data: { path: '/fynapi/1/paypal/', status: 500 } });
  await page.locator('.PP .btnBuy').last().click();
  await expect(page.getByRole('alertdialog')).toContainText('Something went wrong on our side');
  await page.getByRole('alertdialog').getByRole('button').first().click();
  // A request that cannot be sent is not a payment, and does not block the next one.
  await page.context().setOffline(true);
  await page.locator('.btnRefillNow', { hasText: '4.99' }).click();
  await page.getByRole('dialog').last().getByRole('button', { name: 'OK' }).click();
  await expect(page.getByRole('alertdialog')).toContainText('lost your internet connection');
  await page.context().setOffline(false);
  await page.getByRole('alertdialog').getByRole('button').first().click();
  await page.request.post('/local/fail', { data: { path: '/fynapi/1/paypal/', status: 0 } });
  // The second refill brings a bonus.
  await refill('205');
  await expect(page.locator('#walletView')).toHaveCount(0);
  console.splice(0);
});

test('if the agreement was cancelled in another tab, a refill fails with this reason and is not offered until the player agrees again @phone', async ({
  page,
  tab,
  console,
}) => {
  const userId = await play(page);
  await agreeToRefills(page, userId);
  await openWallet(page);
  await play(tab);
  await openWallet(tab);
  await tab.locator('.preApproval').getByRole('button', { name: 'Cancel' }).click();
  await press(tab, 'OK');
  await tab.getByRole('button', { name: 'Set up' }).waitFor();

  await page.locator('.btnRefillNow').first().click();
  await press(page, 'OK');
  const reason = page.getByRole('alertdialog');
  await expect(reason).toContainText('does not exist any more');
  await reason.getByRole('button').first().click();
  const setUp = page.getByRole('button', { name: 'Set up' });
  await setUp.waitFor();
  await expect(money(page, 'credits')).toHaveText('100');

  // The player returns to this tab.
  await agreeToRefills(page, userId);
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  await expect(setUp).toHaveCount(0);
  expect(console.splice(0).join()).toContain('406');
});

test('paying by phone requires a confirmed number and a PIN, and survives lost responses', async ({
  page,
  console,
}) => {
  const answer = async (typed: string, button: string): Promise<void> => {
    await page.locator('.phoneDlg input').fill(typed);
    await page.locator('.phoneDlg').getByRole('button', { name: button }).click();
  };
  await page.request.post('/local/config', { data: { carrierBilling: 1 } });
  await play(page);
  await page.locator('.moneyBox').click();
  await page.locator('.phoneDlg select').selectOption('44');
  await answer('07700900123', 'Next');
  await expect(page.locator('.phoneDlg')).toContainText('enter the PIN');
  await page.locator('.phoneDlg input').fill('wrong');
  await page.keyboard.press('Enter');
  await expect(page.locator('.phoneDlg [role=alert]')).not.toBeEmpty();
  // The browser repeats the request with the PIN if its response is lost.
  const loseAnswer = (path: string) =>
    page.request.post('/local/fail', { data: { path, status: 0, silent: true } });
  await loseAnswer('/1/updates/');
  await answer(await lastPin(page), 'Confirm');

  await page.getByRole('tab', { name: 'Phone' }).click();
  await page.locator('.btnBuy').first().click();
  await page.locator('.phoneDlg input').waitFor();
  await loseAnswer('/pin');
  await answer(await lastPin(page), 'Complete');
  await expect(page.locator('.phoneDlg')).toHaveCount(0);
  await page.request.post('/local/fail', { data: { path: '/1/transactions/', status: 0 } });
  await expect(page.getByRole('alertdialog')).toContainText('50 credits');
  await expect(money(page, 'credits')).toHaveText('150');
  console.splice(0);
});
