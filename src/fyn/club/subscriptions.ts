import { date } from '../../core/dates.ts';
import { string } from '../../core/strings.ts';
import { theUser } from '../../vod/users.ts';
import type { SubscriptionPrice, SubscriptionRecord } from '../api/endpoints/store.ts';
import { localTime } from '../ui/words/durations.ts';
import './texts.ts';

/**
 * Returns the relevant subscription: the one that is billed last. If that was cancelled and another one was not, the
 * other one counts.
 */
export function latest(subscriptions: readonly SubscriptionRecord[] = []): SubscriptionRecord | undefined {
  const time = ({ nextBillAt }: SubscriptionRecord): number =>
    (nextBillAt && date(nextBillAt).getTime()) || 0;
  const sorted = subscriptions.toSorted((a, b) => time(b) - time(a));
  const [first] = sorted;
  if (first?.status !== 'CANCELED') return first;
  return sorted.find(({ status }) => status !== 'CANCELED') ?? first;
}

/** Subscriptions with a higher price are billed yearly. */
const MOST_FOR_A_MONTH = 200;

/** A withdrawn price is only shown to players who still pay it, and cannot be ordered. */
export interface Price extends SubscriptionPrice {
  withdrawn?: true;
}

/** Returns the current prices, and the player's own price if it has been withdrawn. */
export function pricesWith(
  offered: readonly SubscriptionPrice[],
  { id, price }: Partial<SubscriptionRecord> = {},
): Price[] {
  if (!id || !price || offered.some((one) => one.price === price)) return [...offered];
  const billPeriod = price > MOST_FOR_A_MONTH ? 'year' : 'month';
  return [...offered, { id, price, billPeriod, withdrawn: true }];
}

/** Whether a new subscription can be ordered, because none is active or pending. */
export const canSubscribe = ({ status = '' }: Partial<SubscriptionRecord> = {}): boolean =>
  !['PENDING', 'ACTIVE'].includes(status);

/**
 * Whether a subscription can be cancelled. This includes unpaid orders, unless the payment provider is still processing
 * them.
 */
export const isCancellable = (subscription: SubscriptionRecord): boolean =>
  !canSubscribe(subscription) && !(subscription.status === 'PENDING' && subscription.billingAgreementId);

/** Only the player who pays for a subscription can cancel it. */
export const mayCancel = (subscription: SubscriptionRecord): boolean =>
  subscription.payerId === theUser.userId && isCancellable(subscription);

/** Returns the state of a subscription as a short text. */
export function statusOf(subscription: SubscriptionRecord): string {
  const { status, numRetries = 0, nextBillAt, platform = 'PayPal', billingAgreementId } = subscription;
  if (numRetries > 0 || status === 'FAILED') {
    return string('failedToChargePlatform', string(platform.includes('PayPal') ? 'PAYPAL' : 'ANDROID'));
  }
  if (status === 'PENDING') return string(billingAgreementId ? 'pendingWithAgreementId' : 'labelPending');
  if (!nextBillAt) return '';
  return string(status === 'CANCELED' ? 'subscriptionExpiresOn' : 'renewsOn', localTime(nextBillAt));
}
