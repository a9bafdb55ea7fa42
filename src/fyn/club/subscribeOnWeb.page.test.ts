/*
 * Checks that subscribeOnWeb ends in exactly one outcome: the payment address, or the error for a
 * subscription that still runs. The API is mocked, so the answers arrive at once.
 */
import { expect, test, vi } from 'vitest';
import type { SubscriptionRecord } from '../api/endpoints/store.ts';
import { fyn } from '../fyn.ts';
import { subscribeOnWeb } from './subscribeOnWeb.ts';

const one = (status: string, nextBillAt: string): SubscriptionRecord => ({ id: status, status, nextBillAt });

test.each<[who: string, SubscriptionRecord[], end: string]>([
  ['has no subscription', [], '/pay'],
  ['has an active subscription', [one('ACTIVE', '2030-02-01')], 'errorIab409'],
  [
    'has an unpaid order and a later one that failed',
    [one('PENDING', '2030-01-01'), one('FAILED', '2030-02-01')],
    '/pay',
  ],
])('a player who %s can order a subscription, or sees why not', (_, subscriptions, end) => {
  // Index 3 is the success callback, after platform, group and target; startSubscription has it in
  // the same place.
  vi.spyOn(fyn.api, 'getSubscription').mockImplementation((...asked) =>
    asked[3]({ subscriptions, pricelist: [] }),
  );
  vi.spyOn(fyn.api, 'startSubscription').mockImplementation((...asked) => asked[3]({ redirect: '/pay' }));
  const onResult = vi.fn();
  const order = { group: 'vip' as const, description: '', return_url: '', cancel_url: '' };
  // Success and failure share one spy, so calling both would fail the test.
  subscribeOnWeb('month', order, onResult, ({ stringKey }) => onResult(stringKey));
  expect(onResult).toHaveBeenCalledExactlyOnceWith(expect.stringContaining(end));
});
