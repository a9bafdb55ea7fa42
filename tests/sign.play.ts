import type { Page } from '@playwright/test';
import { expect, play, test } from './game.ts';

const write = async (page: Page, text: string): Promise<void> => {
  const dialog = page.getByRole('dialog').last();
  await dialog.locator('input').fill(text);
  await dialog.locator('input').press('Enter');
};

test('what a visitor writes arrives at once, and its answer stands on the farm of the visitor @phone', async ({
  page,
  other: visitor,
}) => {
  test.slow(); // Two players come into the game, one of them twice.
  const userId = await play(page);
  await page.locator('#farmSummary').click();
  await expect(page.getByText('Nobody has been here yet')).toBeVisible();

  await play(visitor, 'moss');
  await visitor.goto(`/fyn5/#/user/${userId}`);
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
});
