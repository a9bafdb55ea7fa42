import { now } from '../../core/clock.ts';
import { type ApiError, isResponseLost } from '../../core/http.ts';
import { number, tableOf } from '../../vod/shapes.ts';
import { SharedRecord } from './sharedRecord.ts';

/**
 * Milliseconds. No request waits longer. After a page reload, the same purchase is possible again once this time is
 * over.
 */
export const RESPONSE_TIMEOUT = 30_000;
/** Milliseconds. While a page is closing, its pending requests fail. Such a failure does not end a purchase. */
export const UNLOAD_DELAY = 1000;

/** Called when a request has ended. Without an error, it has succeeded. */
export type RequestEnded = (failure?: ApiError) => void;

/** Purchases with the game's own money that have no response yet. */
export class PendingPurchases {
  private readonly shared = new SharedRecord('', tableOf(number));

  add(what: string): RequestEnded {
    const since = now();
    this.shared.write({ ...this.open(), [what]: since });
    const end = (): void => {
      const { [what]: begun, ...others } = this.open();
      if (begun === since) this.shared.write(others);
    };
    return (failure) => {
      if (failure && isResponseLost(failure)) setTimeout(end, UNLOAD_DELAY);
      else end();
    };
  }

  /** Returns when each pending purchase started. A timestamp far in the future is ignored: the clock was wrong. */
  open(): Record<string, number> {
    const isOpen = ([, since]: [string, number]): boolean => Math.abs(now() - since) < RESPONSE_TIMEOUT;
    return Object.fromEntries(Object.entries(this.shared.read() ?? {}).filter(isOpen));
  }
}
