/*
 * Checks the callback sequences for order, for a single completion and for what happens when a
 * step misbehaves. Most steps call `next` synchronously, which is the hard case: the call comes
 * back into the sequence while the step is still running.
 */
import { expect, test, vi } from 'vitest';
import { both, chain, each, each_na, type Next, repeat } from './flow.ts';

test('a chain runs its steps in order and reports how it ended', () => {
  // Each case holds a name, the steps, the value that `done` receives and the steps that ran.
  const cases: [string, (log: string[]) => Step[], unknown, string[]][] = [
    ['all done', (log) => [step(log, 'a'), step(log, 'b')], undefined, ['a', 'b']],
    ['an error', (log) => [step(log, 'a', 'broken'), step(log, 'b')], new Error('broken'), ['a']],
    ['ended early', (log) => [(_, end) => end(3), step(log, 'b')], 3, []],
    ['no steps', () => [], undefined, []],
  ];
  for (const [name, steps, outcome, ran] of cases) {
    const log: string[] = [];
    const done = vi.fn();
    chain(...steps(log), done);
    expect(done.mock.calls, name).toEqual([[outcome]]);
    expect(log, name).toEqual(ran);
  }
});

test('a hundred thousand synchronous steps do not exhaust the stack', () => {
  const done = vi.fn();
  // Each `next` only marks another round, which starts after the step has returned, so the depth
  // stays constant.
  each(new Array(100_000).fill(0), (_, next) => next(), done);
  let left = 100_000;
  repeat((next, end) => (left-- ? next() : end()), done);
  expect(done).toHaveBeenCalledTimes(2);
});

test('five workers share a list, and the completion runs once', () => {
  const waiting: Next[] = [];
  const done = vi.fn();
  each_na([1, 2, 3, 4, 5, 6, 7], 5, (_, next) => waiting.push(next), done);
  expect(waiting).toHaveLength(5);
  // The first two calls let their workers take items 6 and 7, which join the queue; the later ones
  // find the list used up and end their workers.
  while (waiting.length) waiting.shift()?.();
  expect(done.mock.calls).toEqual([[undefined]]);
});

test('a step that calls next twice gets an error', () => {
  expect(() =>
    each(
      [1],
      (_, next) => {
        next();
        next(new Error('again'));
      },
      () => {},
    ),
  ).toThrow('Too many next: Error: again');
});

test('if a step throws after it has finished, the error is thrown and the chain continues', () => {
  const done = vi.fn();
  const fail: Step = (next) => {
    next();
    throw new Error('late');
  };
  // The rest of the chain runs while the first error is on its way out, so `done` has been called
  // by the time `chain` throws.
  expect(() => chain(fail, (next) => next(), fail, done)).toThrow('late');
  expect(done.mock.calls).toEqual([[undefined]]);
});

test('two requests run in parallel, and only the first failure is reported', () => {
  type Answer = [found: (value: string) => void, fail: (status: number) => void];
  const asked: Answer[] = [];
  const [found, fail] = [vi.fn(), vi.fn()];
  const ask = (...answer: Answer): void => void asked.push(answer);
  both(ask, ask, found, fail);
  // The second request answers first, yet the results arrive in the order of the requests.
  asked[1]?.[0]('second');
  expect(found).not.toHaveBeenCalled();
  asked[0]?.[0]('first');
  expect(found.mock.calls).toEqual([['first', 'second']]);
  for (const [, refuse] of asked) refuse(500);
  expect(fail.mock.calls).toEqual([[500]]);
});

type Step = (next: Next, end: (value?: unknown) => void) => void;

const step =
  (log: string[], name: string, error?: string): Step =>
  (next) => {
    log.push(name);
    next(error ? new Error(error) : undefined);
  };
