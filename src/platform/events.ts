/**
 * The framework's events: native events with one data object, which all listeners share and may write results into.
 * Each module adds the events that it dispatches to this interface, next to its own code:
 *
 *     declare module './events.ts' {
 *       interface GcEvents { pulldown: undefined }
 *     }
 */
// biome-ignore lint/suspicious/noEmptyInterface: extended by the modules that dispatch the events
export interface GcEvents {}

export type EventName = Extract<keyof GcEvents, string>;
export type Listener<K extends EventName> = (data: GcEvents[K], event: GcEvent<K>) => void;
export type DataOf<K extends EventName> = undefined extends GcEvents[K]
  ? [data?: GcEvents[K]]
  : [data: GcEvents[K]];

export class GcEvent<K extends EventName = EventName> extends CustomEvent<GcEvents[K]> {}

/** Dispatches an event on an element. The event bubbles to all ancestors. */
export function raise<K extends EventName>(target: EventTarget, name: K, ...[data]: DataOf<K>): void {
  target.dispatchEvent(new GcEvent<K>(name, { detail: data, bubbles: true }));
}

/** Dispatches an event that does not bubble. */
export function raiseOwn<K extends EventName>(target: EventTarget, name: K, ...[data]: DataOf<K>): void {
  target.dispatchEvent(new GcEvent<K>(name, { detail: data }));
}

/**
 * Listens to a framework event, but not to a native event of the same name. Returns a function that removes the
 * listener.
 */
export function listen<K extends EventName>(target: EventTarget, name: K, listener: Listener<K>): () => void {
  const handler = (event: Event): void => {
    if (event instanceof GcEvent) listener(event.detail ?? undefined, event);
  };
  target.addEventListener(name, handler);
  return () => target.removeEventListener(name, handler);
}
