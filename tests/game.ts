import { test as base, expect, type Locator, type Page } from '@playwright/test';
import { toolkitPage } from '../playwright.config.ts';

export { expect };

interface World {
  /** What the page has written there: it has to stay empty. */
  console: string[];
  /** The browser of somebody else in the same world. */
  other: Page;
}

/** A page whose player lives in a world of their own. */
export const test = base.extend<World>({
  console: [
    async ({ page, baseURL }, use, { testId }) => {
      const lines: string[] = [];
      page.on('console', (message) => lines.push(message.text()));
      page.on('pageerror', (error) => lines.push(String(error)));
      await page.context().addCookies([{ name: 'world', value: testId, url: baseURL ?? '' }]);
      await page.request.post('/local/reset', { data: {} });
      await seenToday(page);
      await use(lines);
      expect(lines).toEqual([]);
    },
    { auto: true },
  ],
  other: async ({ page, browser, baseURL, console: _world }, use) => {
    const context = await browser.newContext({ baseURL });
    await context.addCookies(await page.context().cookies());
    const theirs = await context.newPage();
    await seenToday(theirs);
    await use(theirs);
    await context.close();
  },
});

/** The makers' other game has introduced itself: it would lie over the farm. */
export async function seenToday(page: Page): Promise<void> {
  await page.addInitScript(() => {
    if (location.protocol.startsWith('http')) localStorage.mewheistAd ??= '{"expiry":9000000000000}';
  });
}

/** Lets the next requests whose path contains a text fail. */
export async function fail(page: Page, path: string, status: number, times = 1): Promise<void> {
  await page.request.post('/local/fail', { data: { path, status, times } });
}

/** The game itself, once the player is in. */
export async function expectFarm(page: Page): Promise<void> {
  await expect(page.locator('#FYN')).toBeVisible();
  await expect(page.locator('#loading')).toHaveCount(0);
}

/** Lets a player come to their farm, and gives their id. */
export async function play(page: Page, name = 'fern'): Promise<string> {
  await page.goto(`/fyn5/?apiKey=${name}`);
  await expectFarm(page);
  return page.evaluate(() => JSON.parse(localStorage.user).userId);
}

export const money = (page: Page, kind: 'bb' | 'credits' | 'cropCoins' = 'bb'): Locator =>
  page.locator(`.moneyBox .${kind} span`);

export const menu = (page: Page, id: string): Promise<void> =>
  page.locator(`#menuBar [data-id="${id}"]`).click();

/** The dialog that lies over all others. */
export const dialog = (page: Page): Locator => page.getByRole('dialog').last();

/** Presses a button of the dialog on top. */
export const press = (page: Page, name: string | RegExp): Promise<void> =>
  dialog(page).getByRole('button', { name }).first().click();

/** Past the carousel. */
export async function start(page: Page, address = '/fyn5/'): Promise<void> {
  await page.goto(address);
  await page.locator('#start').click();
}

/** Opens a bare page of the toolkit. A file that a developer saves meanwhile does not load it anew. */
export async function openToolkit(page: Page, name: string, query = ''): Promise<void> {
  await page.routeWebSocket('**', () => {});
  await page.goto(toolkitPage(name) + query);
}
