import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { ApiError } from './http.ts';
import { forgetLooks, heard, orWhenBack } from './line.ts';

beforeEach(() => {
  vi.useFakeTimers();
  // The page has been there for a while.
  vi.advanceTimersByTime(10_000);
});
afterEach(() => {
  forgetLooks();
  vi.useRealTimers();
});

/** A look that fails so many times. */
function looking(times: number, failure: number | ApiError = { status: 503, unreachable: true }) {
  const look = vi.fn(() => {
    if (look.mock.calls.length <= times) orWhenBack(look)(failure);
  });
  look();
  return look;
}

test('a look is repeated until it is answered, once for all who have asked, ever less often', () => {
  const look = looking(4);
  orWhenBack(look)(503);
  const times: number[] = [];
  for (let second = 1; second <= 120; second++) {
    const before = look.mock.calls.length;
    vi.advanceTimersByTime(1000);
    if (look.mock.calls.length > before) times.push(second);
  }
  expect(times).toEqual([1, 3, 7, 15]);
});

test.each<[string, number | ApiError]>([
  ['refused', 404],
  ['refused in a record', { status: 403 }],
  ['told that there is nothing new', 304],
])('who is %s does not ask again', (_, failure) => {
  const look = looking(1, failure);
  vi.advanceTimersByTime(600_000);
  expect(look).toHaveBeenCalledTimes(1);
});

test('any answer, or the browser, says that the line is back; but what always fails is not asked for without end', () => {
  const look = looking(4);
  vi.advanceTimersByTime(7000);
  expect(look).toHaveBeenCalledTimes(4);
  vi.advanceTimersByTime(3000);
  heard();
  heard();
  expect(look).toHaveBeenCalledTimes(5);
  const broken = looking(Number.POSITIVE_INFINITY);
  for (let i = 0; i < 600; i++) {
    vi.advanceTimersByTime(100);
    heard();
  }
  expect(broken.mock.calls.length).toBeLessThan(12);
  const before = broken.mock.calls.length;
  dispatchEvent(new Event('online'));
  expect(broken).toHaveBeenCalledTimes(before + 1);
});
