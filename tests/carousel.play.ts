import { expect, expectFarm, fail, play, test } from './game.ts';

test('a language chosen on the carousel is kept', async ({ page }) => {
  await page.goto('/fyn5/');
  await page.getByLabel('Language').selectOption({ label: 'العربية' });
  await expect(page.locator('html')).toHaveAttribute('dir', 'rtl');
  await expect(page.locator('html')).toHaveAttribute('lang', 'ar');
  await expect(page.locator('#lang')).toHaveValue('ar');
  await page.reload();
  await expect(page.locator('html')).toHaveAttribute('dir', 'rtl');
});

test('if the game does not support a language, it uses English and shows this in the menu', async ({
  page,
}) => {
  await page.goto('/fyn5/?lang=xh');
  await expect(page.locator('#lang')).toHaveValue('en');
  await expect(page.locator('html')).toHaveAttribute('lang', 'en');
});

test('the game has texts even if its dictionaries cannot be loaded', async ({ page, console }) => {
  await fail(page, 'dictionaries', 500, 2);
  await page.goto('/fyn5/');
  await expect(page.locator('#frame .ribbon')).toHaveText('Grow your farm');
  console.splice(0);
});

test('an arrow key opens the menu of languages without choosing one @desktop', async ({ page }) => {
  await page.goto('/fyn5/');
  await page.getByLabel('Language').press('ArrowDown');
  await page.getByLabel('Language').press('s');
  await expect(page.locator('#start:not(.hidden)')).toBeVisible();
  await expect(page.locator('#lang')).toHaveValue('en');
});

test('each start uses a single language, and a language chosen on another device applies from the next start', async ({
  page,
}) => {
  const languages = new Set<string | null>();
  page.on('request', (request) => {
    const { pathname, searchParams } = new URL(request.url());
    if (pathname.startsWith('/fynapi/')) languages.add(searchParams.get('lang'));
  });
  const headers = { 'api-key': 'fern' };
  const userId = await (await page.request.get('/1/names/Fern', { headers })).json();
  await page.request.post(`/1/profiles/${userId}/default`, { headers, data: { languageId: 'ar' } });
  for (const language of ['en', 'ar']) {
    // Requests that the game sends while it closes belong to the previous start.
    await page.goto('about:blank');
    languages.clear();
    await play(page);
    await page.evaluate("location.hash = '#/store'");
    await expect(page.locator('.screen')).toBeVisible();
    await expect(page.locator('html')).toHaveAttribute('lang', language);
    expect([...languages]).toEqual([language]);
  }
});

test('the language in a link is kept', async ({ page }) => {
  await page.goto('/fyn5/?apiKey=fern&lang=es');
  await page.waitForURL(/\?(apiKey=fern)?$/);
  for (let visit = 0; visit < 3; visit++) {
    await expectFarm(page);
    await expect(page.locator('html')).toHaveAttribute('lang', 'es');
    await page.goto('/licences.txt');
    await page.goto('/fyn5/');
  }
});
