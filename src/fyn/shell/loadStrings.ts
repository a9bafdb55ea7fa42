import type { Next } from '../../core/flow.ts';
import { Utils } from '../../core/language.ts';
import { askForDictionaries, loadDictionaries } from '../../kp/dictionary.ts';
import type { User } from '../../kp/user.ts';
import { theLanguages } from '../../vod/caches/names.ts';
import { profile, setProfile } from '../../vod/user/profile.ts';
import { availableLanguage } from '../ui/words/languages.ts';

/** The common dictionary, and that of the player's network. */
const NAMES = ['fyn', 'fyn5'];
const nothing = (): void => {};
/** Session storage key for the language of a link, until the player's profile contains it. */
const LINKED = 'lang';

/** Switches to the language that a link asks for. */
export function setLinkLanguage(language: string): void {
  Utils.languageId(language);
  try {
    sessionStorage.setItem(LINKED, language);
  } catch {
    // Without session storage, the next startup returns to the language of the profile.
  }
}

function linkedLanguage(): string | null {
  try {
    return sessionStorage.getItem(LINKED);
  } catch {
    return null;
  }
}

/**
 * Saves the language of a link in the player's profile, which would otherwise restore its own. Does not save a language
 * without texts.
 */
function adopt(user: User, languageId: string): void {
  const settled = (): void => sessionStorage.removeItem(LINKED);
  theLanguages.get((languages) => {
    if (languages.some(({ id }) => id === languageId)) setProfile(user, { languageId }, settled, nothing);
    else settled();
  }, nothing);
}

/** Sends the requests whose responses `rememberLanguage` and `loadStrings` need. */
export function prefetchStrings(user: User): void {
  if (user.loggedIn()) profile(user.userId, nothing);
  theLanguages.get(nothing, nothing);
  askForDictionaries(user, Utils.languageId(), NAMES);
}

/** Reads the language from the player's profile. It takes effect at the next startup, so this one does not wait. */
export function rememberLanguage(user: User): void {
  if (!user.loggedIn()) return;
  const linked = linkedLanguage();
  if (linked) adopt(user, linked);
  else profile(user.userId, ({ languageId }) => void (languageId && Utils.languageId(languageId)));
}

/** Loads the game's dictionaries, which override its built-in texts. */
export function loadStrings(user: User, language: string, next: Next, advance: () => void): void {
  // Screen readers, hyphenation and line breaks depend on the language of the page.
  theLanguages.get((languages) => {
    document.documentElement.lang = availableLanguage(languages, language);
  }, nothing);
  const own = user.custom?.strings?.fyn?.[language];
  loadDictionaries(user, language, [...NAMES, ...(own ? [own] : [])], next, advance);
}
