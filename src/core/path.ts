import { escapeUrl } from '../platform/address.ts';

declare const made: unique symbol;
/** The URL of a request. Only `path` creates one, so that no unescaped text is used as a URL. */
export type Path = string & { readonly [made]: true };

type Part = string | number | undefined | readonly (string | number)[];
type Write = (texts: TemplateStringsArray, ...parts: Part[]) => Path;

/** Replaces an empty path segment. Without it, a request for one resource would become a request for all of them. */
const NONE = '-';
const WHOLE_PIECE = /^(?:[/?]|$)/;

/** Whether all path segments have a value. A request without an id, for example, cannot succeed. */
export const hasAllSegments = (address: string): boolean => !/\/-(?=[/?]|$)/.test(address);

/**
 * Builds a URL and escapes the inserted values, so that they cannot change its target. Lists are joined with commas.
 *
 *     path`/fynapi/1/user/${userId}/plot/${crd}/build`
 */
export const path: Write = (texts, ...parts) => {
  const written = texts.reduce((all, text, i) => {
    const part = write(parts[i - 1]);
    return all + (part || !all.endsWith('/') || !WHOLE_PIECE.test(text) ? part : NONE) + text;
  });
  // Browsers resolve ".." to the parent folder, even if it is escaped once.
  return written.replace(/\/\.{1,2}(?=[/?]|$)/g, (segment) => segment.replaceAll('.', '%252e')) as Path;
};

/** Returns a `path` function for URLs that start with the given one. */
export const below =
  (base: Path): Write =>
  (texts, ...parts) =>
    `${base}${path(texts, ...parts)}` as Path;

const write = (part: Part): string =>
  [part ?? '']
    .flat()
    .map(escapeUrl)
    .join(',')
    // A real "-", such as a search term, is not a missing segment.
    .replace(/^-$/, '%2D');
