import { DAY, MINUTE } from '../../core/dates.ts';
import { raise } from '../../platform/events.ts';
import { theUser } from '../../vod/users.ts';
import { goals } from '../api/endpoints/goals.ts';
import type { GamesId } from '../api/records.ts';
import { Answers } from './answers.ts';
import { theFarmerProfile } from './farmers.ts';
import { type Item, theItem } from './items.ts';

/** Trophies, which the game calls blings: their categories, and how far each player has come. */

export const theTrophyCategories = new Answers(
  'trophyCategories',
  DAY,
  goals.getTrophyCategories,
  'device',
).init();
export const theTrophyCategory = new Answers(
  'trophyCategory',
  MINUTE,
  goals.getTrophyCategory,
  'session',
).init();
export const theTrophy = new Answers('trophy', MINUTE, goals.getTrophy, 'session').init();
export const theTrophyProgress = new Answers(
  'trophyProgress',
  MINUTE,
  goals.getTrophyProgress,
  'session',
).init();
export const theCompletedTrophies = new Answers(
  'completedTrophies',
  MINUTE,
  goals.getCompletedTrophies,
  'session',
).init();

/** The player's trophies have changed: all that is known of them is read anew, also by the screens that show it. */
export function clearTrophyCache(): void {
  for (const cache of [theTrophyCategory, theTrophy, theTrophyProgress, theCompletedTrophies])
    cache.expireAll();
  theFarmerProfile.expire(theUser.userId);
  raise(window, 'fyn.trophies', theUser.userId);
}

/** How much is done, in percent. */
export const percent = (done: number, all: number): number => (all ? Math.round((done / all) * 100) : 0);

export interface TrophyUnderWay extends Item {
  /** Tasks, and how many of them are done. */
  done: number;
  tasks: number;
}

/** Such as "3/5". */
export const progressOf = ({ done, tasks }: TrophyUnderWay): string => `${done}/${tasks}`;

/** The trophies that a player has begun, the nearest first. */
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
