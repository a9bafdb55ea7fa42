/** Markup that is safe to put into the page: made by `html`, or taken on trust by `trusted`. */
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
/** Signs that turn the direction of all that comes after them, too. No language needs them. */
const TURNS = '\u202A-\u202E';
const UNSAFE = new RegExp(`[&<>"'${TURNS}]`, 'g');

/** Text as markup, also inside a quoted attribute. */
export const escapeText = (text: string): string => text.replace(UNSAFE, (sign) => ENTITIES[sign] ?? '');

/** Writes markup: lists are joined, false, null and undefined give nothing, all but `Html` is escaped. */
export function html(parts: TemplateStringsArray, ...pieces: Piece[]): Html {
  return new Html(parts.reduce((all, part, i) => all + write(pieces[i - 1]) + part));
}

/** Takes markup of our own making (a dictionary text, a drawing) as it is. Never for a player's text. */
export const trusted = (markup: string): Html => new Html(markup);

function write(piece: Piece): string {
  if (piece === false || piece === null || piece === undefined) return '';
  if (piece instanceof Html) return piece.toString();
  if (Array.isArray(piece)) return piece.map(write).join('');
  // A service may have sent a record where a text belongs: that says nothing.
  return typeof piece === 'object' ? '' : escapeText(String(piece));
}
