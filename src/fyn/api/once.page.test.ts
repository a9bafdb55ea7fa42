import { expect, test, vi } from 'vitest';
import { setClock } from '../../core/clock.ts';
import { newWorld, requests } from '../../vod/testing.ts';
import { theUser } from '../../vod/users.ts';
import { createApi } from './fynAPI.ts';
import { ANSWER } from './purchases.ts';

test('the same purchase with the money of the game waits for its answer, and no other does', async () => {
  await newWorld('once');
  theUser.set({ userId: 'fern' });
  const asked = requests();
  const refused = vi.fn();
  /** Each time as if the page were new. */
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
  // The phone has put the page to sleep that waits for the answer: nothing there ends any more.
  setClock(Date.now() + ANSWER);
  expect(await buy(1)).toBe('sent');
});
