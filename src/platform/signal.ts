import { safely } from './errors.ts';

/**
 * An event of a widget, as a member of its class that is named after what has happened: `popup.closed.addListener(() =>
 * ...)`. It does not bubble: listeners never receive it from a widget inside.
 */
export class Signal<T = void> {
  private readonly subscribers = new Set<(data: T) => void>();

  /**
   * Adds a listener and returns a function that removes it. Removing it is optional: the signal is released together
   * with its widget.
   */
  addListener(listener: (data: T) => void): () => void {
    // A new function for each call: the same listener may be added twice and removed once.
    const subscriber = (data: T): void => listener(data);
    this.subscribers.add(subscriber);
    return () => void this.subscribers.delete(subscriber);
  }

  /**
   * Calls all listeners in the order in which they were added. If one throws, the error is reported and the others
   * still run.
   */
  publish(data: T): void {
    for (const subscriber of [...this.subscribers]) safely(() => subscriber(data));
  }
}
