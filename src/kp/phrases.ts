import type { Dictionary } from '../core/strings.ts';

/** What stands on buttons and above things. Running text may break anywhere. */
const SHORT = /^(label|button|btn|title|tab)/;
/** The end of a phrase: an ending or a particle before a sign of another kind. "お" and "ご" belong to what follows. */
const END = /を(?=.)|[ぁ-ぉか-こさ-ん](?=[ァ-ヶ一-龯])/g;

/** Japanese has no spaces. Where a browser does not find its phrases by itself, short texts say where they may break. */
export function withPhrases(texts: Dictionary): Dictionary {
  if (CSS.supports('word-break', 'auto-phrase')) return texts;
  return Object.fromEntries(
    Object.entries(texts).map(([key, text]) => [key, SHORT.test(key) ? text.replace(END, '$&\u200b') : text]),
  );
}
