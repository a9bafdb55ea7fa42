import type { Request } from '@playwright/test';
import { expect, play, test } from './game.ts';

const WITH_IDS = [
  'user/ID',
  'user/ID/ID',
  'blings/ID',
  'mail/ID',
  'forum/sid/ID',
  'forum/tid/ID/page/ID',
  'auctions/user/ID',
  'auctions/list/ID',
  'leaderboard/ID',
];
const WITHOUT_ID = ['blings', 'mail', 'forum', 'auctions', 'leaderboard', ''];

/** Milliseconds between two navigations. */
const PAUSE = 150;

const stored = (key: string): string | null => localStorage.getItem(key);

test('the page stores parameters of its address, removes them from it, and starts only once', async ({
  page,
}) => {
  const cases = [
    { asked: '?rdr_token=abc', left: '', key: 'rdr', value: 'abc' },
    {
      asked: '?lang=de&ak=k1&uid=u1#/mhmarathon',
      left: '#/mhmarathon',
      key: 'mhuser',
      value: '{"ak":"k1","userId":"u1"}',
    },
  ];
  for (const { asked, left, key, value } of cases) {
    await page.goto(`/fyn5/${asked}`);
    await page.locator('#start:not(.hidden)').waitFor();
    expect(page.url()).toMatch(new RegExp(`/fyn5/${left}$`));
    expect(await page.evaluate(stored, key)).toBe(value);
  }
  expect(await page.evaluate(stored, 'lang')).toBe('de');
});

test('the page redirects to its own path, and keeps the query and the hash', async ({ page }) => {
  await page.goto('/fyn5cap/?ak=k2#/news');
  await page.locator('#start:not(.hidden)').waitFor();
  expect(page.url()).toMatch(/\/fyn5\/\?ak=k2#\/news$/);
  // The page for a messenger app does not redirect.
  await page.goto('/fyn5/index-kik.html#/news');
  await page.waitForFunction('window.theGame');
  expect(page.url()).toContain('/fyn5/index-kik.html');
});

test('on the production host, the game redirects to HTTPS and exposes no debug objects @desktop', async ({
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

test('a confirmation link from an email is processed before the game starts, even if it was used before', async ({
  page,
  console,
}) => {
  const confirmed = page.waitForResponse('**/1/updates/a%2Fb*');
  await page.goto('/fyn5/?upin=a%2Fb');
  expect((await confirmed).status()).toBe(404);
  await page.waitForURL('/fyn5/');
  await expect(page.getByRole('alertdialog')).toContainText('This link has been used before');
  console.splice(0);
});

test('an ID in a link cannot send the player’s requests to other endpoints @desktop', async ({
  page,
  console,
}) => {
  const asked = new Set<string>();
  const open = new Set<Request>();
  let id = 'nobody';
  page.on('requestfinished', (request) => open.delete(request));
  page.on('requestfailed', (request) => open.delete(request));
  page.on('request', (request) => {
    const { origin, pathname } = new URL(request.url());
    // The game requests messages and news regularly, whichever screen is open.
    if (/^\/(1\/tubes|gc\/kp\/1\/feeds)\//.test(pathname)) return;
    // This includes scripts: a screen that is still loading has yet to send its own requests.
    open.add(request);
    if (origin !== new URL(page.url()).origin || !/^\/(1|2|gc\/kp\/1|fynapi)\//.test(pathname)) return;
    // The ID can be encoded in any way, but must stay a single segment of the path. An empty list is a comma.
    const isId = (piece: string): boolean =>
      /^([\da-f]{32}|\d+|)(,([\da-f]{32}|\d+))*,?$/.test(piece) || decode(piece).includes(decode(id) || '-');
    const pieces = pathname.split('/').map((piece, i) => (i > 2 && isId(piece) ? 'ID' : piece));
    asked.add(`${request.method()} ${pieces.join('/')}`);
  });
  /** Waits until all requests are complete. A response often triggers the next request. */
  const answered = async (): Promise<void> => {
    for (let quiet = 0; quiet < 3; quiet = open.size ? 0 : quiet + 1) {
      await page.waitForTimeout(PAUSE);
      // A busy page may not have processed the responses yet.
      await page.evaluate(() => new Promise<void>((done) => requestIdleCallback(() => done())));
    }
  };
  const visit = async (hostile: string, routes = WITH_IDS, pause = PAUSE): Promise<string[]> => {
    id = hostile;
    asked.clear();
    for (const route of routes) {
      await page.evaluate(
        (hash) => {
          location.hash = hash;
        },
        `#/${route.replaceAll('ID', hostile)}`,
      );
      await page.waitForTimeout(pause);
      if (pause > PAUSE) await answered();
    }
    await answered();
    return [...asked];
  };
  await play(page);
  // An address without its ID can open the same screen as the menu does.
  const usual = await visit('nobody', WITHOUT_ID, 600);
  // By now the code of the screens is loaded, so they send their requests immediately.
  const expected = [...usual, ...(await visit('nobody'))];
  expect(expected).toContainEqual(expect.stringContaining('/ID'));
  for (const hostile of [
    '..\\..\\fynapi\\1\\personalStore\\items?refresh=1&x=1',
    '..',
    '%2e%2e',
    '__proto__',
    '',
  ]) {
    const unexpected = (await visit(hostile)).filter((one) => !expected.includes(one));
    expect([hostile, unexpected]).toEqual([hostile, []]);
  }
  console.splice(0);
});

/** Decodes a segment of a path, however often it was encoded. */
function decode(piece: string): string {
  const decoded = decodeURIComponent(piece);
  return decoded === piece ? piece : decode(decoded);
}
