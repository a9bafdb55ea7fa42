import { setTimeout as pause } from 'node:timers/promises';
import { expect, type Locator, type Page } from '@playwright/test';
import { toolkitPage } from '../playwright.config.ts';
import { test as base } from './sharedPages.ts';

export { expect };

/** Runs each test in its own world, and fails it if the page logs anything to the console. */
export const test = base.extend<{ console: string[] }>({
  console: [
    async ({ page, baseURL }, use, { testId }) => {
      const lines: string[] = [];
      page.on('console', (message) => lines.push(message.text()));
      page.on('pageerror', (error) => lines.push(String(error)));
      await page.context().addCookies([{ name: 'world', value: testId, url: baseURL ?? '' }]);
      await page.request.post('/local/reset', { data: {} });
      await use(lines);
      expect(lines).toEqual([]);
    },
    { auto: true },
  ],
  /** The page of another player in the same world. */
  other: async ({ page, other, console: _world }, use) => {
    await other.context().addCookies(await page.context().cookies());
    await use(other);
  },
});

/** Makes the next requests fail if their path contains a certain text. */
export async function fail(page: Page, path: string, status: number, times = 1): Promise<void> {
  await page.request.post('/local/fail', { data: { path, status, times } });
}

/** Delays all further requests by some milliseconds, like a phone's connection. */
export async function addLatency(page: Page, least: number, most = least): Promise<void> {
  await page.route(/\/(fynapi|1|gc\/kp\/1)\//, async (route) => {
    await pause(least + Math.random() * (most - least));
    await route.continue();
  });
}

/** Waits until the player is signed in and the game is visible. */
export async function expectFarm(page: Page): Promise<void> {
  await page.waitForFunction(
    () => document.querySelector('#FYN')?.getClientRects().length && !document.querySelector('#loading'),
  );
}

/** Opens a player's farm and returns their user ID. */
export async function play(page: Page, name = 'fern'): Promise<string> {
  await page.goto(`/fyn5/?apiKey=${name}`);
  await expectFarm(page);
  return page.evaluate(() => JSON.parse(localStorage.user).userId);
}

export const money = (page: Page, kind: 'bb' | 'credits' | 'cropCoins' = 'bb'): Locator =>
  page.locator(`.moneyBox .${kind} span`);

export const menu = (page: Page, id: string): Promise<void> =>
  page.locator(`#menuBar [data-id="${id}"]`).click();

/** Returns the topmost dialog. */
export const dialog = (page: Page): Locator => page.getByRole('dialog').last();

/** Fast-forwards the page's clock, which the test has installed, until an element is visible. */
export const fastForwardTo = (element: Locator): Promise<void> =>
  expect(async () => {
    await element.page().clock.fastForward(2000);
    await expect(element).toBeVisible({ timeout: 500 });
  }).toPass();

/** Waits until new elements accept taps, which the game ignores for a moment. */
export const settled = (page: Page): Promise<void> =>
  page.evaluate(() => {
    const look = (done: () => void): unknown =>
      document.querySelector('.shield') ? setTimeout(look, 20, done) : done();
    return new Promise<void>(look);
  });

/** Presses a button of the topmost dialog. */
export async function press(page: Page, name: string | RegExp): Promise<void> {
  const button = dialog(page).getByRole('button', { name }).first();
  await button.waitFor();
  await settled(page);
  await button.click();
}

/** Sets up an agreement with which Fern's wallet can be refilled in one tap. */
export async function agreeToRefills(page: Page, userId: string): Promise<void> {
  const agreement = { headers: { 'api-key': 'fern' }, data: { max: 100 } };
  const agreed = await page.request.post(`/1/paypal/ec/reference/user/${userId}`, agreement);
  await page.request.post(`${(await agreed.json()).redirect}/approve`);
}

/** Returns the latest PIN that the game or the phone company has sent to the player. */
export async function lastPin(page: Page): Promise<string> {
  const letters: { text: string }[] = await (await page.request.get('/local/mails')).json();
  return /PIN.* is (\w+)/.exec(letters.at(-1)?.text ?? '')?.[1] ?? '';
}

/** Opens the game as a player who has already seen the carousel. */
export async function start(page: Page, address = '/fyn5/'): Promise<void> {
  // Any page of the same site can store this. `replace` removes that page from the history.
  await page.goto('/licences.txt');
  await page.evaluate((game) => {
    localStorage.static = '{"fyn5":{"landed":1}}';
    location.replace(game);
  }, address);
}

/** Signs up a new player and waits for the first hint on the farm. */
export async function signUp(page: Page): Promise<void> {
  await page.getByRole('button', { name: 'Sign up' }).click();
  await page.getByRole('button', { name: 'Email' }).click();
  await page.getByRole('textbox', { name: 'Email' }).fill('nina@farm.example');
  await page.getByRole('textbox', { name: 'Password' }).fill('melons');
  await page.getByRole('button', { name: 'Sign up' }).click();
  await expectFarm(page);
  await page.getByRole('button', { name: "Let's start!" }).click();
  await expect(page.getByText('This one is thirsty')).toBeVisible();
}

/** Opens a bare page of the toolkit. It does not reload when a developer saves a file in the meantime. */
export async function openToolkit(page: Page, name: string, query = ''): Promise<void> {
  await page.routeWebSocket('**', () => {});
  await page.goto(toolkitPage(name) + query);
}
