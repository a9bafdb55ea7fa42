import type { Locator, Page, Route } from '@playwright/test';
import { dialog, expect, fail, menu, money, play, press, test } from './game.ts';
import { seededRandom } from './seededRandom.ts';

const SEED = Number(process.env.VITE_SEED ?? 1);
const ACTIONS = 14;
/** Milliseconds until all tabs must show the same as the server. */
const SETTLED = 20_000;
const GOODS = { Corn: 30, Tomato: 30, Apple: 30, Egg: 30 };

/** Double-clicks a button. The second click hits whatever is there at that moment. */
async function doubleClick(page: Page, button: string, nth = 0): Promise<void> {
  const box = await page
    .locator(button)
    .nth(nth)
    .boundingBox({ timeout: 1000 })
    .catch(() => null);
  if (box) await page.mouse.dblclick(box.x + box.width / 2, box.y + box.height / 2);
}

async function closeDialogs(page: Page): Promise<void> {
  const layers = page.locator('.modal-container, .dialogContainer, .gc_alert');
  for (let i = 0; i < 8 && (await layers.count()); i++) {
    await page.keyboard.press('Escape');
    await page.waitForTimeout(150);
  }
}

async function buy(page: Page, roll: (sides: number) => number): Promise<void> {
  await doubleClick(page, '.offers .storeButton', roll(8));
  await page.waitForTimeout(500);
  await doubleClick(page, '#storeBuyItem .way', roll(3));
}

async function sell(page: Page, roll: (sides: number) => number): Promise<void> {
  const stacks = await page.locator('.shelves .storeButton').count();
  await doubleClick(page, '.shelves .storeButton', roll(stacks || 1));
  await page.waitForTimeout(500);
  await doubleClick(page, '#sellItem');
  await page.waitForTimeout(500);
  await doubleClick(page, '#submit');
}

/** Returns the money and the items in the barn, as displayed on a page. */
async function owned(page: Page): Promise<unknown> {
  const stacks = await page.locator('.shelves .storeButton').allInnerTexts();
  return { money: await money(page).textContent(), stacks: stacks.sort() };
}

test('after double clicks and failed requests in two tabs, both show the money and items that the server has stored @desktop', async ({
  page,
  tab: barn,
  context,
  console,
}) => {
  test.slow();
  const roll = seededRandom(SEED);
  await page.request.post('/local/give', { data: { to: 'fern', items: GOODS } });
  await play(page);
  await play(barn);
  await menu(page, 'store');
  await page.getByRole('tab', { name: 'Crops' }).click();
  await menu(barn, 'zedo');
  for (let action = 0; action < ACTIONS; action++) {
    const buys = roll(2) === 0;
    if (roll(4) === 0) await fail(page, buys ? '/buy' : '/sell', [0, 500, 406][roll(3)] ?? 0);
    if (buys) await buy(page, roll);
    else await sell(barn, roll);
    await Promise.all([page, barn].map(closeDialogs));
  }
  await menu(page, 'zedo');
  const fresh = await context.newPage();
  await play(fresh);
  await menu(fresh, 'zedo');
  await expect(fresh.locator('.shelves .storeButton').first()).toBeVisible();
  // Each tab first shows its cached data, until the server has responded.
  await expect(async () => {
    const stored = await owned(fresh);
    for (const tab of [page, barn]) expect(await owned(tab), `seed ${SEED}`).toEqual(stored);
  }).toPass({ timeout: SETTLED });
  // The console contains the simulated failures, and the newest tab has taken over the message channel.
  console.splice(0);
});

test('a player can accept a trade only if they have seen the current offer', async ({
  page: owner,
  other: friend,
  console,
}) => {
  // The game starts twice.
  test.slow();
  for (const [to, items] of Object.entries({ fern: { Corn: 1 }, moss: { Carrot: 1, Strawberry: 2 } }))
    await owner.request.post('/local/give', { data: { to, items } });
  const [farm] = await Promise.all([play(owner), play(friend, 'moss')]);
  await friend.evaluate((id) => location.assign(`#/user/${id}`), farm);
  await expect(friend.getByRole('heading', { name: 'Fern' })).toBeVisible();
  const trade = (page: Page): Locator => dialog(page).locator('.tradeDetail');
  const offer = async (page: Page, plant: string): Promise<void> => {
    await press(page, 'Trade');
    await press(page, plant);
    await expect(trade(page)).toContainText(plant);
  };
  const accept = owner.getByRole('button', { name: 'Accept' });
  await friend.locator('#s_1_4').click();
  await offer(friend, 'Strawberry');
  await owner.locator('#s_1_4').click();
  await offer(owner, 'Corn');
  await expect(accept).toBeVisible();

  // The owner has been notified of a new offer, but has not loaded it yet.
  const reads: Route[] = [];
  await owner.route('**/plot/1_4?*', (route) => void reads.push(route));
  await offer(friend, 'Carrot');
  await expect(accept).toBeHidden();
  await expect(trade(owner)).toContainText('Strawberry');
  // The game repeats the request after a server error.
  for (const route of reads) await route.fulfill({ status: 503 });
  await owner.unroute('**/plot/1_4?*');
  await expect(trade(owner)).toContainText('Carrot');

  // The notification arrives too late.
  await owner.route('**/1/tubes/*', () => {});
  const listens = owner.waitForRequest('**/1/tubes/*');
  await owner.request.post('/local/message', { data: { to: 'fern', message: {} } });
  await listens;
  await offer(friend, 'Strawberry');
  await press(owner, 'Accept');
  await expect(owner.getByText('This offer has just changed.')).toBeVisible();
  await expect(trade(owner)).toContainText('Strawberry');
  await press(owner, 'Accept');
  await expect(owner.locator('#s_1_4 .itemImage')).toBeVisible();
  // The browser logs the error response.
  console.splice(0);
});

test('a player who accepts an offer that a friend has just taken back reads that it is gone', async ({
  page,
  console,
}) => {
  await page.request.post('/local/give', { data: { to: 'fern', items: { Corn: 1 } } });
  // The notification of the change never arrives.
  await page.route('**/1/tubes/*', () => {});
  const farm = await play(page);
  const plot = `/fynapi/1/user/${farm}/plot/1_4/trade`;
  const headers = { 'api-key': 'moss' };
  await page.request.put(plot, { headers, data: { source: 'inventory', itemId: 101 } });
  const data = { source: 'inventory', itemId: 103 };
  const reply = await (await page.request.put(plot, { headers: { 'api-key': 'fern' }, data })).json();
  const { tradeId } = reply.Accounts[farm].sectors.sector_1_4;
  await page.reload();
  await page.locator('#s_1_4').click();
  await expect(page.getByRole('button', { name: 'Accept' })).toBeVisible();
  await page.request.delete(`${plot}/${tradeId}`, { headers });
  await press(page, 'Accept');
  await expect(page.getByText('This offer is gone.')).toBeVisible();
  // The browser logs the error response.
  console.splice(0);
});
