import type { Page } from '@playwright/test';
import { expect, expectFarm, test } from './game.ts';

const write = async (page: Page, text: string): Promise<void> => {
  const dialog = page.getByRole('dialog').last();
  await dialog.locator('input').fill(text);
  await dialog.locator('input').press('Enter');
};

test('what a visitor writes arrives at once, and its answer stands on the farm of the visitor @phone', async ({
  page,
  browser,
}) => {
  test.slow(); // Two players come into the game, one of them twice.
  await page.goto('/fyn5/?apiKey=fern');
  await expectFarm(page);
  const reply = await page.request.get('/1/me?device=1', { headers: { 'api-key': 'fern' } });
  const { user } = await reply.json();
  await page.locator('#farmSummary').click();
  await expect(page.getByText('Nobody has been here yet')).toBeVisible();

  const other = await browser.newContext({ storageState: await page.context().storageState() });
  const visitor = await other.newPage();
  await visitor.goto('/fyn5/?apiKey=moss');
  await expectFarm(visitor);
  await visitor.goto(`/fyn5/#/user/${user.userId}`);
  await visitor.locator('#farmSummary').click();
  await write(visitor, 'What a farm!');

  const comment = page.locator('.commentBox', { hasText: 'What a farm!' });
  await comment.locator('.userInput').click();
  await write(page, 'Come again!');
  await expect(page.locator('#smokey')).toContainText('Moss');
  await expect(page.locator('.commentBox')).toHaveCount(1);

  await visitor.goto('/fyn5/#/');
  await visitor.reload();
  await visitor.locator('#farmSummary').click();
  await expect(visitor.locator('.commentBox')).toContainText('Come again!');
  await other.close();
});
