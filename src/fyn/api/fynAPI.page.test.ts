import { beforeEach, expect, test, vi } from 'vitest';
import { setClock } from '../../core/clock.ts';
import { GC } from '../../core/gc.ts';
import { theIMsgs } from '../../vod/caches/messages.ts';
import { http } from '../../vod/http.ts';
import type { UserRecord } from '../../vod/records.ts';
import { ask, newWorld } from '../../vod/testing.ts';
import { User } from '../../vod/user/user.ts';
import { theUser } from '../../vod/users.ts';
import { createApi, type fynAPI } from './fynAPI.ts';
import type { ActionReply, GameError } from './records.ts';

let api: fynAPI;

beforeEach(async () => {
  vi.restoreAllMocks();
  GC.apple = 0;
  await newWorld('api');
  http.apiKey = 'fern';
  api = createApi();
});

/** Records all requests, with their sequence numbers. */
function sent(): { url: string; useq?: string; seq?: string }[] {
  const all: ReturnType<typeof sent> = [];
  const { request } = http;
  vi.spyOn(http, 'request').mockImplementation((method, url, headers, ...rest) => {
    all.push({ url, ...headers });
    return request.call(http, method, url, headers, ...rest);
  });
  return all;
}

type Outcome = { answer?: unknown; error?: GameError };
const outcome = (call: (success: (answer: unknown) => void, fail: (error: GameError) => void) => void) =>
  new Promise<Outcome>((done) =>
    call(
      (answer) => done({ answer }),
      (error) => done({ error }),
    ),
  );
const own = (): Promise<Outcome> => outcome((...back) => api.getSelfFarm(...back));
const signIn = (): Promise<{ userId: string }> =>
  new Promise((done, refuse) => theUser.me('fern', ({ userId = '' }) => done({ userId }), refuse));
const refuse = (status: number, body?: unknown, times = 1): Promise<unknown> =>
  ask('POST', '/local/fail', { path: '/fynapi/user', status, body, times });

test('the first call sends no sequence number, later ones send the latest number and its signature', async () => {
  const requests = sent();
  await own();
  const twenty = Array.from({ length: 20 }, (_, i) =>
    outcome((...back) => api.getPlot('x', `${i}_0`, 'sector', ...back)),
  );
  await Promise.all(twenty);
  expect((await own()).answer).toMatchObject({ Accounts: {} });
  expect(requests[0]).not.toHaveProperty('useq');
  expect(requests).toHaveLength(22);
  for (const { useq, seq } of requests.slice(1))
    expect([Number(useq), seq?.length]).toEqual([expect.any(Number), 344]);
  expect(Number(requests[21]?.useq)).toBeGreaterThan(Number(requests[1]?.useq));
});

test.each<
  [status: number, times: number, body: object | string, requests: number, error: object | undefined]
>([
  [409, 1, {}, 2, undefined],
  [409, 2, {}, 2, { status: 409 }],
  [409, 1, { name: 'Outstanding' }, 1, { status: 409, name: 'Outstanding' }],
  [202, 1, { redirect: '/pay' }, 1, { status: 202, redirect: '/pay' }],
  [503, 1, { name: 'Maintenance', data: null }, 1, { status: 503, name: 'Maintenance' }],
  [500, 1, '<html>', 1, { status: 500, code: -1 }],
])('status %i, %i times, with body %o, takes %i requests', async (status, times, body, count, error) => {
  await own();
  await refuse(status, body, times);
  const requests = sent();
  const result = await own();
  expect(requests).toHaveLength(count);
  if (error) expect(result.error).toMatchObject(error);
  else expect(result.answer).toBeDefined();
  expect(Object.values(result.error ?? {})).not.toContain(null);
});

test('an expired session is reported once, however many calls fail', async () => {
  const signedOut = vi.spyOn(api, 'onSignedOut');
  const called = vi.fn();
  http.apiKey = 'nobody';
  for (let i = 0; i < 5; i++) api.getSelfFarm(called, called);
  await vi.waitFor(() => expect(signedOut).toHaveBeenCalled());
  await outcome((...back) => api.getPending(...back));
  expect(signedOut).toHaveBeenCalledOnce();
  expect(called).not.toHaveBeenCalled();
});

test('a response that is lost after the change is a failure, and the change is applied once', async () => {
  const { answer } = await own();
  const [userId] = Object.keys((answer as { Accounts: object }).Accounts);
  await ask('POST', '/local/fail', { path: 'farmNote', status: 0 });
  const lost = await outcome((...back) => api.postFarmNote(userId ?? '', 'Welcome!', ...back));
  expect(lost.error).toMatchObject({ status: 503 });
  expect(JSON.stringify((await own()).answer)).toContain('Welcome!');
});

test.each([
  ['', [], { comments: [], count: 0 }],
  ['{}', [], { comments: [], count: 0 }],
  ['null', [], { comments: [], count: 0 }],
  ['{"comments":{},"count":null}', [], { comments: [], count: 0 }],
  ['[]', [], { comments: [], count: 0 }],
  ['[null]', [], { comments: [], count: 0 }],
])('for the response %s, callers still get their lists', async (body, list, page) => {
  await ask('POST', '/local/fail', { path: '/fynapi', status: 200, body, times: 3 });
  expect(await outcome((...back) => api.getLandBuyList('0_0', ...back))).toEqual({ answer: list });
  expect(await outcome((...back) => api.getComments('x', {}, ...back))).toEqual({ answer: page });
  expect((await outcome((...back) => api.doPet('x', '0_0', 'sector', ...back))).answer).toBeDefined();
});

test('news is accepted with or without a wrapping object, and comments are sorted latest first', async () => {
  const news = [{ created: 1, msg: { feedType: 'broadcast' } }];
  for (const body of [news, { feeds: news }]) {
    await ask('POST', '/local/fail', { path: 'feeds', status: 200, body });
    expect(await outcome((...back) => api.getFeeds('x', 0, ...back))).toEqual({ answer: news });
  }
  const comment = (timestamp: number) => ({ _id: 'c', userId: 'moss', msg: 'Lovely!', timestamp });
  const comments = [3, 9, 5].map(comment);
  await ask('POST', '/local/fail', { path: 'comments', status: 200, body: { comments, count: 3 } });
  const { answer } = await outcome((...back) => api.getComments('x', {}, ...back));
  expect(answer).toEqual({ comments: [9, 5, 3].map(comment), count: 3 });
});

test('changing a payment agreement does not send the API key of the player', async () => {
  await own();
  const fetched = vi.spyOn(window, 'fetch');
  await outcome((...back) => api.patchPreApproval('x', ...back));
  expect(fetched.mock.lastCall?.[1]?.headers).toEqual({});
});

test('if a list is not found, the result is an empty list', async () => {
  await ask('POST', '/local/fail', { path: 'tradingpost', status: 404, body: { name: 'NotFound' } });
  expect(await outcome((...back) => api.getTrades(...back))).toEqual({ answer: [] });
});

test.each([0, 1] as const)(
  'retrying after a lost response does not repeat the change unless the player insists (Apple device: %s)',
  async (apple) => {
    GC.apple = apple;
    const { userId } = await signIn();
    const comment = (): Promise<Outcome> => outcome((...back) => api.postComment(userId, 'Lovely!', ...back));
    const count = async (): Promise<unknown> =>
      (await outcome((...back) => api.getComments(userId, {}, ...back))).answer;
    await own();
    await ask('POST', '/local/fail', { path: 'comments', status: 0 });
    expect((await comment()).error).toMatchObject({ unreachable: true });
    // The sequence numbers of later responses must not replace that of the lost request.
    for (let i = 0; i < 2; i++) await own();
    expect((await comment()).error).toMatchObject({ status: 409, stringKey: 'bodyMayHaveWorked' });
    expect(await count()).toMatchObject({ count: 1 });
    expect((await comment()).answer).toBeDefined();
    expect(await count()).toMatchObject({ count: 2 });
  },
);

test.each([
  { once: false, forgotten: false },
  { once: true, forgotten: false },
  { once: true, forgotten: true },
])(
  'three quick changes are applied once each, even if the browser repeats one, with sequence numbers %o',
  async ({ once, forgotten }) => {
    const { userId } = await signIn();
    const renumber = (): Promise<unknown> => ask('POST', '/local/numbers', { to: 'fern', once });
    await renumber();
    for (let i = 0; i < 3; i++) await own();
    if (forgotten) await renumber();
    await ask('POST', '/local/fail', { path: 'comments', status: 0, silent: true });
    const changes = ['One', 'Two', 'Three'].map((text) =>
      outcome((...back) => api.postComment(userId, text, ...back)),
    );
    const failed = (await Promise.all(changes)).flatMap(({ error }) => error ?? []);
    expect(failed).toMatchObject([{ stringKey: 'bodyMayHaveWorked' }]);
    const { answer } = await outcome((...back) => api.getComments(userId, {}, ...back));
    expect(answer).toMatchObject({ count: 3 });
  },
);

test('a change is applied once, even if both its response and the check that follows are lost', async () => {
  const { userId } = await signIn();
  await own();
  for (const path of ['comments', 'session/client'])
    await ask('POST', '/local/fail', { path, status: 0, silent: true });
  const { error } = await outcome((...back) => api.postComment(userId, 'Lovely!', ...back));
  expect(error).toMatchObject({ stringKey: 'bodyMayHaveWorked' });
  const { answer } = await outcome((...back) => api.getComments(userId, {}, ...back));
  expect(answer).toMatchObject({ count: 1 });
});

test('a payment that the service refuses with 409 is not sent again', async () => {
  const { userId } = await signIn();
  await own();
  const requests = sent();
  for (const path of ['/fynapi/1/paypal/', 'session/client'])
    await ask('POST', '/local/fail', { path, status: 409, body: { name: 'Sequence' }, times: 3 });
  const order = { pk: 'PPAP_4_99_USD', token: 'agreement' };
  expect((await outcome((...back) => api.payNow(userId, order, ...back))).error).toBeDefined();
  expect(requests.filter(({ url }) => url.startsWith('/fynapi/1/paypal/'))).toHaveLength(1);
});

const SERVER_ERROR = { status: 500, name: 'Error' };
test.each<[string, { isSent?: false; error?: object; wait?: number; isRestarted?: true }, made: number]>([
  ['has not reached the service', { isSent: false }, 1],
  ['is complete', {}, 0],
  ['took longer than the timeout', { wait: 31_000 }, 0],
  ['is complete despite a server error', { error: SERVER_ERROR }, 0],
  ['is complete on a service that has restarted', { error: SERVER_ERROR, isRestarted: true }, 0],
])(
  'after a page reload, a purchase that %s is not made twice by mistake',
  async (_, { isSent = true, error, wait = 0, isRestarted }, made) => {
    const { userId } = await signIn();
    const money = async (): Promise<number> =>
      ((await own()).answer as ActionReply).Accounts?.[userId]?.credits ?? Number.NaN;
    const buy = (): Promise<Outcome> => outcome((...back) => api.doBuyItem(101, 1, 'bb', ...back));
    const start = await money();
    await buy();
    const price = start - (await money());
    const { fetch } = window;
    vi.spyOn(window, 'fetch').mockImplementationOnce(async (...request) => {
      if (isSent) await fetch(...request);
      if (!error) throw new TypeError('Failed to fetch');
      return Response.json(error, { status: 500 });
    });
    expect((await buy()).error).toMatchObject(error ?? { unreachable: true });
    const before = await money();
    if (isRestarted) await ask('POST', '/local/numbers', { to: 'fern' });
    // The new page has a new client, and knows the new balance.
    api = createApi();
    await own();
    // Each response sets the clock again.
    setClock(Date.now() + wait);
    const retry = await buy();
    expect(retry).toMatchObject(made ? { answer: {} } : { error: { stringKey: 'bodyMayHaveWorked' } });
    expect(before - (await money())).toBe(made * price);
  },
);

test('a purchase that is sent as a GET request is made once if the player retries it', async () => {
  await signIn();
  await own();
  await ask('POST', '/local/fail', { path: 'workshop/spin', status: 0 });
  const turn = (): Promise<Outcome> =>
    outcome((...back) => api.doWorkshopSpin({ type: 'coin', payType: 'vc', bet: 1 }, ...back));
  expect((await turn()).error).toMatchObject({ unreachable: true });
  expect((await turn()).error).toMatchObject({ stringKey: 'bodyMayHaveWorked' });
});

test.each<[string, path: string, buy: (userId: string) => Promise<Outcome>]>([
  [
    'a cast, whose retry the service does not recognize,',
    '/1/fishs/',
    (userId) => outcome((...back) => api.castLine(userId, { baitId: 1, stackId: '1', pay: 0 }, ...back)),
  ],
  ['a purchase', '/1/shop/', () => outcome((...back) => api.doBuyItem(101, 1, 'bb', ...back))],
  [
    'an upgrade, whose retry would buy the next one,',
    '/zedo/upgrade',
    () => outcome((...back) => api.doInventoryUpgrade('zedo', { payType: 'vc', size: 10 }, ...back)),
  ],
])('after a server error, the player learns that %s may have worked', async (_, failing, buy) => {
  const { userId } = await signIn();
  await ask('POST', '/local/fail', { path: failing, status: 500 });
  expect((await buy(userId)).error).toMatchObject({ stringKey: 'bodyMayHaveWorked', unreachable: true });
});

/** Gives Fern an agreement for refills. Returns functions that refill her wallet and count the charges. */
async function refills() {
  const { userId } = await signIn();
  new User().initUser(theUser.get());
  const agreement = `/1/paypal/ec/reference/user/${userId}`;
  const { redirect } = await ask<{ redirect: string }>('POST', agreement, { max: 100 }, 'fern');
  await fetch(`${redirect}/approve`, { method: 'POST' });
  await own();
  const order = { pk: 'PPAP_4_99_USD', token: 'agreement' };
  return {
    refill: () => outcome((...back) => api.payNow(userId, order, ...back)),
    charges: async () => (await ask<unknown[]>('GET', `/1/transactions/${userId}`, undefined, 'fern')).length,
  };
}

test('a payment is charged once, even if its response and all checks that follow are lost', async () => {
  const { refill, charges } = await refills();
  for (const path of ['/fynapi/1/paypal/', 'session/client', '/1/transactions/'])
    await ask('POST', '/local/fail', { path, status: 0, silent: true, times: 2 });
  // The check of the transaction list can take longer than its timeout. Then the player reads that they may have paid.
  const mayHavePaid = { error: expect.objectContaining({ stringKey: 'msgMayHavePaid' }) };
  expect([{ answer: {} }, mayHavePaid]).toContainEqual(await refill());
  await ask('POST', '/local/fail', { path: '/1/transactions/', status: 0, silent: true });
  expect(await charges()).toBe(1);
});

test('after a payment that was lost and not charged, the player can pay again within 20 s', async () => {
  const { refill, charges } = await refills();
  await ask('POST', '/local/fail', { path: '/fynapi/1/paypal/', status: 504, body: '<html>' });
  expect((await refill()).error).toMatchObject({ stringKey: 'msgMayHavePaid' });
  expect(await charges()).toBe(0);
  await ask('POST', '/local/clock', { advance: 19_000 });
  await own();
  expect(await refill()).toEqual({ answer: {} });
  expect(await charges()).toBe(1);
});

test('the email address of another account is reported as refused, not as a lost response', async () => {
  await signIn();
  await own();
  const { error } = await outcome((...back) => api.setEmail('moss@farm.example', ...back));
  expect(error).toMatchObject({ status: 409 });
  expect(error).not.toHaveProperty('unreachable');
});

test('some responses are converted for their callers, and invalid requests are not sent', async () => {
  const { userId } = await signIn();
  const moss = await ask<{ user: UserRecord }>('GET', '/1/me?device=1', undefined, 'moss');
  const { userId: friend = '' } = moss.user;
  const letter = await outcome((...back) => api.postChatMsg(friend, 'Hi', ...back));
  expect(letter.answer).toMatchObject({ _read: 1, created: expect.any(Date), msg: { text: 'Hi' } });
  expect(theIMsgs.actives()).toMatchObject([{ targetId: friend, new: 0 }]);

  const score = (board: number): Promise<Outcome> =>
    outcome((...back) => api.getMyScore(board, userId, ...back));
  expect((await score(1)).answer).toEqual({ u: userId, s: 300, r: 3 });
  expect((await score(99)).answer).toEqual({ u: userId, s: 0, r: 0 });
  const places = await outcome((...back) => api.getScores(1, [friend], ...back));
  expect(places.answer).toEqual({ [friend]: { u: friend, s: 1200, r: expect.any(Number) } });

  const requests = sent();
  const nobody = await outcome((...back) => api.invite(userId, 'email', [], ...back));
  expect(nobody.error).toMatchObject({ status: 400, msg: 'Missing list of inivitees' });
  api.dump(userId, 'nothing', {});
  const nothing = await outcome((...back) => api.doBuyItem('', 1, 'vc', ...back));
  expect(nothing.error).toMatchObject({ status: 404 });
  expect(requests).toEqual([]);
});
