import { listen } from '../platform/events.ts';
import { gc_popup } from '../widgets/popup.ts';

/** Adds a button to an alert, as an alternative to closing it. Returns false if there is no alert. */
export function addLink(
  alert: HTMLElement | undefined,
  text: string,
  go: (popup: gc_popup) => void,
): boolean {
  const popup = alert && gc_popup.of(alert);
  if (!popup) return false;
  popup.footer().style.display = '';
  listen(popup.addButton(text, 1), 'gc.drag.click', () => go(popup));
  return true;
}
