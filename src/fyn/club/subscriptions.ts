import { date } from '../../core/dates.ts';
import { string } from '../../core/strings.ts';
import { theUser } from '../../vod/users.ts';
import type { SubscriptionPrice, SubscriptionRecord } from '../api/endpoints/store.ts';
import { localTime } from '../ui/words/durations.ts';
import './texts.ts';

/** The subscription that counts: the one that is billed last, unless it has ended and another one goes on. */
export function latest(subscriptions: readonly SubscriptionRecord[] = []): SubscriptionRecord | undefined {
  const time = ({ nextBillAt }: SubscriptionRecord): number =>
    (nextBillAt && date(nextBillAt).getTime()) || 0;
  const sorted = subscriptions.toSorted((a, b) => time(b) - time(a));
  const [first] = sorted;
  if (first?.status !== 'CANCELED') return first;
  return sorted.find(({ status }) => status !== 'CANCELED') ?? first;
}

/** A year costs more than this. */
const MOST_FOR_A_MONTH = 200;

/** One that is withdrawn is shown to who pays it, and cannot be ordered again. */
export interface Price extends SubscriptionPrice {
  withdrawn?: true;
}

/** The prices on offer, and the one that the player pays although it is offered no more. */
export function pricesWith(
  offered: readonly SubscriptionPrice[],
  { id, price }: Partial<SubscriptionRecord> = {},
): Price[] {
  if (!id || !price || offered.some((one) => one.price === price)) return [...offered];
  const billPeriod = price > MOST_FOR_A_MONTH ? 'year' : 'month';
  return [...offered, { id, price, billPeriod, withdrawn: true }];
}

/** Whether nothing runs or is about to, so that a new subscription can begin. */
export const canBegin = ({ status = '' }: Partial<SubscriptionRecord> = {}): boolean =>
  !['PENDING', 'ACTIVE'].includes(status);

/** What runs can be ended, and so can an order that was never paid, unless the payment service is still busy with it. */
export const canEnd = (subscription: SubscriptionRecord): boolean =>
  !canBegin(subscription) && !(subscription.status === 'PENDING' && subscription.billingAgreementId);

/** Only who pays for a membership may end it. */
export const mayEnd = (subscription: SubscriptionRecord): boolean =>
  subscription.payerId === theUser.userId && canEnd(subscription);

/** How a subscription stands, in a line. */
export function statusOf(subscription: SubscriptionRecord): string {
  const { status, numRetries = 0, nextBillAt, platform = 'PayPal', billingAgreementId } = subscription;
  if (numRetries > 0 || status === 'FAILED') {
    return string('failedToChargePlatform', string(platform.includes('PayPal') ? 'PAYPAL' : 'ANDROID'));
  }
  if (status === 'PENDING') return string(billingAgreementId ? 'pendingWithAgreementId' : 'labelPending');
  if (!nextBillAt) return '';
  return string(status === 'CANCELED' ? 'subscriptionExpiresOn' : 'renewsOn', localTime(nextBillAt));
}
