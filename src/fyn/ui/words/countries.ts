import { Utils } from '../../../core/language.ts';
import type { NamedId } from '../../../vod/caches/names.ts';

/** Whatever else the service calls a country, the browser has no name for. */
const REGION = /^([A-Z]{2}|\d{3})$/;

/** Countries as the player calls them. The service names them in English, once for all languages. */
export function inOwnWords(countries: readonly NamedId[]): NamedId[] {
  const language = Utils.languageId();
  const names = new Intl.DisplayNames(language, { type: 'region', fallback: 'none' });
  const { compare } = new Intl.Collator(language);
  const nameOf = ({ id, name }: NamedId): string => (REGION.test(id) && names.of(id)) || name;
  return countries
    .map((country) => ({ ...country, name: nameOf(country) }))
    .toSorted((a, b) => compare(a.name, b.name));
}
