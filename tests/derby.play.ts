import type { Locator, Page, WebSocketRoute } from '@playwright/test';
import { expect, play, test } from './game.ts';

/** Lets time pass in the derby, also for the page: its clock follows whatever the services say. */
async function pass(page: Page, seconds: number): Promise<void> {
  await page.request.post('/local/clock', { data: { advance: seconds * 1000 } });
  await page.request.post('/local/message', {
    data: { to: 'fern', message: { system: { flushQuestCache: 1 } } },
  });
}

/** Taps until the place is gone: on a busy machine, the browser takes back a touch that nobody has heard in time. */
async function tapAway(place: Locator): Promise<void> {
  await expect(async () => {
    if (await place.isVisible()) await place.tap({ timeout: 2000 });
    await expect(place).toHaveCount(0, { timeout: 3000 });
  }).toPass({ timeout: 20_000 });
}

/** Plays what there is energy for, and hits whoever is nearest. */
async function playCard(page: Page): Promise<void> {
  for (const place of ['.card.able:not(.waiting)', '.choosable']) {
    const first = page.locator(place).first();
    // The round may be over by now.
    if (await first.isVisible()) await first.press('Enter', { timeout: 500 }).catch(() => {});
  }
}

test('a derby is fished to its end, also when the connection breaks @phone', async ({ page }) => {
  const lines: WebSocketRoute[] = [];
  await page.routeWebSocket(/\/derby\//, (line) => {
    line.connectToServer();
    lines.push(line);
  });
  await play(page);
  await page.evaluate(() => location.assign('#/derby'));
  await page.locator('.tier .play').first().tap();
  await page.locator('#derbyTickets .storeButton').first().tap();
  await expect(page.locator('.playerCount')).toContainText('1 of 3');
  await pass(page, 10);
  await expect(page.locator('#countDownString')).toContainText('Round 1');
  await pass(page, 9);

  const catches = page.locator('.me .catch');
  await expect(catches).toHaveText('0 kg');
  // One that needs no target, where there is one.
  const card = page.locator('.card.able', { hasText: /Fish|Shield/ }).first();
  const id = (await card.count()) && (await card.getAttribute('id'));
  if (id) await tapAway(page.locator(`#${id}`));

  await expect.poll(() => lines.length).toBe(1);
  await lines[0]?.close();
  await expect.poll(() => lines.length).toBe(2);
  await expect(page.locator('#derby.connecting')).toHaveCount(0);
  await expect(page.locator('.card')).toHaveCount(4);

  await expect(async () => {
    await playCard(page);
    await pass(page, 4);
    await expect(page.locator('.podium')).toBeVisible({ timeout: 200 });
  }).toPass({ intervals: [0], timeout: 40_000 });
  await tapAway(page.locator('.final .leave'));
  await expect(page.locator('.claimReward')).toBeVisible();
});
