import { DAY, HOUR, MINUTE } from '../../core/dates.ts';
import { raise } from '../../platform/events.ts';
import { theUser } from '../../vod/users.ts';
import { events } from '../api/endpoints/events.ts';
import { farm } from '../api/endpoints/farm.ts';
import { goals } from '../api/endpoints/goals.ts';
import { social } from '../api/endpoints/social.ts';
import { teams } from '../api/endpoints/teams.ts';
import type { GamesId } from '../api/records.ts';
import { theQuestItems } from './questItems.ts';
import { ResponseCache } from './responseCache.ts';

/** Caches for everything that farmers do for each other. */

export const theFavoriteFarmers = new ResponseCache('favoriteFarmers', DAY, social.getFavoriteFarmers);
export const theFarmHelpers = new ResponseCache('farmHelpers', 10 * MINUTE, farm.getFarmHelpers);
/** The latest comments on a farm. Screens that need the newest ones send their own request. */
export const theComments = new ResponseCache('comments', 10 * MINUTE, (userId: GamesId) =>
  farm.getComments(userId, { limit: 20 }),
);
export const theUserQuests = new ResponseCache('userQuests', MINUTE, goals.getUserQuests);
export const theWishList = new ResponseCache('wishList', 10 * MINUTE, events.getWishList, 'session').init();
export const theTeamProfile = new ResponseCache('teamProfile', 5 * MINUTE, teams.getTeamProfile);
export const thePerks = new ResponseCache('perks', DAY, teams.getPerks);
export const theSpins = new ResponseCache('spins', MINUTE / 2, events.getSpins);
export const theTrades = new ResponseCache('trades', 10 * MINUTE, events.getTrades);
export const theCharity = new ResponseCache('charity', 30_000, events.getCharity);
/** Milliseconds. The entry expires after 86.4 seconds, not after a day. */
export const theMarathon = new ResponseCache('marathon', 86_400, events.getMhMarathonInfo, 'device').init();
export const theConsumable = new ResponseCache('consumable', 12 * HOUR, farm.getConsumables, 'device').init();

/** Marks the player's daily quests as outdated, and notifies the screens that show them. */
export function clearQuestCache(): void {
  theUserQuests.expireAll();
  theQuestItems.expireAll();
  raise(window, 'fyn.quests', theUser.userId);
}

/** Marks all wish lists as outdated, and notifies the screens that show them. */
export function clearWishes(): void {
  theWishList.expireAll();
  raise(window, 'fyn.wishes');
}
