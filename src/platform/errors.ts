/** What an operation gives. One that fails is reported, gives nothing, and stops nobody else. */
export function safely<T>(operation: () => T): T | undefined {
  try {
    return operation();
  } catch (error) {
    reportError(error);
    return undefined;
  }
}

/** Draws the entries of a list. One that cannot be drawn costs only its own place. */
export const drawEach = <T, R>(list: readonly T[], draw: (entry: T, index: number) => R): R[] =>
  list.flatMap((entry, i) => safely(() => [draw(entry, i)]) ?? []);

type Hear = (message: string) => void;

const ears = new Set<Hear>();

/**
 * Errors that come while an outside party's script is at work are none of the game's: they go to `hear` until the
 * operation that this gives is called.
 */
export function setAsideErrors(hear: Hear = () => {}): () => void {
  // One for each call: two parties may share a `hear`, and end at different times.
  const ear: Hear = (message) => hear(message);
  ears.add(ear);
  return () => void ears.delete(ear);
}

/** Whether an error has gone elsewhere. The game's error hook asks first. */
export function isSetAside(message: string): boolean {
  for (const hear of ears) hear(message);
  return ears.size > 0;
}
