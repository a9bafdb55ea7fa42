import { listen } from '../platform/events.ts';

/** The keyboard shortcut for a hold, in the format of `aria-keyshortcuts`. */
export const HOLD_KEY = 'Shift+Enter';

/**
 * Listens to taps on an element, and calls back with the tapped part. Taps come from a finger, the mouse, the keyboard
 * or assistive devices.
 */
export function onClick(element: Element, callback: (target: Element, event: Event) => void): void {
  listen(element, 'gc.drag.click', (_, event) => {
    if (event.target instanceof Element) callback(event.target, event);
  });
}

/**
 * Listens to long presses of a finger or the mouse, and to Shift+Enter. No tap follows. Meanwhile, a ring fills around
 * the element, or around the part that `around` returns. It should return nothing where a hold has no effect.
 */
export function onHold(
  element: Element,
  callback: (target: Element) => void,
  around: (target: Element) => Element | null | undefined = () => element,
): void {
  if (element instanceof HTMLButtonElement) element.ariaKeyShortcuts = HOLD_KEY;
  listen(element, 'gc.drag.start', (press, { target }) => {
    if (target instanceof Element) press.ring ??= around(target) ?? undefined;
  });
  listen(element, 'gc.drag.hold', (press, { target }) => {
    press.handled = true;
    if (target instanceof Element) callback(target);
  });
}
