/*
 * Checks the named timers on a fake clock, which moves `Date.now()` along with the timers; `pause`
 * needs both to agree when it computes a remaining delay. Each test has its own `Cron`, so no job
 * or generated id carries over.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Cron } from './cron.ts';

let crons: Cron;
beforeEach(() => {
  vi.useFakeTimers();
  crons = new Cron();
});
afterEach(() => vi.useRealTimers());

test('a paused one-shot job keeps its remaining delay, a repeating one restarts its interval', () => {
  const once = vi.fn();
  const repeated = vi.fn();
  crons.once('once', once, 1000);
  crons.repeat('repeated', repeated, 1000);
  vi.advanceTimersByTime(900);
  // After 900 of 1000 ms, the one-shot job has 100 left, while the repeating job keeps its full
  // 1000.
  crons.pauseAll();
  vi.advanceTimersByTime(5000);
  crons.resumeAll();
  vi.advanceTimersByTime(100);
  expect([once, repeated].map((job) => job.mock.calls.length)).toEqual([1, 0]);
  vi.advanceTimersByTime(900);
  expect(repeated).toHaveBeenCalledTimes(1);
});

test('a job replaces the earlier job of the same name', () => {
  const debug = vi.spyOn(console, 'debug').mockImplementation(() => {});
  const [first, second] = [vi.fn(), vi.fn()];
  crons.once('refresh', first, 10);
  crons.once('refresh', second, 10);
  vi.advanceTimersByTime(10);
  expect(first).not.toHaveBeenCalled();
  expect(second).toHaveBeenCalledTimes(1);
  expect(debug).toHaveBeenCalledWith('*** Duplicate cron once refresh');
  // The entry is deleted before the callback runs, so a finished job can't be stopped.
  expect(crons.stop('refresh')).toBeUndefined();
});

test('a generated id never replaces a job with a number chosen by the caller', () => {
  const numbered = vi.fn();
  crons.once(1, numbered, 10);
  // The counter's first candidate, 1, is taken, so it moves on to 2.
  expect(crons.once(() => {}, 10)).toBe(2);
  vi.advanceTimersByTime(10);
  expect(numbered).toHaveBeenCalledTimes(1);
});

test('a job with a delay of more than a month runs on time', () => {
  const day = 24 * 60 * 60 * 1000;
  const expired = vi.fn();
  // 60 days are 5,184,000,000 ms, more than one timer can hold. The job runs through two timers of
  // the longest delay and a third of 889,032,706 ms.
  crons.once('expired', expired, 60 * day);
  vi.advanceTimersByTime(59 * day);
  expect(expired).not.toHaveBeenCalled();
  vi.advanceTimersByTime(day);
  expect(expired).toHaveBeenCalledTimes(1);
});
