import { now } from '../../core/clock.ts';
import { MINUTE } from '../../core/dates.ts';
import { each_a } from '../../core/flow.ts';
import { inGroups } from '../../core/records.ts';
import { Store } from '../../vod/cache.ts';
import type { FarmerProfile, GamesId } from '../api/records.ts';
import { fyn } from '../fyn.ts';

interface Entry {
  farmer: FarmerProfile;
  _expire: number;
}

const GROUP = 20;
const LIFE = 10 * MINUTE;
/** Whoever is not known yet may be in a moment. */
const SOON = MINUTE / 6;
const NOBODY: FarmerProfile = {
  createTimeStamp: 0,
  farmNote: '',
  farmViewCount: 0,
  leaderBoardRank: 0,
  numCompletedTrophies: 0,
  numHBlings: 0,
  isVIP: 0,
  farmerRating: -1,
};

/** What others may know of farmers. It never fails: of whom the service does not know, there is nothing to tell. */
class FarmerProfiles extends Store<Entry> {
  constructor() {
    super('farmerProfile', 'page');
  }

  get(userId: GamesId, callback: (farmer: FarmerProfile) => void): void {
    this.all([userId], (farmers) => callback(farmers[userId] ?? NOBODY));
  }

  all(userIds: readonly GamesId[], callback: (farmers: Record<GamesId, FarmerProfile>) => void): void {
    this.findAll(
      [...new Set(userIds)],
      (found) =>
        callback(Object.fromEntries(userIds.map((userId) => [userId, found[userId]?.farmer ?? NOBODY]))),
      () => {},
    );
  }

  protected override fetchBatch(userIds: string[], success: (found: Record<GamesId, Entry>) => void): void {
    const found: Record<GamesId, Entry> = {};
    each_a(
      inGroups(userIds, GROUP),
      (group, next) => {
        const keep = (users: Record<GamesId, FarmerProfile>): void => {
          for (const userId of group) {
            const farmer = users[userId];
            found[userId] = { farmer: farmer ?? NOBODY, _expire: now() + (farmer ? LIFE : SOON) };
          }
          next();
        };
        fyn.api.getFarmerProfiles(
          group,
          undefined,
          ({ users }) => keep(users),
          () => keep({}),
        );
      },
      () => success(found),
    );
  }
}
export const theFarmerProfile = new FarmerProfiles();
