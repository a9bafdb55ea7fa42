import type { Locator, Page, Route } from '@playwright/test';
import { dialog, expect, expectFarm, menu, money, play, press, test } from './game.ts';

/** Returns a list to which every request that buys something is added. */
function purchases(page: Page): string[] {
  const all: string[] = [];
  page.on('request', (request) => {
    if (request.method() === 'POST' && /\/buy|\/use\//.test(request.url())) all.push(request.url());
  });
  return all;
}

async function openStore(page: Page, tab: string): Promise<void> {
  await play(page);
  await menu(page, 'store');
  await page.getByRole('tab', { name: tab }).click();
}

/** Opens an offer, and looks at it for a moment before the next tap. */
async function openOffer(page: Page, item: string): Promise<void> {
  await page.locator('.offers .storeButton', { hasText: item }).first().click();
  await expect(dialog(page).locator('.way').first()).toBeVisible();
  await page.waitForTimeout(500);
}

const inBarn = async (page: Page, item: string): Promise<Locator> => {
  await menu(page, 'zedo');
  return page.locator('.shelves .storeButton', { hasText: item }).locator('.count');
};

test('a purchase is charged once, in the currency that was chosen, however often the player taps', async ({
  page,
}) => {
  await openStore(page, 'Sales');
  await openOffer(page, '');
  await expect(dialog(page)).toContainText('Ends in');
  await page.keyboard.press('Escape');
  await page.getByRole('tab', { name: 'Crops' }).click();
  const bought = purchases(page);
  await openOffer(page, 'Tomato');
  await dialog(page).locator('.way', { hasText: 'Buy 10' }).dblclick();
  await expect(money(page, 'bb')).toHaveText('446');
  await expect(page.locator('#storeBuyItem')).toHaveCount(0);

  await page.getByRole('tab', { name: 'Supplies' }).click();
  for (const [coin, kind, left] of [
    ['icon_credits', 'credits', '97'],
    ['icon_crop_coin', 'cropCoins', '2'],
  ] as const) {
    await openOffer(page, 'Magic wand');
    await dialog(page)
      .locator('.way', { hasText: 'Buy one' })
      .filter({ has: page.locator(`img[src*="${coin}"]`) })
      .click();
    await dialog(page).locator('#yesConfirm').dblclick();
    await expect(money(page, kind)).toHaveText(left);
  }
  expect(bought).toHaveLength(3);
  await expect(await inBarn(page, 'Tomato')).toHaveText('×10');
  // Items bought with crop coins are stacked separately, because only VIPs can auction them.
  await expect(await inBarn(page, 'Magic wand')).toHaveText(['×1', '×1']);
});

test('a player who lacks credits keeps the ones they have, and can buy more', async ({ page, console }) => {
  await page.request.post('/local/player', { data: { to: 'fern', points: 1, fc: 0 } });
  await openStore(page, 'Supplies');
  await openOffer(page, 'Magic wand');
  await press(page, /Buy one/);
  await press(page, 'OK');
  await expect(page.locator('#walletView')).toContainText('You need more credits');
  await expect(money(page, 'credits')).toHaveText('1');
  expect(console.splice(0).join()).toContain('436');
});

test('a purchase counts once if the browser repeats the request, or if the player continues before the response', async ({
  page,
  console,
}) => {
  await openStore(page, 'Crops');
  await page.request.post('/local/fail', { data: { path: '/buy/', status: 0, silent: true } });
  await openOffer(page, 'Tomato');
  await press(page, /Buy one/);
  await expect(page.locator('#smokey')).toContainText('may have worked');
  await expect(money(page, 'bb')).toHaveText('494');

  // Directly after a lost response, the game would not send the same purchase again.
  await page.waitForTimeout(1000);
  await page.request.post('/local/fail', { data: { path: '/buy/', status: 200, late: 1500 } });
  await openOffer(page, 'Tomato');
  await press(page, /Buy one/);
  await page.keyboard.press('Escape');
  await openOffer(page, 'Tomato');
  await press(page, /Buy 10/);
  const shelf = await inBarn(page, 'Tomato');
  await page.waitForTimeout(1500);
  await expect(money(page, 'bb')).toHaveText('434');
  await expect(shelf).toHaveText('×12');
  console.splice(0);
});

test('the money is correct after a purchase whose response does not contain it, or is replaced by a gateway error', async ({
  page,
  console,
}) => {
  await openStore(page, 'Crops');
  for (const [answer, message, left] of [
    [{ body: '{}' }, 'Bought: Tomato ×1', '494'],
    [{ status: 502, contentType: 'text/html', body: '<h1>Bad gateway</h1>' }, 'may have worked', '488'],
  ] as const) {
    const relay = async (route: Route): Promise<void> =>
      route.fulfill({ response: await route.fetch(), ...answer });
    await page.route(/\/buy\//, relay, { times: 1 });
    await openOffer(page, 'Tomato');
    await press(page, /Buy one/);
    await expect(page.locator('#smokey')).toContainText(message);
    await expect(money(page, 'bb')).toHaveText(left);
  }
  console.splice(0);
});

test('a membership opens plots immediately, and ends when it expires', async ({ page }) => {
  await play(page);
  const locked = page.locator('[id^="s_"] .locked');
  await expect(locked.first()).toBeVisible();
  const before = await locked.count();
  await page.locator('#freehold_farmHand').click();
  await press(page, /A week/);
  await press(page, 'OK');
  await expect(money(page, 'credits')).toHaveText('80');
  await expect.poll(() => locked.count()).toBeLessThan(before);
  await page.request.post('/local/clock', { data: { advance: 8 * 86_400_000 } });
  await page.reload();
  await expectFarm(page);
  await expect(locked).toHaveCount(before);
});

test('with a large font size, the word "membership" is not broken into two lines @phone', async ({
  page,
}) => {
  await play(page);
  await page.setViewportSize({ width: 320, height: 640 });
  await page.evaluate(() => {
    document.documentElement.style.fontSize = '150%';
  });
  await page.locator('#freehold_farmHand').click();
  const lines = await dialog(page)
    .locator('.name', { hasText: 'A week’s membership' })
    .evaluate(({ firstChild }) => {
      const word = document.createRange();
      if (firstChild) word.selectNodeContents(firstChild);
      word.setStart(word.startContainer, String(firstChild?.textContent).indexOf('membership'));
      return new Set([...word.getClientRects()].map(({ top }) => top)).size;
    });
  expect(lines).toBe(1);
});

test('if the page is reloaded during a purchase, all tabs soon show the remaining money @phone', async ({
  page,
  tab,
}) => {
  await play(tab);
  await openStore(page, 'Crops');
  await openOffer(page, 'Tomato');
  const sent: Route[] = [];
  await page.route('**/buy**', (route) => void sent.push(route));
  await dialog(page).locator('.way', { hasText: 'Buy 10' }).click();
  await expect.poll(() => sent.length).toBe(1);
  await page.reload();
  await expect(money(page)).toHaveText('500');
  // Only now does the request reach the server. Both tabs check 5 s and 30 s after the reload. On a busy machine, the
  // first check may come too early.
  await sent[0]?.fetch();
  await expect(money(page)).toHaveText('446', { timeout: 40_000 });
  await tab.bringToFront();
  await expect(money(tab)).toHaveText('446', { timeout: 40_000 });

  // The response to a tab that was closed is lost, too.
  await page.request.post('/local/fail', { data: { path: 'bbUnlock', status: 200, delay: 2000 } });
  const unlocked = tab.waitForRequest('**/bbUnlock**');
  await tab.locator('#s_3_0').tap();
  await press(tab, 'OK');
  await unlocked;
  await tab.close();
  await expect(money(page)).toHaveText('396');
});
