import { raise } from '../../platform/events.ts';
import { theAlbums } from '../../vod/caches/people.ts';
import { theDisplays, theProfiles } from '../../vod/caches/profiles.ts';
import type { GamesId } from '../api/records.ts';

/**
 * Clears the cached profile of a player and has it drawn again. Needed after a change whose result only the server
 * knows.
 */
export function reloadProfile(userId: GamesId): void {
  for (const cache of [theProfiles, theDisplays, theAlbums]) cache.del(userId).save();
  raise(window, 'fyn.player', userId);
}
