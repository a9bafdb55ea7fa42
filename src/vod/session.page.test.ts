import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { GC } from '../core/gc.ts';
import type { ApiError } from '../core/http.ts';
import { type Path, path } from '../core/path.ts';
import { page as browser } from '../platform/address.ts';
import { readCookie, writeCookie } from '../platform/cookies.ts';
import type { KikPlatform } from '../platform/outside/kik.ts';
import { settings } from '../platform/settings.ts';
import { batchSaves, caches } from './cache.ts';
import { IMsgs, theIMsgs } from './caches/messages.ts';
import { theFriends } from './caches/people.ts';
import { HiddenChats, theLA } from './caches/playerData.ts';
import { http } from './http.ts';
import type { TubeMessage, UserRecord } from './records.ts';
import { StaticVars } from './staticVars.ts';
import { ask, newWorld, requests } from './testing.ts';
import { login } from './user/signIn.ts';
import { User } from './user/user.ts';
import { type AuthOptions, returnAddress, theUser, Users } from './users.ts';

const page = location.pathname;

beforeEach(async () => {
  await newWorld('session');
  http.apiKey = null;
  new User();
  theUser.init();
});
afterEach(() => {
  history.replaceState(null, '', page);
  GC.native.deviceId = undefined;
  window.kik = undefined;
  settings.redirectDomains = [];
  vi.restoreAllMocks();
});

interface Device {
  query?: string;
  cookie?: string;
  stored?: UserRecord;
  phone?: string;
  kik?: boolean;
  options?: AuthOptions;
}

const messenger: KikPlatform = {
  enabled: true,
  getUser: (found) => found({ username: 'ann', fullName: 'Ann' }),
  sign: (username, signed) => signed('signature', username, 'host'),
};

/** Opens the game on a device. Returns the signed-in player or the error, and the sign-in methods that were tried. */
async function open({ query = '', cookie, stored, phone, kik, options = {} }: Device) {
  history.replaceState(null, '', page + query);
  if (cookie) writeCookie('ZelvAPIKey', cookie, 1);
  if (stored) localStorage.setItem('user', JSON.stringify(stored));
  if (phone) GC.native.deviceId = (found) => found(phone);
  if (kik) window.kik = messenger;
  const tried: string[] = [];
  const request = vi.spyOn(http, 'request');
  const users = new Users(http).init();
  const outcome = await new Promise<string>((done) =>
    users.auth(
      options,
      (user) => done(user.email ?? 'nameless'),
      (error: ApiError) => done(String(error.status)),
    ),
  );
  for (const [, url, headers, body] of request.mock.calls) {
    tried.push(String(headers?.['api-key'] ?? (body ? Object.keys(body).join() : url)));
  }
  return { outcome, tried, users };
}

test.each<[string, Device, string, string[]]>([
  ['no known account', {}, '401', []],
  ['an API key in the URL', { query: '?apiKey=fern&x=1', cookie: 'moss' }, 'fern@farm.example', ['fern']],
  [
    'an invalid API key in the URL, then the cookie',
    { query: '?apiKey=bad', cookie: 'moss' },
    'moss@farm.example',
    ['bad', 'moss'],
  ],
  [
    'an invalid cookie, then the API key of the last visit',
    { cookie: 'bad', stored: { apiKey: 'reed' } },
    'reed@farm.example',
    ['bad', 'reed'],
  ],
  [
    'an API key that cannot be sent in a header, then the cookie',
    { query: '?apiKey=%00', cookie: 'moss' },
    'moss@farm.example',
    ['moss'],
  ],
  ['the device id', { cookie: 'bad', phone: 'phone-1' }, 'nameless', ['bad', 'deviceId']],
  ['a guest account', { options: { guest: true } }, 'nameless', ['deviceId']],
  ["the request's own headers", { options: { header: true } }, '401', ['/1/me?device=1']],
  ['an expired code', { query: '?icode=old' }, '401', ['/1/icodes/old']],
  [
    'an invalid pin as the last method',
    { query: '?icode=old&pin=bad', cookie: 'bad' },
    '401',
    ['bad', '/1/icodes/old', 'pin'],
  ],
  ['a sign-out in the URL', { query: '?signout', cookie: 'fern', stored: { apiKey: 'fern' } }, '401', []],
])('automatic sign-in with %s', async (_, device, outcome, tried) => {
  const opened = await open(device);
  expect(opened).toMatchObject({ outcome, tried });
});

test('each sign-in method is tried after the previous one has failed', async () => {
  await ask('POST', '/local/fail', { path: '/1/users/register', status: 500, times: 3 });
  const { outcome, tried } = await open({
    query: '?apiKey=address&icode=old&pin=bad',
    cookie: 'cookie',
    stored: { apiKey: 'visit' },
    phone: 'phone-1',
    options: { guest: true, header: true },
    kik: true,
  });
  expect(outcome).toBe('401');
  expect(tried).toEqual([
    'address',
    'cookie',
    'visit',
    'deviceId',
    'deviceId',
    'kikId,kik,display,host',
    '/1/me?device=1',
    '/1/icodes/old',
    'pin',
  ]);
});

test.each<[string, device: Device, failure: object, outcome: string, tried: string[]]>([
  [
    'for the API key in the URL',
    { query: '?apiKey=fern', cookie: 'moss', phone: 'phone-1' },
    {},
    '500',
    ['fern'],
  ],
  ['at both attempts', { cookie: 'fern', stored: { apiKey: 'fern' } }, { times: 2 }, '500', ['fern', 'fern']],
  [
    'at the first of two attempts',
    { cookie: 'fern', stored: { apiKey: 'fern' } },
    {},
    'fern@farm.example',
    ['fern', 'fern'],
  ],
  ['with a response without a user', { cookie: 'fern' }, { status: 200, body: {} }, '502', ['fern']],
  [
    'with a response without a device',
    { cookie: 'fern' },
    { status: 200, body: { user: { userId: 'f', email: 'f@x.example' }, device: null } },
    'f@x.example',
    ['fern'],
  ],
])('a known player stays known if the server fails: %s', async (_, device, failure, outcome, tried) => {
  await ask('POST', '/local/fail', { path: '/1/me', status: 500, ...failure });
  expect(await open(device)).toMatchObject({ outcome, tried });
  // The next attempt can use the same URL.
  expect(location.search).toBe(device.query ?? '');
});

test.each(['', {}])('a response without a user, such as %o, does not sign in', async (body) => {
  await ask('POST', '/local/fail', { path: '/1/users/login', status: 200, body });
  await expect(signIn('fern')).rejects.toBe(502);
  expect(User.instance.loggedIn()).toBe(false);
});

test('of two sign-ins at the same time, the one that is answered first counts', () => {
  const asked = requests();
  const refused = vi.fn();
  for (const pin of ['1', '2']) theUser.pin(pin, () => {}, refused);
  asked[1]?.answer({ userId: 'moss', apiKey: 'moss' });
  asked[0]?.answer({ userId: 'fern', apiKey: 'fern' });
  expect([theUser.userId, refused.mock.calls.length]).toEqual(['moss', 1]);
});

test('an expired code leads to the sign-in form with the reason, whatever status the server sends', async () => {
  const body = { msg: 'Too late' };
  await ask('POST', '/local/fail', { path: '/1/users/login', status: 410, body });
  const refused = await new Promise((done) => {
    history.replaceState(null, '', `${page}?pin=old`);
    theUser.auth({}, done, done);
  });
  expect(refused).toEqual({ status: 401, ...body });
});

test.each<[string, Device, login: object, search: string]>([
  ['the server accepts it', {}, { status: 200, body: { userId: 'f', apiKey: 'f' } }, '?x=1'],
  ['the server rejects it', {}, { status: 404 }, '?x=1'],
  ['the player is already signed in', { cookie: 'fern' }, {}, '?x=1'],
  ['the server does not respond, so that a reload can try again', {}, { status: 503 }, '?pin=new&x=1'],
])('the pin in the URL after the sign-in: %s', async (_, device, login, search) => {
  await ask('POST', '/local/fail', { path: '/1/users/login', ...login });
  await open({ ...device, query: '?pin=new&x=1' });
  expect(location.search).toBe(search);
});

test('a player who comes from another site of the operator is signed in and sent back there', async () => {
  settings.redirectDomains = ['.ours.com'];
  const go = vi.spyOn(browser, 'go').mockReturnValue();
  const from = encodeURIComponent('https://play.ours.com/?key={api}');
  history.replaceState(null, '', `${page}?apiKey=fern&from=${from}`);
  const started = vi.fn();
  theUser.auth({}, started, started);
  await vi.waitFor(() => expect(go).toHaveBeenCalledWith('https://play.ours.com/?key=fern'));
  expect(started).not.toHaveBeenCalled();
});

test('no other host ever gets the API key', () => {
  http.apiKey = 'fern';
  const fetched = vi.spyOn(window, 'fetch').mockResolvedValue(new Response('{}'));
  const sent = (url: string): boolean => {
    User.instance.get(
      url as Path,
      () => {},
      () => {},
    );
    return new Headers(fetched.mock.lastCall?.[1]?.headers).has('api-key');
  };
  expect(sent('/1/me')).toBe(true);
  for (const url of ['https://evil.example/1/me', '//evil.example/1/me', '/\\evil.example/1/me']) {
    expect([url, sent(url)]).toEqual([url, false]);
  }
});

test('the API key is removed from the address bar, and a sign-out deletes the record and the cookie', async () => {
  await open({ query: '?apiKey=fern&x=1' });
  expect(location.search).toBe('?x=1');
  expect(readCookie('ZelvAPIKey')).toBe('fern');
  const { users } = await open({ query: '?signout&x=1' });
  expect([readCookie('ZelvAPIKey'), localStorage.length, users.get()]).toEqual([undefined, 0, {}]);
  // A player who signs in now must stay signed in after a reload.
  expect(location.search).toBe('?x=1');
});

test('a stored API key is deleted if the server rejects it, and kept if it could not be checked', async () => {
  const stored = { apiKey: 'bad', email: 'old@farm.example' };
  await open({ stored });
  expect(JSON.parse(localStorage.getItem('user') ?? '')).toEqual({ email: 'old@farm.example' });
  await ask('POST', '/local/fail', { path: '/1/me', status: 503 });
  await open({ stored, phone: 'phone-1' });
  expect(JSON.parse(localStorage.getItem('user') ?? '')).toEqual(stored);
});

test('the API key is passed on only to the operator’s own sites, and only over a secure connection', () => {
  settings.redirectDomains = ['.ours.com'];
  const allowed = 'https://play.ours.com/in?key={api}';
  expect(returnAddress(encodeURIComponent(allowed), 'k&1')).toBe('https://play.ours.com/in?key=k%261');
  const hostile = [
    'https://evil.com/{api}',
    'https://evil\\.ours.com/{api}',
    'https://ours.com.evil.com/{api}',
    'https://notours.com/{api}',
    'https://play.ours.com@evil.com/{api}',
    'https://name:word@play.ours.com/{api}',
    'javascript://x.ours.com/%0aalert({api})',
    'http://play.ours.com/{api}',
    '//play.ours.com/{api}',
    '/{api}',
    'https://{api}.ours.com/',
  ];
  for (const address of hostile)
    expect([address, returnAddress(address, 'key')]).toEqual([address, undefined]);
});

const signIn = (name: string): Promise<UserRecord> =>
  new Promise((done, fail) => login(User.instance, `${name}@farm.example`, `farm${name}`, done, fail));

const letter = (userId: string): TubeMessage => ({
  msgId: userId,
  created: new Date(),
  userId,
  msg: { text: 'A secret' },
});

test('a second player on the device sees no data of the first one, even without a sign-out in between', async () => {
  await signIn('fern');
  theIMsgs.add('peer', letter('peer'));
  theFriends.set('someone', { _expire: 0, friends: ['x'] }).save();
  User.instance.isMod = true;
  // The first player's API key has expired, without a sign-out.
  theUser.set({ email: 'fern@farm.example' });
  await signIn('moss');
  expect(theIMsgs.count()).toBe(0);
  expect([theFriends.getFromCache('someone'), User.instance.isMod]).toEqual([null, false]);
  theIMsgs.add('peer', letter('peer'));
  await signIn('moss');
  expect(theIMsgs.count()).toBe(1);
});

test('signing out deletes the API key, the cookie and all private data', async () => {
  await signIn('fern');
  theIMsgs.add('peer', letter('peer'));
  theLA.add(5);
  User.instance.setUser(null);
  expect([http.apiKey, readCookie('ZelvAPIKey'), theUser.get().apiKey]).toEqual([null, undefined, undefined]);
  expect([theIMsgs.count(), theLA.la(), User.instance.loggedIn()]).toEqual([0, 0, false]);
  expect(theUser.get().email).toBe('fern@farm.example');
});

test('a tab with an older session does not sign out the player who signed in later in another tab', async () => {
  await signIn('fern');
  // Meanwhile, in another tab:
  localStorage.setItem('owner', '"moss"');
  localStorage.setItem('user', '{"userId":"moss"}');
  writeCookie('ZelvAPIKey', 'moss', 1);
  User.instance.renew({ apiKey: 'fern2' });
  // The storage belongs to another player, so this letter is not stored and must be sent again.
  theIMsgs.add('peer', letter('peer'));
  theLA.add(5);
  expect([theIMsgs.count(), theLA.la()]).toEqual([1, 0]);
  User.instance.setUser(null);
  expect([readCookie('ZelvAPIKey'), localStorage.getItem('user')]).toEqual(['moss', '{"userId":"moss"}']);
  await signIn('fern');
  expect(readCookie('ZelvAPIKey')).toBe(http.apiKey);
});

/** The caches of a second tab of the same browser, which shares the storage but not the memory. */
class Page {
  readonly letters = new IMsgs().init();
  readonly hidden = new HiddenChats().init();
  readonly settings = new StaticVars().init();

  constructor() {
    for (const cache of [this.letters, this.hidden, this.settings]) caches.delete(cache);
  }
}

test('two tabs of one player keep all letters, hidden chats and settings', async () => {
  await signIn('fern');
  const pages = [new Page(), new Page()] as const;
  for (let i = 0; i < 15; i++) {
    const { letters, hidden } = pages[i % 2 ? 1 : 0];
    letters.add('peer', { ...letter('peer'), msgId: `letter ${i}` });
    hidden.add(`chat ${i}`);
  }
  for (const [i, { settings }] of pages.entries()) {
    settings.set('fyn5', { ...readSettings(settings), [i ? 'snow' : 'timer']: 1 }).save();
  }
  pages[0].letters.pull('peer', { ...letter('peer'), msgId: 'letter 3' });
  pages[1].hidden.del('chat 4');
  pages[0].hidden.add('last');
  const later = new Page();
  expect(later.letters.count('peer')).toBe(14);
  expect(Object.keys(later.hidden.get())).toHaveLength(15);
  expect(readSettings(later.settings)).toEqual({ timer: 1, snow: 1 });
  // Letters read in one tab stay read when the other tab receives new ones.
  pages[0].letters.read('peer');
  pages[1].letters.add('peer', { ...letter('peer'), msgId: 'new' });
  expect(new Page().letters.count('peer')).toBe(1);
});

const readSettings = (settings: StaticVars): object => settings.getFromCache('fyn5') ?? {};

test('a tab with an outdated API key adopts the new one with its next request, and stays signed in', async () => {
  await signIn('fern');
  User.instance.renew({ apiKey: 'lapsed' });
  // Another tab has renewed the API key.
  localStorage.setItem('user', JSON.stringify({ ...theUser.get(), apiKey: 'fern' }));
  writeCookie('ZelvAPIKey', 'fern', 1);
  const asked = vi.spyOn(window, 'fetch');
  const [answered, refused] = [vi.fn(), vi.fn()];
  const { userId } = theUser;
  for (const url of [path`/1/wallets/${userId}`, path`/1/contacts/${userId}/ignores`])
    User.instance.get(url, answered, refused);
  await vi.waitFor(() => expect(answered).toHaveBeenCalledTimes(2));
  expect([http.apiKey, User.instance.loggedIn(), readCookie('ZelvAPIKey')]).toEqual(['fern', true, 'fern']);
  expect([refused.mock.calls.length, asked.mock.calls.length]).toEqual([0, 4]);
  // There is no newer API key, so the request fails.
  await ask('POST', '/local/fail', { path: '/1/wallets/', status: 401 });
  User.instance.get(path`/1/wallets/${theUser.userId}`, answered, refused);
  await vi.waitFor(() => expect(refused).toHaveBeenCalledWith(401, expect.anything(), expect.anything()));
});

test('a request of one player is never sent again with the API key of the next one', async () => {
  await signIn('fern');
  await ask('POST', '/local/fail', { path: '/1/userupdates/', status: 401, delay: 300 });
  const [answered, refused] = [vi.fn(), vi.fn()];
  User.instance.get(path`/1/userupdates/me`, answered, refused);
  await signIn('moss');
  await vi.waitFor(() => expect(answered.mock.calls.length + refused.mock.calls.length).toBe(1));
  expect(refused).toHaveBeenCalledWith(401, expect.anything(), expect.anything());
});

test('after a sign-out, another open tab cannot bring private data back', async () => {
  await signIn('fern');
  const other = new Page();
  other.letters.add('peer', letter('peer'));
  User.instance.setUser(null);
  other.letters.add('peer', letter('another'));
  expect(localStorage.getItem('imsgs')).toBe('{}');
  await signIn('fern');
  expect(theIMsgs.count()).toBe(0);
});

test('messages that the server never sends again are kept for their owner while another player is signed in', async () => {
  await signIn('fern');
  // This letter has just arrived and is not stored yet.
  batchSaves(() => theIMsgs.add('peer', letter('peer')));
  await signIn('moss');
  expect(theIMsgs.count()).toBe(0);
  theIMsgs.add('peer', { ...letter('peer'), msgId: 'for moss' });
  theIMsgs.add('peer', { ...letter('peer'), msgId: 'for moss, too' });
  await signIn('fern');
  await vi.waitFor(() => expect(theIMsgs.count()).toBe(1));
  await signIn('moss');
  await vi.waitFor(() => expect(theIMsgs.count()).toBe(2));
});

test('a damaged entry does not affect the others', async () => {
  await signIn('fern');
  localStorage.setItem('imsgs', JSON.stringify({ a: { msgs: [letter('a'), null, 7] }, b: 'no list', c: 3 }));
  theIMsgs.init();
  expect(theIMsgs.actives().map(({ targetId }) => targetId)).toEqual(['a']);
});

test('if the storage is full, the game still works, but new data are lost with the page', async () => {
  vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('full', 'QuotaExceededError');
  });
  await signIn('fern');
  theIMsgs.add('peer', letter('peer'));
  expect([User.instance.loggedIn(), theIMsgs.count()]).toEqual([true, 1]);
  // Letters that do not fit into the storage must be sent again. Once there is room, both letter and time are stored.
  theLA.add(5);
  expect(theLA.la()).toBe(0);
  vi.restoreAllMocks();
  theLA.add(6);
  expect([theLA.la(), new Page().letters.count()]).toEqual([6, 1]);
});
