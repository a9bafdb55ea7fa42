import { each, type Next } from '../../core/flow.ts';
import { Utils } from '../../core/language.ts';
import { type StringTable, strings } from '../../core/strings.ts';
import { mergeTexts } from '../../kp/dictionary.ts';
import type { User } from '../../kp/user.ts';
import { profile } from '../../vod/user/profile.ts';

/** The player's language of choice counts from the next start on. */
export function rememberLanguage(user: User, next: Next): void {
  if (!user.loggedIn()) return next();
  profile(user.userId, ({ languageId }) => {
    if (languageId) Utils.languageId(languageId);
    next();
  });
}

/** Lays the dictionaries of the game over its own texts, the later over the earlier. */
export function loadDictionaries(
  user: User,
  language: string,
  own: StringTable,
  next: Next,
  advance: () => void,
): void {
  strings.table = own;
  const names = ['fyn', 'fyn5', user.custom?.strings?.fyn?.[language]].filter((name) => name !== undefined);
  each(
    names,
    (name, done, _, index) =>
      user.dictionaries(
        name,
        language,
        (texts) => {
          mergeTexts(own, texts);
          advance();
          done();
        },
        index > 0,
      ),
    () => next(),
  );
}
