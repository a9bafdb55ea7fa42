/*
 * Lets an owner and a visitor exchange comments and a note through the sign of a farm. Both pages
 * stay open side by side: one player writes, and the other's page is checked either as it stands
 * or after a refresh, depending on what the test is about. The visitor's steps need the id that
 * the owner's start returns.
 */
import type { Page } from '@playwright/test';
import { expect, play, test } from './game.ts';
import { hold } from './pointerInput.ts';

const write = async (page: Page, text: string): Promise<void> => {
  // Dialogs can lie on top of each other, and the one opened last receives the text.
  const dialog = page.getByRole('dialog').last();
  await dialog.locator('input').fill(text);
  await dialog.locator('input').press('Enter');
};

test('a visitor’s comment appears immediately, and the reply appears on the visitor’s farm @phone', async ({
  page,
  other: visitor,
}) => {
  test.slow(); // Two players start the game, one of them twice.
  const userId = await play(page);
  await page.locator('#farmSummary').click();
  await expect(page.getByText('There are no comments yet')).toBeVisible();

  await play(visitor, 'moss');
  await visitor.goto(`/fyn5/#/user/${userId}`);
  await visitor.locator('#farmSummary').click();
  await write(visitor, 'What a farm!');

  const comment = page.locator('.commentBox', { hasText: 'What a farm!' });
  await comment.locator('.userInput').click();
  await write(page, 'Come again!');
  await expect(page.locator('#smokey')).toContainText('Moss');
  // The reply adds no second comment here, since it belongs to the visitor's farm.
  await expect(page.locator('.commentBox')).toHaveCount(1);

  // The two addresses differ only in the hash, so this changes the screen without loading the
  // page. The reload then starts the game afresh.
  await visitor.goto('/fyn5/#/');
  await visitor.reload();
  await visitor.locator('#farmSummary').click();
  await expect(visitor.locator('.commentBox')).toContainText('Come again!');
});

test('a visitor sees the note on the farm, and the latest state of the plots after a refresh @phone', async ({
  page,
  other: visitor,
}) => {
  test.slow(); // Two players start the game.
  const userId = await play(page);
  await page.locator('#farmSummary').click();
  await page.locator('#farmNoteEdit').click();
  await page.locator('.noteField').fill('Mind the geese!');
  // A note that is not saved yet is kept while the player visits another screen.
  await page.goto('/fyn5/#/store');
  await page.goto('/fyn5/#/');
  await page.locator('#farmSummary').click();
  await page.locator('#farmNoteEdit').click();
  await expect(page.locator('.noteField')).toHaveValue('Mind the geese!');
  await page.getByRole('button', { name: 'Save' }).click();
  await expect(page.locator('.farmNote')).toContainText('Mind the geese!');
  await page.keyboard.press('Escape');

  await play(visitor, 'moss');
  await visitor.goto(`/fyn5/#/user/${userId}`);
  await expect(visitor.locator('.signBubble')).toContainText('Mind the geese!');
  const corn = visitor.locator('#s_0_0 .status');
  // The mark must be seen before the harvest, so that its absence at the end is a real change.
  await expect(corn).toBeVisible();
  await hold(page.locator('#s_0_0'));
  // Waits until the harvest has taken effect on the owner's page. A refresh pressed too early
  // could fetch the old state.
  await expect(page.locator('#s_0_0 .status')).toHaveCount(0);
  await visitor.getByRole('button', { name: 'Refresh the farm' }).click();
  await expect(corn).toHaveCount(0);

  await visitor.goto('/fyn5/#/');
  // The note belongs to the visited farm and must not follow the visitor home.
  await expect(visitor.locator('.signBubble')).toHaveCount(0);
});
