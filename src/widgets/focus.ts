import { pathOf, successor } from '../platform/redrawn.ts';

interface Holder {
  layer: HTMLElement;
  /** What is read out: the layer, or the dialog that it was made around. */
  dialog: HTMLElement;
  /** Where the focus was before the layer came, and all around it: it may be drawn anew meanwhile. */
  before: Element[];
}

const CONTROLS = 'a[href], button, input, select, textarea, [tabindex]';

/** Layers that hold the keyboard, the newest last. */
const holders: Holder[] = [];

/** Keeps the keyboard in a layer until the operation that this gives is called, or a newer layer comes. */
export function holdFocus(layer: HTMLElement, dialog = layer): () => void {
  const holder = { layer, dialog, before: pathOf(document.activeElement) };
  if (!holders.length) {
    document.addEventListener('focusin', onFocus);
    document.addEventListener('keydown', onTab);
  }
  holders.push(holder);
  dialog.tabIndex = -1;
  enter(holder);
  return () => release(holder);
}

function release(holder: Holder): void {
  const { layer, before } = holder;
  holders.splice(holders.indexOf(holder), 1);
  if (!holders.length) {
    document.removeEventListener('focusin', onFocus);
    document.removeEventListener('keydown', onTab);
  }
  // What was opened from this layer returns to where this one was opened from.
  for (const other of holders) if (layer.contains(other.before[0] ?? null)) other.before = before;
  const { activeElement, body } = document;
  if (activeElement !== body && !layer.contains(activeElement)) return;
  const back = successor(before);
  if (back instanceof HTMLElement && back !== body) back.focus({ preventScroll: true });
  else enter(topmost());
}

const topmost = (): Holder | undefined => holders.findLast(({ layer }) => isShown(layer));

const enter = (holder: Holder | undefined): void => holder?.dialog.focus({ preventScroll: true });

function onFocus({ target }: FocusEvent): void {
  const top = topmost();
  if (top && target instanceof Node && !top.layer.contains(target)) enter(top);
}

/** Leads from the last control of the layer to its first, and back. */
function onTab(event: KeyboardEvent): void {
  const top = event.key === 'Tab' && topmost();
  if (!top) return;
  const controls = [...top.layer.querySelectorAll<HTMLElement>(CONTROLS)].filter(isReachable);
  const first = controls[0];
  const last = controls.at(-1);
  const here = controls.find((control) => control === document.activeElement);
  if (here && here !== (event.shiftKey ? first : last)) return;
  event.preventDefault();
  (event.shiftKey ? last : first)?.focus();
}

const isReachable = (control: HTMLElement): boolean =>
  control.tabIndex >= 0 && !control.closest(':disabled, [inert]') && isShown(control);

const isShown = (element: HTMLElement): boolean =>
  element.getClientRects().length > 0 && getComputedStyle(element).visibility !== 'hidden';
