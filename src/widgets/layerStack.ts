import { isVisible, remove } from '../platform/dom.ts';
import { findReplacement, pathOf } from '../platform/replacedElements.ts';
import type { Widget } from '../platform/widget.ts';
import { shield, shieldBelow } from './shield.ts';

/** The stack of open layers, such as dialogs. The topmost one has the keyboard focus and closes first. */

interface LayerOptions {
  /** Runs on Escape and the phone's Back button. Does nothing if the player cannot close the layer. */
  dismiss: () => void;
  /** The element that screen readers read and that gets the focus: the layer itself, or the dialog inside it. */
  dialog?: HTMLElement;
  /**
   * The parts of the page below the layer, if it does not cover the whole page. The keyboard can reach the other parts.
   */
  covered?: Element[];
}

interface Layer extends LayerOptions {
  element: HTMLElement;
  dialog: HTMLElement;
  /**
   * The element that had the focus before the layer opened, and its ancestors. They may be replaced in the meantime.
   */
  before: Element[];
}

const CONTROLS = 'a[href], button, input, select, textarea, [tabindex]';

/** From bottom to top. */
const layers: Layer[] = [];

const topmost = (): Layer | undefined => layers.at(-1);

/** Returns the element of the topmost layer. */
export const topLayer = (): HTMLElement | undefined => topmost()?.element;

/** Whether any layer is open. */
export const hasDialog = (): boolean => layers.length > 0;

/** Closes the topmost layer like the player would. Returns false if there is none. */
export function dismissTop(): boolean {
  const top = topmost();
  top?.dismiss();
  return Boolean(top);
}

/** Removes all layers. */
export function closeLayers(): void {
  for (const { element } of layers.toReversed()) remove(element);
}

/** Registers a widget as a layer above the game, until it ends. */
export function registerLayer(widget: Widget, options: LayerOptions): void {
  const { element } = widget;
  const layer = { dialog: element, ...options, element, before: pathOf(document.activeElement) };
  if (!layers.length) {
    addEventListener('focusin', onFocus);
    addEventListener('keydown', onKey);
  }
  layers.push(layer);
  for (const part of layer.covered ?? []) part.toggleAttribute('inert', true);
  layer.dialog.tabIndex = -1;
  enter(layer);
  widget.addCleanup(() => removeLayer(layer));
  widget.addCleanup(shield());
  shieldBelow(widget);
}

function removeLayer(layer: Layer): void {
  const { element, before, covered = [] } = layer;
  layers.splice(layers.indexOf(layer), 1);
  if (!layers.length) {
    removeEventListener('focusin', onFocus);
    removeEventListener('keydown', onKey);
  }
  for (const part of covered) part.toggleAttribute('inert', false);
  // If another layer was opened from this one, its focus will return to where this one was opened.
  for (const other of layers) if (other.before.includes(element)) other.before = before;
  const { activeElement, body } = document;
  if (activeElement !== body && !element.contains(activeElement)) return;
  const back = findReplacement(before);
  if (back instanceof HTMLElement && back !== body) back.focus({ preventScroll: true });
  else enter(topmost());
}

const enter = (layer: Layer | undefined): void => layer?.dialog.focus({ preventScroll: true });

function onFocus({ target }: FocusEvent): void {
  const top = topmost();
  if (top && !top.covered && target instanceof Node && !top.element.contains(target)) enter(top);
}

function onKey(event: KeyboardEvent): void {
  if (event.key === 'Escape' && !event.repeat) dismissTop();
  if (event.key === 'Tab') onTab(event);
}

/** Moves the focus from the last control of the layer to its first, and back. The browser does the rest. */
function onTab(event: KeyboardEvent): void {
  const top = topmost();
  if (!top || top.covered) return;
  const controls = [...top.element.querySelectorAll<HTMLElement>(CONTROLS)].filter(isReachable);
  // This may also be a part of the layer that is not a control, such as a page of a form.
  const { activeElement: here } = document;
  const side = event.shiftKey ? Node.DOCUMENT_POSITION_PRECEDING : Node.DOCUMENT_POSITION_FOLLOWING;
  const isNext = (control: HTMLElement): boolean =>
    Boolean(here && here.compareDocumentPosition(control) & side);
  if (top.element.contains(here) && controls.some(isNext)) return;
  event.preventDefault();
  controls.at(event.shiftKey ? -1 : 0)?.focus();
}

const isReachable = (control: HTMLElement): boolean =>
  control.tabIndex >= 0 && !control.closest(':disabled, [inert]') && isVisible(control);
