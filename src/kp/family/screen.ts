import { string } from '../../core/strings.ts';
import { make, remove } from '../../platform/dom.ts';
import { imageAt } from '../../platform/images.ts';
import type { Widget } from '../../platform/widget.ts';
import { gc_fullscreen, nameAfter } from '../../widgets/layer.ts';
import { pressable } from '../../widgets/pressable.ts';
import { onClick } from '../../widgets/taps.ts';
import { Text } from '../../widgets/text.ts';
import '../texts.ts';

/** Returns an element that a game's own markup must contain. Throws if it is missing. */
export function find(element: Element, selector: string): HTMLElement {
  const part = element.querySelector(selector);
  if (part instanceof HTMLElement) return part;
  throw new Error(`There is no "${selector}" in ${element.tagName} .${element.className}`);
}

/** Puts a widget's element on a layer over the game. The layer is removed with the widget. */
export function overGame(widget: Widget, classes = '', dismiss?: () => void): HTMLElement {
  const layer = make('div', classes, widget.element);
  gc_fullscreen.on(layer, { dismiss });
  widget.addCleanup(() => remove(layer));
  return layer;
}

/** Makes an element the close button of a widget. If it is empty, it shows a cross. */
export function closeBy(widget: Widget, exit: HTMLElement, close: () => void): void {
  if (!exit.childNodes.length) exit.append(imageAt(Text.XIcon));
  exit.classList.add('exit');
  exit.ariaLabel = string('buttonCancel');
  widget.addCleanup(pressable(exit));
  onClick(exit, close);
}

/**
 * Opens a widget's element as a screen over the game; its `.exit` closes it. See `screen.css` for other elements that
 * the markup can contain.
 */
export function openScreen(widget: Widget, closed: () => void = () => {}): void {
  const { element } = widget;
  element.classList.add('familyScreen');
  element.role = 'dialog';
  const title = element.querySelector('.title');
  if (title) nameAfter(title, element);
  const close = (): void => {
    remove(layer);
    closed();
  };
  const layer = overGame(widget, 'shade', close);
  closeBy(widget, find(element, '.exit'), close);
}

/** Marks the open one of several tabs, or of their contents. */
export function markOpen(all: Iterable<Element>, open: number): void {
  for (const [index, one] of [...all].entries()) {
    one.classList.toggle('selected', index === open);
    one.ariaCurrent = String(index === open);
  }
}

/** Returns a button that replaces a list after a failed request, and requests it again. */
export function retryButton(retry: () => void): HTMLElement {
  const button = make('button', 'again', string('buttonRefresh'));
  onClick(button, retry);
  return button;
}
