import { setContent } from '../../../platform/dom.ts';
import { image } from '../../../platform/images.ts';
import { type Html, html, type Piece } from '../../../platform/markup.ts';
import { Widget } from '../../../platform/widget.ts';

export interface TextMarkup {
  /** Draws words between asterisks in bold, and two backslashes as the end of a line. */
  markup: boolean;
  /** What players type for each cell of the sheet, row by row, in a group. */
  map: readonly RegExp[];
  /** The sheet of emoticons, when it is not the one that all games share. */
  $icon?: HTMLImageElement;
}

/** The sheet of emoticons, in pixels. */
const CELL = 32;
const COLUMNS = 5;
const SIGNS = [
  /(:\)|\(:)/,
  /(:d)/i,
  /(:p)/i,
  /(;\))/,
  /(:o\()/i,
  /(:\(|\):)/,
  /(\+o\()/i,
  /(\(xo\))/i,
  /(:@)/,
  /(:\|)/,
  /(:\$)/,
  /(\(u\))/i,
  /(:s)/i,
  /(\(h\))/i,
  /(\(6\))/,
  /(\(l\))/i,
  /(\(f\))/i,
  /(\(w\))/i,
  /(\(&\))/,
  /(:'\()/,
];

/** Draws the emoticons in the text that its element holds. */
export class kp_text extends Widget<TextMarkup> {
  static override defaults: TextMarkup = { markup: false, map: SIGNS };

  protected override create(): void {
    super.create();
    const { element, options } = this;
    const text = element.textContent ?? '';
    setContent(element, html`${options.markup ? this.shaped(text) : this.withEmoticons(text)}`);
  }

  private shaped(text: string): Piece[] {
    const bold = (words: string): Html => html`<strong>${this.lines(words)}</strong>`;
    return alternately(text.split(/\*(.+?)\*/), (words) => this.lines(words), bold);
  }

  private lines(text: string): Piece[] {
    return text.split('\\\\').map((line, i) => html`${i > 0 && html`<br>`}${this.withEmoticons(line)}`);
  }

  /** The signs are looked for one after the other: where two overlap, the first of the list wins. */
  private withEmoticons(text: string, from = 0): Piece {
    const { map, $icon: sheet = image('emote') } = this.options;
    const index = map.findIndex((sign, i) => i >= from && sign.test(text));
    const sign = map[index];
    if (!sign || !sheet?.naturalHeight) return text;
    return alternately(
      text.split(sign),
      (words) => this.withEmoticons(words, index + 1),
      (typed) => emoticon(typed, index, sheet),
    );
  }
}

/** What a split has left stands between what it was split by. */
const alternately = (
  pieces: string[],
  left: (piece: string) => Piece,
  found: (piece: string) => Piece,
): Piece[] => pieces.map((piece, i) => (i % 2 ? found(piece) : left(piece)));

function emoticon(typed: string, index: number, { src, naturalHeight }: HTMLImageElement): Html {
  const rows = naturalHeight / CELL;
  const x = (100 * (index % COLUMNS)) / (COLUMNS - 1);
  const y = rows > 1 ? Math.trunc((100 * Math.floor(index / COLUMNS)) / (rows - 1)) : 0;
  const look = `background: url("${src}") ${x}% ${y}% / ${COLUMNS * 100}% auto no-repeat`;
  return html`<span class="emote" role="img" aria-label="${typed}" style="${look}"></span>`;
}
