import type { Locator, Page } from '@playwright/test';
import {
  agreeToRefills,
  dialog,
  expect,
  expectFarm,
  lastPin,
  menu,
  money,
  play,
  press,
  test,
} from './game.ts';

async function openWallet(page: Page, tab?: string): Promise<void> {
  await page.locator('.moneyBox').click();
  await page.locator('#walletView .btnBuy').first().waitFor();
  if (tab) await page.locator('#walletView').getByRole('tab', { name: tab }).click();
}

/** Starts each kind of payment that charges real money on the web. */
const PAYMENTS = {
  async pack(page: Page) {
    await openWallet(page);
    await page.locator('.PP .btnBuy[data-kind="default"]').first().click();
  },
  async refill(page: Page) {
    await openWallet(page);
    await page.locator('.btnRefillNow').first().click();
    await press(page, 'OK');
  },
  async subscription(page: Page) {
    await openWallet(page, 'VIP');
    await page.locator('#vipSubscription .btnSetup').first().click();
  },
  async month(page: Page) {
    await openWallet(page, 'VIP');
    await page.locator('#vipSubscription .btnBuy').click();
    await press(page, 'OK');
  },
  async gift(page: Page) {
    await menu(page, 'friends');
    await page.getByRole('button', { name: 'Moss' }).first().click();
    await press(page, /VIP/);
    await page.locator('#vipGift .btnBuy').click();
    await press(page, 'OK');
  },
};

const waitingMessage = (page: Page): Locator => page.getByText('We are waiting for your payment.');

/** Closes everything above the game, and removes the toast. */
async function closeDialogs(page: Page): Promise<void> {
  await expect(async () => {
    await page.keyboard.press('Escape');
    expect(await page.getByRole('dialog').count()).toBe(0);
  }).toPass();
  // On a slow machine, the toast may already be gone.
  await page.locator('#smokey').evaluateAll((toasts) => {
    for (const toast of toasts) toast.remove();
  });
}

test('while a payment is pending, the player cannot pay again in any other way @phone', async ({
  page,
  tab,
  console,
}) => {
  // The test opens the wallet seven times.
  test.slow();
  const orders: string[] = [];
  page.context().on('request', (request) => {
    const pays = /\/paypal\/|\/subscription\//.test(request.url());
    if (pays && request.method() === 'POST') orders.push(request.url());
  });
  await agreeToRefills(page, await play(page));

  // While the clock is stopped, all payments are tried within the same minute, even on a slow machine.
  await page.request.post('/local/clock', { data: { stop: true } });
  const slow = { path: '/fynapi/1/paypal/', status: 200, delay: 600_000 };
  await page.request.post('/local/fail', { data: slow });
  await PAYMENTS.refill(page);
  await expect.poll(() => orders).toHaveLength(1);
  await page.reload();
  await expectFarm(page);
  for (const [name, pay] of Object.entries(PAYMENTS)) {
    await test.step(name, async () => {
      await pay(page);
      await expect(waitingMessage(page)).toBeVisible();
      await closeDialogs(page);
    });
  }
  await play(tab);
  await PAYMENTS.pack(tab);
  await expect(waitingMessage(tab)).toBeVisible();
  await closeDialogs(tab);
  expect(orders).toHaveLength(1);

  // The page that has sent the payment is gone, and minutes later the server still has no record of it. The payment may
  // still arrive.
  await page.request.post('/local/clock', { data: { advance: 180_000 } });
  await PAYMENTS.refill(tab);
  await expect(dialog(tab)).toContainText('may have gone through');
  await press(tab, 'Never mind');
  await tab.locator('.btnRefillNow').first().click();
  await press(tab, 'OK');
  await expect(money(tab, 'credits')).toHaveText('150');
  expect(orders).toHaveLength(2);
  console.splice(0);
});

test('a slow phone company charges once, even if the player closes the dialog or reloads the page @phone', async ({
  page,
}) => {
  const userId = await play(page);
  const asFern = { 'api-key': 'fern', 'content-type': 'application/json' };
  await page.request.post('/local/config', { data: { carrierBilling: 1 } });
  await page.request.put(`/1/users/${userId}/phonenumber`, { headers: asFern, data: '"447700900123"' });
  await page.request.post(`/1/updates/${await lastPin(page)}`, { headers: asFern, data: {} });
  const order = async (): Promise<void> => {
    await page.locator('.moneyBox').click();
    await page.getByRole('tab', { name: 'Phone' }).click();
    await page.locator('#walletView .btnBuy').first().click();
  };
  await page.reload();
  await expectFarm(page);
  // Without the PIN, nothing is charged: the player can cancel and start again.
  await order();
  await page.locator('.phoneDlg input').waitFor();
  await closeDialogs(page);
  await order();
  await page.locator('.phoneDlg input').waitFor();
  await page.request.post('/local/clock', { data: { stop: true } });
  await page.locator('.phoneDlg input').fill(await lastPin(page));
  await page.locator('.phoneDlg').getByRole('button', { name: 'Complete' }).click();
  await expect(page.locator('.phoneDlg')).toHaveCount(0);
  await page.reload();
  await expectFarm(page);
  await order();
  await expect(waitingMessage(page)).toBeVisible();
  await closeDialogs(page);
  await page.request.post('/local/clock', { data: { advance: 5000 } });
  await expect(money(page, 'credits')).toHaveText('150');
  // Once the player has been notified of the payment, they can start another one.
  await page.request.post('/local/clock', { data: { advance: 2000 } });
  await order();
  await page.locator('.phoneDlg input').waitFor();
});

test('a purchase that two tabs make at the same time is charged once @phone', async ({ page, tab }) => {
  for (const one of [page, tab]) {
    await play(one);
    await one.waitForFunction('window.fyn');
  }
  await page.request.post('/local/fail', { data: { path: '/shop/101/buy/', status: 200, late: 5000 } });
  const moment = Date.now() + 500;
  // The second tab waits half a second for the lock, and then reads what the first one has stored. On a busy machine, the
  // first tab may need longer, so the timeout is extended.
  const buy = (from: Page): Promise<unknown> =>
    from.evaluate(`new Promise((done) => {
      const { timeout } = AbortSignal;
      AbortSignal.timeout = (time) => timeout(6 * time);
      while (Date.now() < ${moment});
      fyn.api.doBuyItem(101, 1, 'bb', () => done('bought'), ({ stringKey }) => done(stringKey));
    })`);
  expect((await Promise.all([buy(page), buy(tab)])).sort()).toEqual(['bodyUnderWay', 'bought']);
});
