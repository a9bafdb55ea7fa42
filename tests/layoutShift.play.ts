import { setTimeout as pause } from 'node:timers/promises';
import type { Page } from '@playwright/test';
import { expect, play, test } from './game.ts';

/** Screens that send many requests, and the element that appears last on each. */
const SCREENS = {
  store: '.personalSales .storeButton',
  blings: '.progress .item',
  halloffame: '.board:last-child .playerRow',
  newsletter: '.week section:last-child .playerRow',
  teamfinder: '.found > li > .listRow',
  'leaderboard/5': '.ownRow > .playerRow',
  forum: '.topic:nth-child(4) .listRow',
  team: '.allGifts .open',
};

/** The dialogs that players open most: the screen, and the element to tap there. */
const DIALOGS = {
  'a ripe plot': ['', '#s_0_0'],
  'a growing plot': ['', '#s_0_4'],
  'the wallet': ['', '.moneyBox'],
  'news of friends': ['', '#feedsBtn'],
  'the card of a player': ['friends', '.friendList .player'],
} as const;

/** The responses for content above other elements. They arrive last. */
const ABOVE = /tInProgress|charity/;

/** Returns how much the layout has shifted since a point in time, as measured by the browser. */
const movedSince = (page: Page, begin: number): Promise<number> =>
  page.evaluate((since) => {
    let sum = 0;
    new PerformanceObserver((list) => {
      for (const entry of list.getEntries())
        if (entry.startTime >= since && 'value' in entry) sum += Number(entry.value);
    }).observe({ type: 'layout-shift', buffered: true });
    return new Promise<number>((done) => setTimeout(() => done(sum), 100));
  }, begin);

const openScreen = (page: Page, screen: string): Promise<number> =>
  page.evaluate((hash) => {
    location.hash = hash;
    return performance.now();
  }, `#/${screen}`);

/** Delays responses, so that some overtake others. Returns a function that waits until no more arrive. */
async function slowDown(page: Page): Promise<() => Promise<void>> {
  let answers = 0;
  let open = 0;
  let latest = 0;
  await page.route(/\/(fynapi|1)\/(?!tubes)/, async (route) => {
    open++;
    await pause(100 + 130 * (answers++ % 5) + (ABOVE.test(route.request().url()) ? 1000 : 0));
    await route.continue();
    open--;
    latest = Date.now();
  });
  return async () => {
    latest = Date.now();
    await expect.poll(() => !open && Date.now() - latest > 700).toBe(true);
  };
}

test('late data does not move the content of a screen', async ({ page }) => {
  // Moss has a team with a gift, friends and messages, so there is more data to wait for.
  await page.request.post('/local/life', { data: {} });
  await play(page, 'moss');
  await slowDown(page);
  for (const [screen, last] of Object.entries(SCREENS)) {
    const begin = await openScreen(page, screen);
    await expect(page.locator(last).first()).toBeVisible();
    expect.soft(await movedSince(page, begin), screen).toBeLessThan(0.03);
  }
});

test('late data does not move the content of a dialog', async ({ page }) => {
  await page.request.post('/local/life', { data: {} });
  await play(page);
  const waitForResponses = await slowDown(page);
  for (const [name, [screen, control]] of Object.entries(DIALOGS)) {
    await openScreen(page, screen);
    const place = page.locator(control).first();
    await place.waitFor();
    await waitForResponses();
    const begin = await page.evaluate(() => performance.now());
    await place.click();
    await waitForResponses();
    expect.soft(await movedSince(page, begin), name).toBeLessThan(0.015);
    await page.keyboard.press('Escape');
  }
});

test('the topics of the forums do not move when their threads are loaded @phone', async ({ page }) => {
  await play(page);
  await page.request.post('/local/fail', {
    data: { path: '/forums/subjects/', status: 200, times: 9, delay: 1000 },
  });
  await openScreen(page, 'forum');
  const top = async (): Promise<number> => (await page.locator('.topic').last().boundingBox())?.y ?? 0;
  const before = await top();
  await expect(page.locator('.topic .listRow')).toHaveCount(2);
  expect(Math.abs((await top()) - before)).toBeLessThan(2);
});
