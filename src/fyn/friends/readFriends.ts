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
import { type Friend, type FriendOrder, inOrder, isHere, needsStatus } from './order.ts';

/** So many rows are drawn in one frame: a slow phone has to keep up with the finger. */
export const PAGE = 8;

/** What has to be known of all friends before the first can be shown. */
type Part = 'Online' | 'Status';

/** Hears which part some more of has come, and how much of the whole is there. */
export type Tell = (part: Part, percent: number) => void;

/** What the service says of whom it has never seen. */
const NEVER = -1_000_000;

/** The ids of all who have a place in the list: the player's friends, and the game's guide where he is welcome. */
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
 * Reads what an order of friends goes by. Names are not part of it, but for those who are here, and for the first page:
 * the others are read as they are needed.
 */
export function readFriends(
  userIds: GamesId[],
  order: FriendOrder,
  tell: Tell,
  success: (friends: Friend[]) => void,
  fail: () => void,
): void {
  const friends = userIds.map(stranger);
  const players = userIds.filter((userId) => userId !== CONFIG.catId);
  const byStatus = needsStatus(order);
  const hear = progress(byStatus ? 2 : 1, tell);
  const loads: ((next: Next) => void)[] = [
    // Who stood first a while ago mostly does so still: their names need not wait for the other answers.
    (next) => nameFriends(firstOf(friends, order), next),
    (next) =>
      thePresence.onChunk(hear('Online')).get(players, (found) => {
        for (const friend of friends) friend.online = seen(friend, found[friend.userId]?.online);
        next();
      }),
    (next) =>
      theFavoriteFarmers.get(
        (favorites) => {
          takeFavorites(friends, favorites);
          // The friendship has ended since, and the service may know of it.
          if (favorites.some((userId) => !userIds.includes(userId))) theFavoriteFarmers.drop();
          next();
        },
        (error) => next(order === 'fav' ? error : undefined),
      ),
  ];
  if (byStatus)
    loads.push((next) =>
      theFarmStatus.onChunk(hear('Status')).all(userIds, (found) => {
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

/** Whose names the first rows need, for one question: who is here stands in the order of the names. */
function firstOf(friends: readonly Friend[], order: FriendOrder): Friend[] {
  const page = new Set(inOrder(friends, order).slice(0, PAGE));
  return friends.filter((friend) => page.has(friend) || isHere(friend));
}

/** Reads what friends are called, at once where that is known. */
export function nameFriends(friends: readonly Friend[], done: () => void): void {
  getFriendlyDisplays(
    friends.map(({ userId }) => userId),
    (found) => {
      for (const friend of friends) friend.display = found[friend.userId]?.display ?? '';
      done();
    },
  );
}

/** Marks those whom the player likes best. */
export function takeFavorites(friends: readonly Friend[], favorites: readonly GamesId[]): void {
  const liked = new Set(favorites);
  for (const friend of friends) friend.favorite = liked.has(friend.userId);
}

function stranger(userId: GamesId): Friend {
  const who = userId === CONFIG.catId ? 'guide' : userId === theUser.userId ? 'me' : undefined;
  const last = thePresence.getFromCache(userId, true)?.online;
  return { userId, display: '', online: seen({ who }, last), favorite: false, who };
}

/** The guide is always there. */
function seen({ who }: Pick<Friend, 'who'>, online = NEVER): number {
  if (who === 'guide') return 1;
  return online === NEVER ? -Infinity : online;
}

/** Joins the progress of several lists that come at the same time. */
function progress(parts: number, tell: Tell): (part: Part) => (count: number, total: number) => void {
  const done = new Map<Part, number>();
  return (part) => (count, total) => {
    done.set(part, count / total);
    const sum = [...done.values()].reduce((all, one) => all + one, 0);
    tell(part, Math.floor((sum / parts) * 100));
  };
}
