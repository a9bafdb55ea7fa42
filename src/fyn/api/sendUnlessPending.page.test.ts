import { expect, test, vi } from 'vitest';
import { setClock } from '../../core/clock.ts';
import { path } from '../../core/path.ts';
import { newWorld, requests } from '../../vod/testing.ts';
import { theUser } from '../../vod/users.ts';
import { createApi } from './fynAPI.ts';
import { PendingPurchases, RESPONSE_TIMEOUT, type RequestEnded, UNLOAD_DELAY } from './pendingPurchases.ts';
import { free } from './request.ts';
import { sendUnlessPending } from './sendUnlessPending.ts';

test('the same purchase is refused until the response has arrived, and other purchases are not', async () => {
  await newWorld('once');
  theUser.set({ userId: 'fern' });
  const asked = requests();
  const refused = vi.fn();
  /** Buys with a new client, as after a page reload. */
  const buy = async (count: number): Promise<unknown> => {
    const before = asked.length;
    refused.mockClear();
    createApi().doBuyItem(7, count, 'bb', () => {}, refused);
    await vi.waitUntil(() => asked.length > before || refused.mock.lastCall);
    return refused.mock.lastCall?.[0].stringKey ?? 'sent';
  };
  expect(await buy(1)).toBe('sent');
  expect(await buy(1)).toBe('bodyUnderWay');
  expect(await buy(2)).toBe('sent');
  asked[0]?.answer({});
  expect(await buy(1)).toBe('sent');
  // The tab that waits for the response is suspended, so nothing ends the purchase there.
  setClock(Date.now() + RESPONSE_TIMEOUT);
  expect(await buy(1)).toBe('sent');
});

test('a retry has the number of the lost purchase, until the player has read that it may have worked', async () => {
  await newWorld('retry');
  theUser.set({ userId: 'fern' });
  let number = 0;
  const buy = (): Promise<[number: string | undefined, end: RequestEnded]> =>
    new Promise((sent, refuse) =>
      sendUnlessPending(
        free.post(path`/fynapi/feed`, {}),
        () => ({ useq: String(++number) }),
        (headers, _isRetry, end) => sent([headers?.useq, end]),
        refuse,
      ),
    );
  const numbers: unknown[] = [];
  for (const status of [0, 500, 409, 200]) {
    const [useq, end] = await buy();
    numbers.push(useq);
    end(status === 200 ? undefined : { status, ...(!status && { unreachable: true }) });
    await new Promise((later) => setTimeout(later, UNLOAD_DELAY + 100));
  }
  expect(numbers).toEqual(['1', '1', '1', '2']);
});

test('after a reload during a purchase without a sequence number, the player is warned once, and not made to wait', async () => {
  await newWorld('reload');
  theUser.set({ userId: 'fern' });
  const cast = free.post(path`1/fishs/fern`, {});
  // The closed page has stored this, and its lock is gone.
  new PendingPurchases().add(JSON.stringify([cast.method, cast.url, cast.body]));
  const buy = (): Promise<unknown> =>
    new Promise((done) =>
      sendUnlessPending(
        cast,
        () => undefined,
        () => done('sent'),
        ({ stringKey }) => done(stringKey),
      ),
    );
  expect([await buy(), await buy()]).toEqual(['bodyMayHaveWorked', 'sent']);
});
