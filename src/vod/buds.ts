import { MINUTE } from '../core/dates.ts';
import type { Fail, Ok } from '../core/http.ts';
import { Store } from './cache.ts';
import type { Friends, Recents } from './caches/people.ts';
import type { Presence, Profiles } from './caches/profiles.ts';
import type { Profile } from './records.ts';

/** Keeps players from poking one another more than once a minute. */
export class Pokes extends Store<{ poke: 1; _expire: number }> {
  constructor() {
    super('pokes');
  }

  poke(gameId: string, userId: string, next: (allowed: boolean) => void): void {
    const key = gameId + userId;
    if (this.getFromCache(key)) return next(false);
    this.set(key, { poke: 1, _expire: Date.now() + MINUTE });
    next(true);
  }

  /** Lasts as long as the page. */
  override save(): this {
    return this;
  }
}

export interface Buddy extends Profile {
  userId: string;
  /** 1: online; negative: minus the milliseconds since the player was last seen. */
  online: number;
}

/** Friends and recent partners in one list: who is online comes first, then by name. */
export class VodBuds {
  private readonly friends: Friends;
  private readonly recents: Recents;
  private readonly displays: Profiles;
  private readonly presence: Presence;

  constructor(friends: Friends, recents: Recents, displays: Profiles, presence: Presence) {
    this.friends = friends;
    this.recents = recents;
    this.displays = displays;
    this.presence = presence;
  }

  get(userId: string, success: Ok<Buddy[]>, fail: Fail): void {
    const withPartners = (friends: string[]): void =>
      this.recents.get(
        userId,
        (partners) =>
          this.describe([...new Set([...friends, ...partners.map((one) => one.userId)])], success),
        fail,
      );
    this.friends.get(userId, withPartners, fail);
  }

  private describe(userIds: string[], success: Ok<Buddy[]>): void {
    this.displays.get(userIds, (profiles) =>
      this.presence.get(userIds, (presence) => {
        const buddies = userIds.map((userId) => ({
          ...profiles[userId],
          userId,
          online: presence[userId]?.online ?? 0,
        }));
        const name = ({ display = '' }: Buddy): string => display.toLowerCase();
        buddies.sort((a, b) => Number(b.online > 0) - Number(a.online > 0) || (name(a) < name(b) ? -1 : 1));
        success(buddies);
      }),
    );
  }
}
