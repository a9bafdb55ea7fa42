import { readCookie, writeCookie } from '../platform/cookies.ts';
import { isText, string, type TextKey } from './strings.ts';

const DAYS = 5;
/** A language as it may stand in an address: "de", "pt", "zh-Hant". */
const LANGUAGE = /^[a-z]{2,3}(-[a-z0-9]{2,8})*$/i;

type PluralOf<Key> = Key extends `${infer Stem}_s` ? (`${Stem}_1` extends TextKey ? Stem : never) : never;
/** What the forms of a text for one ("_1") and for many ("_s") have in common. */
export type PluralKey = PluralOf<TextKey>;

/** What this page speaks, once it has begun to. */
let running: string | undefined;

/** Called through this object alone, so that tests can play in another language. */
export const Utils = {
  /**
   * The player's language. Given one, keeps it for the next visits; with `keepStored`, only where none is kept yet.
   */
  languageId(language?: string, keepStored = false): string {
    const [wanted, stored] = [known(language), known(fromStorage())];
    if (!wanted) return running ?? stored ?? known(readCookie('lang')) ?? browserLanguage();
    if (!stored || !keepStored) store(wanted);
    return wanted;
  },
};

/**
 * The page begins to speak: texts, plurals, dates and requests keep to one language. What is chosen from now on, here or in
 * another tab, counts from the next start.
 */
export function settleLanguage(): void {
  running = Utils.languageId();
}

/** The text for a count, in the plural form that the language asks for. */
export const numeral = (count: number, key: PluralKey): string => string(formOf(key, count), count);

/** The text for a span, such as "3 to 5 harvests". */
export const range = (from: number, to: number, key: PluralKey): string => string(formOf(key, to), from, to);

const formOf = (key: PluralKey, count: number): TextKey => pluralOf(count, `${key}_1`, `${key}_s`, key);

/**
 * The key of the text for a count. Some languages have further ones: for two ("_2"), and for what ends in three to ten
 * ("_3").
 */
export function pluralOf(count: number, one: TextKey, many: TextKey, stem: string = many): TextKey {
  const end = count % 100;
  const few = count === 2 ? `${stem}_2` : `${stem}_3`;
  if ((count === 2 || (end >= 3 && end <= 10)) && isText(few)) return few;
  return count === 1 ? one : many;
}

function store(language: string): void {
  try {
    localStorage.setItem('lang', language);
  } catch {
    // The cookie remembers it.
  }
  writeCookie('lang', language, DAYS);
}

/** Whatever else stands there is no language: it must not become part of an address, and dates cannot be written in it. */
const known = (language: string | null | undefined): string | undefined =>
  language && LANGUAGE.test(language) && isLocale(language) ? language : undefined;

function isLocale(language: string): boolean {
  try {
    return Intl.getCanonicalLocales(language).length > 0;
  } catch {
    return false;
  }
}

function fromStorage(): string | null {
  try {
    return localStorage.getItem('lang');
  } catch {
    return null;
  }
}

function browserLanguage(): string {
  return /^(.+)-[a-z0-9]{2}$/i.exec(navigator.language ?? '')?.[1] ?? 'en';
}
