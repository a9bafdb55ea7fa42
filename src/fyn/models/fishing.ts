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
import { Answers } from './answers.ts';
import type { TeamId } from './guilds.ts';
import { theItem } from './items.ts';

/** Team fishing: a contest that begins anew every week. */

export const theFishingRules = new Answers('fishingRules', HOUR, teams.getFishingRules);
/** What a player has caught this week, here or on another device. */
export const theFish = new Answers('fish', MINUTE, teams.getFish);
const theTFish = new Answers('tfish', MINUTE, teams.getTeamFish);
const theFishQuests = new Answers('fishQuests', DAY, teams.getFishQuests);
const theFishAchievo = new Answers('fishAchievo', MINUTE, teams.getFishProgress);

type Failed = (error: GameError) => void;

const TUESDAY = 2;
const WEEK = 7;

/** When the contest of this week is over. */
export function fishingEnds({ dow }: Partial<FishingRules> = {}): Milliseconds {
  const day = Number.isInteger(dow) ? Number(dow) : TUESDAY;
  const midnight = Math.ceil(now() / DAY) * DAY;
  const days = (day - new Date(midnight).getUTCDay() + WEEK) % WEEK;
  return midnight + days * DAY;
}

/** How often a player may still fish today: for nothing, and then for money. */
export function castsLeft(
  { dailyMax = 0, payMax = 0 }: Partial<FishingRules>,
  record: FishRecord,
): { free: number; paid: number } {
  const made = record[`c${new Date(now()).getUTCDate()}`] ?? 0;
  return { free: Math.max(dailyMax - made, 0), paid: Math.max(payMax - made, 0) };
}

/** How many of a player's catches are shown. */
const BEST = 3;

/** The heaviest catches, which the catalogue knows from then on. */
export function getBestCatches({ catches }: FishRecord, callback: (best: Catch[]) => void): void {
  const best = catches.toSorted((a, b) => b.w - a.w).slice(0, BEST);
  learn(
    best.map(({ id }) => id),
    () => callback(best),
  );
}

/** A member of a team, by what they have caught. */
export interface Fisher extends MemberCatches {
  userId: GamesId;
  sum: number;
}

/** The members of a team who fish, the best first. */
export function getFishers(teamId: TeamId, success: (fishers: Fisher[]) => void, fail: Failed): void {
  const answered = (members: Record<GamesId, MemberCatches>): void => {
    const fishers = Object.entries(members).map(([userId, { catches = [], ...more }]) => ({
      ...more,
      userId,
      catches,
      sum: catches.reduce((sum, { w }) => sum + (w || 0), 0),
    }));
    learn(
      fishers.flatMap(({ catches }) => catches.map(({ id }) => id)),
      () => success(fishers.toSorted((a, b) => b.sum - a.sum)),
    );
  };
  theTFish.get(teamId, answered, fail);
}

/** Those of a team that has won, by what they had caught then. */
export function getPastFishers(
  members: NonNullable<Champion['popupDetails']>,
  callback: (fishers: Fisher[]) => void,
): void {
  const fishers = members.map(({ id, score, catches = [] }) => ({
    userId: id,
    sum: score,
    catches: catches.map(({ itemId, weight = 0 }) => ({ id: itemId, w: weight })),
  }));
  learn(
    fishers.flatMap(({ catches }) => catches.map(({ id }) => id)),
    () => callback(fishers),
  );
}

export interface FishQuest extends FishQuestRecord {
  target: number;
  /** What the team has caught for it, also beyond the target, and whether that was enough. */
  p: number;
  c?: Flag;
  percent: number;
  /** The same in words, and what it is about. */
  progress: string;
  description: string;
}

/** What a team wants to catch together. */
export function getFishQuests(teamId: TeamId, success: (quests: FishQuest[]) => void, fail: Failed): void {
  theFishQuests.get((records) => {
    const answered = (progress: Record<string, { p?: number; c?: Flag }>): void => {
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
      learn(
        quests.flatMap(({ item }) => item ?? []),
        () => success(quests),
      );
    };
    theFishAchievo.get(teamId, answered, fail);
  }, fail);
}

/** The quests that a catch has brought further. */
export const movedBy = (quests: readonly FishQuest[], { id, w }: Catch): FishQuest[] =>
  quests.filter(({ item, value, type, p, target }) => {
    if ((item && item !== id) || (value && w < value)) return false;
    const before = p - (['ge', 'count'].includes(type) ? 1 : w);
    return before < target;
  });

/** What a team has caught is read anew when it is next asked for. */
export function dropTeamFish(teamId: TeamId): void {
  theTFish.drop(teamId);
  theFishAchievo.drop(teamId);
}

/** Reads fish that will be drawn. One that cannot be had is drawn without its name and picture. */
const learn = (itemIds: ItemId[], done: () => void): void =>
  theItem.all(
    [...new Set(itemIds)],
    () => done(),
    () => done(),
  );
