type Operation = (...args: never[]) => unknown;
type OperationsOf<M> = { [K in keyof M]: M[K] extends Operation ? K : never }[keyof M];
type Opened<F> = F extends (...args: infer A) => infer R ? (...args: A) => Promise<Awaited<R>> : never;

/**
 * An operation of another room, loaded when it is first called. When the room cannot be loaded, the promise
 * fails; a caller that does not look at the promise has nothing more to do.
 */
export function door<M, K extends OperationsOf<M>>(load: () => Promise<M>, name: K): Opened<M[K]> {
  const open = (...args: never[]): Promise<unknown> => {
    const loading = load();
    const done = loading.then((room) => (room[name] as Operation)(...args));
    loading.then(
      () => done.catch(reportError),
      (error) => console.error(error),
    );
    done.catch(() => {});
    return done;
  };
  return open as Opened<M[K]>;
}

/** The door of a room that does not exist yet: calls the caller's first callback at once, with nothing. */
export function closedDoor<F extends Operation>(): Opened<F> {
  const answer = async (...args: unknown[]): Promise<void> => {
    const callback = args.find((arg) => typeof arg === 'function');
    callback?.();
  };
  return answer as Opened<F>;
}
