/**
 * Screens may render again at any time, even during a tap. These functions find the new element for an old one, so that
 * gestures and the focus can continue there.
 */

/** Returns an element and all its ancestors. */
export const pathOf = (element: Element | null): Element[] =>
  element ? [element, ...pathOf(element.parentElement)] : [];

/** Returns the first element of a path that is still in the page. */
export const nearestConnected = (path: Element[]): Element =>
  path.find(({ isConnected }) => isConnected) ?? document.body;

/**
 * Returns the target of a tap: the pressed element or, if it has been replaced, the new element at the same position,
 * provided that it represents the same item. The list may have changed in the meantime. Then there is no target, since
 * the wrong row is worse than none.
 */
export function tapTarget(path: Element[], at: Element | null): Element | undefined {
  const ancestor = nearestConnected(path);
  if (ancestor === path[0]) return ancestor;
  const below = (inner: Element[]): Element[] => inner.slice(0, inner.indexOf(ancestor));
  if (at && at !== ancestor && ancestor.contains(at) && isSame(below(path), below(pathOf(at)))) return at;
  return nameOf(ancestor) ? ancestor : undefined;
}

/** Returns the element or, if it has left the page, the element that represents the same item now. */
export function findReplacement(path: Element[], area = nearestConnected(path)): Element | undefined {
  const [element] = path;
  if (!element || element.isConnected) return element;
  const ancestor = nearestConnected(path);
  const before = path.slice(0, path.indexOf(ancestor));
  const isReplacement = (at: Element): boolean => {
    const after = pathOf(at);
    return after.includes(ancestor) && isSame(before, after.slice(0, after.indexOf(ancestor)));
  };
  return [...area.querySelectorAll(element.localName)].find(isReplacement);
}

/**
 * Path of the element that lost the focus in a rendering. It may return later: a list often shows a loading message
 * first.
 */
let lost: Element[] | undefined;

/** Renders an area again and keeps the focus on the same item. */
export function keepFocus(area: Element, redraw: () => void): void {
  const { activeElement: focused, body } = document;
  if (focused && focused !== body)
    lost = focused !== area && area.contains(focused) ? pathOf(focused) : undefined;
  redraw();
  if (!lost) return;
  const replacement = findReplacement(lost, area);
  if (!(replacement instanceof HTMLElement)) return;
  replacement.focus({ preventScroll: true });
  lost = undefined;
}

function isSame(before: Element[], after: Element[]): boolean {
  const names = (path: Element[]): string => path.map(nameOf).join('');
  const rows = after.filter((element) => !nameOf(element) && hasTwin(element));
  const isThere = (row: Element): boolean =>
    before.some(({ tagName, textContent }) => tagName === row.tagName && textContent === row.textContent);
  return names(before) === names(after) && rows.every(isThere);
}

/**
 * Identifies an element by its id and data attributes, a control by its text, or a text field by its placeholder. Returns
 * "" for most elements.
 */
function nameOf(element: Element): string {
  const marks = [element.id, ...(element instanceof HTMLElement ? Object.values(element.dataset) : [])];
  if (marks.some(Boolean)) return JSON.stringify(marks);
  if (element instanceof HTMLInputElement || element instanceof HTMLTextAreaElement)
    return element.placeholder;
  return element.matches('button, a, [role="button"]') ? JSON.stringify(element.textContent) : '';
}

function hasTwin({ tagName, className, previousElementSibling, nextElementSibling }: Element): boolean {
  return [previousElementSibling, nextElementSibling].some(
    (other) => other?.tagName === tagName && other.className === className,
  );
}
