import type { Fail } from '../../../core/http.ts';
import { Utils } from '../../../core/language.ts';
import type { NamedId } from '../../../vod/caches/names.ts';
import { theLanguages } from '../../../vod/caches/names.ts';
import { CONFIG } from '../../config.ts';

/** Passes the languages that a player can choose. The server may have disabled some. */
export function offeredLanguages(success: (languages: NamedId[]) => void, fail: Fail = () => {}): void {
  const { langOnOff = {} } = CONFIG;
  const isOn = ({ id }: NamedId): boolean => !Object.hasOwn(langOnOff, id) || Boolean(langOnOff[id]);
  theLanguages.get((languages) => success(languages.filter(isOn)), fail);
}

/** Returns the wanted language, or English if there are no texts in it. */
export function availableLanguage(languages: readonly NamedId[], wanted = Utils.languageId()): string {
  return languages.some(({ id }) => id === wanted) ? wanted : 'en';
}
