import type { Html } from './markup.ts';
import { keepFocus } from './replacedElements.ts';
import { endWidgets } from './widget.ts';

export type Content = Html | string | Node;

/** Creates an element with classes and content. Strings are inserted as text, not as HTML. */
export function make<K extends keyof HTMLElementTagNameMap>(
  tag: K,
  classes = '',
  ...content: Content[]
): HTMLElementTagNameMap[K] {
  const element = document.createElement(tag);
  if (classes) element.className = classes;
  element.append(...content.flatMap(nodes));
  return element;
}

/** Removes an element from the page, after destroying all widgets on it and inside it. */
export function remove(element: Element): void {
  endInside(element);
  endWidgets(element);
  element.remove();
}

/**
 * Removes a row of a list that stays open and leaves an empty space in its place, so that no other row moves under the
 * player's finger.
 */
export function removeInPlace(row: HTMLElement): void {
  const place = document.createElement(row.localName);
  Object.assign(place.style, { height: `${row.offsetHeight}px`, visibility: 'hidden' });
  row.before(place);
  remove(row);
}

/** Removes the content of an element. */
export function empty(element: Element): void {
  endInside(element);
  element.replaceChildren();
}

/** Replaces the content of an element. If the new content still has the focused control, it keeps the focus. */
export function setContent(element: Element, ...content: Content[]): void {
  keepFocus(element, () => {
    endInside(element);
    element.replaceChildren(...content.flatMap(nodes));
  });
}

/** Appends content to an element. */
export function addContent(element: Element, ...content: Content[]): void {
  element.append(...content.flatMap(nodes));
}

/** Whether an element is rendered, even if it is transparent or scrolled out of view. */
export const isVisible = (element: Element): boolean =>
  element.getClientRects().length > 0 && getComputedStyle(element).visibility === 'visible';

type Parts<K extends string> = Record<K, HTMLElement>;

/**
 * Returns rendered parts of an element by their classes, such as the controls of a screen. A missing part is a mistake
 * in the markup, so it throws.
 */
export function partsOf<K extends string>(element: Element, ...names: K[]): Parts<K> {
  return Object.fromEntries(names.map((name) => [name, partOf(element, name, HTMLElement)])) as Parts<K>;
}

/**
 * Returns one rendered part that must be of the given type, such as a field: `partOf(form, 'name', HTMLInputElement)`.
 */
export function partOf<E extends HTMLElement>(element: Element, name: string, kind: new () => E): E {
  const part = element.getElementsByClassName(name)[0];
  if (part instanceof kind) return part;
  throw new Error(`Missing ${kind.name} ".${name}" in ${element.tagName} .${element.className}`);
}

function nodes(content: Content): (Node | string)[] {
  if (typeof content === 'string' || content instanceof Node) return [content];
  const template = document.createElement('template');
  template.innerHTML = content.toString();
  return [...template.content.childNodes];
}

/** Innermost first, so that a widget can still reach the widgets around it while it ends. */
function endInside(element: Element): void {
  for (const inner of [...element.querySelectorAll('*')].reverse()) endWidgets(inner);
}
