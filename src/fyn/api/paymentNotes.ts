import { now } from '../../core/clock.ts';
import { number, oneOf, record, text } from '../../vod/shapes.ts';
import type { Milliseconds } from './records.ts';
import { Shared } from './shared.ts';

/** How players pay. What that means stands in `waysToPay.ts`, which only who pays needs. */
const NAMES = ['refill', 'month', 'item', 'bill', 'pack', 'agreement', 'store'] as const;
export type Way = (typeof NAMES)[number];

/** What is noted of a payment that has begun: all pages of this browser know it. */
export interface PaymentNote {
  way: Way;
  since: Milliseconds;
  /** Its transaction, where that is older than the order. */
  guid?: string;
  /** When the page to pay at has come. */
  came?: Milliseconds;
  /** When the player has come back from the phone's store. */
  back?: Milliseconds;
  /** When the player has heard that they have paid. */
  told?: Milliseconds;
  /** When its answer was lost. The player knows that it may have gone through. */
  doubted?: Milliseconds;
}

const note = record<PaymentNote>(
  { way: oneOf(...NAMES), since: number },
  { guid: text, came: number, back: number, told: number, doubted: number },
);

/** What charges at once is noted apart from what asks the player once more at a page of its own. */
export const paymentNotes = (): Record<'charging' | 'asking', Shared<PaymentNote>> => ({
  charging: new Shared('payment/charging/', note),
  asking: new Shared('payment/asking/', note),
});

/** In milliseconds: the services tell times in whole seconds. */
const SECOND = 1000;

/**
 * The player hears that they have paid, and when. Late news of an earlier payment ends no other one, and what the service
 * lists counts more than any. Nobody lists what the phone's own store has sold.
 */
export function hearOfPayment(paid: Milliseconds): void {
  for (const own of Object.values(paymentNotes())) {
    const open = own.read();
    if (!open || paid < open.since - SECOND) continue;
    if (open.way === 'store') own.clear();
    else own.write({ ...open, told: now() });
  }
}
