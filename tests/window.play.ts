/*
 * Checks which changes of the window's height reach the game. Both tests resize the page and read
 * `heights`, a list on the page's `window` object. As the list keeps earlier heights, it shows
 * ignored changes as well as accepted ones.
 */
import { expect, type Page } from '@playwright/test';
import { openToolkit } from './game.ts';
import { test } from './sharedPages.ts';

/** Returns the heights that the game was given: at the start, and after each change. */
const heights = (page: Page): Promise<number[]> =>
  page.evaluate(() => (window as typeof window & { heights: number[] }).heights);

test('the game is as high as the window, at the start and after each change', async ({ page }) => {
  await page.setViewportSize({ width: 390, height: 844 });
  await openToolkit(page, 'window');
  expect(await heights(page)).toEqual([844]);
  await page.setViewportSize({ width: 844, height: 390 });
  // Looks at the last entry alone, so further entries in between do not matter.
  await expect.poll(async () => (await heights(page)).at(-1)).toBe(390);
  await page.setViewportSize({ width: 844, height: 350 });
  await expect.poll(async () => (await heights(page)).at(-1)).toBe(350);
});

test('the on-screen keyboard does not resize the game until the phone is turned @phone', async ({ page }) => {
  await openToolkit(page, 'window');
  await page.getByRole('textbox').focus();
  await page.setViewportSize({ width: 390, height: 350 });
  // Polling could not prove that nothing happens: it would succeed at once, before a late resize
  // arrives.
  await page.waitForTimeout(200);
  expect(await heights(page)).toEqual([844]);
  await page.setViewportSize({ width: 844, height: 200 });
  // The width changes too, which marks a turn, so even 200 is accepted.
  await expect.poll(() => heights(page)).toEqual([844, 200]);
  await page.setViewportSize({ width: 844, height: 390 });
  await expect.poll(() => heights(page)).toEqual([844, 200, 390]);
  // No keyboard is that low: a toolbar of the browser has appeared.
  await page.setViewportSize({ width: 844, height: 350 });
  await expect.poll(() => heights(page)).toEqual([844, 200, 390, 350]);
});
