/*
 * Pins down the rules for picking, pricing, cancelling and replacing subscriptions, using small
 * records and no server. The tables list the cases where status, payer, billing date or agreement
 * changes the answer.
 */
import { expect, test } from 'vitest';
import { theUser } from '../../vod/users.ts';
import type { SubscriptionRecord } from '../api/endpoints/store.ts';
import { canSubscribe, latest, mayCancel, pricesWith } from './subscriptions.ts';

const one = (id: string, status: string, nextBillAt?: string): SubscriptionRecord => ({
  id,
  status,
  nextBillAt,
});

test.each([
  ['undefined if there is none', [], undefined],
  ['the one that is billed last', [one('a', 'ACTIVE', '2026-01-05'), one('b', 'ACTIVE', '2026-03-05')], 'b'],
  [
    'one that continues rather than a cancelled one',
    [one('a', 'CANCELED', '2026-05-05'), one('b', 'PENDING')],
    'b',
  ],
  ['a cancelled one if there is no other', [one('a', 'CANCELED', '2026-05-05')], 'a'],
])('the relevant subscription is %s', (_, all, expected) => {
  expect(latest(all)?.id).toBe(expected);
});

// A price equal to an offered one adds nothing. Otherwise the billing period is derived from the
// amount: 200 is still monthly, as the limit itself is included, and 250 is yearly.
test('the price that a player still pays is listed, even if it can no longer be ordered', () => {
  const month = { id: 'month', price: 5, billPeriod: 'month' as const };
  const paid = (price: number): unknown[] =>
    pricesWith([month], { id: 'mine', price }).map((one) => [one.price, one.billPeriod, one.withdrawn]);
  expect(paid(5)).toEqual([[5, 'month', undefined]]);
  expect(paid(200)).toEqual([
    [5, 'month', undefined],
    [200, 'month', true],
  ]);
  expect(paid(250)).toContainEqual([250, 'year', true]);
});

// The two booleans are the results of mayCancel and canSubscribe. Both are false when the player
// can neither end the subscription nor order another, as with a pending one that already has an
// agreement.
test.each([
  ['is active', { status: 'ACTIVE', billingAgreementId: 'a' }, true, false],
  ['is active although a charge has failed', { status: 'ACTIVE', numRetries: 2 }, true, false],
  ['the player has not paid for yet', { status: 'PENDING' }, true, false],
  ['the payment provider is processing', { status: 'PENDING', billingAgreementId: 'a' }, false, false],
  ['another player pays for', { status: 'ACTIVE', payerId: 'moss' }, false, false],
  ['was cancelled', { status: 'CANCELED' }, false, true],
  ['has failed', { status: 'FAILED' }, false, true],
])('whether a subscription that %s can be cancelled or replaced', (_, record, ends, begins) => {
  // The record is spread last, so that a case can replace the payer; otherwise the current user
  // pays.
  const subscription = { id: 'mine', payerId: theUser.userId, ...record };
  expect([Boolean(mayCancel(subscription)), canSubscribe(subscription)]).toEqual([ends, begins]);
});
