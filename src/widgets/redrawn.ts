/** Screens draw themselves anew at any time, also under a finger. This finds what its gesture goes on with. */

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
