import { now } from '../../core/clock.ts';
import { DAY } from '../../core/dates.ts';
import type { Fail, Ok } from '../../core/http.ts';
import { below, type Path } from '../../core/path.ts';
import { string } from '../../core/strings.ts';
import { BaseCache } from '../../vod/cache.ts';
import { theFriends } from '../../vod/caches/people.ts';
import { theDisplays } from '../../vod/caches/profiles.ts';
import { api, http } from '../../vod/http.ts';
import { tableFrom } from '../../vod/merge.ts';
import type { Profile } from '../../vod/records.ts';
import { listed } from '../../vod/shapes.ts';
import { theUser } from '../../vod/users.ts';
import type { GamesId } from '../api/records.ts';
import { fyn } from '../fyn.ts';

/** Ids of blocked players, each with the value 1, and the expiry time of the list. */
type BlockList = Record<GamesId, number>;

const address = (): Path => api`/contacts/${theUser.userId}/ignores`;

/** Players whom the player has blocked. */
class Blocks extends BaseCache<BlockList> {
  constructor() {
    super('blocks', 'session');
  }

  get(success: Ok<BlockList>, fail: Fail): void {
    this.find(theUser.userId, success, fail);
  }

  /** Blocks a player and ends the friendship with them. */
  block(userId: GamesId, success: () => void, fail: Fail): void {
    const me = theUser.userId;
    const blocked = (): void => {
      const ended = (): void => void theFriends.delFriend(me, userId).save();
      fyn.api.deleteContact(userId, 'friends', ended, () => {});
      this.change(me, (list) => {
        list[userId] = 1;
      });
      success();
    };
    http.post(address(), { userId }, blocked, fail);
  }

  unblock(userId: GamesId, success: () => void, fail: Fail): void {
    const me = theUser.userId;
    const unblocked = (): void => {
      this.change(me, (list) => {
        delete list[userId];
      });
      success();
    };
    http.del(below(address())`/${userId}`, unblocked, fail);
  }

  protected override fetch(_: string, success: Ok<BlockList>, fail: Fail): void {
    const keep = (ids: GamesId[]): void =>
      success({ ...Object.fromEntries(ids.map((id) => [id, 1])), _expire: now() + 5 * DAY });
    http.get(address(), listed(keep), fail);
  }

  /** Changes the cached list. If there is none, the next response will contain the change. */
  private change(me: string, edit: (list: BlockList) => void): void {
    const list = this.getFromCache(me, true);
    if (!list) return void this.del(me);
    edit(list);
    this.set(me, list).save();
  }
}
export const theBlocks = new Blocks().init();

/** The profile of another player as this player sees it. */
export interface FriendlyDisplay extends Profile {
  display: string;
  blocked?: 1;
  /** The name of a blocked player, for places where the player needs to recognize them. */
  realName?: string;
}

/** Control characters that change the text direction, also for the text after the name. */
const TURNS = /[\u202a-\u202e\u2066-\u2069]/g;

function friendly(profile: Profile, blocked: boolean): FriendlyDisplay {
  const name = profile._empty ? '' : profile.display?.replace(TURNS, '').trim();
  const display = name || string('unknown');
  if (!blocked) return { ...profile, display };
  return { ...profile, display: string('labelBlockedFarmer'), blocked: 1, realName: display };
}

/** Returns the cached name of a player, for texts that cannot wait for a request. */
export function cachedDisplayName(userId: GamesId): string {
  const profile = theDisplays.getFromCache(userId, true);
  return profile ? friendly(profile, Object.hasOwn(lastBlocks(), userId)).display : '…';
}

type Callback<T> = (found: T) => void;

/** Reads the profile of a player for display. A blocked player is shown without name and picture. It never fails. */
export function getFriendlyDisplay(userId: GamesId, callback: Callback<FriendlyDisplay>): void {
  withBlocks((blocks) =>
    theDisplays.get(userId, (profile) => callback(friendly(profile, Object.hasOwn(blocks, userId)))),
  );
}

/** Reads several profiles for display, by user id. */
export function getFriendlyDisplays(
  userIds: readonly GamesId[],
  callback: Callback<Record<GamesId, FriendlyDisplay>>,
): void {
  withBlocks((blocks) =>
    theDisplays.get([...new Set(userIds)], (profiles) => {
      const people = Object.entries(profiles);
      callback(tableFrom(people.map(([id, profile]) => [id, friendly(profile, Object.hasOwn(blocks, id))])));
    }),
  );
}

const lastBlocks = (): BlockList => theBlocks.getFromCache(theUser.userId, true) ?? {};

const BLOCKS_RETRY_DELAY = 10_000;
let unreadableUntil = 0;

/**
 * Reads the list of blocked players. After a failure, uses the last known list or an empty one for some seconds: names
 * do not wait for further attempts.
 */
function withBlocks(callback: Callback<BlockList>): void {
  const last = (): void => callback(lastBlocks());
  if (now() < unreadableUntil) return last();
  theBlocks.get(callback, () => {
    unreadableUntil = now() + BLOCKS_RETRY_DELAY;
    last();
  });
}
