import { both } from '../../core/flow.ts';
import type { FarmerProfile, GamesId } from '../api/records.ts';
import { type FriendlyDisplay, getFriendlyDisplays } from './blocks.ts';
import { theFarmerProfile } from './farmers.ts';

/** A player's profile for display, with their farmer profile. */
export interface Person extends FriendlyDisplay {
  userId: GamesId;
  farmer: FarmerProfile;
}

/** Reads the profiles of players, in the order of their ids. It never fails. */
export function getPeople(userIds: readonly GamesId[], callback: (people: Person[]) => void): void {
  both(
    (found) => getFriendlyDisplays(userIds, found),
    (found) => theFarmerProfile.all(userIds, found),
    (displays: Record<GamesId, FriendlyDisplay>, farmers: Record<GamesId, FarmerProfile>) =>
      callback(
        userIds.flatMap((userId) => {
          const [display, farmer] = [displays[userId], farmers[userId]];
          return display && farmer ? [{ ...display, userId, farmer }] : [];
        }),
      ),
  );
}
