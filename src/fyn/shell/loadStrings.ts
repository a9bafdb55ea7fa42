import type { Next } from '../../core/flow.ts';
import { Utils } from '../../core/language.ts';
import { askForDictionaries, loadDictionaries } from '../../kp/dictionary.ts';
import type { User } from '../../kp/user.ts';
import { theLanguages } from '../../vod/caches/names.ts';
import { profile, setProfile } from '../../vod/user/profile.ts';
import { spoken } from '../ui/words/languages.ts';

/** The common dictionary, and that of the player's network. */
const NAMES = ['fyn', 'fyn5'];
const nothing = (): void => {};
/** Where the session keeps the language of a link until the player's profile has it. */
const LINKED = 'lang';

/** A link's language counts from this start on. */
export function speakAsLinked(language: string): void {
  Utils.languageId(language);
  try {
    sessionStorage.setItem(LINKED, language);
  } catch {
    // The profile's own language comes back with the next start.
  }
}

function linkedLanguage(): string | null {
  try {
    return sessionStorage.getItem(LINKED);
  } catch {
    return null;
  }
}

/** Else the player's profile would bring back its own. That is right where nobody has texts in the link's language. */
function adopt(user: User, languageId: string): void {
  const settled = (): void => sessionStorage.removeItem(LINKED);
  theLanguages.get((languages) => {
    if (languages.some(({ id }) => id === languageId)) setProfile(user, { languageId }, settled, nothing);
    else settled();
  }, nothing);
}

/** Has what `rememberLanguage` and `loadStrings` need on its way. */
export function askForStrings(user: User): void {
  if (user.loggedIn()) profile(user.userId, nothing);
  theLanguages.get(nothing, nothing);
  askForDictionaries(user, Utils.languageId(), NAMES);
}

/** The player's language of choice counts from the next start on. */
export function rememberLanguage(user: User, next: Next): void {
  if (!user.loggedIn()) return next();
  const linked = linkedLanguage();
  if (linked) {
    adopt(user, linked);
    return next();
  }
  profile(user.userId, ({ languageId }) => {
    if (languageId) Utils.languageId(languageId);
    next();
  });
}

/** Lays the game's dictionaries over its own texts. */
export function loadStrings(user: User, language: string, next: Next, advance: () => void): void {
  // Voices, hyphens and line breaks follow the language of the page.
  theLanguages.get((languages) => {
    document.documentElement.lang = spoken(languages, language);
  }, nothing);
  const own = user.custom?.strings?.fyn?.[language];
  loadDictionaries(user, language, [...NAMES, ...(own ? [own] : [])], next, advance);
}
