/*
 * Draws the list of leaderboards with a few leaders each, or a single board with its pages and the
 * player's own row. `showLeaderboard` chooses between the two by the id. Both screens get their
 * data from `getLeaders` and let `leaderRows` turn it into rows. When a board is opened from the
 * list, its id is kept in `history.state`, where the list finds it on return. On a single board,
 * the tab sets `among`, which decides both the pages and the own row, so it has to change before
 * they are loaded again.
 */
import { string } from '../../core/strings.ts';
import { make, partsOf, setContent } from '../../platform/dom.ts';
import { latest } from '../../platform/latest.ts';
import { type Html, html } from '../../platform/markup.ts';
import { isRecord } from '../../vod/merge.ts';
import { theUser } from '../../vod/users.ts';
import { onClick } from '../../widgets/taps.ts';
import { theGuilds } from '../models/guilds.ts';
import { getLeaders, isTeamBoard, type Leader } from '../models/leaders.ts';
import { getPeople } from '../models/people.ts';
import { BUCKET, theFriendScore, theScores } from '../models/scores.ts';
import { picture } from '../pictures.ts';
import { retryRow } from '../ui/controls/buttons.ts';
import { fyn_sortable } from '../ui/controls/sortable.ts';
import { fyn_tabs } from '../ui/controls/tabs.ts';
import { fyn_pages, type PageEnded } from '../ui/dialogs/pages.ts';
import { nameWithLevel, withLevels } from '../ui/players/names.ts';
import { playerRow } from '../ui/players/playerRow.ts';
import { stepOf } from '../ui/players/podium.ts';
import { showPortraits } from '../ui/players/portrait.ts';
import { insertScrollerTag } from '../ui/screen/ads.ts';
import { pageHead, stepBack } from '../ui/screen/pageHead.ts';
import { mainArea, Screen } from '../ui/screen/screen.ts';
import {
  type BoardEntry,
  boardNamed,
  boardsInOrder,
  isClosed,
  nameOf,
  saveBoardOrder,
  toggleBoardState,
} from './boards.ts';
import { grip, leaderRows, scoreMarkup, teamRow } from './rows.ts';

/**
 * Address of the list. A single board adds its id, as in `#/leaderboard/22`.
 */
const ALL = '#/leaderboard';

/** Number of leaders that the list shows for each board. */
const BEST = 4;

/** All boards with their leaders, in the player's own order. */
class BoardList extends Screen {
  protected override create(): void {
    super.create();
    this.setTitle(string('labelLeaderBoard'));
    this.open();
  }

  private open(): void {
    const boards = boardsInOrder();
    const list = make('ol', 'boards');
    const rows = boards.map((board) => this.board(board));
    list.append(...rows);
    this.element.classList.add('leaderboardList');
    this.draw(list);
    const sortable = fyn_sortable.on(list, { scroller: this.element });
    // The ids are saved as numbers, because `inOwnOrder` searches them with `indexOf`: the string
    // '22' would not match board 22.
    sortable.sorted.addListener((rows) => saveBoardOrder(rows.map(({ dataset }) => Number(dataset.id))));
    insertScrollerTag('leaderboard', this.element, 'board');
    // After returning from a board, the list scrolls back to it.
    const { boardId: left } = isRecord(history.state) ? history.state : {};
    if (!left) return;
    // The id is used up here, so a reload of the list does not scroll to the board again.
    history.replaceState(null, '');
    // Works only after `draw`, when the rows are in the page. If the board is no longer listed,
    // nothing scrolls.
    rows.find(({ dataset }) => dataset.id === String(left))?.scrollIntoView();
  }

  private board(board: BoardEntry): HTMLElement {
    const { boardId } = board;
    const row = make('li', 'board', boardMarkup(board, !isClosed(boardId)));
    // Read again as the saved order after sorting, and to find the row after returning from its
    // board.
    row.dataset.id = String(boardId);
    const { expand, best, all, list } = partsOf(row, 'expand', 'best', 'all', 'list');
    best.hidden = isClosed(boardId);
    onClick(expand, () => {
      toggleBoardState(boardId);
      // The state is read back after the change instead of being flipped, so the row shows what
      // was really saved.
      best.hidden = isClosed(boardId);
      expand.ariaExpanded = String(!best.hidden);
    });
    onClick(all, () => {
      // Must come before the new hash. After it, the current history entry would be that of the
      // board, and the list would not find the id on return.
      history.replaceState({ boardId }, '');
      location.hash = `${ALL}/${boardId}`;
    });
    const drawn = this.whileAlive((leaders: Leader[]) =>
      leaderRows(boardId, leaders.slice(0, BEST), 0, (rows) => {
        if (rows.length) list.replaceChildren(...rows);
        else setContent(list, make('li', 'emptyList', string('bodyEmptyBoard')));
      }),
    );
    // Passes itself to the retry row. The observer has stopped by then, so this button is the only
    // way to load the board after a failure.
    const read = (): void =>
      getLeaders(
        boardId,
        {},
        drawn,
        this.whileAlive(() => setContent(list, retryRow(read))),
      );
    this.whenNear(row, read);
    return row;
  }

  /**
   * Loads a board shortly before it scrolls into view. If all were loaded at once, the first ones would have to wait
   * for the others.
   */
  private whenNear(row: HTMLElement, read: () => void): void {
    // The margin widens the visible area by 600 pixels on each side: a row 500 pixels below the
    // edge is loaded, one at 700 pixels waits. The whole row is observed, so a collapsed board is
    // loaded too.
    const observer = new IntersectionObserver(
      (entries) => {
        // The observer also reports once at the start, even for rows that are far away.
        if (!entries.some(({ isIntersecting }) => isIntersecting)) return;
        // Stops first, so scrolling past the row again does not load it a second time.
        observer.disconnect();
        read();
      },
      { root: this.element, rootMargin: '600px' },
    );
    observer.observe(row);
    // Needed for boards that were never reached, whose observers would otherwise outlast the
    // screen.
    this.addCleanup(() => observer.disconnect());
  }
}

/**
 * The classes `expand`, `best`, `all` and `list` are the names by which `board` finds these parts,
 * so they have to change together.
 */
const boardMarkup = (board: BoardEntry, open: boolean): Html => html`
  <div class="boardHead">
    <button class="expand" aria-expanded="${String(open)}">
      ${board.image && picture(board.image)}<b>${nameOf(board)}</b><i class="arrow"></i>
    </button>
    ${grip(board)}
  </div>
  <div class="best"><ol class="list playerList podium small"></ol><button class="button quiet all">${string('labelMore')}</button></div>`;

/** One board, with all players or only friends, and the player's own rank above the list. */
class Board extends Screen<{ boardId: string; board: BoardEntry }> {
  /**
   * The player's id while the tab for friends is open, and undefined for all players. Team boards
   * have no tabs, so there it stays undefined.
   */
  private among: string | undefined;
  private readonly place = make('ol', 'ownRow playerList');
  private readonly list = make('ol', 'scrollBox playerList podium');
  private pages: fyn_pages | undefined;
  /**
   * Used by `showOwn`, whose requests can overlap when the tab changes or the team arrives. A late
   * answer to an older request must not replace the newer row.
   */
  private readonly latestRequest = latest();

  protected override create(): void {
    super.create();
    this.setTitle(string('labelLeaderBoard'));
    this.open();
  }

  private open(): void {
    const { boardId, board } = this.options;
    this.element.id = 'leaderboardView';
    this.element.classList.add('screenColumn', 'paired');
    const name = make('h2', 'name', nameOf(board));
    const strip = make('div');
    this.draw(
      pageHead(ALL, html`${board.image && picture(board.image)}`, name),
      strip,
      this.place,
      this.list,
    );
    if (isTeamBoard(boardId)) {
      strip.hidden = true;
      // After a reload, the player's team can arrive later than the board.
      this.listen('fyn.team', () => this.showOwn(), window);
    } else this.addTabs(strip);
    this.pages = fyn_pages.on(this.list, { size: BUCKET, load: (...page) => this.load(...page) });
    this.showOwn();
  }

  private addTabs(strip: HTMLElement): void {
    const tabs = fyn_tabs.on(strip, {
      tabs: [
        { tabId: 'all', tabName: string('labelAllFarmers') },
        { tabId: 'friends', tabName: string('labelFriendsOnly') },
      ],
    });
    // The first tab is chosen before the listener is added, so this cannot restart the pages.
    tabs.setActive(0);
    tabs.open.addListener(({ index }) => {
      if (index === tabs.selected()) return;
      // The first tab has index 0 and gives undefined, the second gives the player's id. Both
      // calls below read the field, so it is set first.
      this.among = index ? theUser.userId : undefined;
      this.pages?.restart();
      this.showOwn();
    });
  }

  /**
   * Loads one page and reports through `ended`: with rows and whether more may follow, or without
   * arguments after a failure.
   */
  private load(offset: number, ended: PageEnded): void {
    const { boardId } = this.options;
    getLeaders(
      boardId,
      { offset, among: this.among },
      this.whileAlive((leaders) =>
        leaderRows(boardId, leaders, offset, (rows) => {
          // Rows and leaders are matched by position, which relies on `leaderRows` keeping their
          // order.
          for (const [i, row] of rows.entries()) row.id = `leader_${leaders[i]?.gamesId}`;
          // Only an empty first page gets the message. On a later one, it would stand below the
          // players already listed.
          if (!offset && !rows.length) rows.push(make('li', 'emptyList', string('bodyEmptyBoard')));
          // A page can be shorter because invalid rows were removed, so the last rank decides whether there are more.
          const reached = Math.max(offset + leaders.length, leaders.at(-1)?.rank ?? 0);
          // If `BUCKET` were 20, a page at offset 20 with only 18 leaders but a last rank of 40
          // would reach 40, and the next page would be requested. An empty page reaches only its
          // own offset and ends the list.
          ended(reached >= offset + BUCKET, rows);
          if (!offset && isTeamBoard(boardId)) insertScrollerTag('leaderboard', this.list, 'playerRow');
        }),
      ),
      () => ended(),
    );
  }

  /** Shows the player's own rank. For a past contest, it is the rank in the current one. */
  private showOwn(): void {
    const answered = this.latestRequest();
    const draw = this.whileAlive(
      answered((row: HTMLLIElement) => {
        setContent(this.place, row);
        showPortraits(this.place);
      }),
    );
    if (isTeamBoard(this.options.boardId)) this.ownTeam(draw);
    else this.ownPlace(draw);
  }

  private ownTeam(draw: (row: HTMLLIElement) => void): void {
    // Takes the plain id of the board, such as 22, not the one from the address, which can be
    // `22_20200105`. That is why the rank belongs to the current contest.
    const { boardId } = this.options.board;
    const { guildId, guild } = theGuilds;
    // Without arguments, score and rank are 0, and rank 0 appears as the text for no rank. Ranks
    // start at 1 but `stepOf` gets them from 0, so the first team passes 0.
    const show = (score = 0, rank = 0): void =>
      draw(
        teamRow(boardId, {
          guildId: guildId ?? '',
          name: guild?.name ?? string('labelNoGuild'),
          before: html`<b>${rank || string('labelNoRank')}</b>`,
          end: scoreMarkup(boardId, score),
          classes: `me ${rank ? stepOf(rank - 1) : ''}`,
        }),
      );
    if (!guildId) return show();
    // A team without a score is missing from the answer. Its values are then undefined and become
    // the defaults of `show`, the same as after a failure.
    theScores.get(
      boardId,
      [guildId],
      ({ [guildId]: row }) => show(row?.s, row?.r),
      () => show(),
    );
  }

  private ownPlace(draw: (row: HTMLLIElement) => void): void {
    const { boardId } = this.options.board;
    const { userId } = theUser;
    // Name and level are loaded only after the score is known, so the row is drawn once, with
    // everything in it.
    const show = (score = 0, rank = 0): void =>
      getPeople([userId], ([me]) =>
        withLevels((levelOf) =>
          draw(
            playerRow({
              userId,
              ...nameWithLevel(me, levelOf),
              before: html`<b>${rank || string('labelNoRank')}</b>`,
              end: scoreMarkup(boardId, score),
              classes: 'me',
            }),
          ),
        ),
      );
    // Drops whatever the failure callback receives, which `show` would otherwise take for a score.
    const failed = (): void => show();
    // Among friends, the rank comes from a separate source, so that it fits the list below.
    if (this.among) theFriendScore.get(boardId, userId, ({ s, r }) => show(s, r), failed);
    else theScores.get(boardId, [userId], ({ [userId]: row }) => show(row?.s, row?.r), failed);
  }
}

/** Opens the list of boards, or one of them. */
export function showLeaderboard(boardId?: string): void {
  if (!boardId) return void BoardList.on(mainArea());
  const board = boardNamed(boardId);
  if (board) Board.on(mainArea(), { boardId, board });
  // The link leads to a board that is not available.
  else stepBack(ALL);
}
