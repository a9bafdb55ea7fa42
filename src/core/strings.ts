import { escapeText, type Html, html, type Piece, trusted } from '../platform/markup.ts';
import { format } from './format.ts';

export type StringTable = Record<string, string | string[]>;

/** Every visible text by its key. A load of texts replaces the whole table; until then a text shows its key. */
export const strings: { table: StringTable } = { table: Object.create(null) };

type Fill = string | number | Date | null | undefined;

/** The text of a key, else of the default key, else the key itself, with "{0}", "{1}" ... filled. */
export function string(key: string, defaultKey?: string | null, ...fills: Fill[]): string {
  const text = find(key, defaultKey) ?? key;
  return fills.length ? format(text, ...fills) : text;
}

/** The same as markup: the texts are our own, what fills them need not be. */
export function dict(key: string, defaultKey?: string | null, ...fills: Piece[]): Html {
  const text = find(key, defaultKey) ?? escapeText(key);
  return trusted(format(text, ...fills.map((fill) => html`${fill}`)));
}

/** What went wrong, in words: for an operation, such as "Login", and the status of its failure. */
export function error(context: string, status: number): string {
  const key = `error${context}${status}`;
  const text = entry(key);
  if (text !== undefined) return String(text);
  if (status >= 500) return string(`error${status}`, 'error502');
  return string('bodyError', null, string(`error${status}`, 'error405'), key);
}

function find(key: string, defaultKey?: string | null): string | undefined {
  const text = entry(key) || (defaultKey && entry(defaultKey));
  return text ? String(text) : undefined;
}

/** Keys also come from the services: "constructor" is no text. */
const entry = (key: string): string | string[] | undefined =>
  Object.hasOwn(strings.table, key) ? strings.table[key] : undefined;
