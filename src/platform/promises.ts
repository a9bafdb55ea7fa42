/**
 * Hands a promise's outcome to callbacks that run outside of its chain: what they throw reaches the page's error
 * hook, and an error in `success` never turns into a call of `failure`.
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
