import { expect, menu, play, settled, test } from './game.ts';

/** The entries of the "More" menu, and the titles of the screens that they open. */
const PLACES: [entry: string, title: string][] = [
  ['Custom items', 'Choose an item'],
  ['Find a team', 'Find a team'],
  ['Online now', 'Online now'],
  ['Forums', 'Forums'],
  ['Leaderboards', 'Leaderboards'],
  ['Hall of fame', 'Hall of fame'],
  ['Auction house', 'Auction house'],
  ['Daily spin', 'DAILY REWARD'],
  ['Fishing derby', 'Fishing derby'],
  ['Workshop', 'Workshop'],
  ['Calendar', 'Calendar'],
  ['All about items', 'All about items'],
  ['Marathon', 'Marathon'],
  ['Trading post', 'Trading post'],
  ['Newsletter', 'Newsletter'],
  ['Settings', 'Settings'],
  ['Sign out', 'Sign out?'],
];

test('each entry of the "More" menu opens its screen', async ({ page }) => {
  // The test opens the menu once for each entry.
  test.slow();
  await play(page);
  const entries = page.locator('menu button');
  for (const [i, [, title]] of PLACES.entries()) {
    await menu(page, 'more');
    await expect(entries).toHaveText(PLACES.map(([entry]) => entry));
    await settled(page);
    await entries.nth(i).click();
    if (title === 'Marathon') {
      // The sister game asks the player to sign in, and the page stores the account.
      await page.getByRole('button', { name: 'Sign in' }).click();
      await page.waitForURL('/fyn5/#/mhmarathon');
    }
    await expect(page.getByRole('heading', { name: title, exact: true })).toBeVisible();
    await expect(entries).toHaveCount(0);
    if (await page.getByRole('dialog').count()) await page.keyboard.press('Escape');
    await expect(page.getByRole('dialog')).toHaveCount(0);
  }
});
