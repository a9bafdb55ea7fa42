import { expect, expectFarm, fail, play, test } from './game.ts';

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

test('a start speaks one language, and the one that the player has chosen elsewhere comes with the next', async ({
  page,
}) => {
  const spoken = new Set<string | null>();
  page.on('request', (request) => {
    const { pathname, searchParams } = new URL(request.url());
    if (pathname.startsWith('/fynapi/')) spoken.add(searchParams.get('lang'));
  });
  const headers = { 'api-key': 'fern' };
  const userId = await (await page.request.get('/1/names/Fern', { headers })).json();
  await page.request.post(`/1/profiles/${userId}/default`, { headers, data: { languageId: 'ar' } });
  for (const language of ['en', 'ar']) {
    // What the game still asks as it ends belongs to the start before.
    await page.goto('about:blank');
    spoken.clear();
    await play(page);
    await page.evaluate("location.hash = '#/store'");
    await expect(page.locator('.screen')).toBeVisible();
    await expect(page.locator('html')).toHaveAttribute('lang', language);
    expect([...spoken]).toEqual([language]);
  }
});

test('the language of a link is the player’s from then on', async ({ page }) => {
  await page.goto('/fyn5/?apiKey=fern&lang=es');
  await page.waitForURL(/\?(apiKey=fern)?$/);
  for (let visit = 0; visit < 3; visit++) {
    await expectFarm(page);
    await expect(page.locator('html')).toHaveAttribute('lang', 'es');
    await page.goto('/licences.txt');
    await page.goto('/fyn5/');
  }
});
