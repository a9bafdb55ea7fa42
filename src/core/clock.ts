import { theCrons } from './cron.ts';

const SECOND = 1000;
/** Milliseconds. Smaller jumps are normal: devices correct their clocks from time to time. */
const MIN_JUMP = 5 * SECOND;

/** Milliseconds by which the device's clock is behind the server time. */
let clockOffset = 0;

/**
 * Returns when the page was loaded, by the device's clock. The value changes when the clock is set or the device has
 * slept.
 */
export const clockOrigin = (): number => Date.now() - performance.now();

const isSame = (origin: number): boolean => Math.abs(clockOrigin() - origin) < MIN_JUMP;

/**
 * `clockOrigin()` at the last response. Before the first one, only the device's clock is known, which may be days off.
 */
let originAtLastResponse = Number.NaN;

/** Returns the current server time in milliseconds. Compare all timestamps of the server with it. */
export const now = (): number => Date.now() + clockOffset;

/**
 * Whether a server timestamp has passed for certain. Check this before deleting data that the server does not send
 * again.
 */
export const hasPassed = (time: number): boolean => isSame(originAtLastResponse) && time < now();

/** Sets the clock to the server time. */
export function setClock(time: number): void {
  clockOffset = time - Date.now();
  originAtLastResponse = clockOrigin();
}

/**
 * Adjusts the clock to the `Date` header of a response. The header gives the second in which the server wrote the
 * response: some moment between request and response. If the clock already agrees with that, it stays, so that no
 * countdown jumps. `origin` is `clockOrigin()` at the time of the request. If it has changed since, the device may have
 * slept, and the response may be just as old.
 */
export function adjustClock(dateHeader: string | null, requestTime: number, origin = clockOrigin()): void {
  const time = Date.parse(dateHeader ?? '');
  if (Number.isNaN(time)) return;
  clockOffset = Math.max(clockOffset, time - Date.now());
  if (!isSame(origin)) return;
  clockOffset = Math.min(clockOffset, time + SECOND - requestTime);
  originAtLastResponse = clockOrigin();
}

/** Calls back whenever the device's clock has jumped. All times are wrong until the next response. */
export function onClockChange(callback: () => void): void {
  let before = clockOrigin();
  theCrons.repeat(
    'clock',
    () => {
      const after = clockOrigin();
      if (Math.abs(after - before) >= MIN_JUMP) callback();
      before = after;
    },
    SECOND,
  );
}
