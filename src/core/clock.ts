import { theCrons } from './cron.ts';

const SECOND = 1000;
/** By less, a clock is put right by itself now and then. */
const LEAP = 5 * SECOND;

/** How far this device's clock is behind the services', in milliseconds. */
let behind = 0;

/** When the page began, by this device's clock: another moment once somebody has set it, or the device has slept. */
export const beginning = (): number => Date.now() - performance.now();

const isSame = (begun: number): boolean => Math.abs(beginning() - begun) < LEAP;

/** That at the last answer. Before the first one, this device's clock is all there is, and it may be days off. */
let known = Number.NaN;

/** The time now by the clock of the services, with which all their times are compared. */
export const now = (): number => Date.now() + behind;

/** Whether a time of the services has passed for sure. What is never sent again is thrown away only then. */
export const hasPassed = (time: number): boolean => isSame(known) && time < now();

/** Takes up the services' time. */
export function setClock(time: number): void {
  behind = time - Date.now();
  known = beginning();
}

/**
 * Follows the services' clock with an answer, which names the second in which it was written: that was at some moment
 * since the question. Where this is so by our own reckoning, the clock does not move, and no countdown jumps. `begun` is
 * the `beginning` at the question: after another one, the answer may be as old as the device's sleep was long.
 */
export function followClock(written: string | null, asked: number, begun = beginning()): void {
  const time = Date.parse(written ?? '');
  if (Number.isNaN(time)) return;
  behind = Math.max(behind, time - Date.now());
  if (!isSame(begun)) return;
  behind = Math.min(behind, time + SECOND - asked);
  known = beginning();
}

/** Calls back whenever this device's clock has been set. Until the next answer, all times are wrong. */
export function watchClock(isSet: () => void): void {
  let before = beginning();
  theCrons.repeat(
    'clock',
    () => {
      const after = beginning();
      if (Math.abs(after - before) >= LEAP) isSet();
      before = after;
    },
    SECOND,
  );
}
