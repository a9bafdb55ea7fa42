import { listen } from '../platform/events.ts';

/** Tells assistive devices which key stands for a hold. */
export const HOLD_KEY = 'Shift+Enter';

/**
 * Hears taps on an element, for as long as it is there, and which part of it has been tapped. A finger, the mouse, the
 * keyboard and assistive devices all make them.
 */
export function onClick(element: Element, callback: (target: Element, event: Event) => void): void {
  listen(element, 'gc.drag.click', (_, event) => {
    if (event.target instanceof Element) callback(event.target, event);
  });
}

/**
 * Hears a finger or the mouse that stays on an element, and Enter with the Shift key. No tap follows. A ring that fills
 * tells of it, around the element or a part of it. Where there is no such part, a hold has nothing to do.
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
