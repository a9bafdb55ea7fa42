import { numeral } from '../../core/language.ts';
import { string } from '../../core/strings.ts';
import { make, partsOf } from '../../platform/dom.ts';
import { type Html, html } from '../../platform/markup.ts';
import { localStorage } from '../../vod/storage.ts';
import { onClick } from '../../widgets/taps.ts';
import type { Champion } from '../api/endpoints/boards.ts';
import { showTeamProfile } from '../doors.ts';
import { theGuildNames } from '../models/guilds.ts';
import { type Item, theItem } from '../models/items.ts';
import { isTeamBoard } from '../models/leaders.ts';
import { theChampions } from '../models/scores.ts';
import { picture } from '../pictures.ts';
import { emptyList } from '../ui/controls/emptyList.ts';
import { itemImage } from '../ui/controls/itemImage.ts';
import { fyn_sortable } from '../ui/controls/sortable.ts';
import { moneyMarkup } from '../ui/money/price.ts';
import { drawNames } from '../ui/players/names.ts';
import { addPlayerRows } from '../ui/players/playerRow.ts';
import { apiError } from '../ui/screen/failures.ts';
import { mainArea, Screen } from '../ui/screen/screen.ts';
import { kilograms } from '../ui/words/formats.ts';
import { BOARDS, type BoardEntry, inOwnOrder, nameOf } from './boards.ts';
import { grip } from './rows.ts';
import './texts.ts';

/** Contests with champions: the server's names for them, by board id. */
const CONTESTS: Record<number, string> = {
  20: 'contestCockerel',
  22: 'teamFarming',
  24: 'teamFishing',
  25: 'topFisher',
  30: 'AuctioneerBB',
  31: 'AuctioneerVC',
  32: 'topCatch',
};
const MONEY: Record<number, 'bbs' | 'vc'> = { 22: 'bbs', 30: 'bbs', 31: 'vc' };
const ORDER = 'hallOfFameTitlesOrder';

interface Contest {
  board: BoardEntry;
  champions: Champion[];
  /** Number of champions who hold the title now. They come first. */
  current: number;
}

/** Shows the champions of each contest, starting with the current ones. */
class HallOfFame extends Screen {
  protected override create(): void {
    super.create();
    this.setTitle(string('labelHallOfFame'));
    this.read();
  }

  private read(): void {
    theChampions.get(
      this.whileAlive((answer) => {
        const boards = BOARDS.filter(({ boardId }) => boardId in CONTESTS).toSorted(
          (a, b) => a.boardId - b.boardId,
        );
        const contests = inOwnOrder(boards, localStorage.getItem(ORDER)).flatMap((board): Contest[] => {
          const { cur = [], prev = [] } = answer[CONTESTS[board.boardId] ?? ''] ?? {};
          return cur.length ? [{ board, champions: [...cur, ...prev], current: cur.length }] : [];
        });
        this.open(contests);
      }),
      this.whileAlive((error) => apiError(error, () => this.read())),
    );
  }

  private open(contests: Contest[]): void {
    this.element.classList.add('leaderboardList');
    if (!contests.length) return this.draw(emptyList(string('bodyEmptyBoard'), 'div'));
    const list = make('ol', 'boards fame', ...contests.map((contest) => this.contest(contest)));
    this.draw(list);
    const sortable = fyn_sortable.on(list, { scroller: this.element });
    sortable.sorted.addListener((rows) => {
      const shown = rows.map(({ dataset }) => Number(dataset.id));
      const others = Object.keys(CONTESTS)
        .map(Number)
        .filter((id) => !shown.includes(id));
      localStorage.setItem(ORDER, [...others, ...shown]);
    });
  }

  private contest(contest: Contest): HTMLElement {
    const { board } = contest;
    const row = make('li', 'board', contestMarkup(contest));
    row.dataset.id = String(board.boardId);
    const place = this.whileAlive((rows: HTMLElement[]) =>
      partsOf(row, 'list').list.replaceChildren(...rows),
    );
    withCatches(contest.champions, (items) => draw(contest, items, place));
    return row;
  }
}

const contestMarkup = ({ board, champions }: Contest): Html => html`
  <div class="boardHead">
    <div class="expand">${board.image && picture(board.image)}<b>${nameOf(board)}</b></div>
    ${grip(board)}
  </div>
  <ol class="list playerList" style="--awaited: ${champions.length}"></ol>`;

const catchesOf = ({ display }: Champion) => (display ? [display].flat() : []);

function withCatches(champions: Champion[], callback: (items: Map<number, Item>) => void): void {
  const ids = champions.flatMap(catchesOf).map(({ itemId }) => itemId);
  if (!ids.length) return callback(new Map());
  theItem.all(
    [...new Set(ids)],
    (items) => callback(new Map(items.map((item) => [item.itemId, item]))),
    () => callback(new Map()),
  );
}

function draw(contest: Contest, items: Map<number, Item>, place: (rows: HTMLElement[]) => void): void {
  const { board, champions } = contest;
  const ids = champions.map(({ id }) => id);
  const contentOf = (champion: Champion, i: number): RowContent => ({
    below: html`${reign(champion, i < contest.current)}${catches(champion, items)}`,
    end: scoreOf(board, champion),
    classes: i < contest.current ? 'champion' : '',
  });
  if (isTeamBoard(board.boardId)) {
    const drawTeams = (names: Record<string, string>): void =>
      place(champions.map((one, i) => teamChampion(board, one, names[one.id], contentOf(one, i))));
    return theGuildNames.get(ids, drawTeams, () => drawTeams({}));
  }
  drawNames(ids, (names) => {
    const rows = champions.map((one, i) => ({
      userId: one.id,
      name: names[one.id] ?? string('unknown'),
      ...contentOf(one, i),
    }));
    addPlayerRows(rows, place);
  });
}

/** Content beside the name of a champion. */
interface RowContent {
  below: Html;
  end: Html;
  classes: string;
}

const reign = ({ numWeeks }: Champion, isCurrent: boolean): Html =>
  html`<small>${string(
    isCurrent ? 'bodyChampionDuration' : 'bodyFormerChampionDuration',
    numeral(numWeeks, 'labelWeeks'),
  )}</small>`;

function scoreOf({ boardId }: BoardEntry, { score }: Champion): Html {
  const money = MONEY[boardId];
  return html`<b>${money ? moneyMarkup(money, score) : kilograms(score)}</b>`;
}

function teamChampion(
  { boardId }: BoardEntry,
  champion: Champion,
  name = '',
  { below, end, classes }: RowContent,
): HTMLElement {
  const row = make(
    'li',
    `playerRow teamRow ${classes}`.trim(),
    html`${picture('leaders_50', 'teamPicture')}
      <button class="said"><b class="name">${name || string('labelNoGuild')}</b>${below}</button><div class="rowEnd">${end}</div>`,
  );
  // For some teams, the server also sends their state at the time of the victory. Other teams are shown in their
  // current state.
  const then = champion.popupDetails && champion;
  onClick(row, () => showTeamProfile({ guildId: champion.id, boardId, champion: then }));
  return row;
}

/** Draws the winning catch: one fish, or several with their weights. */
function catches(champion: Champion, items: Map<number, Item>): Html | undefined {
  const list = catchesOf(champion);
  if (!list.length) return undefined;
  return html`<div class="catches">${list.map(({ itemId, weight }) => {
    const item = items.get(itemId);
    return html`<span>${item && itemImage(item, item.itemDisplayName)}${weight !== undefined && kilograms(weight)}</span>`;
  })}</div>`;
}

export const showHallOfFame = (): void => void HallOfFame.on(mainArea());
