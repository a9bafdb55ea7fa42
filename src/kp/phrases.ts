import type { Dictionary } from '../core/strings.ts';

/** Keys of short texts, such as labels, buttons and titles. Longer texts may break anywhere. */
const SHORT_TEXT_KEYS = /^(label|button|btn|title|tab)/;
/**
 * The end of a phrase: an ending or a particle before a character of another script. "お" and "ご" belong to the next
 * word.
 */
const PHRASE_END = /を(?=.)|[ぁ-ぉか-こさ-ん](?=[ァ-ヶ一-龯])/g;

/**
 * Japanese has no spaces. If the browser cannot break lines between phrases, short texts get invisible break points.
 */
export function withPhrases(texts: Dictionary): Dictionary {
  if (CSS.supports('word-break', 'auto-phrase')) return texts;
  return Object.fromEntries(
    Object.entries(texts).map(([key, text]) => [
      key,
      SHORT_TEXT_KEYS.test(key) ? text.replace(PHRASE_END, '$&\u200b') : text,
    ]),
  );
}
