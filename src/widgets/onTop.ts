import { isVisible, remove } from '../platform/dom.ts';
import { pathOf, successor } from '../platform/redrawn.ts';
import type { Widget } from '../platform/widget.ts';
import { shield, shieldBelow } from './shield.ts';

/** What lies over the game, and waits for the player: the uppermost has the keyboard, and closes first. */

interface LayerOptions {
  /** What the Escape key and the phone's Back do. They do nothing with a layer that the player cannot close. */
  dismiss: () => void;
  /** What is read out, and takes the focus: the layer, or the dialog that it was made around. */
  dialog?: HTMLElement;
  /** What lies beneath, where that is not the whole page. The keyboard reaches the rest. */
  covered?: Element[];
}

interface Layer extends LayerOptions {
  element: HTMLElement;
  dialog: HTMLElement;
  /** Where the focus was before the layer came, and all around it: it may be drawn anew meanwhile. */
  before: Element[];
}

const CONTROLS = 'a[href], button, input, select, textarea, [tabindex]';

/** From the lowest to the uppermost. */
const layers: Layer[] = [];

const topmost = (): Layer | undefined => layers.at(-1);

/** The element of the uppermost layer. */
export const topLayer = (): HTMLElement | undefined => topmost()?.element;

/** Whether something lies over the game that waits for the player. */
export const hasDialog = (): boolean => layers.length > 0;

/** Closes the uppermost layer as the player would. False when there is none. */
export function dismissTop(): boolean {
  const top = topmost();
  top?.dismiss();
  return Boolean(top);
}

/** Takes all layers away. */
export function closeLayers(): void {
  for (const { element } of layers.toReversed()) remove(element);
}

/** Says that a widget lies over the game, until it ends. */
export function layOver(widget: Widget, options: LayerOptions): void {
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
  widget.own(() => lift(layer));
  widget.own(shield());
  shieldBelow(widget);
}

function lift(layer: Layer): void {
  const { element, before, covered = [] } = layer;
  layers.splice(layers.indexOf(layer), 1);
  if (!layers.length) {
    removeEventListener('focusin', onFocus);
    removeEventListener('keydown', onKey);
  }
  for (const part of covered) part.toggleAttribute('inert', false);
  // What was opened from this layer returns to where this one was opened from.
  for (const other of layers) if (other.before.includes(element)) other.before = before;
  const { activeElement, body } = document;
  if (activeElement !== body && !element.contains(activeElement)) return;
  const back = successor(before);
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

/** Leads from the last control of the layer to its first, and back. */
function onTab(event: KeyboardEvent): void {
  const top = topmost();
  if (!top || top.covered) return;
  const controls = [...top.element.querySelectorAll<HTMLElement>(CONTROLS)].filter(isReachable);
  const first = controls[0];
  const last = controls.at(-1);
  const here = controls.find((control) => control === document.activeElement);
  if (here && here !== (event.shiftKey ? first : last)) return;
  event.preventDefault();
  (event.shiftKey ? last : first)?.focus();
}

const isReachable = (control: HTMLElement): boolean =>
  control.tabIndex >= 0 && !control.closest(':disabled, [inert]') && isVisible(control);
