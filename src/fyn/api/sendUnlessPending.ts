import { now } from '../../core/clock.ts';
import { mayHaveWorked } from '../../core/http.ts';
import {
  type PendingPurchase,
  PendingPurchases,
  RESPONSE_TIMEOUT,
  type RequestEnded,
} from './pendingPurchases.ts';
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
 * This makes purchases idempotent: a lock for each resolves race conditions between taps and tabs. If the outcome is
 * unknown, a retry has the same sequence number, so the service carries out the purchase once. If it already has, the
 * player is told so, and can then make the same purchase again.
 */
export function sendUnlessPending(
  { method, url, body }: Request<unknown>,
  takeHeaders: () => PendingPurchase['headers'],
  send: (headers: PendingPurchase['headers'], isRetry: boolean, onEnd: RequestEnded) => void,
  refuse: (error: GameError) => void,
): void {
  const purchase = JSON.stringify([method, url, body]);
  const purchases = new PendingPurchases();
  const begin = (unlock?: () => void): void => {
    const earlier = purchases.list()[purchase];
    // A page that waits for the response has the lock. So with the lock, the earlier response was lost.
    const isLost = unlock && earlier?.headers;
    if (earlier && !isLost && now() - earlier.since < RESPONSE_TIMEOUT) {
      if (!unlock) return refuse({ stringKey: 'bodyUnderWay' });
      // The service cannot recognize a retry without a number. After this warning, the next purchase is a new one.
      purchases.add(purchase, earlier)();
      unlock();
      return refuse({ stringKey: 'bodyMayHaveWorked', unreachable: true });
    }
    const headers = earlier?.headers ?? takeHeaders();
    const end = purchases.add(purchase, { headers, since: now() });
    send(headers, Boolean(earlier), (failure) => {
      // If the service knows the number of a retry (409), the player reads that the purchase may have worked. Then the
      // next one is a new purchase.
      const isUnknown = failure && mayHaveWorked(failure) && failure.status !== 409;
      if (!(headers && isUnknown)) end(failure);
      unlock?.();
    });
  };
  // Browsers offer locks only to secure pages.
  if (!navigator.locks) return begin();
  const hold = (): Promise<void> =>
    new Promise((unlock) => {
      // After a sign-out, no callback runs. The lock is then released after this time.
      setTimeout(unlock, RESPONSE_TIMEOUT);
      begin(unlock);
    });
  // A tab that the phone has suspended keeps its lock. Then only the stored entry counts, which expires by itself.
  navigator.locks
    .request(purchase, { signal: AbortSignal.timeout(PURCHASE_LOCK_TIMEOUT) }, hold)
    .catch(() => begin());
}
