import { formatDate } from './dates.ts';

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

function leadingZeros(text: string, separator: string): number {
  if (!text.startsWith('0')) return 0;
  let end = 0;
  while (end < text.length - 1 && (text[end] === '0' || separator.includes(text[end] ?? ''))) end++;
  return end;
}
