import type { Page, WebSocketRoute } from '@playwright/test';
import { expect, play, test } from './game.ts';

/** Lets time pass in the derby, also for the page: its clock follows whatever the services say. */
async function pass(page: Page, seconds: number): Promise<void> {
  await page.request.post('/local/clock', { data: { advance: seconds * 1000 } });
  await page.request.post('/local/message', {
    data: { to: 'fern', message: { system: { flushQuestCache: 1 } } },
  });
}

/** Plays what there is energy for, and hits whoever is nearest. */
async function playCard(page: Page): Promise<void> {
  const card = page.locator('.card.able:not(.waiting)').first();
  if (!(await card.isVisible())) return;
  // It moves up and down with the waves, or may be gone with the round.
  await card.dispatchEvent('click');
  const boat = page.locator('.choosable').first();
  if (await boat.isVisible()) await boat.dispatchEvent('click');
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
  const card = page.locator('.card.able').first();
  const id = await card.getAttribute('id');
  await card.tap();
  if (await page.locator('.choosable').first().isVisible())
    await page.locator('.choosable').first().tap({ force: true });
  await expect(page.locator(`#${id}`)).toHaveCount(0);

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
  await page.locator('.final .leave').tap();
  await page.locator('.claimReward').tap();
  await expect(page.getByRole('dialog').last()).toBeVisible();
});
