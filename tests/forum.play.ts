import type { Page } from '@playwright/test';
import { dialog, expect, expectFarm, fail, play, press, test } from './game.ts';

/** In a wide window, the list stays open next to the screen that it has opened. */
const open = async (page: Page, name: string | RegExp): Promise<void> =>
  page.locator('#main > .screen').last().getByRole('button', { name }).first().click();

test('players write in the forums, and a moderator can delete posts, lock threads and create polls', async ({
  page,
  other: moss,
  console,
}) => {
  // The game starts twice.
  test.slow();
  await page.request.post('/local/player', { data: { to: 'moss', isMod: true } });
  await play(page);
  await page.evaluate(() => {
    location.hash = '#/forum';
  });
  await open(page, 'Farming tips');
  await open(page, 'Create a thread');
  await dialog(page).getByPlaceholder('subject').fill('Which <b>crop</b>?');
  await dialog(page).locator('textarea').fill('Wheat, or @Moss?');
  await press(page, 'Create');
  const posts = page.locator('.post');
  await expect(posts).toContainText(['Wheat, or @Moss?']);
  await expect(page.locator('.pageHead')).toContainText('Which <b>crop</b>?');

  // The eleventh post starts a new page, where the moderator finds it.
  const thread = new URL(page.url()).hash;
  const id = thread.split('/').pop();
  for (let i = 2; i <= 10; i++) {
    const data = { text: `Answer ${i}` };
    await page.request.post(`/1/forums/posts/${id}`, { data, headers: { 'api-key': 'reed' } });
  }
  await open(page, 'Reply');
  await dialog(page).locator('textarea').fill('Thank you');
  // The response is lost, but the reply was posted: the player must not be led to send it twice.
  await fail(page, '/forums/posts/', 0);
  await press(page, 'post');
  await expect(posts).toContainText(['Thank you']);
  await expect(page.locator('.paging .selected')).toHaveText('2');
  await open(page, 'Reply');
  await expect(dialog(page).locator('textarea')).toHaveValue('');
  await page.keyboard.press('Escape');
  console.splice(0);

  await moss.goto(`/fyn5/?apiKey=moss${thread}`);
  await expectFarm(moss);
  await open(moss, 'Page 2');
  const last = moss.locator('.post', { hasText: 'Thank you' });
  await last.getByRole('button', { name: 'delete' }).click();
  await expect(dialog(moss).locator('blockquote')).toHaveText('Thank you');
  await press(moss, 'Ok');
  await expect(moss.locator('.post')).toHaveCount(10);
  await expect(moss.locator('.paging')).toBeHidden();

  // The text of a post is kept in case the thread is unlocked again.
  await moss.evaluate(() => {
    location.hash = '#/forum';
  });
  await open(moss, 'Farming tips');
  await open(moss, 'lock');
  await expect(moss.getByRole('button', { name: 'unlock' })).toBeVisible();
  await open(page, 'Reply');
  await dialog(page).locator('textarea').fill('Too late');
  await press(page, 'post');
  await expect(page.getByRole('alertdialog')).toContainText('locked');
  await page.getByRole('alertdialog').locator('.close, .exit, button').first().click();
  await expect(dialog(page).locator('textarea')).toHaveValue('Too late');

  // The browser logs the error response.
  console.splice(0);

  // Only moderators can create polls.
  await moss.evaluate(() => {
    location.hash = '#/forum';
  });
  await open(moss, 'What do you think?');
  await open(moss, 'Ask everybody');
  await dialog(moss).getByPlaceholder('question').fill('Hats for cows?');
  await dialog(moss).getByPlaceholder('option').first().fill('Yes');
  await dialog(moss).getByPlaceholder('option').nth(1).fill('Of course');
  await press(moss, 'Create');
  await expect(moss.locator('.pollOption')).toHaveCount(2);
  const poll = new URL(moss.url()).hash;
  await page.evaluate((hash) => {
    location.hash = hash;
  }, poll);
  await open(page, 'Vote');
  await expect(page.locator('.pollOption').first()).toContainText('100%');
});
