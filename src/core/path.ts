import { escapeUrl } from '../platform/address.ts';

declare const made: unique symbol;
/** Where a request goes. Only `path` makes one, so that no text from elsewhere can. */
export type Path = string & { readonly [made]: true };

type Part = string | number | undefined | readonly (string | number)[];
type Write = (texts: TemplateStringsArray, ...parts: Part[]) => Path;

/** What stands for a piece that is empty: without it, a request for one thing would be one for all of them. */
const NONE = '-';
const WHOLE_PIECE = /^(?:[/?]|$)/;

/** Whether an address has all its pieces. Nothing can come of a request that names nobody. */
export const isWhole = (address: string): boolean => !/\/-(?=[/?]|$)/.test(address);

/**
 * An address whose parts come from elsewhere: they cannot change where it leads. A list is written with commas.
 *
 *     path`/fynapi/1/user/${userId}/plot/${crd}/build`
 */
export const path: Write = (texts, ...parts) => {
  const written = texts.reduce((all, text, i) => {
    const part = write(parts[i - 1]);
    return all + (part || !all.endsWith('/') || !WHOLE_PIECE.test(text) ? part : NONE) + text;
  });
  // A browser reads "..", also where it is escaped once, as the way up.
  return written.replace(/\/\.{1,2}(?=[/?]|$)/g, (way) => way.replaceAll('.', '%252e')) as Path;
};

/** Writes addresses that lie below another one. */
export const below =
  (base: Path): Write =>
  (texts, ...parts) =>
    `${base}${path(texts, ...parts)}` as Path;

const write = (part: Part): string =>
  [part ?? '']
    .flat()
    .map(escapeUrl)
    .join(',')
    // A word that somebody looks for is no missing piece.
    .replace(/^-$/, '%2D');
