import { listen, raise, raiseOwn } from '../platform/events.ts';

declare module '../platform/events.ts' {
  interface GcEvents {
    /** The usable size has changed. */
    resized: undefined;
  }
}

const DEBOUNCE = 15;
const uses = new WeakMap<Element, number>();

/** Everyone who lays out anew when the window's size changes, in the order in which they came. */
export const Window = {
  _id: 0,
  _lastResize: 0 as ReturnType<typeof setTimeout> | 0,
  _widgets: new Map<string, Element>(),

  /** One entry for each element, however many widgets live on it: it lasts until the last of them has left. */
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

  /** Tells everyone, once for a whole burst of changes. */
  resize(): void {
    clearTimeout(Window._lastResize || undefined);
    Window._lastResize = setTimeout(() => {
      Window._lastResize = 0;
      for (const element of [...Window._widgets.values()]) raiseOwn(element, 'resized');
    }, DEBOUNCE);
  },
};
