const SECOND = 1000;
/** By less, a clock is put right by itself now and then. */
const LEAP = 5 * SECOND;

/** How far this device's clock is behind the services', in milliseconds. */
let behind = 0;

/** When the page began, by this device's clock: another moment once somebody has set it, or the device has slept. */
const beginning = (): number => Date.now() - performance.now();

/** That at the last answer. Before the first one, this device's clock is all there is, and it may be days off. */
let known = Number.NaN;

/** The time now by the clock of the services, with which all their times are compared. */
export const now = (): number => Date.now() + behind;

/** Whether a time of the services has passed for sure. What is never sent again is thrown away only then. */
export const hasPassed = (time: number): boolean => Math.abs(beginning() - known) < LEAP && time < now();

/** Takes up the services' time. */
export function setClock(time: number): void {
  behind = time - Date.now();
  known = beginning();
}

/**
 * Follows the services' clock with an answer, which names the second in which it was written: that was at some moment
 * since the question. Where this is so by our own reckoning, the clock does not move, and no countdown jumps.
 */
export function followClock(written: string | null, asked: number): void {
  const time = Date.parse(written ?? '');
  if (Number.isNaN(time)) return;
  // Once this device's clock has been set, neither our reckoning nor the time of the question counts.
  const isSet = Math.abs(beginning() - known) >= LEAP || asked > Date.now();
  const [reckoned, since] = isSet ? [0, Date.now()] : [behind, asked];
  behind = Math.min(Math.max(reckoned, time - Date.now()), time + SECOND - since);
  known = beginning();
}

/** Calls back whenever this device's clock has been set. Until the next answer, all times are wrong. */
export function watchClock(isSet: () => void): void {
  let before = beginning();
  setInterval(() => {
    const after = beginning();
    if (Math.abs(after - before) >= LEAP) isSet();
    before = after;
  }, SECOND);
}
