import { string } from '../../core/strings.ts';
import { make, partsOf, setContent } from '../../platform/dom.ts';
import { type Html, html } from '../../platform/markup.ts';
import { onClick } from '../../widgets/taps.ts';
import type { BoardId } from '../api/endpoints/boards.ts';
import { CONFIG } from '../config.ts';
import { showTeamProfile } from '../doors.ts';
import { type Team, theGuilds } from '../models/guilds.ts';
import { boardOf, isTeamBoard, isWeightBoard, type Leader, TEAM_FARMING } from '../models/leaders.ts';
import { getAssetImage, picture } from '../pictures.ts';
import { moneyMarkup } from '../ui/money/price.ts';
import { nameMarkup, nameWithLevel, withLevels, xp } from '../ui/players/names.ts';
import { addPlayerRows } from '../ui/players/playerRow.ts';
import { stepOf } from '../ui/players/podium.ts';
import { kilograms, numberWithCommas } from '../ui/words/formats.ts';
import { BOARDS, type BoardEntry, textOf } from './boards.ts';

/** The handle to move a board within the list. */
export const grip = (board: BoardEntry): Html => html`
  <button class="grip" aria-label="${string('labelMoveBoard', textOf(board))}">
    <img src="${getAssetImage('grip') ?? ''}" alt="">
  </button>`;

/** Draws a score in the unit of its board: money, kilograms, or a plain number. */
export function scoreMarkup(boardId: BoardId, score: number): Html {
  const icon = BOARDS.find((board) => board.boardId === boardOf(boardId))?.icon;
  const text = isWeightBoard(boardId) ? kilograms(score) : numberWithCommas(score);
  return html`<div class="score">${icon && picture(icon, 'icon')} <b>${text}</b></div>`;
}

/** Draws the prize for a rank in the contest of the teams. */
function prize(boardId: BoardId, place: number): Html | undefined {
  const coins = isTeamBoard(boardId) ? CONFIG.teamf?.[place] : undefined;
  if (coins === undefined) return undefined;
  const points = CONFIG.xp?.[boardOf(boardId) === TEAM_FARMING ? 'farm' : 'fish'];
  const earned = Array.isArray(points) ? Number(points[place] ?? 0) : 0;
  return html`<div class="contestPrize">${moneyMarkup('fc', coins)} ${CONFIG.perk ? xp(earned) : ''}</div>`;
}

/** Creates the rows for one page of a board. */
export function leaderRows(
  boardId: BoardId,
  leaders: Leader[],
  offset: number,
  place: (rows: HTMLLIElement[]) => void,
): void {
  const before = (rank: number): Html => html`<b>${rank}</b>`;
  const end = (leader: Leader, index: number): Html =>
    html`${scoreMarkup(boardId, leader.score)}${prize(boardId, offset + index)}`;
  if (isTeamBoard(boardId)) {
    place(
      leaders.map((leader, index) =>
        teamRow(boardId, {
          guildId: leader.gamesId,
          name: leader.team || string('labelNoGuild'),
          before: before(leader.rank),
          end: end(leader, index),
          classes: stepOf(offset + index),
        }),
      ),
    );
    return;
  }
  withLevels((levelOf) => {
    const rows = leaders.map((leader, index) => ({
      userId: leader.gamesId,
      ...nameWithLevel(leader.player, levelOf),
      before: before(leader.rank),
      end: end(leader, index),
      classes: stepOf(offset + index),
    }));
    addPlayerRows(rows, place);
  });
}

interface TeamRow {
  guildId: string;
  name: string;
  before: Html;
  end: Html;
  classes?: string;
}

/** Creates the row of a team. If all members are VIP players, its name is gold. */
export function teamRow(boardId: BoardId, { guildId, name, before, end, classes }: TeamRow): HTMLLIElement {
  const row = make(
    'li',
    `playerRow teamRow ${classes ?? ''}`.trim(),
    html`<div class="rowStart">${before}</div>${picture('leaders_50', 'teamPicture')}
      <button class="said name">${name}</button><div class="rowEnd">${end}</div>`,
  );
  if (!guildId) return row;
  onClick(row, () => void showTeamProfile({ guildId, boardId }));
  const gild = ({ isVIP }: Team): void => {
    if (isVIP) setContent(partsOf(row, 'name').name, nameMarkup(name, true));
  };
  theGuilds.get(guildId, gild, () => {});
  return row;
}
