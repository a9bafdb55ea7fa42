import type { Next } from '../../core/flow.ts';
import { Utils } from '../../core/language.ts';
import { loadDictionaries } from '../../kp/dictionary.ts';
import type { User } from '../../kp/user.ts';
import { theLanguages } from '../../vod/caches/names.ts';
import { profile } from '../../vod/user/profile.ts';
import { spoken } from '../ui/words/languages.ts';

/** The player's language of choice counts from the next start on. */
export function rememberLanguage(user: User, next: Next): void {
  if (!user.loggedIn()) return next();
  profile(user.userId, ({ languageId }) => {
    if (languageId) Utils.languageId(languageId);
    next();
  });
}

/** Lays the game's dictionaries over its own texts: the common ones, then those of the player's network. */
export function loadStrings(user: User, language: string, next: Next, advance: () => void): void {
  // Voices, hyphens and line breaks follow the language of the page.
  theLanguages.get(
    (languages) => {
      document.documentElement.lang = spoken(languages, language);
    },
    () => {},
  );
  const own = user.custom?.strings?.fyn?.[language];
  loadDictionaries(user, language, ['fyn', 'fyn5', ...(own ? [own] : [])], next, advance);
}
