import type { Wrap } from '../latest.ts';

/** In milliseconds: nobody waits longer for what a party can answer by itself. */
const PATIENCE = 4000;
/** The same where the player has something to do there, such as to sign in, or to allow something. */
export const PLAYERS_TIME = 5 * 60_000;

/**
 * Asks something of an outside party, which may be late or silent, break, or answer twice. One callback runs, once: the
 * first that the party calls, or `silent` when none has been called in time.
 *
 *     askOutside((answered) => app.deviceId(answered(register), answered(refuse)), refuse);
 */
export function askOutside(ask: (answered: Wrap) => void, silent: () => void, patience = PATIENCE): void {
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
  const timer = setTimeout(giveUp, patience);
  try {
    ask(answered);
  } catch (error) {
    // After an answer, the fault is that of whoever has taken it.
    if (isOver) throw error;
    console.warn(error);
    giveUp();
  }
}
