import { now } from '../../core/clock.ts';
import { type ApiError, isResponseLost } from '../../core/http.ts';
import { number, record, tableOf, text } from '../../vod/shapes.ts';
import type { Milliseconds } from './records.ts';
import { SharedRecord } from './sharedRecord.ts';

/** Milliseconds. No request waits longer for its response. */
export const RESPONSE_TIMEOUT = 30_000;
/** Milliseconds. After this time, the same change counts as a new one, not as a retry of a lost request. */
export const RETRY_WINDOW = 60_000;
/** Milliseconds. While a page is closing, its pending requests fail. Such a failure does not end a purchase. */
export const UNLOAD_DELAY = 1000;

/** Called when a request has ended. Without an error, it has succeeded. */
export type RequestEnded = (failure?: ApiError) => void;

export interface PendingPurchase {
  since: Milliseconds;
  /** The sequence number of the request, by which the service recognizes a retry. */
  headers?: Record<string, string>;
}

const purchase = record<PendingPurchase>({ since: number }, { headers: tableOf(text) });

/** Purchases with the game's own money that have no response yet. */
export class PendingPurchases {
  private readonly shared = new SharedRecord('', tableOf(purchase));

  add(what: string, pending: PendingPurchase = { since: now() }): RequestEnded {
    this.shared.write({ ...this.list(), [what]: pending });
    const end = (): void => {
      const { [what]: ended, ...others } = this.list();
      if (ended?.since === pending.since) this.shared.write(others);
    };
    return (failure) => {
      if (failure && isResponseLost(failure)) setTimeout(end, UNLOAD_DELAY);
      else end();
    };
  }

  /**
   * Returns all pending purchases. Those with a sequence number stay longer than their request, to recognize a retry. One
   * that started far in the future is ignored: the clock was wrong.
   */
  list(): Record<string, PendingPurchase> {
    const isOpen = ([, { since, headers }]: [string, PendingPurchase]): boolean =>
      Math.abs(now() - since) < RESPONSE_TIMEOUT + (headers ? RETRY_WINDOW : 0);
    return Object.fromEntries(Object.entries(this.shared.read() ?? {}).filter(isOpen));
  }
}
