import { raise } from '../../platform/events.ts';
import { theAlbums } from '../../vod/caches/people.ts';
import { theDisplays, theProfiles } from '../../vod/caches/profiles.ts';
import type { GamesId } from '../api/records.ts';

/** Only the service knows by now how a player looks, and what they are called. */
export function lookAgain(userId: GamesId): void {
  for (const cache of [theProfiles, theDisplays, theAlbums]) cache.del(userId).save();
  raise(window, 'fyn.player', userId);
}
