import { raise } from '../../../platform/events.ts';
import type { GamesId } from '../../api/records.ts';
import { fyn } from '../../fyn.ts';
import { theFavoriteFarmers } from '../../models/social.ts';
import { onError } from '../screen/failures.ts';

declare module '../../../platform/events.ts' {
  interface GcEvents {
    /** The player likes other farmers best now. */
    'fyn.favorites': undefined;
  }
}

/** Keeps a farmer among those whom the player likes best. */
export const addFavorite = (userId: GamesId, done?: () => void): void =>
  fyn.api.addFavoriteFarmer(userId, () => changed(done), onError());

export const removeFavorite = (userId: GamesId, done?: () => void): void =>
  fyn.api.removeFavoriteFarmer(userId, () => changed(done), onError());

function changed(done: () => void = () => {}): void {
  theFavoriteFarmers.drop();
  raise(window, 'fyn.favorites');
  done();
}
