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
  ['none', [], undefined],
  ['the one billed last', [one('a', 'ACTIVE', '2026-01-05'), one('b', 'ACTIVE', '2026-03-05')], 'b'],
  ['one that goes on', [one('a', 'CANCELED', '2026-05-05'), one('b', 'PENDING')], 'b'],
  ['an ended one where there is no other', [one('a', 'CANCELED', '2026-05-05')], 'a'],
])('the relevant subscription is %s', (_, all, expected) => {
  expect(latest(all)?.id).toBe(expected);
});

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

test.each([
  ['runs', { status: 'ACTIVE', billingAgreementId: 'a' }, true, false],
  ['runs, though it could not be charged', { status: 'ACTIVE', numRetries: 2 }, true, false],
  ['waits for the player', { status: 'PENDING' }, true, false],
  ['waits for the payment service', { status: 'PENDING', billingAgreementId: 'a' }, false, false],
  ['is paid by somebody else', { status: 'ACTIVE', payerId: 'moss' }, false, false],
  ['has been ended', { status: 'CANCELED' }, false, true],
  ['has failed', { status: 'FAILED' }, false, true],
])('a subscription that %s', (_, record, ends, begins) => {
  const subscription = { id: 'mine', payerId: theUser.userId, ...record };
  expect([Boolean(mayCancel(subscription)), canSubscribe(subscription)]).toEqual([ends, begins]);
});
