import { type Html, html, type Piece, trusted } from '../platform/markup.ts';
import { type Fills, fillIn, format } from './format.ts';

/** All texts by key. Each folder adds its own in its `texts.ts`, which also contains the English. */
export interface Texts {
  bodyError: string;
  error405: string;
  error502: string;
}

type KeyOf<Value> = { [K in keyof Texts]: Texts[K] extends Value ? K : never }[keyof Texts];
export type TextKey = KeyOf<string>;
/** The key of a speech that consists of several texts. */
export type ListKey = KeyOf<readonly string[]>;

type Fill = string | number | Date | undefined;
export type Dictionary = Record<string, string>;

const english: Record<string, string | readonly string[]> = Object.create(null);
let translated: Dictionary = Object.create(null);

/**
 * Registers the English texts of a folder. Later texts override earlier ones, so a game can replace the common texts.
 */
export function addTexts(texts: Partial<Texts>): void {
  Object.assign(english, texts);
}

/**
 * Replaces the translations by the server's dictionaries. They override the English texts, and later ones override
 * earlier ones.
 */
export function translate(...dictionaries: Dictionary[]): void {
  translated = Object.assign(Object.create(null), ...dictionaries);
  for (const key in translated) {
    const whole = english[key.replace(/\.\d+$/, '')];
    if (!(key in english) && typeof whole === 'string')
      console.warn(`WARNING: stringKey ${key} assigning to non-array default value`, whole);
  }
}

/** Returns the text of a key, with the placeholders "{0}", "{1}" or, from a record, "{name}" filled. */
export const string = (key: TextKey, ...fills: Fills<Fill>): string => serverText(key, ...fills);

/** Returns the text of a key as HTML. The texts are trusted; the inserted values are escaped. */
export const dict = (key: TextKey, ...fills: Fills<Exclude<Piece, null>>): Html =>
  trusted(fillIn(find(key) ?? key, fills, (fill) => String(html`${fill}`)));

/** Returns the text of a key that came from the server, or the key itself if this client has no text for it. */
export const serverText = (key: string, ...fills: Fills<Fill>): string => format(find(key) ?? key, ...fills);

/** Returns the texts of a speech, one for each bubble. A dictionary names them "key.0", "key.1" and so on. */
export function stringList(key: ListKey): string[] {
  const own = english[key] ?? [];
  const texts: string[] = [];
  for (let i = 0; i < own.length || `${key}.${i}` in translated; i++) {
    texts.push(translated[`${key}.${i}`] || (own[i] ?? ''));
  }
  return texts;
}

/** Returns the error message for a failed operation and its HTTP status. */
export function error(context: string, status: number): string {
  if (!status) return string('error405');
  const key = `error${context}${status}`;
  const text = translated[key] ?? english[key];
  if (text !== undefined) return String(text);
  const general = find(`error${status}`);
  if (status >= 500) return general ?? string('error502');
  return string('bodyError', general ?? string('error405'), key);
}

/** Whether there is a text for a key that was computed or received. */
export const isText = (key: string): key is TextKey => find(key) !== undefined;

function find(key: string): string | undefined {
  const text = translated[key] || english[key];
  return typeof text === 'string' && text ? text : undefined;
}
