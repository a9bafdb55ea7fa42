/*
 * Checks that the clock follows the `Date` headers and that a jump of the device's clock is
 * noticed. `vi.setSystemTime` moves `Date.now()` but not `performance.now()`, so it changes
 * `clockOrigin()` just as a set clock or a sleeping device does.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { adjustClock, clockOrigin, hasPassed, now, onClockChange, setClock } from './clock.ts';

const SECOND = 1000;
const MINUTE = 60_000;
const DAY = 86_400_000;
const NOON = Date.parse('2026-06-01T12:00:00Z');

afterEach(() => {
  vi.useRealTimers();
  setClock(Date.now());
});

test.each([0, 10, -10, 540, -540])('a clock that is %d minutes fast shows the server time', (minutes) => {
  const wrong = minutes * MINUTE;
  vi.useFakeTimers({ now: NOON + wrong });
  setClock(Date.now());
  for (let time = NOON; time < NOON + MINUTE; time += 730) {
    vi.setSystemTime(time + wrong);
    // With a clock 10 minutes fast, the first header gives an offset of 1,050 − 600,000 ms.
    // `now()` is then 1,050 ms ahead: the second that the header leaves open plus the 50 ms of the
    // request.
    adjustClock(new Date(time).toUTCString(), Date.now() - 50);
    // A correct clock is not adjusted, although responses only give whole seconds.
    expect(Math.abs(now() - time)).toBeLessThanOrEqual(minutes ? 1050 : 0);
  }
  const time = now();
  adjustClock(null, Date.now());
  expect(now()).toBe(time);
});

test.each([9, -1])('a device clock that is set by %d days is wrong until the next response', (days) => {
  vi.useFakeTimers({ now: NOON });
  setClock(NOON);
  const isSet = vi.fn();
  onClockChange(isSet);
  vi.advanceTimersByTime(20 * SECOND);
  expect(isSet).not.toHaveBeenCalled();
  vi.setSystemTime(Date.now() + days * DAY);
  // Data deleted now would be missing later.
  expect(hasPassed(NOON)).toBe(false);
  // The check runs each second, but only the first one sees the jump, because it then remembers
  // the new origin.
  vi.advanceTimersByTime(5 * SECOND);
  expect(isSet).toHaveBeenCalledOnce();
  const time = NOON + 25 * SECOND;
  adjustClock(new Date(time).toUTCString(), Date.now());
  expect(Math.abs(now() - time)).toBeLessThanOrEqual(SECOND);
  expect(hasPassed(NOON)).toBe(true);
});

test('a response that arrives after the device slept does not set the clock back', () => {
  vi.useFakeTimers({ now: NOON });
  setClock(NOON);
  const begun = clockOrigin();
  vi.setSystemTime(NOON + DAY);
  // `begun` no longer matches the origin, so `adjustClock` returns before the step that can lower
  // the offset.
  adjustClock(new Date(NOON + SECOND).toUTCString(), NOON, begun);
  expect(now()).toBe(NOON + DAY);
});
