import { safely } from './errors.ts';

/**
 * What a widget has to say for itself, as a member of its class that is named after what has happened:
 * `popup.closed.hear(() => ...)`. It is heard from that widget alone, never from one inside it.
 */
export class Signal<T = void> {
  private readonly ears = new Set<(data: T) => void>();

  /** Gives the operation that ends the hearing. It need not be called: a signal goes with its widget. */
  hear(listener: (data: T) => void): () => void {
    // One for each call: the same listener may hear twice, and stop once.
    const ear = (data: T): void => listener(data);
    this.ears.add(ear);
    return () => void this.ears.delete(ear);
  }

  /** Tells all who hear, in the order in which they came. One that fails is reported, and stops no other. */
  tell(data: T): void {
    for (const ear of [...this.ears]) safely(() => ear(data));
  }
}
