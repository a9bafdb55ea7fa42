import { Utils } from '../../../core/language.ts';
import type { NamedId } from '../../../vod/caches/names.ts';

/** Countries as the player calls them. The service names them in English, once for all languages. */
export function inOwnWords(countries: readonly NamedId[]): NamedId[] {
  const language = Utils.languageId();
  const names = new Intl.DisplayNames(language, { type: 'region' });
  const { compare } = new Intl.Collator(language);
  return countries
    .map((country) => ({ ...country, name: names.of(country.id) ?? country.name }))
    .toSorted((a, b) => compare(a.name, b.name));
}
