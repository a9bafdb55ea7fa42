const SECOND = 1000;

/** How far this device's clock is behind the services', in milliseconds. */
let behind = 0;
/** Before the first answer, this device's clock is all there is, and it may be days off. */
let isTold = false;

/** The time now by the clock of the services, with which all their times are compared. */
export const now = (): number => Date.now() + behind;

/** Whether a time of the services has passed for sure. What is never sent again is thrown away only then. */
export const hasPassed = (time: number): boolean => isTold && time < now();

/** Takes up the services' time. */
export function setClock(time: number): void {
  behind = time - Date.now();
  isTold = true;
}

/**
 * Follows the services' clock with an answer, which names the second in which it was written: that was at some moment
 * since the question. Where this is so by our own reckoning, the clock does not move, and no countdown jumps.
 */
export function followClock(written: string | null, asked: number): void {
  const time = Date.parse(written ?? '');
  if (Number.isNaN(time)) return;
  behind = Math.min(Math.max(behind, time - Date.now()), time + SECOND - asked);
  isTold = true;
}
