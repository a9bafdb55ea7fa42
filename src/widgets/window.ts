import { listen, raise, raiseOwn } from '../platform/events.ts';

declare module '../platform/events.ts' {
  interface GcEvents {
    /** The usable size of the window has changed. */
    resized: undefined;
  }
}

const DEBOUNCE = 15;
const uses = new WeakMap<Element, number>();

/** All elements that update their layout when the window changes, in the order of their registration. */
export const Window = {
  _id: 0,
  _lastResize: 0 as ReturnType<typeof setTimeout> | 0,
  _widgets: new Map<string, Element>(),

  /**
   * Adds one entry for each element, even if it has several widgets. The entry stays until the last of them has ended.
   */
  register(element: Element): string | undefined {
    const used = uses.get(element) ?? 0;
    uses.set(element, used + 1);
    if (used) return undefined;
    if (!Window._id) listen(window, 'resized', () => Window.resize());
    Window._id++;
    const id = String(Window._id);
    element.setAttribute('_gid', id);
    Window._widgets.set(id, element);
    return id;
  },

  unregister(element: Element): void {
    const used = (uses.get(element) ?? 0) - 1;
    if (used > 0) return void uses.set(element, used);
    uses.delete(element);
    Window._widgets.delete(element.getAttribute('_gid') ?? '');
    element.removeAttribute('_gid');
  },

  get: (id: string): Element | undefined => Window._widgets.get(id),

  trigger(id: string): void {
    const element = Window.get(id);
    if (element) raise(element, 'resized');
  },

  /** Notifies all elements, once for several changes in a row. */
  resize(): void {
    clearTimeout(Window._lastResize || undefined);
    Window._lastResize = setTimeout(() => {
      Window._lastResize = 0;
      for (const element of [...Window._widgets.values()]) raiseOwn(element, 'resized');
    }, DEBOUNCE);
  },
};
