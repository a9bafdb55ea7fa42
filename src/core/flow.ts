import type { ApiError } from './http.ts';

/** Reports that a step has finished or, with an argument, failed. */
export type Next = (error?: ApiError | Error) => void;
/** Finishes the whole sequence at once. */
export type End = (value?: unknown) => void;
/** Runs once, at the end of the sequence, with the error or the value that ended it, if any. */
export type Completion = (value?: unknown) => void;

/** Runs a step again each time it has finished. */
export function repeat(step: (next: Next, end: End) => void, completion: Completion): void {
  const run = trampoline(() => {
    let failed = false;
    step((error) => {
      if (failed) return;
      if (error === undefined) return run();
      failed = true;
      completion(error);
    }, completion);
  });
  run();
}

/** Runs a step for each index from 0 on, one after the other. */
export function loop(
  count: number,
  step: (index: number, next: Next, end: End) => void,
  completion: Completion,
): void {
  let index = 0;
  const finish = once(completion);
  const run = trampoline(() => {
    if (finish.called) return;
    if (index >= count) return finish();
    step(
      index++,
      single((error) => (error === undefined ? run() : finish(error))),
      finish,
    );
  });
  run();
}

/** Runs a step for all indexes in parallel. Finishes when all steps have finished, or at the first error. */
export function loop_a(
  count: number,
  step: (index: number, next: Next, end: End) => void,
  completion: Completion,
): void {
  let left = count;
  const finish = once(completion);
  if (count === 0) return finish();
  const next: Next = (error) => {
    left--;
    if (error !== undefined) finish(error);
    else if (left === 0) finish();
  };
  for (let index = 0; index < count; index++) step(index, single(next), () => finish());
}

export function each<T>(
  list: readonly T[],
  step: (item: T, next: Next, end: End, index: number) => void,
  completion: Completion,
): void {
  loop(list.length, (index, next, end) => step(list[index] as T, next, end, index), completion);
}

export function each_a<T>(
  list: readonly T[],
  step: (item: T, next: Next, index: number) => void,
  completion: Completion,
): void {
  loop_a(list.length, (index, next) => step(list[index] as T, next, index), completion);
}

/** Processes a list with `width` steps in parallel. `taken` is the number of the item, starting at 1. */
export function each_na<T>(
  list: readonly T[],
  width: number,
  step: (item: T, next: Next, taken: number) => void,
  completion: Completion,
): void {
  let taken = 0;
  const work = (_: number, done: Next): void =>
    repeat((next, end) => {
      if (taken >= list.length) return end();
      taken++;
      step(list[taken - 1] as T, next, taken);
    }, done as Completion);
  loop_a(width, work, completion);
}

type Step = (next: Next, end: End) => void;

/** Runs steps one after the other. The last argument is the completion. */
export function chain(...args: [...Step[], Completion]): void {
  const completion = args.pop();
  if (typeof completion !== 'function') throw new Error('Need at least one parameter');
  each(args as Step[], (step, next, end) => step(next, end), completion as Completion);
}

type Ask<T> = (found: (value: T) => void, fail: () => void) => void;

/** Sends a request and returns its result, or undefined if it fails. */
export const toPromise = <T>(ask: Ask<T>): Promise<T | undefined> =>
  new Promise((done) => ask(done, () => done(undefined)));

/**
 * Sends two requests in parallel and calls back with both results. If both fail, only the first failure is reported.
 */
export function both<A, B, E extends unknown[]>(
  askFirst: (found: (value: A) => void, fail: (...error: E) => void) => void,
  askSecond: (found: (value: B) => void, fail: (...error: E) => void) => void,
  callback: (first: A, second: B) => void,
  fail: (...error: E) => void = () => {},
): void {
  let first: [A] | undefined;
  let second: [B] | undefined;
  let failed = false;
  const callIfComplete = (): void => {
    if (first && second) callback(...first, ...second);
  };
  const failOnce = (...error: E): void => {
    if (!failed) fail(...error);
    failed = true;
  };
  askFirst((value) => {
    first = [value];
    callIfComplete();
  }, failOnce);
  askSecond((value) => {
    second = [value];
    callIfComplete();
  }, failOnce);
}

/** Returns an event handler that also prevents the default action and all further handlers. */
export const nobubble =
  <E extends Event>(callback: (event: E) => void) =>
  (event: E): void => {
    event.preventDefault();
    event.stopImmediatePropagation();
    callback(event);
  };

/** Returns a function that runs the callback 10 milliseconds later. */
export const tick =
  <A extends unknown[]>(callback: (...args: A) => void) =>
  (...args: A): void => {
    setTimeout(callback, 10, ...args);
  };

/**
 * Lets an operation call itself without growing the stack: a call from inside waits until the current one has returned.
 */
function trampoline(operation: () => void): () => void {
  let waiting = 0;
  let running = false;
  const run = (): void => {
    waiting++;
    if (running) return;
    running = true;
    try {
      for (; waiting > 0; operation()) waiting--;
    } finally {
      running = false;
      // A step that throws after it has finished must not stop the sequence.
      if (waiting > 0) {
        waiting--;
        run();
      }
    }
  };
  return run;
}

/** Returns a `next` that throws when it is called a second time. */
function single(next: Next): Next {
  let called = false;
  return (error) => {
    if (called) throw new Error(`Too many next: ${error ?? ''}`);
    called = true;
    next(error);
  };
}

/** Returns a completion that runs only once. `called` is true once it has run. */
export function once(completion: Completion): Completion & { called: boolean } {
  const finish = (value?: unknown): void => {
    if (finish.called) return;
    finish.called = true;
    completion(value);
  };
  finish.called = false;
  return finish;
}
