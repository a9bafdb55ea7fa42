import type { Locator, Page } from '@playwright/test';
import { addLatency, dialog, expect, expectFarm, fail, menu, money, play, press, test } from './game.ts';

/** Pumpkins that Reed sells for barn bucks. The bids start at 40. */
const LISTING = 1001;
/** Pies that a villager sells. */
const PIES = 1010;
/** Milliseconds until the auction ends. The clock is stopped, so the players have as much time as they need. */
const LEFT = 10_000;

async function open(page: Page, key: string, listing = LISTING): Promise<string> {
  await page.goto(`/fyn5/?apiKey=${key}#/auctions/list/${listing}`);
  await expectFarm(page);
  await expect(dialog(page)).toContainText('Starting bid');
  return page.evaluate(() => JSON.parse(localStorage.user).userId);
}

async function bid(page: Page, amount: number): Promise<void> {
  await dialog(page).getByRole('spinbutton').fill(String(amount));
  await press(page, /^Bid$/);
}

/** Returns a player's barn bucks according to the server. */
async function storedMoney(page: Page, key: string, userId: string): Promise<string> {
  const reply = await page.request.get('/fynapi/user', { headers: { 'api-key': key } });
  return String((await reply.json()).Accounts[userId].credits);
}

/** Returns the number of bids on an auction according to the server. */
async function bids(page: Page, listing: number): Promise<number> {
  const headers = { 'api-key': 'fern' };
  const reply = await page.request.get(`/fynapi/1/auction/listings/${listing}`, { headers });
  return (await reply.json())[0].numBids;
}

test('two players bid in the last seconds, one response is lost and one late, and both see the winner and the correct money @phone', async ({
  page,
  other: moss,
  console,
}) => {
  // The game starts twice.
  test.slow();
  const fernId = await open(page, 'fern');
  const mossId = await open(moss, 'moss');
  await fail(page, '/bid', 0);
  await page.request.post('/local/fail', { data: { path: '/bid', status: 200, delay: 2000 } });
  await page.request.post('/local/clock', { data: { stop: true } });
  await page.request.post('/local/auction', { data: { listing: LISTING, endsIn: LEFT } });

  await bid(page, 50);
  await expect(page.locator('#smokey')).toContainText('may have worked');
  await bid(moss, 80);
  await expect(dialog(moss)).toContainText('Yours is the highest bid.');
  await press(moss, 'Ok');
  await page.request.post('/local/clock', { data: { advance: LEFT } });

  for (const who of [page, moss]) {
    const row = who.locator(`.auction[id="${LISTING}"]`);
    await expect(row).toHaveClass(/expired/);
    await expect(row.locator('.player')).toHaveAttribute('data-userid', mossId);
    await expect(row.locator('.money')).toHaveText('51');
  }
  await expect(money(page)).toHaveText('500');
  await expect(money(moss)).toHaveText('449');
  expect([await storedMoney(page, 'fern', fernId), await storedMoney(page, 'moss', mossId)]).toEqual([
    '500',
    '449',
  ]);
  // The console contains the simulated failure.
  console.splice(0);
});

test('three players bid at the same time: each sees who leads, and a new bid is the amount that is displayed @phone', async ({
  page,
  other: moss,
  browser,
}) => {
  test.slow();
  await page.request.post('/local/life', { data: {} });
  const context = await browser.newContext({ storageState: await page.context().storageState() });
  const reed = await context.newPage();
  const all = [page, moss, reed];
  // Three games that start at the same time would slow each other down.
  for (const [i, key] of ['fern', 'moss', 'reed'].entries()) await open(all[i] ?? page, key, PIES);
  await Promise.all(all.map((who) => addLatency(who, 300, 500)));
  // Players who are outbid are notified before they receive the response to their own bid.
  for (const late of [1200, 400, 400]) {
    await page.request.post('/local/fail', { data: { path: '/bid', status: 200, late } });
  }

  const fieldOf = (who: Page): Locator => dialog(who).getByRole('spinbutton');
  for (const [i, who] of all.entries()) await fieldOf(who).fill(`${50 + 10 * i}`);
  await press(page, /^Bid$/);
  await expect.poll(() => bids(page, PIES)).toBe(1);
  await Promise.all([moss, reed].map((who) => press(who, /^Bid$/)));
  await expect(dialog(reed)).toContainText('Yours is the highest bid.');
  for (const who of [page, moss]) {
    await expect(dialog(who)).toContainText('Somebody has bid more than you.');
    await press(who, 'Ok');
  }
  // Players who do not lead are not notified of further bids until the last seconds.
  await dialog(page).getByRole('button', { name: 'Refresh' }).click();
  await expect(fieldOf(page)).toHaveValue(/^7[56]$/);
  // A tap directly after the amount has changed would be treated as meant for the previous amount.
  await page.waitForTimeout(500);
  const shown = await fieldOf(page).inputValue();
  const sent = page.waitForRequest(/\/bid\b/);
  await press(page, /^Bid$/);
  expect((await sent).postDataJSON()).toEqual({ bid: Number(shown) });
  await expect(dialog(page)).toContainText('Yours is the highest bid.');
  await expect(dialog(reed)).toContainText('Somebody has bid more than you.');
  await context.close();
});

test('auctions can be sorted, and players cannot bid on their own', async ({ page }) => {
  await play(page);
  await page.evaluate(() => location.assign('#/auctions'));
  const goods = page.locator('.auction .said');
  const [corn, pumpkins, honey, wand] = [/Golden corn/, /Pumpkin/, /Honey/, /Magic wand/];
  await expect(goods).toHaveText([corn, pumpkins, honey, wand]);
  const price = page.getByRole('button', { name: 'Price' });
  await price.click();
  await expect(goods).toHaveText([wand, corn, honey, pumpkins]);
  await price.click();
  await expect(goods).toHaveText([pumpkins, honey, corn, wand]);

  await menu(page, 'zedo');
  await page.locator('.shelves .storeButton', { hasText: 'Carrot' }).click();
  await press(page, 'Auction');
  await expect(dialog(page)).toContainText('Starting bid');
  await press(page, 'Auction');
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await page.goto('/fyn5/#/auctions');
  await page.getByRole('tab', { name: 'Mine' }).click();
  await expect(goods).toHaveText([/Carrot/]);
  await goods.click();
  await expect(dialog(page)).toContainText('Starting bid');
  await expect(dialog(page).getByRole('button', { name: 'Bid', exact: true })).toHaveCount(0);
});
