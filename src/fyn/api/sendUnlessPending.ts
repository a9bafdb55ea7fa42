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
 * This makes purchases idempotent until their response arrives: a lock for each resolves race conditions between taps
 * and tabs, and retries are refused. If the response was lost, perhaps because the page was reloaded, a retry has the
 * same sequence number, so the service carries out the purchase once. As soon as the player's money has changed, the
 * purchase is complete, and the same one can be made again.
 */
export function sendUnlessPending(
  { method, url, body }: Request<unknown>,
  getState: () => Pick<PendingPurchase, 'headers' | 'money'>,
  send: (headers: PendingPurchase['headers'], onEnd: RequestEnded) => void,
  refuse: (error: GameError) => void,
): void {
  const purchase = JSON.stringify([method, url, body]);
  const purchases = new PendingPurchases();
  const begin = (unlock?: () => void): void => {
    const state = getState();
    const stored = purchases.open()[purchase];
    // A page that waits for the response has the lock. So with the lock, the earlier response was lost.
    const isComplete = unlock && hasChanged(stored?.money, state.money);
    const earlier = isComplete ? undefined : stored;
    const isRetry = unlock && earlier?.headers;
    if (earlier && !isRetry && now() - earlier.since < RESPONSE_TIMEOUT) {
      unlock?.();
      return refuse({ stringKey: 'bodyUnderWay' });
    }
    const current = { ...state, ...(isRetry && earlier), since: now() };
    const end = purchases.add(purchase, current);
    send(current.headers, (failure) => {
      // With an unknown outcome, the purchase stays pending, so that a retry has the same number. If the service then knows
      // that number (409), the player reads that the purchase may have worked. After that, they can make another one.
      const isUnknown = failure && mayHaveWorked(failure) && failure.status !== 409;
      if (!(current.headers && isUnknown)) end(failure);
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

/** Compares only the currencies that are known both times: right after the start of a page, none is. */
const hasChanged = (before: PendingPurchase['money'] = {}, after: PendingPurchase['money'] = {}): boolean =>
  Object.entries(before).some(([currency, amount]) => (after[currency] ?? amount) !== amount);
