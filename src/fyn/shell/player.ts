import { now } from '../../core/clock.ts';
import { chain, toPromise } from '../../core/flow.ts';
import { path } from '../../core/path.ts';
import { listen } from '../../platform/events.ts';
import { settle } from '../../platform/promises.ts';
import { openTabChannel } from '../../vod/browserTabs.ts';
import { theProfiles } from '../../vod/caches/profiles.ts';
import { setZelvId } from '../../vod/user/signIn.ts';
import { User } from '../../vod/user/user.ts';
import { theUser } from '../../vod/users.ts';
import { createApi } from '../api/fynAPI.ts';
import type { GameError } from '../api/records.ts';
import { endRights, grant } from '../config.ts';
import { askName, offerVideo } from '../doors.ts';
import { fyn } from '../fyn.ts';
import { type Farm, theAccount } from '../models/account.ts';
import { theApiKeys } from '../models/apiKeys.ts';
import { generateEmoteHash } from '../models/emotes.ts';
import { theGuilds } from '../models/guilds.ts';
import { isVIP } from '../models/membership.ts';
import { apiError } from '../ui/screen/failures.ts';
import { isNewPlayer } from './newPlayer.ts';
import { startRoutes } from './routes.ts';

const nothing = (): void => {};

/** The API key of the current player. */
let currentApiKey: string | null | undefined;
/** Settles when the early request for the farm is complete or has failed. */
let farmPrefetch: Promise<unknown> = Promise.resolve();
/** During maintenance, the startup continues as soon as a farm is drawn. This stops waiting for it. */
let stopWaiting = nothing;

/** Makes the signed-in user the current player. */
export function setCurrentPlayer(): void {
  const { userId, apiKey } = theUser.get();
  if (apiKey && apiKey === currentApiKey) return;
  currentApiKey = apiKey;
  fyn.user = { ...theUser.get() };
  if (userId && apiKey) theApiKeys.set(userId, apiKey);
  fyn.api = createApi();
}

/** Resets the current player, before another one signs in or the same one signs in again. */
export function resetCurrentPlayer(): void {
  currentApiKey = undefined;
  stopWaiting();
  farmPrefetch = Promise.resolve();
  // Requests that are still pending must not sign out the next player.
  fyn.api.onSignedOut = nothing;
  endRights();
}

/**
 * Requests the player's farm while the startup is still busy. Players without an account on the portal have no farm
 * yet.
 */
export function prefetchFarm(): void {
  if (!theUser.get().zelvId) return;
  openTabChannel();
  setCurrentPlayer();
  farmPrefetch = toPromise((found, fail) => {
    // The startup repeats a failed request, and then reports the error to the player.
    const refused = (): void => {
      resetCurrentPlayer();
      fail();
    };
    fyn.api.onSignedOut = refused;
    theAccount.get(theUser.userId, found, refused);
  });
}

/**
 * Loads the player's data, and opens the first screen. During maintenance, the game still opens, and the player can try
 * again.
 */
export function getUser(ready: () => void): void {
  const again = (): void => getUser(ready);
  stopWaiting();
  chain(
    (next) => connectPortal(next),
    (next) => readFarm(next),
    (next) => readEmotes(next),
    (failure) => {
      const error = failure as GameError | undefined;
      if (!error || error.name === 'Maintenance') {
        theGuilds.mine(nothing, nothing);
        startRoutes();
        if (error) stopWaiting = listen(window, 'fyn.farmDrawn', again);
        if (fyn.theGame?.url.query.rewardedVideo !== undefined) offerVideo();
        ready();
      }
      if (error) apiError(error, again);
      else askForName();
    },
  );
}

/** Every player needs an account on the portal. Creates it if it is missing. */
function connectPortal(next: (error?: GameError) => void): void {
  if (theUser.get().zelvId) return next();
  setZelvId(
    User.instance,
    '',
    '',
    1,
    () => next(),
    (status, error) => next({ ...error, status }),
  );
}

function readFarm(next: (error?: GameError) => void): void {
  const { userId } = theUser;
  User.instance.post(path`/1/headers/${userId}`, {}, nothing, nothing);
  const take = (farm: Farm): void => {
    Object.assign(fyn.user, {
      emotes: farm.emoticons,
      level: farm.numCompletedTrophies,
      isVIP: isVIP(farm),
      noAd: now() / 1000 < (farm.FYN_NO_AD ?? 0),
      isAdmin: Boolean(farm.admin),
    });
    if (farm.admin) grant({ beta: 1 });
    next();
  };
  const ask = (): void => theAccount.get(userId, take, next);
  settle(farmPrefetch, ask, ask);
}

/** Loads the emotes. The startup does not wait for them. */
function readEmotes(next: () => void): void {
  generateEmoteHash(
    () => {},
    (error) => apiError(error, () => readEmotes(() => {})),
  );
  next();
}

/** Asks a player without a name for one. New players choose theirs in the tutorial. */
function askForName(): void {
  if (isNewPlayer()) return;
  const { userId } = theUser;
  theProfiles.get(userId, (profile) => {
    // If the profile could not be loaded, the player may have a name.
    if (!profile._empty || profile._untold || theUser.userId !== userId) return;
    void askName();
  });
}
