import { dict, string, type TextKey } from '../../core/strings.ts';
import type { Html } from '../../platform/markup.ts';
import { localStorage } from '../../vod/storage.ts';
import { CONFIG } from '../config.ts';
import { boardOf, isTeamBoard, TEAM_FISHING } from '../models/leaders.ts';
import { type Coin, coin, coinName } from '../ui/money/price.ts';
import './texts.ts';

/** A leaderboard, as the game lists it. */
export interface BoardEntry {
  boardId: number;
  /** The currency of an auction board. */
  money?: Coin;
  name: TextKey;
  /** Keys of its picture, and of the icon beside its scores. */
  image?: string;
  icon?: string;
}

const AUCTION = 'LeaderIcon_BoardTopAuction';
const HELP = 'LeaderIcon_BoardMostHelpful';
const GIFTS = 'LeaderIcon_BoardTopGifter';

/** All boards, in their default order. */
export const BOARDS: BoardEntry[] = [
  { boardId: 300, name: 'labelLBSecret1', image: 'LeaderIcon_BoardTopSecret' },
  { boardId: 5, name: 'labelLBHighestLevel', image: 'LeaderIcon_BoardTopLevel' },
  { boardId: 6, name: 'labelLBHeirloom', image: 'LeaderIcon_BoardTopHeirloom' },
  { boardId: 22, name: 'labelLBGProfit', image: 'LeaderIcon_BoardTopTeam_Farm', icon: 'icon_barnbucks' },
  { boardId: 24, name: 'labelLBGFish', image: 'LeaderIcon_BoardTopTeam_Fish', icon: 'fish_none' },
  { boardId: 25, name: 'labelLBTopFisher', image: 'LeaderIcon_BoardTopFisher', icon: 'fish_none' },
  { boardId: 28, name: 'labelLBAuctionOverall', money: 'icon_barnbucks', image: AUCTION },
  { boardId: 29, name: 'labelLBAuctionOverall', money: 'icon_credits', image: AUCTION },
  { boardId: 30, name: 'labelLBAuctionWeekly', money: 'icon_barnbucks', image: AUCTION },
  { boardId: 31, name: 'labelLBAuctionWeekly', money: 'icon_credits', image: AUCTION },
  { boardId: 32, name: 'labelLBTopCatch', image: 'LeaderIcon_BoardTopCatch', icon: 'fish_none' },
  { boardId: 17, name: 'labelLBBestGifter', image: GIFTS },
  { boardId: 18, name: 'labelLBMostGift', image: GIFTS },
  {
    boardId: 1,
    name: 'labelLBMostProfit',
    image: 'LeaderIcon_BoardTopHarvest_Overall',
    icon: 'icon_barnbucks',
  },
  { boardId: 2, name: 'labelLBVeggie', image: 'LeaderIcon_BoardTopHarvest_Veggie', icon: 'icon_barnbucks' },
  { boardId: 3, name: 'labelLBTree', image: 'LeaderIcon_BoardTopHarvest_Tree', icon: 'icon_barnbucks' },
  { boardId: 4, name: 'labelLBAnimals', image: 'LeaderIcon_BoardTopHarvest_Animals', icon: 'icon_barnbucks' },
  { boardId: 20, name: 'labelLBChallenge', image: 'LeaderIcon_BoardTopContest_Cockerel' },
  { boardId: 11, name: 'labelLBHelpful', image: HELP },
  { boardId: 12, name: 'labelLBWatering', image: `${HELP}_Water` },
  { boardId: 13, name: 'labelLBDebugging', image: `${HELP}_Bug` },
  { boardId: 14, name: 'labelLBFeeding', image: `${HELP}_Feed` },
  { boardId: 16, name: 'labelLBDonor', image: `${HELP}_Donor` },
];

/** The game's settings decide whether there are contests for teams, and for fishing. */
function isShown({ boardId }: BoardEntry): boolean {
  if (boardId === TEAM_FISHING && !CONFIG.fish) return false;
  return !isTeamBoard(boardId) || Boolean(CONFIG.guild && (CONFIG.tlb || CONFIG.mod));
}

/** Sorts boards by the player's saved order. New boards come first. */
export function inOwnOrder(boards: readonly BoardEntry[], saved: unknown): BoardEntry[] {
  const ids: unknown[] = Array.isArray(saved) ? saved : [];
  return boards.toSorted((a, b) => ids.indexOf(a.boardId) - ids.indexOf(b.boardId));
}

export const boardsInOrder = (saved: unknown = localStorage.getItem(ORDER)): BoardEntry[] =>
  inOwnOrder(BOARDS, saved).filter(isShown);

/** Returns the board for an id in the address, which may also name a past contest. */
export const boardNamed = (boardId: string): BoardEntry | undefined =>
  boardsInOrder().find((board) => board.boardId === boardOf(boardId));

const ORDER = 'leaderboardIdsOrder';
const HIDDEN = 'hiddenBoardHash';

export function saveBoardOrder(boardIds: number[]): void {
  localStorage.setItem(ORDER, CONFIG.fish ? boardIds : [...boardIds, TEAM_FISHING]);
}

function closedBoards(): Record<string, 1> {
  const closed = localStorage.getItem(HIDDEN);
  return closed && typeof closed === 'object' ? { ...closed } : {};
}

export const isClosed = (boardId: number): boolean => Object.hasOwn(closedBoards(), boardId);

/** Collapses a board in the list, or expands it. */
export function toggleBoardState(boardId: number): void {
  const { [boardId]: closed, ...others } = closedBoards();
  localStorage.setItem(HIDDEN, closed ? others : { ...others, [boardId]: 1 });
}

/** Returns the name of a board, as text and as HTML. For auction boards, it contains the currency. */
export const textOf = ({ name, money }: BoardEntry): string => string(name, money && coinName(money));
export const nameOf = ({ name, money }: BoardEntry): Html => dict(name, money && coin(money));
