import { raise } from '../../../platform/events.ts';
import { busyMeanwhile, isUnderWay } from '../../../widgets/busy.ts';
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
  change('addFavoriteFarmer', userId, done);

export const removeFavorite = (userId: GamesId, done?: () => void): void =>
  change('removeFavoriteFarmer', userId, done);

function change(
  verb: 'addFavoriteFarmer' | 'removeFavoriteFarmer',
  userId: GamesId,
  done: () => void = () => {},
): void {
  const name = `${verb} ${userId}`;
  if (isUnderWay(name)) return;
  const answered = busyMeanwhile(name);
  const readAnew = (): void => {
    theFavoriteFarmers.drop();
    raise(window, 'fyn.favorites');
  };
  const changed = (): void => {
    readAnew();
    done();
  };
  // Where the answer was lost, the service may have acted all the same.
  fyn.api[verb](userId, answered(changed), answered(onError('', readAnew)));
}
