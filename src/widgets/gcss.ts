import { Core } from '../core/core.ts';
import { each_a, once } from '../core/flow.ts';
import { GC } from '../core/gc.ts';
import { files } from '../platform/address.ts';
import { make } from '../platform/dom.ts';

/** Functions for movements and styles of single elements. Those that change an element return it. */

const CHECKS = 11;
const CHECK_GAP = 10;
/**
 * Milliseconds for each second of a transition. After this time it counts as ended, since hidden pages get no
 * `transitionend`.
 */
export const TRANSITION_TIMEOUT = 1500;

/** Whether the player prefers reduced motion. */
export const prefersReducedMotion = (): boolean => matchMedia('(prefers-reduced-motion: reduce)').matches;

const listening = new WeakMap<Element, Set<() => void>>();

export function bindTransitionEnd<E extends Element>(element: E, callback: () => void): E {
  const stop = onTransitionEnd(element, callback);
  listening.set(element, (listening.get(element) ?? new Set()).add(stop));
  return element;
}

export function unbindTransitionEnd<E extends Element>(element: E): E {
  for (const stop of listening.get(element) ?? []) stop();
  listening.delete(element);
  return element;
}

/** Listens to the element's own transitions, not to those inside it. Returns a function that removes the listener. */
function onTransitionEnd(element: Element, callback: () => void): () => void {
  const handler = (event: Event): void => {
    if (event.target === element) callback();
  };
  element.addEventListener('transitionend', handler);
  return () => element.removeEventListener('transitionend', handler);
}

/** From now on, changes of the property are animated. */
export function transition(
  element: HTMLElement,
  property = 'all',
  seconds = 1,
  timing = 'linear',
): HTMLElement {
  settleLayout(element);
  element.style.transition = `${property} ${seconds || 1}s ${timing}`;
  return element;
}

/** Ends a transition immediately, with its final value. */
export function removeTransition(element: HTMLElement): HTMLElement {
  // With a duration of 0 alone, the current transition would continue.
  element.style.transition = 'none';
  settleLayout(element);
  return element;
}

/** Sets a transform: one function with its arguments, or several functions. Without any, returns the current matrix. */
export function transform(element: HTMLElement): string[];
export function transform(
  element: HTMLElement,
  action: string | string[],
  ...args: (string | number)[]
): HTMLElement;
export function transform(
  element: HTMLElement,
  action?: string | string[],
  ...args: (string | number)[]
): HTMLElement | string[] {
  if (!action) return matrix(getComputedStyle(element).transform);
  element.style.transform = Array.isArray(action) ? action.join(' ') : `${action}(${args.join(',')})`;
  return element;
}

export function removeTransform(element: HTMLElement): HTMLElement {
  element.style.transform = '';
  return element;
}

/** Returns the numbers of a transform, without the 3 in the name `matrix3d`. */
export const matrix = (text: string): string[] =>
  text.replace(/\w+\(/g, '').match(/-?[\d.]+(e[+-]?\d+)?/g) ?? [''];

export function _pixel(value?: string | number): string {
  return typeof value === 'number' ? `${value}px` : (value ?? '0px');
}

export const cmdTranslate = (x?: string | number, y?: string | number, z?: string | number): string =>
  `translate3d(${_pixel(x)},${_pixel(y)},${_pixel(z)})`;
export const cmdScale = (x: number, y: number): string => `scale(${x},${y})`;
export const cmdRotate = (degrees: number, axis: '' | 'X' | 'Y' | 'Z' = ''): string =>
  `rotate${axis}(${degrees}deg)`;

export const translate = (element: HTMLElement, left: number, top: number): HTMLElement =>
  transform(element, [cmdTranslate(left, top)]);
export const translate2d = (element: HTMLElement, left: number, top: number): HTMLElement =>
  transform(element, 'translate', _pixel(left), _pixel(top));
export const scale = (element: HTMLElement, x: number, y: number): HTMLElement =>
  transform(element, [cmdScale(x, y)]);
export const rotate = (element: HTMLElement, degrees: number): HTMLElement =>
  transform(element, [cmdRotate(degrees)]);
export const rotateX = (element: HTMLElement, degrees: number): HTMLElement =>
  transform(element, [cmdRotate(degrees, 'X')]);
export const rotateY = (element: HTMLElement, degrees: number): HTMLElement =>
  transform(element, [cmdRotate(degrees, 'Y')]);
export const rotateZ = (element: HTMLElement, degrees: number): HTMLElement =>
  transform(element, [cmdRotate(degrees, 'Z')]);

export function origin(element: HTMLElement, x: string | number, y: string | number): HTMLElement {
  element.style.transformOrigin = `${x} ${y}`;
  return element;
}

export function opacity(element: HTMLElement, value: number): HTMLElement {
  element.style.opacity = String(value);
  return element;
}

/** Returns the position of an element in the document, or relative to another element. */
export function offset(element: Element, other?: Element): { left: number; top: number } {
  const box = element.getBoundingClientRect();
  const from = other?.getBoundingClientRect() ?? { left: -scrollX, top: -scrollY };
  return { left: box.left - from.left, top: box.top - from.top };
}

/** Returns the size of an element without its padding. */
export function innerSize(element: HTMLElement): { width: number; height: number } {
  const { paddingLeft, paddingRight, paddingTop, paddingBottom } = getComputedStyle(element);
  return {
    width: element.clientWidth - Number.parseFloat(paddingLeft) - Number.parseFloat(paddingRight),
    height: element.clientHeight - Number.parseFloat(paddingTop) - Number.parseFloat(paddingBottom),
  };
}

/** Moves an element by an offset, and removes the offset at the end. */
export function slide(
  element: HTMLElement,
  x: number,
  y: number,
  seconds: number,
  callback?: () => void,
): HTMLElement {
  transition(element, 'transform', seconds);
  const finish = (): void => {
    clearTimeout(timer);
    stop();
    removeTransform(removeTransition(element));
    callback?.();
  };
  const stop = onTransitionEnd(element, finish);
  const timer = setTimeout(finish, seconds * TRANSITION_TIMEOUT);
  return translate2d(element, x, y);
}

/** Calls back when a sample element has changed its height, or after a timeout. */
export function waitStyleChange(sample: HTMLElement, before: number, callback: () => void): void {
  let checks = 0;
  const check = (): void => {
    checks++;
    if (sample.offsetHeight === before && checks < CHECKS) {
      setTimeout(check, CHECK_GAP);
      return;
    }
    sample.remove();
    callback();
  };
  setTimeout(check, CHECK_GAP);
}

/** Calls back when style sheets have given all these classes a size, or after a timeout. */
export function loadStyle(classes: string[], callback: () => void): void {
  const watch = (name: string, done: () => void): void => {
    const sample = make('span', '', 'Ag');
    sample.style.cssText = 'position:absolute;visibility:hidden';
    document.body.append(sample);
    const before = sample.offsetHeight;
    sample.classList.add(name);
    waitStyleChange(sample, before, done);
  };
  each_a(classes, watch, () => callback());
}

/** Declares a font and calls back when it has loaded, or after a timeout: the game does not wait for fonts. */
export function loadFont(typeface: string, url: string, callback: () => void): void {
  const font = declareFont(typeface, url);
  // The callback runs outside of the promise, so that its exceptions reach the page's error handler.
  const done = once(() => queueMicrotask(callback));
  setTimeout(done, CHECKS * CHECK_GAP);
  font.load().then(done, done);
}

/** Declares a font. The browser loads it as soon as it needs one of its letters. */
export function declareFont(typeface: string, url: string, letters?: FontFaceDescriptors): FontFace {
  const address = fontAddress(url);
  const source = url.endsWith('.otf')
    ? `url('${address}') format('truetype')`
    : `url('${address}.woff?v=1') format('woff'),url('${address}.ttf?v=1') format('truetype')`;
  const font = new FontFace(typeface, source, letters);
  document.fonts.add(font);
  return font;
}

function fontAddress(url: string): string {
  if (!url.startsWith('/')) return files.staticUrl(url);
  if (GC.native.ready) return url.slice(1);
  return Core._prefix ? Core._prefix + url.slice(1) : files.staticUrl(url);
}

/** Makes the browser apply all earlier changes, by reading a size. */
function settleLayout(element: HTMLElement): void {
  void element.offsetHeight;
}
