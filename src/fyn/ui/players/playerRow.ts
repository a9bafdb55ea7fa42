import { make } from '../../../platform/dom.ts';
import { type Html, html, type Piece } from '../../../platform/markup.ts';
import { onClick } from '../../../widgets/taps.ts';
import type { GamesId } from '../../api/records.ts';
import { faceOf, portraitOf, showPortraits } from './portrait.ts';

/** The content of a player's row. Only the name is always shown. */
export interface PlayerRow {
  userId: GamesId;
  /** Created by `getDisplay` or `drawNames`. */
  name: Piece;
  /** Before the picture, such as a rank. */
  before?: Piece;
  /** Below the name. */
  below?: Piece;
  /** At the end of the row, such as a score. */
  end?: Piece;
  /** Additional CSS classes, such as "me". */
  classes?: string;
  /** Runs on a tap anywhere in the row, which then does not open the player's profile. */
  chosen?: (row: HTMLElement) => void;
}

const content = ({ userId, name, before, below, end, chosen }: PlayerRow): Html => html`
  ${before && html`<div class="rowStart">${before}</div>`}
  ${chosen ? faceOf(userId) : portraitOf(userId)}
  <div class="said">
    ${chosen ? html`<button class="name">${name}</button>` : html`<div class="name">${name}</div>`}
    ${below}
  </div>
  ${end && html`<div class="rowEnd">${end}</div>`}`;

/**
 * Creates the row of a player for any list. Afterwards, call `showPortraits` once for all rows, to load their photos.
 */
export function playerRow(row: PlayerRow): HTMLLIElement {
  const element = make('li', `playerRow ${row.classes ?? ''}`.trim(), content(row));
  element.dataset.uid = row.userId;
  const { chosen } = row;
  if (chosen) onClick(element, () => chosen(element));
  return element;
}

/** Adds rows to a list, and loads their photos. */
export function addPlayerRows(rows: PlayerRow[], place: (rows: HTMLLIElement[]) => void): HTMLLIElement[] {
  const elements = rows.map(playerRow);
  showPortraits(...elements);
  place(elements);
  return elements;
}
