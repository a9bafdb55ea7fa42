import { afterEach, expect, test, vi } from 'vitest';
import { followClock, now, setClock } from './clock.ts';

const MINUTE = 60_000;
const NOON = Date.parse('2026-06-01T12:00:00Z');

afterEach(() => {
  vi.useRealTimers();
  setClock(Date.now());
});

test.each([0, 10, -10, 540, -540])('a clock that is %d minutes fast shows the services’ time', (minutes) => {
  vi.useFakeTimers({ now: NOON + 400 + minutes * MINUTE });
  setClock(Date.now());
  const answer = (): void => followClock(new Date(NOON).toUTCString(), Date.now() - 50);
  answer();
  const time = now();
  expect(Math.abs(time - NOON)).toBeLessThanOrEqual(1050);
  // Another answer within the same second moves nothing.
  vi.advanceTimersByTime(30);
  answer();
  expect(now()).toBe(time + 30);
  followClock(null, Date.now());
  expect(now()).toBe(time + 30);
});
