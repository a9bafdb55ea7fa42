import { PendingPurchases, RESPONSE_TIMEOUT, type RequestEnded } from './pendingPurchases.ts';
import type { GameError } from './records.ts';
import type { Request } from './request.ts';

/**
 * Milliseconds. Timeout for the lock. By then, an earlier purchase has released it, or all tabs can see its stored
 * entry.
 */
const PURCHASE_LOCK_TIMEOUT = 500;

/**
 * Sends a purchase with the game's own money, unless the same purchase is pending. This prevents duplicates when the
 * player retries after a slow response, reloads the page or uses another tab. Other purchases do not wait for it.
 *
 * This makes purchases idempotent until their response arrives: a lock for each resolves race conditions between taps
 * and tabs, and retries are refused.
 */
export function sendUnlessPending(
  { method, url, body }: Request<unknown>,
  leave: (over: RequestEnded) => void,
  refuse: (error: GameError) => void,
): void {
  const purchase = JSON.stringify([method, url, body]);
  const purchases = new PendingPurchases();
  const begin = (end: () => void): void => {
    // After a page reload, the lock is gone and only the stored entry is left.
    if (purchase in purchases.open()) {
      end();
      return refuse({ stringKey: 'bodyUnderWay' });
    }
    const over = purchases.add(purchase);
    leave((failure) => {
      over(failure);
      end();
    });
  };
  // Browsers offer locks only to secure pages.
  if (!navigator.locks) return begin(() => {});
  const hold = (): Promise<void> =>
    new Promise((end) => {
      // After a sign-out, no callback runs. The lock is then released after this time.
      setTimeout(end, RESPONSE_TIMEOUT);
      begin(end);
    });
  // A tab that the phone has suspended keeps its lock. Then only the stored entry counts, which expires by itself.
  navigator.locks
    .request(purchase, { signal: AbortSignal.timeout(PURCHASE_LOCK_TIMEOUT) }, hold)
    .catch(() => begin(() => {}));
}
