import { dialog, expect, play, press, settled, test } from './game.ts';
import { tap } from './pointerInput.ts';

test('a tap on a player’s portrait opens their card, from which they can be blocked, unblocked and visited', async ({
  page,
}) => {
  await play(page);
  const moss: string = await (await page.request.get('/1/names/Moss')).json();
  const open = (address: string): Promise<void> =>
    page.evaluate((hash) => {
      location.hash = hash;
    }, address);
  const card = page.locator('#profileModal').getByRole('dialog', { name: 'Moss' });
  const openCard = async (): Promise<void> => {
    await tap(page.locator('#farmSummary'));
    await tap(dialog(page).locator('.player').first());
  };

  await open(`#/user/${moss}`);
  await openCard();
  await expect(card).toContainText('Early Birds');
  await press(page, 'More');
  await press(page, 'Block');
  await expect(page.locator('.currentView')).toHaveText('Blocked farmer');
  await openCard();
  await expect(card).toBeVisible();
  await press(page, 'More');
  await press(page, 'Unblock');
  await expect(page.locator('.currentView')).toHaveText('Moss');

  await open('#/leaderboard/5');
  // The player's own rank appears above the list and moves it down.
  await expect(page.locator('.ownRow .playerRow')).toBeVisible();
  const best = page.locator('.scrollBox .playerRow').first();
  await expect(best.locator('.display')).toHaveText(/\S/);
  // After a tap, the game ignores a second one at the same place for a moment. The best players have just moved there.
  await settled(page);
  const name = (await best.locator('.display').textContent()) ?? '';
  await tap(best.locator('.player'));
  await press(page, 'Visit');
  await expect(page.locator('.currentView')).toHaveText(name);
  await expect(page.getByRole('dialog')).toHaveCount(0);
});
