import { beforeEach, expect, test, vi } from 'vitest';
import { http } from '../../vod/http.ts';
import { ask, newWorld } from '../../vod/testing.ts';
import { calls, createApi, type fynAPI } from './fynAPI.ts';
import type { GameError } from './records.ts';

let api: fynAPI;

beforeEach(async () => {
  vi.restoreAllMocks();
  await newWorld('api');
  http.apiKey = 'fern';
  api = createApi();
});

/** Every request as it left, with its numbers. */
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
const refuse = (status: number, body?: unknown, times = 1): Promise<unknown> =>
  ask('POST', '/local/fail', { path: '/fynapi/user', status, body, times });

test('the first call goes without a number, the next ones with the latest and its signature', async () => {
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
  [503, 1, { name: 'Maintenance' }, 1, { status: 503, name: 'Maintenance' }],
  [500, 1, '<html>', 1, { status: 500, code: -1 }],
])('an answer %i, %i times, with %o, takes %i requests', async (status, times, body, count, error) => {
  await own();
  await refuse(status, body, times);
  const requests = sent();
  const result = await own();
  expect(requests).toHaveLength(count);
  if (error) expect(result.error).toMatchObject(error);
  else expect(result.answer).toBeDefined();
});

test('however many calls find the session over, the player hears of it once', async () => {
  const signedOut = vi.spyOn(calls, 'onSignedOut');
  const called = vi.fn();
  http.apiKey = 'nobody';
  for (let i = 0; i < 5; i++) api.getSelfFarm(called, called);
  await vi.waitFor(() => expect(signedOut).toHaveBeenCalled());
  await outcome((...back) => api.getPending(...back));
  expect(signedOut).toHaveBeenCalledOnce();
  expect(called).not.toHaveBeenCalled();
});

test('an answer that is lost after the service has acted is a failure, and the act counts once', async () => {
  const { answer } = await own();
  const [userId] = Object.keys((answer as { Accounts: object }).Accounts);
  await ask('POST', '/local/fail', { path: 'farmNote', status: 0 });
  const lost = await outcome((...back) => api.postFarmNote(userId ?? '', 'Welcome!', ...back));
  expect(lost.error).toMatchObject({ status: 503 });
  expect(JSON.stringify((await own()).answer)).toContain('Welcome!');
});
