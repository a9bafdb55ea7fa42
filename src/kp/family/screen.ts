import { string } from '../../core/strings.ts';
import { make, remove } from '../../platform/dom.ts';
import { imageAt } from '../../platform/images.ts';
import type { Widget } from '../../platform/widget.ts';
import { onEscape } from '../../widgets/escape.ts';
import { gc_fullscreen } from '../../widgets/layer.ts';
import { pressable } from '../../widgets/pressable.ts';
import { onClick } from '../../widgets/taps.ts';
import { Text } from '../../widgets/text.ts';
import '../texts.ts';

let titles = 0;

/** A part that a game's own markup must hold. A missing one is a mistake of the markup, and told at once. */
export function find(element: Element, selector: string): HTMLElement {
  const part = element.querySelector(selector);
  if (part instanceof HTMLElement) return part;
  throw new Error(`There is no "${selector}" in ${element.tagName} .${element.className}`);
}

/** Puts a widget's element on a layer over the game, which goes with the widget. */
export function overGame(widget: Widget, classes = ''): HTMLElement {
  const layer = make('div', classes, widget.element);
  gc_fullscreen.on(layer);
  widget.own(() => remove(layer));
  return layer;
}

/** Lets a control and the Escape key close what a widget shows. A control without a look of its own becomes a cross. */
export function closeBy(widget: Widget, exit: HTMLElement, close: () => void): void {
  if (!exit.childNodes.length) exit.append(imageAt(Text.XIcon));
  exit.classList.add('exit');
  exit.ariaLabel = string('buttonCancel');
  widget.own(pressable(exit));
  widget.own(onEscape(close));
  onClick(exit, close);
}

/**
 * Opens a widget's element as a screen over the game, which its ".exit" closes. The sheet beside this file dresses what
 * else the markup holds.
 */
export function openScreen(widget: Widget, closed: () => void = () => {}): void {
  const { element } = widget;
  element.classList.add('familyScreen');
  nameAfterTitle(element);
  const layer = overGame(widget, 'shade');
  closeBy(widget, find(element, '.exit'), () => {
    remove(layer);
    closed();
  });
}

/** Who cannot see the screen is told its title, also one that is set later. */
function nameAfterTitle(element: HTMLElement): void {
  const title = element.querySelector('.title');
  element.role = 'dialog';
  if (!title) return;
  titles++;
  title.id ||= `familyTitle${titles}`;
  element.setAttribute('aria-labelledby', title.id);
}

/** Marks which one of some tabs is open, or of what lies behind them. */
export function markOpen(all: Iterable<Element>, open: number): void {
  for (const [index, one] of [...all].entries()) {
    one.classList.toggle('selected', index === open);
    one.ariaCurrent = String(index === open);
  }
}

/** Stands where a list could not be had, and asks for it anew. */
export function againButton(again: () => void): HTMLElement {
  const button = make('button', 'again', string('buttonRefresh'));
  onClick(button, again);
  return button;
}
