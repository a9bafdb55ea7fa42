import type { Locator, Page } from '@playwright/test';
import { dialog, expect, expectFarm, menu, play, press, test } from './game.ts';
import { tap } from './pointerInput.ts';

async function visit(page: Page, key: string, owner: string): Promise<void> {
  const found = await page.request.get(`/1/names/${owner}`);
  await page.goto(`/fyn5/?apiKey=${key}#/user/${await found.json()}`);
  await expectFarm(page);
  await expect(page.locator('.currentView')).toHaveText(owner);
}

test('strangers become friends when both send a request', async ({ page, other: moss }) => {
  // The game starts twice.
  test.slow();
  const id = async (name: string): Promise<string> => (await page.request.get(`/1/names/${name}`)).json();
  await page.request.delete(`/1/contacts/${await id('Fern')}/friends/${await id('Moss')}`, {
    headers: { 'api-key': 'fern' },
  });
  const question = (who: Page): Locator => who.getByRole('dialog', { name: 'to your friends?' });
  const add = async (who: Page): Promise<void> => {
    await who.locator('#s_1_0').click();
    await question(who).getByRole('button', { name: 'OK' }).click();
  };
  await visit(page, 'fern', 'Moss');
  await add(page);
  await expect(page.locator('#smokey')).toContainText('on its way');
  await visit(moss, 'moss', 'Fern');
  await expect(moss.locator('#menuBar [data-id=friends]')).toHaveClass(/new/);
  await add(moss);
  await expect(moss.locator('#smokey')).toContainText('You and Fern are friends now!');
  await expect(moss.locator('#menuBar [data-id=friends]')).not.toHaveClass(/new/);

  // The other player is notified on the screen where they are.
  await expect(page.locator('#feedsBtn')).toHaveClass(/new/);
  await page.locator('#s_1_0').click();
  await expect(page.getByRole('dialog', { name: 'plot' })).toBeVisible();
  await expect(question(page)).toHaveCount(0);
});

test('when friends part, both lists are updated, and they can become friends again', async ({
  page,
  other: moss,
}) => {
  // The game starts twice.
  test.slow();
  const friend = (who: Page, name: string): Locator =>
    who.locator('.friendList .playerRow', { hasText: name });
  const open = async (who: Page, key: string): Promise<void> => {
    await who.goto(`/fyn5/?apiKey=${key}#/friends`);
    await expect(friend(who, 'Reed')).toBeVisible();
  };
  await open(page, 'fern');
  await open(moss, 'moss');

  await friend(moss, 'Fern').click();
  await press(moss, 'More');
  await press(moss, 'Remove from friends');
  await press(moss, 'OK');
  await expect(friend(moss, 'Fern')).toHaveCount(0);
  await expect(friend(page, 'Moss')).toHaveCount(0);

  await moss.getByPlaceholder('Search for a farmer').fill('Fern');
  await moss.getByRole('button', { name: 'Search' }).click();
  await press(moss, 'Add friend');
  await page.getByRole('button', { name: '1 farmer would like' }).click();
  await press(page, 'Accept');
  await expect(dialog(page)).toHaveCount(0);
  await expect(friend(page, 'Moss')).toBeVisible();
  await moss.getByPlaceholder('Search for a farmer').fill('');
  await expect(friend(moss, 'Fern')).toBeVisible();
});

test('the on-screen keyboard does not resize the game, and the text field stays visible @phone', async ({
  page,
}) => {
  await page.setViewportSize({ width: 800, height: 1280 });
  await play(page);
  await menu(page, 'friends');
  const field = page.getByRole('textbox');
  await tap(field);
  // After the first letter, a button that clears the field appears next to it.
  await field.pressSequentially('mo');
  const before = await field.boundingBox();
  await page.setViewportSize({ width: 800, height: 760 });
  await field.pressSequentially('ss');
  expect(await field.boundingBox()).toEqual(before);
});
