import { safely } from '../platform/errors.ts';
import type { ApiError } from './http.ts';

/**
 * The line to the services, which may be down for some seconds, as in a lift. A look at what must be known is not lost
 * then: it is its own way out, and looks again as soon as the line is back, once, however many have asked for it.
 *
 *     function readPurchases(): void {
 *       fyn.api.listPurchases(show, orWhenBack(readPurchases));
 *     }
 */

/** In milliseconds, from one try to the next. It doubles each time. */
const FIRST = 1000;
const LONGEST = 60_000;
/** Any answer says that the line may be back: then so much of the time is enough. */
const HEARD = 1 / 4;

/** The least status of who has not been heard, or not been served. */
const TROUBLE = 500;

type Look = () => void;
const looks = new Set<Look>();
let pause = FIRST;
let latest = 0;
let timer: ReturnType<typeof setTimeout> | undefined;

/** The failure callback of a look. What a service refuses, it would refuse again. */
export const orWhenBack =
  (look: Look) =>
  (failure: number | ApiError): void => {
    const status = typeof failure === 'number' ? failure : (failure.status ?? 0);
    if (status >= TROUBLE) whenBack(look);
  };

/** Does something once the line is back, or may be. */
export function whenBack(look: Look): void {
  if (performance.now() - latest > 2 * pause) pause = FIRST;
  looks.add(look);
  timer ??= setTimeout(lookAgain, pause);
  // The same listener is added once.
  addEventListener('online', lookAgain);
  document.addEventListener('visibilitychange', lookAgain);
}

/** A service has answered, whatever it has said. */
export function heard(): void {
  if (looks.size && performance.now() - latest > pause * HEARD) lookAgain();
}

/** The next player has nothing to look for. */
export function forgetLooks(): void {
  looks.clear();
  clearTimeout(timer);
  timer = undefined;
  pause = FIRST;
}

function lookAgain(): void {
  clearTimeout(timer);
  timer = undefined;
  // Nobody sees it: there is time until they do.
  if (document.hidden || !looks.size) return;
  latest = performance.now();
  pause = Math.min(2 * pause, LONGEST);
  const due = [...looks];
  looks.clear();
  for (const look of due) safely(look);
}
