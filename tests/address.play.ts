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

/** In milliseconds. */
const PAUSE = 150;

const stored = (key: string): string | null => localStorage.getItem(key);

test('the page keeps what its address brings, and starts once, without it', async ({ page }) => {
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

test('the page starts where it belongs, with all that its address says', async ({ page }) => {
  await page.goto('/fyn5cap/?ak=k2#/news');
  await page.locator('#start:not(.hidden)').waitFor();
  expect(page.url()).toMatch(/\/fyn5\/\?ak=k2#\/news$/);
  // A messenger has the same page, and stays on it.
  await page.goto('/fyn5/index-kik.html#/news');
  await page.waitForFunction('window.theGame');
  expect(page.url()).toContain('/fyn5/index-kik.html');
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

test('a link from a letter counts before the game starts, also when it has been used', async ({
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

test('no id in a link sends the player’s requests elsewhere @desktop', async ({ page, console }) => {
  const asked = new Set<string>();
  const open = new Set<Request>();
  let id = 'nobody';
  page.on('requestfinished', (request) => open.delete(request));
  page.on('requestfailed', (request) => open.delete(request));
  page.on('request', (request) => {
    const { origin, pathname } = new URL(request.url());
    // Messages and news are asked for now and then, whatever the player opens.
    if (/^\/(1\/tubes|gc\/kp\/1\/feeds)\//.test(pathname)) return;
    // A room that is still on its way has yet to ask.
    open.add(request);
    if (origin !== new URL(page.url()).origin || !/^\/(1|2|gc\/kp\/1|fynapi)\//.test(pathname)) return;
    // What stands for the id may be written in any way, but as one piece; an empty list is a comma.
    const isId = (piece: string): boolean =>
      /^([\da-f]{32}|\d+|)(,([\da-f]{32}|\d+))*,?$/.test(piece) || read(piece).includes(read(id) || '-');
    const pieces = pathname.split('/').map((piece, i) => (i > 2 && isId(piece) ? 'ID' : piece));
    asked.add(`${request.method()} ${pieces.join('/')}`);
  });
  /** An answer often leads to the next question. */
  const answered = async (): Promise<void> => {
    for (let quiet = 0; quiet < 3; quiet = open.size ? 0 : quiet + 1) {
      await page.waitForTimeout(PAUSE);
      // A busy page has yet to read them.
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
  // An address that lacks its id may open the screen as a menu does.
  const usual = await visit('nobody', WITHOUT_ID, 600);
  // The rooms are loaded by now, and ask at once.
  const meant = [...usual, ...(await visit('nobody'))];
  expect(meant).toContainEqual(expect.stringContaining('/ID'));
  for (const hostile of [
    '..\\..\\fynapi\\1\\personalStore\\items?refresh=1&x=1',
    '..',
    '%2e%2e',
    '__proto__',
    '',
  ]) {
    const strange = (await visit(hostile)).filter((one) => !meant.includes(one));
    expect([hostile, strange]).toEqual([hostile, []]);
  }
  console.splice(0);
});

/** A piece of an address, however often it has been escaped. */
function read(piece: string): string {
  const decoded = decodeURIComponent(piece);
  return decoded === piece ? piece : read(decoded);
}
