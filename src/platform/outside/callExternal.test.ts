/*
 * Runs `callExternal` against simulated services under fake timers and records which callbacks
 * run. The table varies how the service behaves, while the last test makes the callback itself
 * throw.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { callExternal } from './callExternal.ts';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

type Answer = (text: string) => void;

test.each<[how: string, service: (yes: Answer, no: Answer) => void, expected: string[]]>([
  ['answers', (yes) => yes('here'), ['here']],
  ['refuses', (_, no) => no('refused'), ['refused']],
  ['does not answer', () => {}, ['silent']],
  ['answers after ten seconds', (yes) => void setTimeout(yes, 10_000, 'late'), ['silent']],
  ['answers several times', (yes, no) => [yes('here'), no('refused'), yes('again')], ['here']],
  [
    'throws an exception',
    () => {
      throw new Error('theirs');
    },
    ['silent'],
  ],
])('exactly one callback runs when an external service %s', (_, service, expected) => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  const answers: string[] = [];
  const record = (text: string): void => void answers.push(text);
  callExternal(
    (answered) => service(answered(record), answered(record)),
    () => record('silent'),
  );
  // Goes past both the default timeout of 4000 ms and the late answer at 10,000 ms, so a second
  // callback would show up in `answers`.
  vi.advanceTimersByTime(20_000);
  expect(answers).toEqual(expected);
});

test("an exception in the game's own callback does not count as a failure of the service", () => {
  const silent = vi.fn();
  const fault = (): void => {
    throw new Error('ours');
  };
  // `fault` runs while `ask` is still on the stack, but `isOver` is already true, so the exception
  // is rethrown and `silent` is not called.
  expect(() => callExternal((answered) => answered(fault)(), silent)).toThrow('ours');
  vi.advanceTimersByTime(20_000);
  expect(silent).not.toHaveBeenCalled();
});
