import type { Locator, Page, Route } from '@playwright/test';
import { dice } from './dice.ts';
import { dialog, expect, fail, menu, money, play, press, test } from './game.ts';

const SEED = Number(process.env.VITE_SEED ?? 1);
const DEEDS = 14;
/** In milliseconds. */
const SETTLED = 20_000;
const GOODS = { Corn: 30, Tomato: 30, Apple: 30, Egg: 30 };

/** Two quick taps, wherever they lead. */
async function hurry(page: Page, button: string, nth = 0): Promise<void> {
  const box = await page
    .locator(button)
    .nth(nth)
    .boundingBox({ timeout: 1000 })
    .catch(() => null);
  if (box) await page.mouse.dblclick(box.x + box.width / 2, box.y + box.height / 2);
}

async function leaveDialogs(page: Page): Promise<void> {
  const layers = page.locator('.modal-container, .dialogContainer, .gc_alert');
  for (let i = 0; i < 8 && (await layers.count()); i++) {
    await page.keyboard.press('Escape');
    await page.waitForTimeout(150);
  }
}

async function buy(page: Page, roll: (sides: number) => number): Promise<void> {
  await hurry(page, '.offers .storeButton', roll(8));
  await page.waitForTimeout(500);
  await hurry(page, '#storeBuyItem .way', roll(3));
}

async function sell(page: Page, roll: (sides: number) => number): Promise<void> {
  const stacks = await page.locator('.shelves .storeButton').count();
  await hurry(page, '.shelves .storeButton', roll(stacks || 1));
  await page.waitForTimeout(500);
  await hurry(page, '#sellItem');
  await page.waitForTimeout(500);
  await hurry(page, '#submit');
}

/** The money and the barn, as a page shows them. */
async function owned(page: Page): Promise<unknown> {
  const stacks = await page.locator('.shelves .storeButton').allInnerTexts();
  return { money: await money(page).textContent(), stacks: stacks.sort() };
}

test('whatever is bought and sold in two tabs, twice tapped and badly connected, both show what is booked @desktop', async ({
  page,
  tab: barn,
  context,
  console,
}) => {
  test.slow();
  const roll = dice(SEED);
  await page.request.post('/local/give', { data: { to: 'fern', items: GOODS } });
  await play(page);
  await play(barn);
  await menu(page, 'store');
  await page.getByRole('tab', { name: 'Crops' }).click();
  await menu(barn, 'zedo');
  for (let deed = 0; deed < DEEDS; deed++) {
    const buys = roll(2) === 0;
    if (roll(4) === 0) await fail(page, buys ? '/buy' : '/sell', [0, 500, 406][roll(3)] ?? 0);
    if (buys) await buy(page, roll);
    else await sell(barn, roll);
    await Promise.all([page, barn].map(leaveDialogs));
  }
  await menu(page, 'zedo');
  const fresh = await context.newPage();
  await play(fresh);
  await menu(fresh, 'zedo');
  await expect(fresh.locator('.shelves .storeButton').first()).toBeVisible();
  // Each tab begins with what the device has kept, until the service has answered.
  await expect(async () => {
    const booked = await owned(fresh);
    for (const tab of [page, barn]) expect(await owned(tab), `seed ${SEED}`).toEqual(booked);
  }).toPass({ timeout: SETTLED });
  // Failures were ordered, and the newest tab has taken over the message channel.
  console.splice(0);
});

test('nobody agrees to a trade that they have not read', async ({ page: owner, other: friend, console }) => {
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

  // The news of another offer is here, but not yet what it is.
  const reads: Route[] = [];
  await owner.route('**/plot/1_4?*', (route) => void reads.push(route));
  await offer(friend, 'Carrot');
  await expect(accept).toBeHidden();
  await expect(trade(owner)).toContainText('Strawberry');
  // A service in trouble is asked again.
  for (const route of reads) await route.fulfill({ status: 503 });
  await owner.unroute('**/plot/1_4?*');
  await expect(trade(owner)).toContainText('Carrot');

  // The news comes too late.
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
  // The browser notes the refusal.
  console.splice(0);
});
