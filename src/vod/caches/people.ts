/*
 * Caches what the server tells about a player's surroundings: photos, friends, recent partners,
 * flags and game results. The get methods ask find or findAll for an entry, and fetch or
 * fetchBatch builds it from the server's reply, in several classes with an expiry time. Local
 * changes such as a new friend or partner are made in the cached list itself, so they show without
 * another request. The shared instances are created and initialised while the module loads.
 * Friends also raises an event on the window after changes, so that other code can read the list
 * again.
 */
import { now } from '../../core/clock.ts';
import { DAY, MINUTE } from '../../core/dates.ts';
import type { Fail, Ok } from '../../core/http.ts';
import type { Path } from '../../core/path.ts';
import { raise } from '../../platform/events.ts';
import { BaseCache } from '../cache.ts';
import { api, http } from '../http.ts';
import type { GameStatsRecord, Partner, Photo, Profile } from '../records.ts';
import { listed } from '../shapes.ts';
import { theDisplays, theProfiles, Unknown } from './profiles.ts';

declare module '../../platform/events.ts' {
  // Adds the event to the types that the events module declares. It carries no data, not even
  // whose list has changed, so a listener has to ask for the list again.
  interface GcEvents {
    /** The player's friends may have changed. */
    'vod.friends': undefined;
  }
}

const MOST_PARTNERS = 20;

interface PhotoList {
  _expire: number;
  list: Photo[];
}

export class Albums extends BaseCache<PhotoList> {
  constructor() {
    super('albums');
  }

  /** Returns the expiry time of an entry that is stored now. */
  override expire(): number {
    return now() + 5 * DAY;
  }

  add(userId: string, photos: Photo[]): void {
    // Replaces the whole album and starts a new period of five days.
    this.set(userId, { _expire: this.expire(), list: photos }).save();
  }

  get(userId: string, success: Ok<Photo[]>, fail: Fail): void {
    this.find(userId, ({ list }) => success(list), fail);
  }

  protected override fetch(userId: string, success: Ok<PhotoList>, fail: Fail): void {
    const url = api`/albums/${userId}`;
    const keep = (list: Photo[]): void => success({ _expire: this.expire(), list });
    http.get(url, listed(keep), fail);
  }
}
export const theAlbums = new Albums().init();

/** Removes photos that await approval from the caches: other players must not see them. */
export function forgetNewPhotos(userId: string): void {
  // One pending photo is enough to drop the album and both profiles. Without a cached album, or
  // with no pending photo in it, nothing is deleted.
  if (!theAlbums.getFromCache(userId, true)?.list.some(({ pending }) => pending)) return;
  for (const cache of [theProfiles, theDisplays, theAlbums]) cache.del(userId).save();
}

interface FriendList {
  _expire: number;
  friends: string[];
}

/** The ids of a player's friends. Earlier versions stored them as a plain list. */
export class Friends extends BaseCache<FriendList | string[]> {
  constructor() {
    super('friends', 'session');
  }

  get(userId: string, success: Ok<string[]>, fail: Fail): void {
    this.find(
      userId,
      (entry) => {
        // A plain list has no expiry time, so it is replaced by an entry that lasts seven days
        // from now. The caller gets the ids in either case.
        if (Array.isArray(entry)) this.set(userId, expiringList(entry)).save();
        success(friendsOf(entry));
      },
      fail,
    );
  }

  /**
   * Works only on the array that the cache itself holds: push changes it in place, and changed
   * then sets that entry anew. If the list can't be had, the friend is not added and nobody is
   * told.
   */
  addFriend(userId: string, friendId: string): void {
    const add = (friends: string[]): void => {
      if (!friends.includes(friendId)) friends.push(friendId);
      this.changed(userId).save();
    };
    this.get(userId, add, () => {});
  }

  /**
   * Uses only the cached list and sends no request. Unlike addFriend, it does not save: the caller
   * has to do that on the returned cache.
   */
  delFriend(userId: string, friendId: string): this {
    const friends = friendsOf(this.getFromCache(userId, true));
    // The check is needed because indexOf gives -1 for an unknown id, and splice(-1, 1) would
    // remove the last friend instead.
    if (friends.includes(friendId)) friends.splice(friends.indexOf(friendId), 1);
    return this.changed(userId);
  }

  /** Deletes a friend list that has changed elsewhere, so that it is fetched again. */
  override del(userId: string): this {
    super.del(userId);
    // Raised after the deletion, so that a listener that asks for the list does not get the
    // deleted entry.
    raise(window, 'vod.friends');
    return this;
  }

  override catchUp(): void {
    super.catchUp();
    raise(window, 'vod.friends');
  }

  /**
   * A list that can't be loaded counts as "not a friend", so the callback can't tell the two cases
   * apart.
   */
  isFriend(userId: string, friendId: string, callback: (isFriend: boolean) => void): void {
    this.get(
      userId,
      (friends) => callback(friends.includes(friendId)),
      () => callback(false),
    );
  }

  /** Marks the list as changed, so that a response still on its way does not overwrite it. */
  private changed(userId: string): this {
    this.set(userId, this.getFromCache(userId, true));
    raise(window, 'vod.friends');
    return this;
  }

  protected override fetch(userId: string, success: Ok<FriendList>, fail: Fail): void {
    const keep = (ids: string[]): void => success(expiringList(ids));
    http.get(api`/contacts/${userId}/friends`, listed(keep), fail);
  }
}
export const theFriends = new Friends().init();

/**
 * This constant and the next are defined after theFriends has been initialised. Methods that run
 * later can use them, but code that init runs must not, because reading them too early throws an
 * error.
 */
const expiringList = (friends: string[]): FriendList => ({ _expire: now() + 7 * DAY, friends });
/**
 * Accepts both stored forms. For null it returns a new empty array that belongs to no entry, so
 * changes to that array are lost.
 */
const friendsOf = (entry: FriendList | string[] | null): string[] =>
  Array.isArray(entry) ? entry : (entry?.friends ?? []);

/** A friend on the publisher's portal. `userId` is set if the friend plays this game, too. */
export interface ZelvFriend extends Profile {
  display: string;
  zelvId?: string;
  userId?: string;
}

/** Friends on the publisher's portal, sorted by name. */
export class ZelvFriends extends BaseCache<{ _expire: number; friends: ZelvFriend[] }> {
  constructor() {
    super('zelv');
  }

  _display(): string {
    return Unknown;
  }

  get(userId: string, success: Ok<ZelvFriend[]>, fail: Fail): void {
    this.find(userId, ({ friends }) => success(friends), fail);
  }

  protected override fetch(
    userId: string,
    success: Ok<{ _expire: number; friends: ZelvFriend[] }>,
    fail: Fail,
  ): void {
    const keep = (reply: Partial<ZelvFriend>[]): void => {
      // An empty name is replaced as well as a missing one. This comes before sorting, so friends
      // without a name are sorted under the substitute.
      const friends = reply.map((friend) => ({ ...friend, display: friend.display || this._display() }));
      // Comparing in lower case puts 'bear' before 'Cat'. Compared as they are, capital letters
      // would all come first.
      const name = ({ display }: ZelvFriend): string => display.toLowerCase();
      friends.sort((a, b) => (name(a) < name(b) ? -1 : 1));
      success({ _expire: now() + DAY, friends });
    };
    http.get(api`/contacts/${userId}/zelv`, listed(keep), fail);
  }
}
export const theZelv = new ZelvFriends().init();

export class GamerFlags extends BaseCache<unknown> {
  constructor() {
    super('gamers', 'session');
  }

  get(userIds: string[], success: Ok<Record<string, unknown>>): void {
    // Errors are dropped here, so a caller must not count on an answer to every call.
    this.findAll(userIds, success, () => {});
  }

  protected override readEntry(value: unknown): unknown {
    return value;
  }

  protected override fetchBatch(ids: string[], success: Ok<Record<string, unknown>>): void {
    const url = (group: string[]): Path => api`/flags/${group},/enable`;
    // The ids are requested in groups, and each value is kept just as the server sent it.
    this._chunk(http, ids, url, (value) => value, success);
  }
}
export const theGamers = new GamerFlags().init();

/** Players with whom a player has played recently. */
export class Recents extends BaseCache<Partner[]> {
  constructor() {
    super('recents', 'session');
  }

  get(userId: string, success: Ok<Partner[]>, fail: Fail): void {
    this.find(userId, success, fail);
  }

  addBuds(userId: string, partners: Partner[]): void {
    // The new partners are pushed into the array that get passes on, and save follows without a
    // set, so this array must be the cached one. If the list can't be loaded, the partners are
    // dropped.
    this.get(
      userId,
      (known) => {
        const before = known.length;
        for (const partner of partners) {
          // A partner is a player together with a game: the same player met in two games takes two
          // places. One who is already listed keeps the old place.
          const same = ({ userId: id, game }: Partner): boolean =>
            id === partner.userId && game === partner.game;
          if (!known.some(same)) known.push(partner);
        }
        if (known.length === before) return;
        // New partners are at the end, so the front is cut: of 22 entries, the first 2 go. With
        // fewer than 20 the count is negative, which splice treats as 0.
        known.splice(0, known.length - MOST_PARTNERS);
        this.save();
      },
      () => {},
    );
  }

  protected override fetch(userId: string, success: Ok<Partner[]>, fail: Fail): void {
    http.get(api`/gamebuds/${userId}`, listed(success), fail);
  }
}
export const theRecents = new Recents().init();

/** How often a player has won. Never fails: after an error, all numbers are 0 for a few seconds. */
export class GameStats extends BaseCache<GameStatsRecord> {
  constructor() {
    super('gamestats', 'session');
  }

  get(gameName: string, userId: string, success: Ok<GameStatsRecord>): void {
    this.find(`${gameName}/${userId}`, success, () => {});
  }

  protected override fetch(key: string, success: Ok<GameStatsRecord>): void {
    // Splits at the first slash only: 'chess/a/b' gives 'chess' and 'a/b'. A user id may therefore
    // contain slashes, but a game name must not.
    const [game = '', userId] = key.split(/\/(.*)/s);
    // The expiry time is written after the reply's own fields and overrides one sent along. Real
    // numbers last a minute, the zeros only ten seconds, so the server is soon asked again after
    // an error.
    http.get<GameStatsRecord>(
      api`/gamestats/${game}/${userId}`,
      (stats) => success({ ...stats, _expire: now() + MINUTE }),
      () => success({ win: 0, loss: 0, tie: 0, played: 0, _expire: now() + 10_000 }),
    );
  }
}
export const theStats = new GameStats().init();
