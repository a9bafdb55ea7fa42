import { type Html, html, type Piece, trusted } from '../platform/markup.ts';
import { type Fills, fillIn, format } from './format.ts';

/** Every text by its key. Each room adds its own in its `texts.ts`, where their English stands. */
export interface Texts {
  bodyError: string;
  error405: string;
  error502: string;
}

type KeyOf<Value> = { [K in keyof Texts]: Texts[K] extends Value ? K : never }[keyof Texts];
export type TextKey = KeyOf<string>;
/** The key of a speech that is told in several texts. */
export type ListKey = KeyOf<readonly string[]>;

type Fill = string | number | Date | undefined;
export type Dictionary = Record<string, string>;

const english: Record<string, string | readonly string[]> = Object.create(null);
let translated: Dictionary = Object.create(null);

/** Makes the English of a room known. What a game says in its own words comes over what all games say. */
export function addTexts(texts: Partial<Texts>): void {
  Object.assign(english, texts);
}

/** Lays the servers' dictionaries over the English, the later over the earlier, in place of those before. */
export function translate(...dictionaries: Dictionary[]): void {
  translated = Object.assign(Object.create(null), ...dictionaries);
  for (const key in translated) {
    const whole = english[key.replace(/\.\d+$/, '')];
    if (!(key in english) && typeof whole === 'string')
      console.warn(`WARNING: stringKey ${key} assigning to non-array default value`, whole);
  }
}

/** The text of a key, with "{0}", "{1}" or, from a record, "{name}" filled. */
export const string = (key: TextKey, ...fills: Fills<Fill>): string => serverText(key, ...fills);

/** The same as markup: the texts are our own, what fills them need not be. */
export const dict = (key: TextKey, ...fills: Fills<Exclude<Piece, null>>): Html =>
  trusted(fillIn(find(key) ?? key, fills, (fill) => String(html`${fill}`)));

/** The text of a key that came from a server. It may be newer than this client: then the key stands for itself. */
export const serverText = (key: string, ...fills: Fills<Fill>): string => format(find(key) ?? key, ...fills);

/** The texts of a speech, one for each bubble. A dictionary names them "key.0", "key.1" and so on. */
export function stringList(key: ListKey): string[] {
  const own = english[key] ?? [];
  const texts: string[] = [];
  for (let i = 0; i < own.length || `${key}.${i}` in translated; i++) {
    texts.push(translated[`${key}.${i}`] || (own[i] ?? ''));
  }
  return texts;
}

/** What went wrong, in words: for an operation and the status of its failure. */
export function error(context: string, status: number): string {
  if (!status) return string('error405');
  const key = `error${context}${status}`;
  const text = translated[key] ?? english[key];
  if (text !== undefined) return String(text);
  const general = find(`error${status}`);
  if (status >= 500) return general ?? string('error502');
  return string('bodyError', general ?? string('error405'), key);
}

/** Whether there are words for a key that was put together or sent. */
export const isText = (key: string): key is TextKey => find(key) !== undefined;

function find(key: string): string | undefined {
  const text = translated[key] || english[key];
  return typeof text === 'string' && text ? text : undefined;
}
