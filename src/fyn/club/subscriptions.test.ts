import { expect, test } from 'vitest';
import type { SubscriptionRecord } from '../api/endpoints/store.ts';
import { latest } from './subscriptions.ts';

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
])('of several subscriptions counts %s', (_, all, expected) => {
  expect(latest(all)?.id).toBe(expected);
});
