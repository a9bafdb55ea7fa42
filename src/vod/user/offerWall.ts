import { GC } from '../../core/gc.ts';
import type { Fail } from '../../core/http.ts';
import { type QueryValues, withQuery } from '../../core/url.ts';
import { callExternal } from '../../platform/outside/callExternal.ts';
import { theProfiles } from '../caches/profiles.ts';
import { api } from '../http.ts';
import type { Profile } from '../records.ts';
import type { User } from './user.ts';

/** The offer wall, where partner companies give credits to players who try their products. */

/** Milliseconds. How long the player has to answer the browser's question for the location. */
const CONSENT_TIMEOUT = 8000;

/** Passes on the address of the offer wall, which contains the player's details. */
export function getWall(me: User, success: (address: string) => void, fail: Fail): void {
  const { userId } = me;
  const describe = (wall: string): void =>
    theProfiles.get(userId, (mine) => withPlace(withQuery(forDevice(wall), about(mine)), success));
  me.get(api`/walls/${userId}`, describe, fail);
}

const forDevice = (wall: string): string =>
  GC.apple || GC.android || GC.berry ? wall.replace('panel.php', 'mobilePanel.php') : wall;

const about = ({ sex, birthday, countryId }: Profile): QueryValues => ({
  deviceOs: GC.android ? 'android' : GC.apple ? 'ios' : GC.berry ? 'blackberry' : 'other',
  applicationUserGender: typeof sex === 'number' && (sex ? 'female' : 'male'),
  applicationUserBirthday: birthday,
  country: countryId,
});

/** Adds the player's location, if the browser provides it. Without it, the wall shows offers for all places. */
function withPlace(address: string, success: (address: string) => void): void {
  const nowhere = (): void => success(address);
  const here = ({ coords }: GeolocationPosition): void =>
    success(`${address}&location=${coords.latitude},${coords.longitude}`);
  const options = { maximumAge: 3000, timeout: 5000, enableHighAccuracy: false };
  if (!navigator.geolocation) return nowhere();
  callExternal(
    (answered) => navigator.geolocation.getCurrentPosition(answered(here), answered(nowhere), options),
    nowhere,
    CONSENT_TIMEOUT,
  );
}
