import { expect, test } from './game.ts';

test('a language chosen on the carousel is the game’s from then on', async ({ page }) => {
  await page.goto('/fyn5/');
  await page.getByLabel('Language').selectOption({ label: 'العربية' });
  await expect(page.locator('html')).toHaveAttribute('dir', 'rtl');
  await expect(page.locator('#lang')).toHaveValue('ar');
  await page.reload();
  await expect(page.locator('html')).toHaveAttribute('dir', 'rtl');
});
