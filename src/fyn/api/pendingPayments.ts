import { now } from '../../core/clock.ts';
import { number, oneOf, record, text } from '../../vod/shapes.ts';
import type { Milliseconds } from './records.ts';
import { SharedRecord } from './sharedRecord.ts';

/** Payment methods. Their properties are in `paymentMethods.ts`, which is loaded only when the player pays. */
const NAMES = ['refill', 'month', 'item', 'bill', 'pack', 'agreement', 'store'] as const;
export type PaymentMethod = (typeof NAMES)[number];

/** State of a payment that has started, shared by all tabs of this browser. */
export interface PendingPayment {
  way: PaymentMethod;
  since: Milliseconds;
  /** Id of its transaction, if that is older than the order. */
  guid?: string;
  /** When the payment page arrived. */
  came?: Milliseconds;
  /** When the player came back from the phone's store. */
  back?: Milliseconds;
  /** When the player was told that they have paid. */
  told?: Milliseconds;
  /** When the response was lost. The player knows that the payment may have gone through. */
  doubted?: Milliseconds;
}

const note = record<PendingPayment>(
  { way: oneOf(...NAMES), since: number },
  { guid: text, came: number, back: number, told: number, doubted: number },
);

/** Payments that charge at once are stored apart from those that ask for confirmation on their own page. */
export const pendingPayments = (): Record<'charging' | 'asking', SharedRecord<PendingPayment>> => ({
  charging: new SharedRecord('payment/charging/', note),
  asking: new SharedRecord('payment/asking/', note),
});

/** Milliseconds. Timestamps of the services are in whole seconds. */
const SECOND = 1000;

/**
 * Records that the player was told of a payment made at `paid`. A late message about an earlier payment does not end
 * the current one, and the transaction list takes precedence. Payments through the phone's own store are not in that
 * list, so the message ends them.
 */
export function recordPaidMessage(paid: Milliseconds): void {
  for (const own of Object.values(pendingPayments())) {
    const open = own.read();
    if (!open || paid < open.since - SECOND) continue;
    if (open.way === 'store') own.clear();
    else own.write({ ...open, told: now() });
  }
}
