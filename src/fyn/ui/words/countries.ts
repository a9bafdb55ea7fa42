import { Utils } from '../../../core/language.ts';
import type { NamedId } from '../../../vod/caches/names.ts';

/** The ids of countries for which browsers have names. The server may use others. */
const REGION = /^([A-Z]{2}|\d{3})$/;

/** Translates the names of countries into the player's language, and sorts them. The server only has English names. */
export function translateCountries(countries: readonly NamedId[]): NamedId[] {
  const language = Utils.languageId();
  const names = new Intl.DisplayNames(language, { type: 'region', fallback: 'none' });
  const { compare } = new Intl.Collator(language);
  const nameOf = ({ id, name }: NamedId): string => (REGION.test(id) && names.of(id)) || name;
  return countries
    .map((country) => ({ ...country, name: nameOf(country) }))
    .toSorted((a, b) => compare(a.name, b.name));
}
