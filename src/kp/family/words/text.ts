import { setContent } from '../../../platform/dom.ts';
import { image } from '../../../platform/images.ts';
import { type Html, html, type Piece } from '../../../platform/markup.ts';
import { Widget } from '../../../platform/widget.ts';

export interface TextMarkup {
  /** Shows text between asterisks in bold, and two backslashes as a line break. */
  markup: boolean;
  /** The typed signs for each cell of the sheet, row by row. Each expression needs one group. */
  map: readonly RegExp[];
  /** The sheet of emoticons. Default: the one that all games share. */
  $icon?: HTMLImageElement;
}

/** Pixels per cell, and columns, of the sheet of emoticons. */
const CELL_SIZE = 32;
const COLUMNS = 5;
const EMOTICONS = [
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

/** Replaces the emoticons in its element's text by pictures. */
export class kp_text extends Widget<TextMarkup> {
  static override defaults: TextMarkup = { markup: false, map: EMOTICONS };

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

  /** Looks for one sign after the other: if two overlap, the first one in the list wins. */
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

/** A split with a group returns the remaining text and the matches in turn. */
const alternately = (
  pieces: string[],
  left: (piece: string) => Piece,
  found: (piece: string) => Piece,
): Piece[] => pieces.map((piece, i) => (i % 2 ? found(piece) : left(piece)));

function emoticon(typed: string, index: number, { src, naturalHeight }: HTMLImageElement): Html {
  const rows = naturalHeight / CELL_SIZE;
  const x = (100 * (index % COLUMNS)) / (COLUMNS - 1);
  const y = rows > 1 ? Math.trunc((100 * Math.floor(index / COLUMNS)) / (rows - 1)) : 0;
  const look = `background: url("${src}") ${x}% ${y}% / ${COLUMNS * 100}% auto no-repeat`;
  return html`<span class="emote" role="img" aria-label="${typed}" style="${look}"></span>`;
}
