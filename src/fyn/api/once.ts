import { ANSWER, type Over, Purchases } from './purchases.ts';
import type { GameError } from './records.ts';
import type { Request } from './request.ts';

/** In milliseconds: by then, the browser has seen that the one before is over, or each tab sees the note of it. */
const MOMENT = 500;

/**
 * Lets a purchase with the game's own money leave, unless the same is on its way: nobody buys twice because an answer is
 * slow, neither who tries again, nor who loads the page anew or takes another tab. No other purchase waits for it.
 *
 * So purchases are idempotent, as long as one has no answer. A lock for each settles races between taps and tabs, and a
 * retry is refused until then.
 */
export function once(
  { method, url, body }: Request<unknown>,
  leave: (over: Over) => void,
  refuse: (error: GameError) => void,
): void {
  const purchase = JSON.stringify([method, url, body]);
  const purchases = new Purchases();
  const begin = (end: () => void): void => {
    // Of a page that has been loaded anew, only its note is left.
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
  // Only secure pages have locks.
  if (!navigator.locks) return begin(() => {});
  const hold = (): Promise<void> =>
    new Promise((end) => {
      // Who signs out hears no answer.
      setTimeout(end, ANSWER);
      begin(end);
    });
  // A tab that the phone has put to sleep keeps its lock for as long. Its note ends by itself.
  navigator.locks
    .request(purchase, { signal: AbortSignal.timeout(MOMENT) }, hold)
    .catch(() => begin(() => {}));
}
