import { each_a, type Next } from '../../core/flow.ts';
import { theFriends } from '../../vod/caches/people.ts';
import { thePresence } from '../../vod/caches/profiles.ts';
import { theUser } from '../../vod/users.ts';
import type { GamesId } from '../api/records.ts';
import { CONFIG } from '../config.ts';
import { getFriendlyDisplays } from '../models/blocks.ts';
import { theFarmStatus } from '../models/farmers.ts';
import { theFavoriteFarmers } from '../models/social.ts';
import { getStaticVars } from '../ui/screen/deviceSettings.ts';
import { type Friend, type FriendOrder, inOrder, isOnline, needsStatus } from './friendOrder.ts';

/** Number of rows that are drawn in one frame. A slow phone has to keep up with the scrolling. */
export const PAGE = 8;

/** Data that is needed for all friends before the first can be shown. */
type Part = 'Online' | 'Status';

/** Reports which data is loading, and the total progress in percent. */
export type ReportProgress = (part: Part, percent: number) => void;

/** The value in the cache if the server does not know when a player was last online. */
const NEVER = -1_000_000;

/**
 * Returns the ids of all players in the list: the friends and the game's guide, unless the player has hidden the guide.
 */
export function listFriends(success: (userIds: GamesId[]) => void, fail: (status: number) => void): void {
  const { catId } = CONFIG;
  getStaticVars(({ vorev }) =>
    theFriends.get(
      theUser.userId,
      (friends) => success([...new Set(catId && vorev !== 0 ? [...friends, catId] : friends)]),
      fail,
    ),
  );
}

/**
 * Loads the data that an order needs. Names are only loaded for online friends and the first page. The others follow
 * when they are needed.
 */
export function readFriends(
  userIds: GamesId[],
  order: FriendOrder,
  report: ReportProgress,
  success: (friends: Friend[]) => void,
  fail: () => void,
): void {
  const friends = userIds.map(createFriend);
  const players = userIds.filter((userId) => userId !== CONFIG.catId);
  const byStatus = needsStatus(order);
  const progressOf = progress(byStatus ? 2 : 1, report);
  const loads: ((next: Next) => void)[] = [
    // Friends who were recently at the top are mostly still there, so their names load in parallel.
    (next) => nameFriends(firstOf(friends, order), next),
    (next) =>
      thePresence.onChunk(progressOf('Online')).get(players, (found) => {
        for (const friend of friends) friend.online = onlineValue(friend, found[friend.userId]?.online);
        next();
      }),
    (next) =>
      theFavoriteFarmers.get(
        (favorites) => {
          applyFavorites(friends, favorites);
          // A favourite is no longer a friend, so the cached favourites are outdated.
          if (favorites.some((userId) => !userIds.includes(userId))) theFavoriteFarmers.invalidate();
          next();
        },
        (error) => next(order === 'fav' ? error : undefined),
      ),
  ];
  if (byStatus)
    loads.push((next) =>
      theFarmStatus.onChunk(progressOf('Status')).all(userIds, (found) => {
        for (const friend of friends) friend.status = found[friend.userId];
        next();
      }),
    );
  each_a(
    loads,
    (load, next) => load(next),
    (error) => (error ? fail() : nameFriends(firstOf(friends, order), () => success(friends))),
  );
}

/**
 * Returns the friends whose names the first page needs, for a single request. Online friends are sorted by name, so all
 * of them are included.
 */
function firstOf(friends: readonly Friend[], order: FriendOrder): Friend[] {
  const page = new Set(inOrder(friends, order).slice(0, PAGE));
  return friends.filter((friend) => page.has(friend) || isOnline(friend));
}

/** Loads the names of friends. If they are cached, `done` runs immediately. */
export function nameFriends(friends: readonly Friend[], done: () => void): void {
  getFriendlyDisplays(
    friends.map(({ userId }) => userId),
    (found) => {
      for (const friend of friends) friend.display = found[friend.userId]?.display ?? '';
      done();
    },
  );
}

/** Marks the player's favourites. */
export function applyFavorites(friends: readonly Friend[], favorites: readonly GamesId[]): void {
  const liked = new Set(favorites);
  for (const friend of friends) friend.favorite = liked.has(friend.userId);
}

function createFriend(userId: GamesId): Friend {
  const who = userId === CONFIG.catId ? 'guide' : userId === theUser.userId ? 'me' : undefined;
  const last = thePresence.getFromCache(userId, true)?.online;
  return { userId, display: '', online: onlineValue({ who }, last), favorite: false, who };
}

/** The guide is always online. */
function onlineValue({ who }: Pick<Friend, 'who'>, online = NEVER): number {
  if (who === 'guide') return 1;
  return online === NEVER ? -Infinity : online;
}

/** Combines the progress of lists that load in parallel. */
function progress(
  parts: number,
  report: ReportProgress,
): (part: Part) => (count: number, total: number) => void {
  const done = new Map<Part, number>();
  return (part) => (count, total) => {
    done.set(part, count / total);
    const sum = [...done.values()].reduce((all, one) => all + one, 0);
    report(part, Math.floor((sum / parts) * 100));
  };
}
