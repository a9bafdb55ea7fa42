import { readCookie, writeCookie } from '../platform/cookies.ts';
import { isText, string, type TextKey } from './strings.ts';

const DAYS = 5;
/** A language code that is safe in a URL, such as "de", "pt" or "zh-Hant". */
const LANGUAGE = /^[a-z]{2,3}(-[a-z0-9]{2,8})*$/i;

type PluralOf<Key> = Key extends `${infer Stem}_s` ? (`${Stem}_1` extends TextKey ? Stem : never) : never;
/** The common prefix of the keys for the singular ("_1") and the plural ("_s") of a text. */
export type PluralKey = PluralOf<TextKey>;

/** The language of this page, fixed when it starts. */
let running: string | undefined;

/** Always called as a method of this object, so that tests can mock it. */
export const Utils = {
  /**
   * Returns the player's language. If a language is given, stores it for the next visits; with `keepStored`, only if
   * none is stored yet.
   */
  languageId(language?: string, keepStored = false): string {
    const [wanted, stored] = [known(language), known(fromStorage())];
    if (!wanted) return running ?? stored ?? known(readCookie('lang')) ?? browserLanguage();
    if (!stored || !keepStored) store(wanted);
    return wanted;
  },
};

/**
 * Fixes the language of this page, so that texts, plurals, dates and requests use the same one. A language that is
 * chosen later, here or in another tab, applies from the next start.
 */
export function fixLanguage(): void {
  running = Utils.languageId();
}

/** Returns the text for a count, in the plural form that the language needs. */
export const numeral = (count: number, key: PluralKey): string => string(formOf(key, count), count);

/** Returns the text for a range, such as "3 to 5 harvests". */
export const range = (from: number, to: number, key: PluralKey): string => string(formOf(key, to), from, to);

const formOf = (key: PluralKey, count: number): TextKey => pluralOf(count, `${key}_1`, `${key}_s`, key);

/**
 * Returns the key of the text for a count. Some languages have two more plural forms: "_2" for two, and "_3" for
 * numbers that end in 03 to 10.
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
    // The cookie below stores the language as well.
  }
  writeCookie('lang', language, DAYS);
}

/**
 * Ignores a value that is not a language code: it must not become part of a URL, and dates cannot be formatted with it.
 */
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
