import type { Html } from './markup.ts';
import { endWidgets } from './widget.ts';

export type Content = Html | string | Node;

/** Makes an element with classes and content; text stays text. */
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

/** Takes an element out of the page, after ending every widget on it and inside it. */
export function remove(element: Element): void {
  endInside(element);
  endWidgets(element);
  element.remove();
}

/** Removes all that an element holds. */
export function empty(element: Element): void {
  endInside(element);
  element.replaceChildren();
}

/** Replaces what an element holds. */
export function setContent(element: Element, ...content: Content[]): void {
  endInside(element);
  element.replaceChildren(...content.flatMap(nodes));
}

/** Adds to what an element holds. */
export function addContent(element: Element, ...content: Content[]): void {
  element.append(...content.flatMap(nodes));
}

function nodes(content: Content): (Node | string)[] {
  if (typeof content === 'string' || content instanceof Node) return [content];
  const template = document.createElement('template');
  template.innerHTML = content.toString();
  return [...template.content.childNodes];
}

/** Innermost first, so that a widget can still reach the ones around it while it ends. */
function endInside(element: Element): void {
  for (const inner of [...element.querySelectorAll('*')].reverse()) endWidgets(inner);
}
