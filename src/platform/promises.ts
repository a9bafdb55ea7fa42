/**
 * Passes the result of a promise to callbacks that run outside of its chain. Exceptions in them reach the page's error
 * handler, and an exception in `success` never calls `failure`.
 */
export function settle<T>(
  promise: Promise<T>,
  success: (value: T) => void,
  failure: (reason: unknown) => void,
): void {
  promise.then(
    (value) => queueMicrotask(() => success(value)),
    (reason) => queueMicrotask(() => failure(reason)),
  );
}
