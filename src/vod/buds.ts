/*
 * Limits how often a player can be poked, and builds the list of people to play with. The list
 * passes through nested callbacks: friends, recent partners, names and finally presence, and is
 * sorted once all have arrived.
 */
import { now } from '../core/clock.ts';
import { MINUTE } from '../core/dates.ts';
import type { Fail, Ok } from '../core/http.ts';
import { BaseCache } from './cache.ts';
import { theFriends, theRecents } from './caches/people.ts';
import { theDisplays, thePresence } from './caches/profiles.ts';
import type { Profile } from './records.ts';

/** Limits pokes: once a minute for each player and game. */
export class Pokes extends BaseCache<{ poke: 1; _expire: number }> {
  constructor() {
    super('pokes', 'page');
  }

  poke(gameId: string, userId: string, next: (allowed: boolean) => void): void {
    const key = gameId + userId;
    if (this.getFromCache(key)) return next(false);
    // The entry is set before `next` runs, so a second poke from within the callback is already
    // refused.
    this.set(key, { poke: 1, _expire: now() + MINUTE });
    next(true);
  }
}
export const thePokes = new Pokes();

export interface Buddy extends Profile {
  userId: string;
  /** 1: online; negative: minus the milliseconds since the player was last seen. */
  online: number;
}

/** Friends and recent partners in one list: online players first, then by name. */
export class VodBuds {
  get(userId: string, success: Ok<Buddy[]>, fail: Fail): void {
    // The set keeps the first of equal ids, so a friend who is also a recent partner appears once.
    const withPartners = (friends: string[]): void =>
      theRecents.get(
        userId,
        (partners) =>
          this.describe([...new Set([...friends, ...partners.map((one) => one.userId)])], success),
        fail,
      );
    theFriends.get(userId, withPartners, fail);
  }

  private describe(userIds: string[], success: Ok<Buddy[]>): void {
    theDisplays.get(userIds, (profiles) =>
      thePresence.get(userIds, (presence) => {
        const buddies = userIds.map((userId) => ({
          ...profiles[userId],
          userId,
          online: presence[userId]?.online ?? 0,
        }));
        const name = ({ display = '' }: Buddy): string => display.toLowerCase();
        // If `a` has 1 and `b` has -5, the first term is 0 - 1 = -1, and `a` comes first. If both
        // are online or both are not, it is 0, and the names decide.
        buddies.sort((a, b) => Number(b.online > 0) - Number(a.online > 0) || (name(a) < name(b) ? -1 : 1));
        success(buddies);
      }),
    );
  }
}
export const theBuds = new VodBuds();
