import { DAY, MINUTE } from '../../core/dates.ts';
import { raise } from '../../platform/events.ts';
import { theUser } from '../../vod/users.ts';
import { goals } from '../api/endpoints/goals.ts';
import type { GamesId } from '../api/records.ts';
import { theFarmerProfile } from './farmers.ts';
import { type Item, theItem } from './items.ts';
import { ResponseCache } from './responseCache.ts';

/** Trophies, which the game calls blings: their categories, and the progress of each player. */

export const theTrophyCategories = new ResponseCache(
  'trophyCategories',
  DAY,
  goals.getTrophyCategories,
  'device',
).init();
export const theTrophyCategory = new ResponseCache(
  'trophyCategory',
  MINUTE,
  goals.getTrophyCategory,
  'session',
).init();
export const theTrophy = new ResponseCache('trophy', MINUTE, goals.getTrophy, 'session').init();
export const theTrophyProgress = new ResponseCache(
  'trophyProgress',
  MINUTE,
  goals.getTrophyProgress,
  'session',
).init();
export const theCompletedTrophies = new ResponseCache(
  'completedTrophies',
  MINUTE,
  goals.getCompletedTrophies,
  'session',
).init();

/** Marks everything about the player's trophies as outdated, and notifies the screens that show it. */
export function clearTrophyCache(): void {
  for (const cache of [theTrophyCategory, theTrophy, theTrophyProgress, theCompletedTrophies])
    cache.expireAll();
  theFarmerProfile.expire(theUser.userId);
  raise(window, 'fyn.trophies', theUser.userId);
}

/** Returns the completed share in percent. */
export const percent = (done: number, all: number): number => (all ? Math.round((done / all) * 100) : 0);

export interface TrophyUnderWay extends Item {
  /** Number of tasks, and how many of them are complete. */
  done: number;
  tasks: number;
}

/** Returns the progress as text, such as "3/5". */
export const progressOf = ({ done, tasks }: TrophyUnderWay): string => `${done}/${tasks}`;

/** Returns the trophies that a player has started, those closest to completion first. */
export function trophiesUnderWay(
  userId: GamesId,
  callback: (trophies: TrophyUnderWay[]) => void,
  fail: () => void = () => {},
): void {
  theTrophyProgress.get(
    userId,
    (progress) =>
      theItem.all(
        Object.keys(progress).map(Number),
        (trophies) => {
          const share = ({ done, tasks }: TrophyUnderWay): number => percent(done, tasks);
          const begun = trophies.map((trophy) => ({
            ...trophy,
            done: progress[trophy.itemId] ?? 0,
            tasks: (trophy.isHiddenTrophy ? trophy.numQuests : trophy.trophyQuests?.length) ?? 0,
          }));
          callback(begun.toSorted((a, b) => share(b) - share(a)));
        },
        fail,
      ),
    fail,
  );
}
