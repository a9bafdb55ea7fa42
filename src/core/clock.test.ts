import { afterEach, expect, test, vi } from 'vitest';
import { followClock, now, setClock } from './clock.ts';

const MINUTE = 60_000;
const NOON = Date.parse('2026-06-01T12:00:00Z');

afterEach(() => {
  vi.useRealTimers();
  setClock(Date.now());
});

test.each([0, 10, -10, 540, -540])('a clock that is %d minutes fast shows the services’ time', (minutes) => {
  const wrong = minutes * MINUTE;
  vi.useFakeTimers({ now: NOON + wrong });
  setClock(Date.now());
  for (let time = NOON; time < NOON + MINUTE; time += 730) {
    vi.setSystemTime(time + wrong);
    followClock(new Date(time).toUTCString(), Date.now() - 50);
    // A right clock is left alone, although answers name whole seconds only.
    expect(Math.abs(now() - time)).toBeLessThanOrEqual(minutes ? 1050 : 0);
  }
  const time = now();
  followClock(null, Date.now());
  expect(now()).toBe(time);
});
