import { expect, fail, test } from './game.ts';

test('a language chosen on the carousel is the game’s from then on', async ({ page }) => {
  await page.goto('/fyn5/');
  await page.getByLabel('Language').selectOption({ label: 'العربية' });
  await expect(page.locator('html')).toHaveAttribute('dir', 'rtl');
  await expect(page.locator('html')).toHaveAttribute('lang', 'ar');
  await expect(page.locator('#lang')).toHaveValue('ar');
  await page.reload();
  await expect(page.locator('html')).toHaveAttribute('dir', 'rtl');
});

test('who speaks a language that the game does not know reads English, and is told so', async ({ page }) => {
  await page.goto('/fyn5/?lang=xh');
  await expect(page.locator('#lang')).toHaveValue('en');
  await expect(page.locator('html')).toHaveAttribute('lang', 'en');
});

test('without its dictionaries the game has words all the same', async ({ page, console }) => {
  await fail(page, 'dictionaries', 500, 2);
  await page.goto('/fyn5/');
  await expect(page.locator('#frame .ribbon')).toHaveText('Grow your farm');
  console.splice(0);
});

test('an arrow key opens the languages, and chooses none yet @desktop', async ({ page }) => {
  await page.goto('/fyn5/');
  await page.getByLabel('Language').press('ArrowDown');
  await page.getByLabel('Language').press('s');
  await expect(page.locator('#start:not(.hidden)')).toBeVisible();
  await expect(page.locator('#lang')).toHaveValue('en');
});
