import { now } from '../../core/clock.ts';
import { DAY } from '../../core/dates.ts';
import type { Fail, Ok } from '../../core/http.ts';
import { below, type Path } from '../../core/path.ts';
import { string } from '../../core/strings.ts';
import { Store } from '../../vod/cache.ts';
import { theFriends } from '../../vod/caches/people.ts';
import { theDisplays } from '../../vod/caches/profiles.ts';
import { api, http } from '../../vod/http.ts';
import { tableFrom } from '../../vod/merge.ts';
import type { Profile } from '../../vod/records.ts';
import { listed } from '../../vod/shapes.ts';
import { theUser } from '../../vod/users.ts';
import type { GamesId } from '../api/records.ts';
import { fyn } from '../fyn.ts';

/** The ids of blocked players, each with a 1, and when the list goes stale. */
type BlockList = Record<GamesId, number>;

const address = (): Path => api`/contacts/${theUser.userId}/ignores`;

/** The players whom the player does not want to hear. */
class Blocks extends Store<BlockList> {
  constructor() {
    super('blocks', 'session');
  }

  get(success: Ok<BlockList>, fail: Fail): void {
    this.find(theUser.userId, success, fail);
  }

  /** Blocked players are no friends any more. */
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
    const answered = (ids: GamesId[]): void =>
      success({ ...Object.fromEntries(ids.map((id) => [id, 1])), _expire: now() + 5 * DAY });
    http.get(address(), listed(answered), fail);
  }

  /** A list that has not been read yet will have the change in it. */
  private change(me: string, edit: (list: BlockList) => void): void {
    const list = this.getFromCache(me, true);
    if (!list) return void this.del(me);
    edit(list);
    this.set(me, list).save();
  }
}
export const theBlocks = new Blocks().init();

/** How the player sees another one. */
export interface FriendlyDisplay extends Profile {
  display: string;
  blocked?: 1;
  /** What a blocked player is called, for who wonders whom they have blocked. */
  realName?: string;
}

/** Marks that turn the direction of all that follows them, beyond the name. */
const TURNS = /[\u202a-\u202e\u2066-\u2069]/g;

function friendly(profile: Profile, blocked: boolean): FriendlyDisplay {
  const name = profile._empty ? '' : profile.display?.replace(TURNS, '').trim();
  const display = name || string('unknown');
  if (!blocked) return { ...profile, display };
  return { ...profile, display: string('labelBlockedFarmer'), blocked: 1, realName: display };
}

/** What the device knows a player to be called: for what cannot wait until anybody is asked. */
export function lastName(userId: GamesId): string {
  const profile = theDisplays.getFromCache(userId, true);
  return profile ? friendly(profile, Object.hasOwn(lastBlocks(), userId)).display : '…';
}

type Seen<T> = (found: T) => void;

/** A player as they may be shown: who is blocked has neither name nor face. It never fails. */
export function getFriendlyDisplay(userId: GamesId, callback: Seen<FriendlyDisplay>): void {
  withBlocks((blocks) =>
    theDisplays.get(userId, (profile) => callback(friendly(profile, Object.hasOwn(blocks, userId)))),
  );
}

/** The same for many players, each by their id. */
export function getFriendlyDisplays(
  userIds: readonly GamesId[],
  callback: Seen<Record<GamesId, FriendlyDisplay>>,
): void {
  withBlocks((blocks) =>
    theDisplays.get([...new Set(userIds)], (profiles) => {
      const people = Object.entries(profiles);
      callback(tableFrom(people.map(([id, profile]) => [id, friendly(profile, Object.hasOwn(blocks, id))])));
    }),
  );
}

const lastBlocks = (): BlockList => theBlocks.getFromCache(theUser.userId, true) ?? {};

const PATIENCE = 10_000;
let unreadableUntil = 0;

/** Names wait for no list that cannot be read: until it can, the last one counts, or nobody is blocked. */
function withBlocks(callback: Seen<BlockList>): void {
  const last = (): void => callback(lastBlocks());
  if (now() < unreadableUntil) return last();
  theBlocks.get(callback, () => {
    unreadableUntil = now() + PATIENCE;
    last();
  });
}
