import { make } from '../../../platform/dom.ts';
import { raise } from '../../../platform/events.ts';
import { Widget } from '../../../platform/widget.ts';
import { busyInAnyCase, isBusy } from '../../../widgets/busy.ts';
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

/** Stands for a change while it is under way, so that an impatient tap does not ask for it again. */
const places = new Map<string, Widget>();

function change(
  verb: 'addFavoriteFarmer' | 'removeFavoriteFarmer',
  userId: GamesId,
  done: () => void = () => {},
): void {
  const key = `${verb} ${userId}`;
  const place = places.get(key) ?? Widget.on(make('span'));
  if (isBusy(place)) return;
  places.set(key, place);
  const answered = busyInAnyCase(place);
  const changed = (): void => {
    theFavoriteFarmers.drop();
    raise(window, 'fyn.favorites');
    done();
  };
  fyn.api[verb](userId, answered(changed), answered(onError()));
}
