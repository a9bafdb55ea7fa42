/** HTML that is safe to insert into the page: created by `html`, or declared safe by `trusted`. */
export class Html {
  readonly #markup: string;

  constructor(markup: string) {
    this.#markup = markup;
  }

  toString(): string {
    return this.#markup;
  }
}

export type Piece = Html | string | number | false | null | undefined | readonly Piece[];

const ENTITIES: Record<string, string> = {
  '&': '&amp;',
  '<': '&lt;',
  '>': '&gt;',
  '"': '&quot;',
  "'": '&#39;',
};
/** Characters that change the writing direction of all text after them. No language needs them. */
const DIRECTION_MARKS = '\u202A-\u202E';
const UNSAFE = new RegExp(`[&<>"'${DIRECTION_MARKS}]`, 'g');

/** Escapes text for HTML, also inside a quoted attribute. */
export const escapeText = (text: string): string =>
  text.replace(UNSAFE, (character) => ENTITIES[character] ?? '');

/**
 * Creates HTML from a template. Joins lists, leaves out false, null and undefined, and escapes everything except
 * `Html`.
 */
export function html(parts: TemplateStringsArray, ...pieces: Piece[]): Html {
  return new Html(parts.reduce((all, part, i) => all + write(pieces[i - 1]) + part));
}

/** Declares our own HTML (a text of the dictionary, a drawing) as safe. Never use it for text from players. */
export const trusted = (markup: string): Html => new Html(markup);

function write(piece: Piece): string {
  if (piece === false || piece === null || piece === undefined) return '';
  if (piece instanceof Html) return piece.toString();
  if (Array.isArray(piece)) return piece.map(write).join('');
  // If the server has sent an object instead of text, leave it out.
  return typeof piece === 'object' ? '' : escapeText(String(piece));
}
