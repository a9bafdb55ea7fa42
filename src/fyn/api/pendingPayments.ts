import { now } from '../../core/clock.ts';
import { number, oneOf, record, text } from '../../vod/shapes.ts';
import { forThisPlayer } from '../../vod/users.ts';
import type { Milliseconds } from './records.ts';
import { SharedRecord } from './sharedRecord.ts';

/** Payment methods. Their properties are in `paymentMethods.ts`, which is loaded only when the player pays. */
const NAMES = ['refill', 'month', 'item', 'bill', 'pack', 'agreement', 'store'] as const;
export type PaymentMethod = (typeof NAMES)[number];

/** State of a payment that has started, shared by all tabs of this browser. */
export interface PendingPayment {
  method: PaymentMethod;
  /** When the player started it. */
  since: Milliseconds;
  /** Id of its transaction, if that is older than the order. */
  guid?: string;
  /** When the payment page opened. */
  pageOpenedAt?: Milliseconds;
  /** When the player came back from the phone's store. */
  returnedAt?: Milliseconds;
  /** When the player was told that they have paid. */
  confirmedAt?: Milliseconds;
  /** When the response was lost. The player knows that the payment may have gone through. */
  responseLostAt?: Milliseconds;
}

const shape = record<PendingPayment>(
  { method: oneOf(...NAMES), since: number },
  { guid: text, pageOpenedAt: number, returnedAt: number, confirmedAt: number, responseLostAt: number },
);

/** Payments that charge at once are stored apart from those that ask for confirmation on their own page. */
export const pendingPayments = (): Record<'charging' | 'asking', SharedRecord<PendingPayment>> => ({
  charging: new SharedRecord('payment/charging/', shape),
  asking: new SharedRecord('payment/asking/', shape),
});

/**
 * Runs the callback when the player can see the page: at once or, in a hidden tab, after their return. It does not run
 * if another player has signed in by then.
 */
export function runWhenVisible(callback: () => void): void {
  if (!document.hidden) return callback();
  const retry = forThisPlayer(() => runWhenVisible(callback));
  document.addEventListener('visibilitychange', retry, { once: true });
}

/** Milliseconds. Timestamps of the services are in whole seconds. */
const SECOND = 1000;

/**
 * Records that the player was told of a payment made at `paid`. A late message about an earlier payment does not end
 * the current one, and the transaction list takes precedence. Payments through the phone's own store are not in that
 * list, so the message ends them.
 *
 * Returns whether this message is the first confirmation of a payment that charges at once.
 */
export function recordPaidMessage(paid: Milliseconds): boolean {
  const charge = pendingPayments().charging.read();
  const isFirst = Boolean(charge && !charge.confirmedAt && paid >= charge.since - SECOND);
  for (const stored of Object.values(pendingPayments())) {
    const find = (): PendingPayment | undefined => {
      const payment = stored.read();
      return payment && paid >= payment.since - SECOND ? payment : undefined;
    };
    const confirm = (): void => {
      const payment = find();
      if (payment) stored.write({ ...payment, confirmedAt: now() });
    };
    if (find()?.method === 'store') stored.clear();
    else if (find()) runWhenVisible(confirm);
  }
  return isFirst;
}
