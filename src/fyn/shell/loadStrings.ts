import type { Next } from '../../core/flow.ts';
import { Utils } from '../../core/language.ts';
import { askForDictionaries, loadDictionaries } from '../../kp/dictionary.ts';
import type { User } from '../../kp/user.ts';
import { theLanguages } from '../../vod/caches/names.ts';
import { profile } from '../../vod/user/profile.ts';
import { spoken } from '../ui/words/languages.ts';

/** The common dictionary, and that of the player's network. */
const NAMES = ['fyn', 'fyn5'];
const nothing = (): void => {};

/** Has what `rememberLanguage` and `loadStrings` need on its way. */
export function askForStrings(user: User): void {
  if (user.loggedIn()) profile(user.userId, nothing);
  theLanguages.get(nothing, nothing);
  askForDictionaries(user, Utils.languageId(), NAMES);
}

/** The player's language of choice counts from the next start on. */
export function rememberLanguage(user: User, next: Next): void {
  if (!user.loggedIn()) return next();
  profile(user.userId, ({ languageId }) => {
    if (languageId) Utils.languageId(languageId);
    next();
  });
}

/** Lays the game's dictionaries over its own texts. */
export function loadStrings(user: User, language: string, next: Next, advance: () => void): void {
  // Voices, hyphens and line breaks follow the language of the page.
  theLanguages.get(
    (languages) => {
      document.documentElement.lang = spoken(languages, language);
    },
    () => {},
  );
  const own = user.custom?.strings?.fyn?.[language];
  loadDictionaries(user, language, [...NAMES, ...(own ? [own] : [])], next, advance);
}
