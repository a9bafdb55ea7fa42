import { test as base, expect, type Page } from '@playwright/test';
import { toolkitPage } from '../playwright.config.ts';

export { expect };

/** A page whose player lives in a world of their own, and whose console has to stay empty. */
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
});

/** Lets the next requests whose path contains a text fail. */
export async function fail(page: Page, path: string, status: number, times = 1): Promise<void> {
  await page.request.post('/local/fail', { data: { path, status, times } });
}

/** The game itself, once the player is in. */
export async function expectFarm(page: Page): Promise<void> {
  await expect(page.locator('#FYN')).toBeVisible();
  await expect(page.locator('#loading')).toHaveCount(0);
}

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
