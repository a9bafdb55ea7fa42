import { raise } from '../platform/events.ts';

const NATIVE = 'button, a[href], input';

/**
 * Lets the keyboard and assistive devices press an element that is not a native control. Returns a function that ends
 * this.
 */
export function pressable(element: HTMLElement): () => void {
  // Otherwise, the button would submit the form around it.
  if (element instanceof HTMLButtonElement && !element.hasAttribute('type')) element.type = 'button';
  if (element.matches(NATIVE)) return () => {};
  if (!element.hasAttribute('role')) element.setAttribute('role', 'button');
  if (!element.hasAttribute('tabindex')) element.tabIndex = 0;
  element.addEventListener('keydown', onKey);
  return () => element.removeEventListener('keydown', onKey);
}

/** Taps an element by script. Runs the listeners for taps and for clicks. */
export function press(element: HTMLElement): void {
  if (element.matches(':disabled')) return;
  raise(element, 'gc.drag.click');
  element.click();
}

function onKey(event: KeyboardEvent): void {
  const element = event.currentTarget;
  if (event.defaultPrevented || event.target !== element || !(element instanceof HTMLElement)) return;
  if (event.key !== 'Enter' && event.key !== ' ') return;
  event.preventDefault();
  if (!event.repeat) press(element);
}
