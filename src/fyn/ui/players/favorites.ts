import type { GamesId } from '../../api/records.ts';
import { fyn } from '../../fyn.ts';
import { theFavoriteFarmers } from '../../models/social.ts';
import { onError } from '../screen/failures.ts';

/** Keeps a farmer among those whom the player likes best. */
export const addFavorite = (userId: GamesId, done?: () => void): void =>
  fyn.api.addFavoriteFarmer(userId, () => changed(done), onError());

export const removeFavorite = (userId: GamesId, done?: () => void): void =>
  fyn.api.removeFavoriteFarmer(userId, () => changed(done), onError());

function changed(done: () => void = () => {}): void {
  theFavoriteFarmers.drop();
  done();
}
