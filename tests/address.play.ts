import { expect, test } from './game.ts';

const stored = (key: string): string | null => localStorage.getItem(key);

test('the page keeps what its address brings, and starts again without it', async ({ page }) => {
  const cases = [
    { asked: '?rdr_token=abc', left: '?', key: 'rdr', value: 'abc' },
    {
      asked: '?lang=de&ak=k1&uid=u1#/mhmarathon',
      left: '?#/mhmarathon',
      key: 'mhuser',
      value: '{"ak":"k1","userId":"u1"}',
    },
  ];
  for (const { asked, left, key, value } of cases) {
    await page.goto(`/fyn5/${asked}`);
    await page.waitForURL(`/fyn5/${left}`);
    expect(await page.evaluate(stored, key)).toBe(value);
  }
  expect(await page.evaluate(stored, 'lang')).toBe('de');
});

test('the page starts where it belongs, with all that its address says', async ({ page }) => {
  await page.goto('/fyn5cap/?ak=k2#/news');
  await page.locator('#start:not(.hidden)').waitFor();
  expect(page.url()).toMatch(/\/fyn5\/\?ak=k2#\/news$/);
});

test("on the players' own host the game moves to HTTPS and keeps what it knows to itself @desktop", async ({
  page,
  baseURL,
}) => {
  await page.route(/^https?:\/\/farm\.example\//, async (route) => {
    const url = route
      .request()
      .url()
      .replace(/^https?:\/\/farm\.example/, String(baseURL));
    await route.fulfill({ response: await route.fetch({ url }) });
  });
  await page.goto('http://farm.example/fyn5/?a=1#/news', { waitUntil: 'commit' });
  await page.waitForURL('https://farm.example/fyn5/?a=1#/news', { waitUntil: 'commit' });
  await page.waitForFunction('window.theGame');
  expect(await page.evaluate('[production, typeof fyn]')).toEqual([true, 'undefined']);
  await page.goto('about:blank');
  await page.unrouteAll({ behavior: 'ignoreErrors' });
});

test('a link from a letter counts before the page starts again, also when it has been used', async ({
  page,
  console,
}) => {
  const confirmed = page.waitForResponse('**/1/updates/a%2Fb*');
  await page.goto('/fyn5/?upin=a%2Fb');
  expect((await confirmed).status()).toBe(404);
  await page.waitForURL('/fyn5/?');
  console.splice(0);
});
