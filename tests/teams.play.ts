import type { Page } from '@playwright/test';
import { dialog, expect, menu, play, press, test } from './game.ts';
import { withPausedClock } from './pointerInput.ts';

const DAY = 86_400_000;
const WEDNESDAY = 3;

const tab = (page: Page, name: string): Promise<void> => page.getByRole('tab', { name }).click();

test('a player founds a team, a friend joins and chats, and a point of the team is spent only once', async ({
  page,
  other: moss,
}) => {
  // The game starts twice.
  test.slow();
  // There are no invitations around the start of a new week.
  const days = (WEDNESDAY - new Date().getUTCDay() + 7) % 7;
  await page.request.post('/local/clock', { data: { advance: days * DAY } });
  const mossId = await (await page.request.get('/1/names/Moss')).json();
  await page.request.delete(`/1/guilds/me/members/${mossId}`, { headers: { 'api-key': 'moss' } });

  await page.clock.install();
  await play(page);
  await menu(page, 'team');
  await page.getByRole('button', { name: 'Start a team' }).click();
  await dialog(page).getByRole('textbox').fill('Night Owls');
  await press(page, 'Start a team');
  await expect(page.locator('.teamHead')).toContainText('Night Owls');

  await tab(page, 'Members');
  const goals = page.getByRole('listitem').filter({ hasText: /\d billion/ });
  await expect(goals).toHaveText([/10 billion.*100\s+10/s, /25 billion.*250\s+5/s]);
  await page.getByRole('button', { name: 'Invite to my team' }).click();
  await dialog(page).getByRole('textbox').fill('Moss');
  await press(page, 'Invite to my team');
  await expect(page.locator('.panel2').last()).toContainText(/Pending\s*Moss/);

  await play(moss, 'moss');
  await menu(moss, 'team');
  await moss.getByRole('button', { name: 'Accept' }).click();
  await expect(page.locator('.panel2').first()).toContainText('Members: 2 of 10');
  await moss.locator('.teamChat').getByRole('textbox').fill('Hello owls!');
  await moss.locator('.teamChat').getByRole('textbox').press('Enter');
  await tab(page, 'Chat');
  await expect(page.locator('.teamChat')).toContainText('Hello owls!');
  await expect(page.getByRole('button', { name: 'Team settings' })).toContainText('Open to all');

  // The team gets enough points for two levels.
  await page.request.post('/local/player', { data: { to: 'fern', team: 20 } });
  await tab(page, 'Perks');
  await expect(page.locator('.teamList')).toContainText('Points to spend: 2');
  // On a slow machine, the second click would otherwise come too late for a double click.
  await withPausedClock(page, () => page.locator('.upgrade').first().dblclick({ delay: 150 }));
  await expect(page.locator('.teamList')).toContainText('Points to spend: 1');
  await tab(moss, 'Perks');
  await expect(moss.locator('.progressBar', { hasText: '1 of 10' })).toHaveCount(1);
  await expect(moss.locator('.upgrade')).toHaveCount(0);
});

test('a member catches a fish when the float appears, and the catch counts for the team', async ({
  page,
  console,
}) => {
  await play(page, 'moss');
  await page.evaluate(() => {
    location.hash = '#/fish';
  });
  const cast = async (): Promise<void> => {
    await page.locator('#buttonFish').click();
    await dialog(page).getByRole('button', { name: /Hay/ }).click();
    await expect(page.locator('.float')).toBeVisible();
    await page.locator('#pond').click();
  };
  await expect(page.locator('#buttonFish')).toHaveText('Fish (3)');
  await cast();
  await expect(dialog(page)).toContainText('You have caught');
  await expect(dialog(page)).toContainText('1 of 10');
  await press(page, 'OK');
  await expect(page.getByRole('button', { name: 'Fish (2)' })).toBeVisible();
  await expect(page.locator('.myCatches')).not.toContainText(/\b0 kg/);

  // In the meantime, the player uses up the free casts on another device, so the next one here costs money.
  const headers = { 'api-key': 'moss' };
  const moss = await (await page.request.get('/1/names/Moss')).json();
  const barn = await page.request.get(`/fynapi/1/user/${moss}/inventory`, { headers });
  const [stackId] = (await barn.json()).zedo.idList;
  for (let free = 2; free > 0; free--) {
    await page.request.post(`/1/fishs/${moss}`, { headers, data: { stackId, pay: 0 } });
  }
  await cast();
  await expect(page.locator('#buttonFish .money')).toBeVisible();
  // A player who cannot pay sees where to get credits.
  await page.request.post('/local/player', { data: { to: 'moss', fc: 0, points: 0 } });
  await cast();
  await expect(dialog(page)).toContainText('You need more credits');
  // The browser logs the error responses.
  console.splice(0);
});
