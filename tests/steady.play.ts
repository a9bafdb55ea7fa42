import { setTimeout as pause } from 'node:timers/promises';
import type { Page } from '@playwright/test';
import { expect, play, test } from './game.ts';

/** Rooms that ask for many things, and what comes last there. */
const ROOMS = {
  store: '.personalSales .storeButton',
  blings: '.progress .item',
  halloffame: '.board:last-child .playerRow',
  newsletter: '.week section:last-child .playerRow',
  teamfinder: '.found > li > .listRow',
  'leaderboard/5': '.ownRow > .playerRow',
  forum: '.topic:nth-child(4) .listRow',
  team: '.allGifts .open',
};

/** What stands above other things comes after them. */
const ABOVE = /tInProgress|charity/;

/** As the browser counts it: how far things have moved, by how much of the window they cover. */
const movedSince = (page: Page, begin: number): Promise<number> =>
  page.evaluate((since) => {
    let sum = 0;
    new PerformanceObserver((list) => {
      for (const entry of list.getEntries())
        if (entry.startTime >= since && 'value' in entry) sum += Number(entry.value);
    }).observe({ type: 'layout-shift', buffered: true });
    return new Promise<number>((done) => setTimeout(() => done(sum), 100));
  }, begin);

test('what comes late pushes nothing away under the finger', async ({ page }) => {
  // A team with a gift, friends, letters: whoever has more waits for more.
  await page.request.post('/local/life', { data: {} });
  await play(page, 'moss');
  let answers = 0;
  // Some overtake others.
  await page.route(/\/(fynapi|1)\//, async (route) => {
    await pause(100 + 130 * (answers++ % 5) + (ABOVE.test(route.request().url()) ? 1000 : 0));
    await route.continue();
  });
  for (const [room, last] of Object.entries(ROOMS)) {
    const begin = await page.evaluate((hash) => {
      location.hash = hash;
      return performance.now();
    }, `#/${room}`);
    await expect(page.locator(last).first()).toBeVisible();
    expect.soft(await movedSince(page, begin), room).toBeLessThan(0.03);
  }
});
