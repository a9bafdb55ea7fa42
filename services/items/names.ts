import { readFileSync } from 'node:fs';
import { join } from 'node:path';

/** The names of items in the players' languages. */

const FOLDER = join(process.cwd(), 'services/dictionaries');
const SPACED = /(?<=[a-z\d])(?=[A-Z])/g;

const read = (language: string): Record<string, string> =>
  JSON.parse(readFileSync(join(FOLDER, `items.${language}.json`), 'utf8'));
const names = new Map(['en', 'es', 'ar', 'ja'].map((language) => [language, read(language)]));

/** Returns the name of an item. Without an entry in the dictionaries, the name is derived from the key. */
export function nameOf(key: string, language = 'en'): string {
  const name = names.get(language)?.[key] ?? names.get('en')?.[key];
  if (name) return name;
  const words = key.replace(SPACED, ' ').toLowerCase();
  return words.charAt(0).toUpperCase() + words.slice(1);
}

/** Translates the names of all items in a response. */
export function translated(answer: unknown, language: string): unknown {
  if (language === 'en' || !names.has(language)) return answer;
  return JSON.parse(JSON.stringify(answer ?? {}), (_, value) => {
    const key: unknown = value?.itemStringKey;
    if (typeof key !== 'string') return value;
    const itemDescription = value.itemDescription && nameOf(`${key}Info`, language);
    return { ...value, itemDisplayName: nameOf(key, language), itemDescription };
  });
}
