import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { Method, Headers as Sent } from '../core/http.ts';
import type { Path } from '../core/path.ts';
import { VodHttp } from './http.ts';
import { ask, newWorld } from './testing.ts';

const BUSY = 'Server is currently busy. Please try again shortly.';
const UNREACHABLE = { status: 503, code: -1, msg: BUSY, detail: '', unreachable: true };
const JSON_TYPE = 'application/json; charset=UTF-8';
const FORM_TYPE = 'application/x-www-form-urlencoded';

beforeEach(() => newWorld('http'));
afterEach(() => vi.restoreAllMocks());

type Outcome = ['success' | 'fail', ...unknown[]];

function send(
  method: Method,
  url: string,
  body?: unknown,
  headers?: Sent,
  client = new VodHttp(),
): Promise<Outcome> {
  return new Promise((done) =>
    client.request(
      method,
      url as Path,
      headers,
      body,
      (data) => done(['success', data]),
      (status, error) => done(['fail', status, error]),
    ),
  );
}

test.each<[string, object, Outcome]>([
  ['accepted for later processing', { status: 202, body: { id: 1 } }, ['fail', 202, { id: 1 }]],
  ['refused with a reason', { status: 409, body: { msg: 'taken' } }, ['fail', 409, { msg: 'taken' }]],
  ['not found', { status: 404, body: { msg: 'gone' } }, ['fail', 404, { msg: 'gone' }]],
  ['not modified', { status: 304 }, ['fail', 304, {}]],
  ['lost twice', { status: 0, times: 2 }, ['fail', 503, UNREACHABLE]],
  ['empty', { status: 200, body: '' }, ['fail', 200, { status: 200, code: -1, msg: BUSY, detail: '' }]],
])('the outcome of a response that is %s', async (_, failure, outcome) => {
  await ask('POST', '/local/fail', { path: '/1/languages', ...failure });
  expect(await send('GET', '/1/languages')).toEqual(outcome);
});

test.each<[Method, string]>([
  ['GET', 'success'],
  ['POST', 'fail'],
])(
  'a %s whose connection fails once ends in %s: only read-only requests are sent again',
  async (method, end) => {
    await ask('POST', '/local/fail', { path: '/1/languages', status: 0 });
    expect((await send(method, '/1/languages'))[0]).toBe(end);
  },
);

test('an HTML page instead of data counts as a busy server', async () => {
  const [outcome, status, error] = await send('GET', '/no/such/page/at-all.json');
  expect([outcome, status]).toEqual(['fail', 503]);
  expect(error).toMatchObject({ status: 404, code: -1, msg: BUSY });
});

test('requests to the game’s own server carry the API key, and the caller’s headers stay unchanged', async () => {
  const client = new VodHttp();
  client.apiKey = 'fern';
  const headers: Sent = {};
  const who = async (more?: Sent): Promise<unknown> =>
    (await send('GET', '/1/me', undefined, more, client))[1];
  expect(await who(headers)).toMatchObject({ user: { email: 'fern@farm.example' } });
  expect(headers).toEqual({});
  client.apiKey = 'moss';
  expect(await who(headers)).toMatchObject({ user: { email: 'moss@farm.example' } });
  expect(await who({ 'api-key': 'reed' })).toMatchObject({ user: { email: 'reed@farm.example' } });
});

test('a prefetched response answers the next equal request of the same player', async () => {
  const client = new VodHttp();
  const fetched = vi.spyOn(window, 'fetch');
  await ask('POST', '/local/fail', { path: '/1/languages', status: 409, body: { msg: 'taken' } });
  fetched.mockClear();
  client.apiKey = 'fern';
  client.prefetch(() => {
    for (const url of ['/1/languages', '/1/me']) void send('GET', url, undefined, undefined, client);
  });
  expect(await send('GET', '/1/languages', undefined, undefined, client)).toEqual([
    'fail',
    409,
    { msg: 'taken' },
  ]);
  expect(fetched).toHaveBeenCalledTimes(2);
  expect((await send('GET', '/1/languages', undefined, undefined, client))[0]).toBe('success');
  client.apiKey = 'moss';
  expect((await send('GET', '/1/me', undefined, undefined, client))[1]).toMatchObject({
    user: { email: 'moss@farm.example' },
  });

  // After a change by the player, the prefetched response is outdated.
  client.prefetch(() => void send('GET', '/1/me', undefined, undefined, client));
  await send('POST', '/1/headers/moss', {}, undefined, client);
  fetched.mockClear();
  await send('GET', '/1/me', undefined, undefined, client);
  expect(fetched).toHaveBeenCalledOnce();
});

test('equal requests of the same moment share one response, and each caller gets its own copy', async () => {
  const client = new VodHttp();
  const fetched = vi.spyOn(window, 'fetch');
  const me = (): Promise<Outcome> => send('GET', '/1/me', undefined, { 'api-key': 'fern' }, client);
  const [first, second] = await Promise.all([me(), me()]);
  expect(fetched).toHaveBeenCalledOnce();
  expect(second).toEqual(first);
  expect(second[1]).not.toBe(first[1]);

  // A request that may change data ends the sharing, and so does the arrival of a response.
  await Promise.all([me(), send('POST', '/1/headers/moss', {}, undefined, client), me()]);
  expect(fetched).toHaveBeenCalledTimes(4);
  await me();
  expect(fetched).toHaveBeenCalledTimes(5);
});

test.each<[string, unknown, Sent | undefined, string | undefined, string | null]>([
  ['a record', {}, undefined, '{}', JSON_TYPE],
  ['an empty body', '', undefined, undefined, null],
  ['a form', 'a=1&b=2', { 'content-type': FORM_TYPE }, 'a=1&b=2', FORM_TYPE],
  ['a request that outlives the page', '"bye"', { sync: 1 }, '"bye"', JSON_TYPE],
])('%s is sent with the right body and headers', async (_, body, headers, sent, type) => {
  const fetched = vi.spyOn(window, 'fetch').mockResolvedValue(new Response());
  expect(await send('POST', '/1/a', body, headers)).toEqual(['success', undefined]);
  const request = fetched.mock.calls[0]?.[1];
  const travelled = new Headers(request?.headers);
  expect([request?.body, travelled.get('content-type')]).toEqual([sent, type]);
  expect([request?.keepalive, travelled.has('sync')]).toEqual([Boolean(headers?.sync), false]);
});

test('every request except those of the message channel times out after half a minute', async () => {
  const timeout = AbortSignal.timeout.bind(AbortSignal);
  vi.spyOn(AbortSignal, 'timeout').mockImplementation((ms) => timeout(ms / 300));
  const late = { status: 200, body: { news: 1 } };
  await ask('POST', '/local/fail', { path: '/1/languages', ...late, delay: 3000 });
  await ask('POST', '/local/fail', { path: '/1/tubes/', ...late, delay: 400 });
  const [slow, channel] = await Promise.all([send('GET', '/1/languages'), send('GET', '/1/tubes/any')]);
  expect(slow).toEqual(['fail', 503, UNREACHABLE]);
  expect(channel).toEqual(['success', { news: 1 }]);
});
