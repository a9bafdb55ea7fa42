/**
 * The framework's events: native events that carry one data record, which every listener shares and may
 * write answers into. Each module adds the events that it raises to this map, beside its own code:
 *
 *     declare module './events.ts' {
 *       interface GcEvents { pulldown: undefined }
 *     }
 */
// biome-ignore lint/suspicious/noEmptyInterface: filled by the modules that raise the events
export interface GcEvents {}

export type EventName = Extract<keyof GcEvents, string>;
export type Listener<K extends EventName> = (data: GcEvents[K], event: GcEvent<K>) => void;
export type DataOf<K extends EventName> = undefined extends GcEvents[K]
  ? [data?: GcEvents[K]]
  : [data: GcEvents[K]];

export class GcEvent<K extends EventName = EventName> extends CustomEvent<GcEvents[K]> {}

/** Raises an event on an element: its own listeners hear it first, then those of each ancestor. */
export function raise<K extends EventName>(target: EventTarget, name: K, ...[data]: DataOf<K>): void {
  target.dispatchEvent(new GcEvent<K>(name, { detail: data, bubbles: true }));
}

/** Raises an event that only the target's own listeners hear. */
export function raiseOwn<K extends EventName>(target: EventTarget, name: K, ...[data]: DataOf<K>): void {
  target.dispatchEvent(new GcEvent<K>(name, { detail: data }));
}

/** Hears a framework event, never a native one of the same name. Gives the operation that ends it. */
export function listen<K extends EventName>(target: EventTarget, name: K, listener: Listener<K>): () => void {
  const hear = (event: Event): void => {
    if (event instanceof GcEvent) listener(event.detail ?? undefined, event);
  };
  target.addEventListener(name, hear);
  return () => target.removeEventListener(name, hear);
}
