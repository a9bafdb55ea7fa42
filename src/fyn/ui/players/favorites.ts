/*
 * Adds or removes a favourite farmer on the server, then drops the cached list and raises an event
 * on the window so that listeners can read it again. Both directions share one function and differ
 * in the API verb.
 */
import { raise } from '../../../platform/events.ts';
import { busyInBackground, isInProgress } from '../../../widgets/busy.ts';
import type { GamesId } from '../../api/records.ts';
import { fyn } from '../../fyn.ts';
import { theFavoriteFarmers } from '../../models/social.ts';
import { onError } from '../screen/failures.ts';

declare module '../../../platform/events.ts' {
  interface GcEvents {
    /** The player's favourite farmers have changed. */
    'fyn.favorites': undefined;
  }
}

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
  // A second request with the same verb and player is dropped while the first is running, and its
  // `done` does not run.
  if (isInProgress(name)) return;
  const answered = busyInBackground(name);
  const readAnew = (): void => {
    theFavoriteFarmers.invalidate();
    raise(window, 'fyn.favorites');
  };
  // The list is invalidated before `done` runs, so the callback does not work with the old one.
  const changed = (): void => {
    readAnew();
    done();
  };
  // After a lost response, the server may still have made the change, so the list is loaded again.
  fyn.api[verb](userId, answered(changed), answered(onError('', readAnew)));
}
