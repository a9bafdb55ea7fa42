import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { ApiError } from './http.ts';
import { backSoon, forgetLooks, heard, orWhenBack, pictureLost, unheard, whenUp } from './line.ts';

/** Whether the page's own questions come through, and how many there were. */
let isUp: boolean;
let asked: number;

beforeEach(() => {
  vi.useFakeTimers();
  // The page has been there for a while.
  vi.advanceTimersByTime(60_000);
  [isUp, asked] = [false, 0];
  vi.spyOn(window, 'fetch').mockImplementation(async () => {
    asked++;
    if (isUp) return new Response();
    throw new TypeError('Failed to fetch');
  });
});
afterEach(() => {
  heard();
  forgetLooks();
  vi.useRealTimers();
  vi.restoreAllMocks();
});

/** A look that fails so many times. */
function looking(times: number, failure: number | ApiError = { status: 503, unreachable: true }) {
  const look = vi.fn(() => {
    if (look.mock.calls.length <= times) orWhenBack(look)(failure);
  });
  look();
  return look;
}

test('a look that was lost is made once as soon as the line is back, however many have asked for it', async () => {
  unheard();
  const look = looking(1);
  whenUp(look);
  await vi.advanceTimersByTimeAsync(60_000);
  expect(look).toHaveBeenCalledOnce();
  expect(asked).toBeLessThan(20);
  heard();
  expect(look).toHaveBeenCalledTimes(2);
});

test('an answer that was on its way when the line went down does not bring it back', () => {
  unheard();
  const look = vi.fn();
  whenUp(look);
  heard(performance.now() - 1);
  expect(look).not.toHaveBeenCalled();
  heard();
  expect(look).toHaveBeenCalledOnce();
});

test('a page where nobody asks anything finds out by itself, within as long as the line was down', async () => {
  unheard();
  const look = looking(1);
  await vi.advanceTimersByTimeAsync(4000);
  isUp = true;
  await vi.advanceTimersByTimeAsync(4000);
  expect(look).toHaveBeenCalledTimes(2);
});

test.each<[string, number | ApiError, number]>([
  ['refused', 404, 1],
  ['refused in a record', { status: 403 }, 1],
  ['told that there is nothing new', 304, 1],
  ['not served', 500, 5],
])('who is %s asks so many times a minute', (_, failure, times) => {
  const look = looking(Number.POSITIVE_INFINITY, failure);
  vi.advanceTimersByTime(60_000);
  expect(look).toHaveBeenCalledTimes(times);
});

test('the rest that a service in trouble has been given does not hide that the line is back after a gap', async () => {
  const look = looking(Number.POSITIVE_INFINITY, 500);
  vi.advanceTimersByTime(60_000);
  look.mockClear();
  unheard();
  isUp = true;
  await vi.advanceTimersByTimeAsync(1000);
  expect(look).toHaveBeenCalledOnce();
});

test('what is lost each time, while all else is answered, is not asked for without end', () => {
  const look = vi.fn(() => {
    unheard();
    orWhenBack(look)(503);
  });
  look();
  for (let i = 0; i < 600; i++) {
    heard();
    vi.advanceTimersByTime(100);
  }
  expect(look.mock.calls.length).toBeLessThan(25);
});

test('a screen waits for the line for some seconds, and no longer for the next thing', async () => {
  unheard();
  const goOn = vi.fn();
  void backSoon().then(goOn);
  await vi.advanceTimersByTimeAsync(7000);
  expect(goOn).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(2000);
  expect(goOn).toHaveBeenCalledOnce();
  void backSoon().then(goOn);
  await vi.advanceTimersByTimeAsync(1);
  expect(goOn.mock.calls).toEqual([[false], [false]]);
});

const pass = (ms: number): Promise<unknown> => vi.advanceTimersByTimeAsync(ms);
const see = (hidden: boolean): void => {
  vi.spyOn(document, 'hidden', 'get').mockReturnValue(hidden);
  document.dispatchEvent(new Event('visibilitychange'));
};

test.each<[string, () => unknown]>([
  ['nothing', () => {}],
  [
    'a short break, after which nobody has asked for anything',
    async () => {
      unheard();
      isUp = true;
      await pass(2000);
      isUp = false;
    },
  ],
  [
    'a night in which the phone slept',
    async () => {
      see(false);
      unheard();
      see(true);
      const before = asked;
      await pass(10 * 3_600_000);
      expect(asked).toBe(before);
      see(false);
    },
  ],
])('a gap of three seconds is waited for after %s', async (_, happen) => {
  await happen();
  unheard();
  const goOn = vi.fn();
  void backSoon().then(goOn);
  await pass(3000);
  expect(goOn).not.toHaveBeenCalled();
  isUp = true;
  await pass(4000);
  expect(goOn.mock.calls).toEqual([[true]]);
});

test('a picture that is missing is asked for twice, and one that was lost until the line is back', async () => {
  const picture = {};
  const look = vi.fn(() => pictureLost(picture, look));
  look();
  vi.advanceTimersByTime(60_000);
  expect(look).toHaveBeenCalledTimes(2);
  unheard();
  pictureLost(picture, look);
  await vi.advanceTimersByTimeAsync(60_000);
  expect(look).toHaveBeenCalledTimes(2);
  heard();
  expect(look).toHaveBeenCalledTimes(3);
});
