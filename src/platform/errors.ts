/** Runs an operation and returns its result. If it throws, reports the error and returns undefined. */
export function safely<T>(operation: () => T): T | undefined {
  try {
    return operation();
  } catch (error) {
    reportError(error);
    return undefined;
  }
}

/** Renders the entries of a list. An entry that throws is left out; all others are rendered. */
export const renderEach = <T, R>(list: readonly T[], draw: (entry: T, index: number) => R): R[] =>
  list.flatMap((entry, i) => safely(() => [draw(entry, i)]) ?? []);

type ErrorListener = (message: string) => void;

const errorListeners = new Set<ErrorListener>();

/**
 * Passes errors to a callback instead of the game's error handler while an external script is running. Call the
 * returned function when the script has finished.
 */
export function redirectErrors(callback: ErrorListener = () => {}): () => void {
  // A new function for each call: two callers may pass the same callback and finish at different times.
  const listener: ErrorListener = (message) => callback(message);
  errorListeners.add(listener);
  return () => void errorListeners.delete(listener);
}

/**
 * Passes an error to the callbacks set by `redirectErrors`, and returns whether there are any. The game's error handler
 * calls this first.
 */
export function handleRedirectedError(message: string): boolean {
  for (const listener of errorListeners) listener(message);
  return errorListeners.size > 0;
}
