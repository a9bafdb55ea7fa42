import { formatDate } from './dates.ts';
import { Utils } from './language.ts';

/** Looks a text up by its key, else by the default key, and fills it. */
export type Lookup = (key: string, defaultKey?: string | null, ...fills: number[]) => string;

export const zero = (value: number): string => (value < 10 ? `0${value}` : String(value));

/** Fills "{0}", "{1}" and, with a date format, "{0:yyyy-MM-dd}". */
export function format(text: string, ...values: unknown[]): string {
  return values.reduce<string>(
    (filled, value, i) =>
      filled
        .replaceAll(`{${i}}`, () => String(value))
        .replace(new RegExp(`\\{${i}:(.*?)\\}`, 'g'), (_, form: string) => String(formatDate(form, value))),
    text,
  );
}

/** Groups the digits by threes. The leading zeros can be had apart, since counters show them paler. */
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

/** Markup characters as entities. Quotes stay: not for attributes. */
export const escapeHtml = (text: string): string =>
  text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('>', '&gt;');

export const escapeUrl = (text: string): string => encodeURIComponent(text.toWellFormed());

/** The text for a count, in the plural form that the language asks for. */
export function numeral(count: number, key: string, strings: Lookup): string {
  return strings(
    `${key}_${Utils.languageId() === 'ar' ? arabicForm(count) : count === 1 ? '1' : 's'}`,
    null,
    count,
  );
}

function arabicForm(count: number): string {
  if (count === 1 || count === 2) return String(count);
  return count >= 3 && count <= 10 ? '3' : 's';
}

function leadingZeros(text: string, separator: string): number {
  if (!text.startsWith('0')) return 0;
  let end = 0;
  while (end < text.length - 1 && (text[end] === '0' || separator.includes(text[end] ?? ''))) end++;
  return end;
}
