import { beforeEach, expect, test } from 'vitest';
import type { Headers, Method } from '../core/http.ts';
import { VodHttp } from './http.ts';
import { http, theCountries, theDisplays, theFriends, theIMsgs, theStats } from './instances.ts';
import { ask, newWorld } from './testing.ts';

const BUSY = 'Server is currently busy. Please try again shortly.';

beforeEach(() => newWorld('http'));

type Outcome = ['success' | 'fail', ...unknown[]];

function send(
  method: Method,
  url: string,
  body?: unknown,
  headers?: Headers,
  client = new VodHttp(),
): Promise<Outcome> {
  return new Promise((done) =>
    client.request(
      method,
      url,
      headers,
      body,
      (data) => done(['success', data]),
      (status, error) => done(['fail', status, error]),
    ),
  );
}

test.each<[string, object, Outcome]>([
  ['accepted for later', { status: 202, body: { id: 1 } }, ['fail', 202, { id: 1 }]],
  ['refused with a reason', { status: 409, body: { msg: 'taken' } }, ['fail', 409, { msg: 'taken' }]],
  ['no such thing', { status: 404, body: { msg: 'gone' } }, ['fail', 404, { msg: 'gone' }]],
  ['broken off', { status: 0 }, ['fail', 503, { status: 503, code: -1, msg: BUSY, detail: '' }]],
])('a reply that is %s', async (_, failure, outcome) => {
  await ask('POST', '/local/fail', { path: '/1/languages', ...failure });
  expect(await send('GET', '/1/languages')).toEqual(outcome);
});

test('a page in place of data counts as a busy server', async () => {
  const [outcome, status, error] = await send('GET', '/no/such/page/at-all.json');
  expect([outcome, status]).toEqual(['fail', 503]);
  expect(error).toMatchObject({ status: 404, code: -1, msg: BUSY });
});

test('the player’s key goes with requests to the game’s own server, and into no caller’s record', async () => {
  const client = new VodHttp();
  client.apiKey = 'fern';
  const headers: Headers = {};
  const who = async (more?: Headers): Promise<unknown> =>
    (await send('GET', '/1/me', undefined, more, client))[1];
  expect(await who(headers)).toMatchObject({ user: { email: 'fern@farm.example' } });
  expect(headers).toEqual({});
  client.apiKey = 'moss';
  expect(await who(headers)).toMatchObject({ user: { email: 'moss@farm.example' } });
  expect(await who({ 'api-key': 'reed' })).toMatchObject({ user: { email: 'reed@farm.example' } });
});

test('players are asked for in groups of twenty, and each gets a record', async () => {
  const requests: string[] = [];
  const { request } = http;
  http.request = (...args) => {
    requests.push(args[1]);
    return Reflect.apply(request, http, args);
  };
  const ids = Array.from({ length: 45 }, (_, i) => `player${i}`);
  const progress: [number, number][] = [];
  const found = await new Promise<Record<string, { display?: string }>>((done) =>
    theDisplays.onChunk((...counts) => progress.push(counts)).get(ids, done),
  );
  http.request = request;
  expect(requests.map((url) => url.split(',').length - 1)).toEqual([20, 20, 5]);
  expect(progress.at(-1)).toEqual([45, 45]);
  expect(Object.values(found).every(({ display }) => display === 'Someone')).toBe(true);
});

test('a cache takes up what it has stored, without what has gone stale or cannot be read', () => {
  const store = (value: unknown): void => localStorage.setItem('gamestats', JSON.stringify(value));
  store({ fresh: { win: 1, _expire: Date.now() + 1000 }, stale: { win: 2, _expire: 1 } });
  theStats.init();
  expect(Object.keys(theStats._storage)).toEqual(['fresh']);
  localStorage.setItem('gamestats', 'not JSON');
  theStats.init();
  expect(Object.keys(theStats._storage)).toEqual([]);
});

test('a friend list of an earlier version goes on', async () => {
  theFriends.set('me', ['a', 'b']);
  theFriends.delFriend('me', 'a');
  expect(await new Promise((done) => theFriends.get('me', done, done))).toEqual(['b']);
  expect(JSON.parse(localStorage.getItem('friends') ?? '').me).toMatchObject({ friends: ['b'] });
});

test('countries are found by name and by id, whatever the letters', async () => {
  const [name, id] = await Promise.all([
    new Promise((done) => theCountries.name('ch', done, done)),
    new Promise((done) => theCountries.id('SWITZERLAND', done, done)),
  ]);
  expect([name, id]).toEqual(['Switzerland', 'CH']);
});

test('a conversation keeps its last twenty messages, each once, for a week', () => {
  theIMsgs.reset();
  const day = 86_400_000;
  const add = (id: number, age = 0): void =>
    theIMsgs.add('peer', { msgId: `${id}`, created: new Date(Date.now() - age), msg: { text: `${id}` } });
  for (let i = 0; i < 25; i++) add(i);
  add(24);
  add(99, 8 * day);
  expect(theIMsgs.count('peer')).toBe(20);
  theIMsgs.read('peer');
  add(100);
  expect([theIMsgs.count('peer'), theIMsgs.actives()[0]?.last.msgId]).toEqual([1, '100']);

  const stored = JSON.parse(localStorage.getItem('imsgs') ?? '');
  for (const message of stored.peer.msgs) message.created = new Date(Date.now() - 8 * day);
  localStorage.setItem('imsgs', JSON.stringify(stored));
  theIMsgs.init();
  expect(theIMsgs._storage).toEqual({});
});
