/** Screens draw themselves anew at any time, also under a finger. This finds what gestures and the focus go on with. */

/** An element, and all that it lies in. */
export const pathOf = (element: Element | null): Element[] =>
  element ? [element, ...pathOf(element.parentElement)] : [];

/** The pressed element, or the nearest one around it that is still in the page. */
export const remaining = (path: Element[]): Element =>
  path.find(({ isConnected }) => isConnected) ?? document.body;

/**
 * What a tap is meant for: the pressed element, or what stands in its place, if it is the same thing. A list may have
 * moved on: then it is nothing, since a wrong row is worse than none.
 */
export function tapTarget(path: Element[], at: Element | null): Element | undefined {
  const rest = remaining(path);
  if (rest === path[0]) return rest;
  const below = (inner: Element[]): Element[] => inner.slice(0, inner.indexOf(rest));
  if (at && at !== rest && rest.contains(at) && isSame(below(path), below(pathOf(at)))) return at;
  return nameOf(rest) ? rest : undefined;
}

/** What stands in the place of an element that has left the page, if it is the same thing; the element while it is there. */
export function successor(path: Element[], area = remaining(path)): Element | undefined {
  const [element] = path;
  if (!element || element.isConnected) return element;
  const rest = remaining(path);
  const before = path.slice(0, path.indexOf(rest));
  const isHeir = (at: Element): boolean => {
    const after = pathOf(at);
    return after.includes(rest) && isSame(before, after.slice(0, after.indexOf(rest)));
  };
  return [...area.querySelectorAll(element.localName)].find(isHeir);
}

/** Had the focus when it was drawn anew, and may come again: a list often waits for an answer in between. */
let lost: Element[] | undefined;

/** Draws an area anew. The focus stays with the thing that had it. */
export function keepFocus(area: Element, redraw: () => void): void {
  const { activeElement: focused, body } = document;
  if (focused && focused !== body)
    lost = focused !== area && area.contains(focused) ? pathOf(focused) : undefined;
  redraw();
  if (!lost) return;
  const heir = successor(lost, area);
  if (!(heir instanceof HTMLElement)) return;
  heir.focus({ preventScroll: true });
  lost = undefined;
}

function isSame(before: Element[], after: Element[]): boolean {
  const names = (path: Element[]): string => path.map(nameOf).join('');
  const rows = after.filter((element) => !nameOf(element) && hasTwin(element));
  const isThere = (row: Element): boolean =>
    before.some(({ tagName, textContent }) => tagName === row.tagName && textContent === row.textContent);
  return names(before) === names(after) && rows.every(isThere);
}

/** What tells a thing from others: its id and data, or the words on a control. Most elements have neither. */
function nameOf(element: Element): string {
  const marks = [element.id, ...(element instanceof HTMLElement ? Object.values(element.dataset) : [])];
  if (marks.some(Boolean)) return JSON.stringify(marks);
  return element.matches('button, a, [role="button"]') ? JSON.stringify(element.textContent) : '';
}

function hasTwin({ tagName, className, previousElementSibling, nextElementSibling }: Element): boolean {
  return [previousElementSibling, nextElementSibling].some(
    (other) => other?.tagName === tagName && other.className === className,
  );
}
