import type { Page } from '@playwright/test';
import { dialog, expect, expectFarm, menu, money, play, press, start, test } from './game.ts';
import { hold } from './pointerInput.ts';

/**
 * Cuts the connection for some milliseconds, immediately or after the server has processed a certain request. First
 * waits until there is a connection.
 */
async function cut({ request }: Page, path?: string, span = 4000): Promise<void> {
  const isUp = (): Promise<boolean> =>
    request.get('/1/languages').then(
      (answer) => answer.ok(),
      () => false,
    );
  await expect.poll(isUp).toBe(true);
  await request.post('/local/cut', { data: { path, for: span } });
}

const open = (page: Page, hash: string): Promise<void> =>
  page.evaluate((address) => {
    location.hash = address;
  }, hash);

test('the menu leads away from a slow screen that is covered @desktop', async ({ page }) => {
  await play(page);
  await page.request.post('/local/fail', { data: { path: '/2/calendar', status: 200, delay: 34_000 } });
  await open(page, '#/calendar');
  await expect(page.getByText('Loading...')).toBeVisible();
  // A click waits until nothing covers the button. The timeout ends before the calendar is there.
  await page.locator('#menuBar [data-id="zedo"]').click({ timeout: 5000 });
  await expect(page.locator('.currentView')).toHaveText('Barn');
});

test('changes that the server made before the connection broke are displayed soon after it is back', async ({
  page,
  console,
}) => {
  test.slow();
  const moss = await (await page.request.get('/1/names/Moss')).json();
  await play(page);
  await menu(page, 'team');
  const outside = page.getByText('You are not in a team yet').first();
  await expect(outside).toBeVisible();
  await page.getByRole('button', { name: 'Start a team' }).click();
  await dialog(page).getByRole('textbox').fill('Night Owls');
  await cut(page, '/1/guilds');
  await press(page, 'Start a team');
  const doubt = page.getByRole('alertdialog');
  await expect(doubt).toContainText('may have worked');
  await expect(outside).toBeHidden();
  await expect(page.locator('.teamHead')).toContainText('Night Owls');
  await expect(money(page, 'credits')).toHaveText('80');
  await doubt.getByRole('button').first().click();

  // Whether the team has received a chat message remains unknown. A private message also returns to its author, which
  // confirms it.
  const line = page.locator('.teamChat').getByRole('textbox');
  await line.fill('Hello owls!');
  await cut(page, '/msgs');
  await line.press('Enter');
  await expect(line).toHaveValue('Hello owls!');
  await expect(page.locator('.teamChat')).toContainText('may have read this');

  await open(page, `#/mail/${moss}`);
  await expect(page.locator('.chatView')).toContainText('Say hello to Moss');
  const letter = page.locator('.chatView').getByRole('textbox');
  await letter.fill('Hello Moss!');
  await cut(page, '/imsgs/');
  await letter.press('Enter');
  await expect(letter).toHaveValue('Hello Moss!');
  await expect(page.locator('.chatView')).toContainText('Hello Moss!');
  await expect(letter).toHaveValue('');

  await menu(page, 'store');
  await page.getByRole('tab', { name: 'Crops' }).click();
  await page.locator('.offers .storeButton', { hasText: 'Tomato' }).first().click();
  await cut(page, '/buy');
  await press(page, /Buy 10/);
  await expect(money(page)).toHaveText('446');
  // The console contains the simulated failures.
  console.splice(0);
});

test('a harvest whose response is lost stays pending until the connection is back @phone', async ({
  page,
  console,
}) => {
  await play(page);
  const plot = page.locator('#s_0_0');
  await cut(page, '/harvest', 60_000);
  await hold(plot);
  await expect(page.getByText('may have worked')).toBeVisible();
  await expect(plot.locator('.wait')).toBeVisible();
  await page.request.post('/local/cut', { data: { for: 0 } });
  await expect(plot).toHaveAccessibleName('Empty plot');
  await expect(plot.locator('.wait')).toHaveCount(0);
  console.splice(0);
});

test('a screen that is opened without a connection loads by itself later, with its names and pictures', async ({
  page,
  console,
}) => {
  await play(page);
  const rooms = {
    trans: '.emptyList',
    calendar: '.today',
    newsletter: '.podium',
    leaderboard: '.podium',
  };
  for (const [room, content] of Object.entries(rooms)) {
    await cut(page);
    await open(page, `#/${room}`);
    await expect(page.locator(content).first()).toBeVisible();
    await expect(page.getByRole('dialog')).toHaveCount(0);
  }
  await open(page, '#/leaderboard');
  await expect(page.getByText('Someone')).toHaveCount(0);
  await cut(page, undefined, 60_000);
  await menu(page, 'store');
  const picture = await page.evaluateHandle(() => {
    const image = new Image();
    image.src = '/favicon.ico?late';
    document.body.append(image);
    return image;
  });
  await expect.poll(() => picture.evaluate(({ complete }) => complete)).toBe(true);
  await page.request.post('/local/cut', { data: { for: 0 } });
  await expect(page.locator('.personalSales .storeButton').first()).toBeVisible();
  await expect.poll(() => picture.evaluate(({ naturalWidth }) => naturalWidth)).toBeGreaterThan(0);
  console.splice(0);
});

test('players see no error if the connection breaks for three seconds @phone', async ({
  page,
  context,
  console,
}) => {
  await play(page);
  const rooms = {
    friends: '.friendList .playerRow',
    blings: '.progress .item',
    teamfinder: '.found .listRow',
    forum: '.topic .listRow',
    auctions: '.auction',
    halloffame: '.board .playerRow',
  };
  for (const [room, content] of Object.entries(rooms)) {
    // The phone switches to another network.
    await cut(page, undefined, 50);
    await context.setOffline(true);
    await open(page, `#/${room}`);
    await page.waitForTimeout(3000);
    await expect(page.getByRole('dialog')).toHaveCount(0);
    await context.setOffline(false);
    await expect(page.locator(content).first(), room).toBeVisible();
    await expect(page.getByRole('dialog')).toHaveCount(0);
  }
  console.splice(0);
});

test('during a long failure of the connection, players stay in the game, and no names are missing afterwards', async ({
  page,
  console,
}) => {
  await play(page, 'moss');
  await cut(page, undefined, 60_000);
  await open(page, '#/mhmarathon');
  await expect(dialog(page)).toContainText('lost your internet connection');
  await press(page, 'Cancel');
  await menu(page, 'friends');
  // How much of the list appears without a connection depends on what was loaded before.
  await expect(page.locator('.friendList .onTheWay').or(dialog(page)).first()).toBeVisible();
  await page.request.post('/local/cut', { data: { for: 0 } });
  await expect(page.locator('.friendList .playerRow', { hasText: 'Fern' })).toBeVisible();
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await expect(page.getByText('Someone')).toHaveCount(0);
  console.splice(0);
});

test('signing in and choosing a name succeed even if the connection breaks meanwhile', async ({
  page,
  console,
}) => {
  await start(page);
  await page.getByRole('button', { name: 'Log in' }).click();
  await page.getByRole('button', { name: 'Email' }).click();
  await page.getByRole('textbox', { name: 'Email' }).fill('fern@farm.example');
  await page.getByRole('textbox', { name: 'Password' }).fill('farmfern');
  await cut(page, '/users/login', 2000);
  await page.getByRole('button', { name: 'Enter' }).click();
  await expectFarm(page);

  await open(page, '#/profiles');
  await page.getByRole('button', { name: 'Choose your name' }).click();
  await dialog(page).getByRole('textbox').fill('Fernando');
  await cut(page, 'PUT /fynapi/1/user/', 2000);
  await press(page, 'OK');
  await expect(page.locator('.nameField input')).toHaveValue('Fernando');
  await expect(money(page, 'credits')).toHaveText('90');
  console.splice(0);
});
