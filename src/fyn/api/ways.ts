import { now } from '../../core/clock.ts';
import { number, oneOf, record, text } from '../../vod/shapes.ts';
import type { Milliseconds } from './records.ts';
import { Shared } from './shared.ts';

interface Kind {
  /** How the service's list names it. */
  listed?: string;
  /** It takes money without asking the player again. */
  charges?: true;
  /** It waits for somebody after its order has been taken. */
  goesOn?: true;
}

/** How players pay. */
export type Way = 'refill' | 'month' | 'item' | 'bill' | 'pack' | 'agreement' | 'store';
export const WAYS: Record<Way, Kind> = {
  refill: { listed: 'PPAP_', charges: true },
  month: { listed: 'PPNP_', charges: true },
  item: { listed: 'PP', charges: true },
  bill: { listed: 'MB_', charges: true, goesOn: true },
  /** The page to pay at comes later, through the player's channel. */
  pack: { listed: 'PP_', goesOn: true },
  /** From which later payments follow. The page where the player agrees comes with the answer. */
  agreement: {},
  /** The phone's own, which lies over the game and asks there. */
  store: {},
};

/** A payment that has begun, as all pages of this browser know it. */
export interface Order {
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

const order = record<Order>(
  { way: oneOf(...(Object.keys(WAYS) as Way[])), since: number },
  { guid: text, came: number, back: number, told: number, doubted: number },
);

/** What charges at once is noted apart from what asks the player once more at a page of its own. */
export const ordersHere = (): Record<'charging' | 'asking', Shared<Order>> => ({
  charging: new Shared('payment/charging/', order),
  asking: new Shared('payment/asking/', order),
});

/** In milliseconds: the services tell times in whole seconds. */
const SECOND = 1000;

/**
 * The player hears that they have paid, and when. Late news of an earlier payment ends no other one, and what the service
 * lists counts more than any. Nobody lists what the phone's own store has sold.
 */
export function forgetPayment(paid: Milliseconds): void {
  for (const orders of Object.values(ordersHere())) {
    const open = orders.read();
    if (!open || paid < open.since - SECOND) continue;
    if (open.way === 'store') orders.clear();
    else orders.write({ ...open, told: now() });
  }
}
