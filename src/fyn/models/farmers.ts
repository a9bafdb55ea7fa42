/*
 * Caches public data about farmers in two views, profiles and farm statuses, which differ only in
 * the request, lifetime, group size, field checks and defaults handed to the constructor. A read
 * goes through the base cache to fetchBatch, which asks for the ids in groups and gives each
 * player an own expiry time. Gaps are filled with defaults, so callers get a record for each id
 * they pass. The progress callback has to be set anew before each read, because all clears it.
 */
import { now } from '../../core/clock.ts';
import { MINUTE } from '../../core/dates.ts';
import { BaseCache } from '../../vod/cache.ts';
import { entryOf } from '../../vod/merge.ts';
import { GROUP, LARGE_GROUP, requestInGroups } from '../../vod/requestInGroups.ts';
import { mark, number, oneOf, record, type Shape, text } from '../../vod/shapes.ts';
import { social } from '../api/endpoints/social.ts';
import type { FarmerProfile, FarmStatus, GamesId, Milliseconds } from '../api/records.ts';
import type { Request } from '../api/request.ts';
import { fyn } from '../fyn.ts';
import { statusFirst } from './responseCache.ts';

interface Entry<T> {
  farmer: T;
  _expire: number;
}

interface View<T> {
  ask: (userIds: readonly GamesId[]) => Request<{ users: Record<GamesId, T> }>;
  lasts: Milliseconds;
  /** Number of farmers in one request. */
  group: number;
  /**
   * Reads the fields of one answer. It may return only some of them, since nobody supplies the
   * rest.
   */
  shape: Shape<Partial<T>>;
  /** Default values for a player whom the service does not know. */
  nobody: T;
}

/** Milliseconds. An unknown player is requested again after this time. */
const UNKNOWN_PLAYER_LIFE = MINUTE / 6;

/** Public data about farmers. Reading it never fails, and `onChunk` reports the progress of a long list. */
class Farmers<T extends object> extends BaseCache<Entry<T>> {
  private readonly view: View<T>;

  constructor(name: string, view: View<T>) {
    super(name, 'page');
    this.view = view;
  }

  get(userId: GamesId, callback: (farmer: T) => void): void {
    this.all([userId], (farmers) => callback(farmers[userId] ?? this.view.nobody));
  }

  /**
   * Requests a repeated id once, and gives an id without an entry the defaults.
   */
  all(userIds: readonly GamesId[], callback: (farmers: Record<GamesId, T>) => void): void {
    const { nobody } = this.view;
    this.findAll(
      [...new Set(userIds)],
      (found) =>
        callback(Object.fromEntries(userIds.map((userId) => [userId, found[userId]?.farmer ?? nobody]))),
      () => {},
    );
    // The progress callback was meant for this request only.
    this._onChunk = null;
  }

  protected override fetchBatch(
    userIds: string[],
    success: (found: Record<GamesId, Entry<T>>) => void,
  ): void {
    const { ask, lasts, shape, nobody, group } = this.view;
    // Copied now because all clears the field once findAll returns, while later groups still have
    // to report their progress.
    const progress = this._onChunk;
    // Has no prototype, so that no user id can collide with an inherited property.
    const found: Record<GamesId, Entry<T>> = Object.create(null);
    const take = (asked: string[], users: Record<GamesId, T> = {}): void => {
      for (const userId of asked) {
        const farmer = entryOf(users, userId);
        // A profile lasts 10 minutes if the player is known, but 10 seconds if not, so a missing
        // answer is soon asked for again.
        const _expire = now() + (farmer ? lasts : Math.min(lasts, UNKNOWN_PLAYER_LIFE));
        // The order matters: received fields override the defaults.
        found[userId] = { farmer: { ...nobody, ...shape(farmer) }, _expire };
      }
      progress?.(Object.keys(found).length, userIds.length);
    };
    requestInGroups<Record<GamesId, T>>(
      userIds,
      group,
      (asked, answered, refused) =>
        fyn.api.send(ask(asked), ({ users }) => answered(users), statusFirst(refused)),
      take,
      () => success(found),
    );
  }
}

export const theFarmerProfile = new Farmers<FarmerProfile>('farmerProfile', {
  ask: social.getFarmerProfiles,
  lasts: 10 * MINUTE,
  group: GROUP,
  shape: record<Partial<FarmerProfile>>(
    {},
    {
      createTimeStamp: number,
      farmNote: text,
      farmViewCount: number,
      leaderBoardRank: number,
      numCompletedTrophies: number,
      numHBlings: number,
      isVIP: mark,
      farmerRating: oneOf(1, 0, -1),
    },
  ),
  nobody: {
    createTimeStamp: 0,
    farmNote: '',
    farmViewCount: 0,
    leaderBoardRank: 0,
    numCompletedTrophies: 0,
    numHBlings: 0,
    isVIP: 0,
    farmerRating: -1,
  },
});

/**
 * Statuses last 20 seconds, and 10 for an unknown player, who appears as a good farm without help.
 */
export const theFarmStatus = new Farmers<FarmStatus>('farmStatus', {
  ask: social.getFarmStatuses,
  lasts: MINUTE / 3,
  group: LARGE_GROUP,
  shape: record<Partial<FarmStatus>>(
    {},
    {
      farmStatus: oneOf('good', 'okay', 'bad'),
      helpCounts: number,
      needsAttn: number,
      emptyPlots: number,
      emptyPlot: mark,
      createDate: number,
    },
  ),
  nobody: { farmStatus: 'good', helpCounts: 0 },
});
