/*
 * Lets two players meet on one farm, each in a page of their own, and checks what one of them sees
 * of the other's actions. The farmer enters first, because the visitor needs the user ID that
 * `play` returns to open the farm. Comments must arrive without a reload, while changes to the
 * plots show only after a refresh.
 */
import type { Page } from '@playwright/test';
import { expect, play, test } from './game.ts';
import { hold } from './hand.ts';

const write = async (page: Page, text: string): Promise<void> => {
  // Takes the last dialog in the document, in case another one is still open beneath it.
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
  // The answer must not appear as another comment on the farmer's own sign.
  await expect(page.locator('.commentBox')).toHaveCount(1);

  await visitor.goto('/fyn5/#/');
  // The address before differs only in its fragment, which does not load the document again. The
  // reload makes the visitor's game start anew.
  await visitor.reload();
  await visitor.locator('#farmSummary').click();
  await expect(visitor.locator('.commentBox')).toContainText('Come again!');
});

test('a visitor reads the note on the sign, and sees what its farmer has done after another look @phone', async ({
  page,
  other: visitor,
}) => {
  test.slow(); // Two players come into the game.
  const userId = await play(page);
  await page.locator('#farmSummary').click();
  await page.locator('#farmNoteEdit').click();
  await page.locator('.noteField').fill('Mind the geese!');
  // What is not saved yet waits while the player looks at something else.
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
  await expect(corn).toBeVisible();
  await hold(page.locator('#s_0_0'));
  // Waits until the harvest shows on the farmer's page. A visitor who refreshed earlier could
  // still get the old state of the plot.
  await expect(page.locator('#s_0_0 .status')).toHaveCount(0);
  await visitor.getByRole('button', { name: 'Refresh the farm' }).click();
  await expect(corn).toHaveCount(0);

  await visitor.goto('/fyn5/#/');
  await expect(visitor.locator('.signBubble')).toHaveCount(0);
});
