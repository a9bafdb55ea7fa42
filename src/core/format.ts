import { formatDate } from './dates.ts';

/** Values for placeholders: a list for "{0}", "{1}" and so on, or one record for placeholders such as "{name}". */
export type Fills<Value> = readonly Value[] | readonly [Readonly<Record<string, Value>>];

/** Fills the placeholders of a text. Dates can have a pattern, as in "{0:yyyy-MM-dd}". */
export const format = (text: string, ...fills: Fills<unknown>): string =>
  fillIn(text, fills, (value, form) => String((form ? formatDate(form, value) : value) ?? ''));

/** Fills the placeholders of a text with values that `write` converts. Placeholders without a value stay. */
export function fillIn<Value>(
  text: string,
  fills: Fills<Value>,
  write: (value: Value, form?: string) => string,
): string {
  const values = Object.entries(isNamed(fills) ? fills[0] : fills);
  return text.replace(/\{(\w+)(?::(.*?))?\}/g, (place, name: string, form?: string) => {
    const found = values.find(([key]) => key === name);
    return found ? write(found[1], form) : place;
  });
}

function isNamed<Value>(fills: Fills<Value>): fills is readonly [Readonly<Record<string, Value>>] {
  const [first] = fills;
  return typeof first === 'object' && first !== null && Object.getPrototypeOf(first) === Object.prototype;
}

/** Separates thousands. `split` receives the leading zeros separately, since counters show them paler. */
export function thousands(
  value: number | string,
  separator = ',',
  split?: { zero?: string; num?: string },
): string {
  const grouped = String(value).replace(/\d+/g, (digits) =>
    digits.replace(/\B(?=(\d{3})+$)/g, () => separator),
  );
  if (split) {
    const leading = leadingZeros(grouped, separator);
    split.zero = grouped.slice(0, leading);
    split.num = grouped.slice(leading);
  }
  return grouped;
}

/** Escapes text for HTML. Quotes are not escaped: do not use it in attributes. */
export const escapeHtml = (text: string): string =>
  text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('>', '&gt;');

function leadingZeros(text: string, separator: string): number {
  if (!text.startsWith('0')) return 0;
  let end = 0;
  while (end < text.length - 1 && (text[end] === '0' || separator.includes(text[end] ?? ''))) end++;
  return end;
}
