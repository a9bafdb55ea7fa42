import { date } from '../../core/dates.ts';
import type { SubscriptionRecord } from '../api/endpoints/store.ts';

/** The subscription that counts: the one that is billed last, unless it has ended and another one goes on. */
export function latest(subscriptions: readonly SubscriptionRecord[] = []): SubscriptionRecord | undefined {
  const time = ({ nextBillAt }: SubscriptionRecord): number =>
    (nextBillAt && date(nextBillAt).getTime()) || 0;
  const sorted = subscriptions.toSorted((a, b) => time(b) - time(a));
  const [first] = sorted;
  if (first?.status !== 'CANCELED') return first;
  return sorted.find(({ status }) => status !== 'CANCELED') ?? first;
}
