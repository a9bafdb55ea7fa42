import { now } from '../../core/clock.ts';
import { DAY, HOUR, MINUTE } from '../../core/dates.ts';
import { serverText, string } from '../../core/strings.ts';
import type { Champion } from '../api/endpoints/boards.ts';
import {
  type Catch,
  type FishingRules,
  type FishQuestRecord,
  type FishRecord,
  type MemberCatches,
  teams,
} from '../api/endpoints/teams.ts';
import type { Flag, GameError, GamesId, ItemId, Milliseconds } from '../api/records.ts';
import type { TeamId } from './guilds.ts';
import { theItem } from './items.ts';
import { ResponseCache } from './responseCache.ts';

/** Team fishing, a weekly contest. */

export const theFishingRules = new ResponseCache('fishingRules', HOUR, teams.getFishingRules);
/** A player's catches of this week, from all their devices. */
export const theFish = new ResponseCache('fish', MINUTE, teams.getFish);
const theTFish = new ResponseCache('tfish', MINUTE, teams.getTeamFish);
const theFishQuests = new ResponseCache('fishQuests', DAY, teams.getFishQuests);
const theFishAchievo = new ResponseCache('fishAchievo', MINUTE, teams.getFishProgress);

type Failed = (error: GameError) => void;

const TUESDAY = 2;
const WEEK = 7;

/** Returns when this week's contest ends. */
export function fishingEnds({ dow }: Partial<FishingRules> = {}): Milliseconds {
  const day = Number.isInteger(dow) ? Number(dow) : TUESDAY;
  const midnight = Math.ceil(now() / DAY) * DAY;
  const days = (day - new Date(midnight).getUTCDay() + WEEK) % WEEK;
  return midnight + days * DAY;
}

/** Returns how many casts a player has left today: without payment, and in total. */
export function castsLeft(
  { dailyMax = 0, payMax = 0 }: Partial<FishingRules>,
  record: FishRecord,
): { free: number; paid: number } {
  const made = record[`c${new Date(now()).getUTCDate()}`] ?? 0;
  return { free: Math.max(dailyMax - made, 0), paid: Math.max(payMax - made, 0) };
}

/** Number of catches shown for each player. */
const BEST = 3;

/** Returns the heaviest catches, and loads their items. */
export function getBestCatches({ catches }: FishRecord, callback: (best: Catch[]) => void): void {
  const best = catches.toSorted((a, b) => b.w - a.w).slice(0, BEST);
  loadItems(
    best.map(({ id }) => id),
    () => callback(best),
  );
}

/** A team member with their catches. */
export interface Fisher extends MemberCatches {
  userId: GamesId;
  sum: number;
}

/** Reads the team members who fish, best first. */
export function getFishers(teamId: TeamId, success: (fishers: Fisher[]) => void, fail: Failed): void {
  const rank = (members: Record<GamesId, MemberCatches>): void => {
    const fishers = Object.entries(members).map(([userId, { catches = [], ...more }]) => ({
      ...more,
      userId,
      catches,
      sum: catches.reduce((sum, { w }) => sum + (w || 0), 0),
    }));
    loadItems(
      fishers.flatMap(({ catches }) => catches.map(({ id }) => id)),
      () => success(fishers.toSorted((a, b) => b.sum - a.sum)),
    );
  };
  theTFish.get(teamId, rank, fail);
}

/** Returns the members of a winning team with their catches at that time. */
export function getPastFishers(
  members: NonNullable<Champion['popupDetails']>,
  callback: (fishers: Fisher[]) => void,
): void {
  const fishers = members.map(({ id, score, catches = [] }) => ({
    userId: id,
    sum: score,
    catches: catches.map(({ itemId, weight = 0 }) => ({ id: itemId, w: weight })),
  }));
  loadItems(
    fishers.flatMap(({ catches }) => catches.map(({ id }) => id)),
    () => callback(fishers),
  );
}

export interface FishQuest extends FishQuestRecord {
  target: number;
  /** What the team has caught for the quest, also beyond the target, and whether the quest is complete. */
  p: number;
  c?: Flag;
  percent: number;
  /** The progress and the task, as texts. */
  progress: string;
  description: string;
}

/** Reads the quests of a team, with their progress. */
export function getFishQuests(teamId: TeamId, success: (quests: FishQuest[]) => void, fail: Failed): void {
  theFishQuests.get((records) => {
    const combine = (progress: Record<string, { p?: number; c?: Flag }>): void => {
      const quests = records.map((record) => {
        const { target = 0, name, value = 0 } = record;
        const { p = 0, c } = progress[name] ?? {};
        const reached = Math.min(p, target);
        return {
          ...record,
          ...{ target, p, c },
          percent: target && Math.floor((100 * reached) / target),
          progress: string('bodyFraction', reached, target),
          description: serverText(name, target, value),
        };
      });
      loadItems(
        quests.flatMap(({ item }) => item ?? []),
        () => success(quests),
      );
    };
    theFishAchievo.get(teamId, combine, fail);
  }, fail);
}

/** Returns the quests that a catch has advanced. */
export const questsAdvancedBy = (quests: readonly FishQuest[], { id, w }: Catch): FishQuest[] =>
  quests.filter(({ item, value, type, p, target }) => {
    if ((item && item !== id) || (value && w < value)) return false;
    const before = p - (['ge', 'count'].includes(type) ? 1 : w);
    return before < target;
  });

/** Marks the catches of a team as outdated, so that the next caller reads them again. */
export function dropTeamFish(teamId: TeamId): void {
  theTFish.invalidate(teamId);
  theFishAchievo.invalidate(teamId);
}

/** Loads the items of fish that will be shown. If that fails, they are shown without name and picture. */
const loadItems = (itemIds: ItemId[], done: () => void): void =>
  theItem.all(
    [...new Set(itemIds)],
    () => done(),
    () => done(),
  );
