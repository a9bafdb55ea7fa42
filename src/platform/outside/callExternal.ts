import type { Wrap } from '../latest.ts';

/** Milliseconds to wait for a service that can answer without the player. */
const DEFAULT_TIMEOUT = 4000;
/** Milliseconds to wait if the player has to do something there, such as sign in or give permission. */
export const PLAYER_TIMEOUT = 5 * 60_000;

/**
 * Calls an external service, which may be slow or silent, throw, or answer twice. Exactly one callback runs, once: the
 * first that the service calls, or `silent` if it calls none in time.
 *
 *     callExternal((answered) => app.deviceId(answered(register), answered(refuse)), refuse);
 */
export function callExternal(
  ask: (answered: Wrap) => void,
  silent: () => void,
  timeout = DEFAULT_TIMEOUT,
): void {
  let isOver = false;
  const answered: Wrap =
    (callback) =>
    (...answer) => {
      if (isOver) return;
      isOver = true;
      clearTimeout(timer);
      callback(...answer);
    };
  const giveUp = answered(silent);
  const timer = setTimeout(giveUp, timeout);
  try {
    ask(answered);
  } catch (error) {
    // After an answer, the exception comes from the game's own callback.
    if (isOver) throw error;
    console.warn(error);
    giveUp();
  }
}
