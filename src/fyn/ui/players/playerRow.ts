import { make } from '../../../platform/dom.ts';
import { type Html, html, type Piece } from '../../../platform/markup.ts';
import { onClick } from '../../../widgets/taps.ts';
import type { GamesId } from '../../api/records.ts';
import { faceOf, portraitOf, showPortraits } from './portrait.ts';

/** What a row says of a player. Only their name is always there. */
export interface PlayerRow {
  userId: GamesId;
  /** As `getDisplay` and `drawNames` give it. */
  name: Piece;
  /** Ahead of the picture, such as a rank. */
  before?: Piece;
  /** Under the name. */
  below?: Piece;
  /** At the far end, such as a score. */
  end?: Piece;
  /** Such as "me". */
  classes?: string;
  /** Makes the whole row one thing to tap, which does this in place of telling about the player. */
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

/** The row of a player in any list: friends, members, boards. `showPortraits` brings the faces of many to life at once. */
export function playerRow(row: PlayerRow): HTMLLIElement {
  const element = make('li', `playerRow ${row.classes ?? ''}`.trim(), content(row));
  element.dataset.uid = row.userId;
  const { chosen } = row;
  if (chosen) onClick(element, () => chosen(element));
  return element;
}

/** Puts rows into a list, with their faces. */
export function addPlayerRows(rows: PlayerRow[], place: (rows: HTMLLIElement[]) => void): HTMLLIElement[] {
  const elements = rows.map(playerRow);
  showPortraits(...elements);
  place(elements);
  return elements;
}
