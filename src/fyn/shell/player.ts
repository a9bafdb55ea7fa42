import { now } from '../../core/clock.ts';
import { chain, read } from '../../core/flow.ts';
import { path } from '../../core/path.ts';
import { listen } from '../../platform/events.ts';
import { settle } from '../../platform/promises.ts';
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

/** The key of whom this page has taken up as its player. */
let playing: string | null | undefined;
/** Over when the farm that was asked for ahead is known, or cannot be had. */
let askedAhead: Promise<unknown> = Promise.resolve();
/** Whoever plays on while the servers are closed has the rest of the start once a farm is there. */
let stopWaiting = nothing;

/** Makes the signed-in player the one who plays here. */
export function takeUpPlayer(): void {
  const { userId, apiKey } = theUser.get();
  if (apiKey && apiKey === playing) return;
  playing = apiKey;
  fyn.user = { ...theUser.get() };
  if (userId && apiKey) theApiKeys.set(userId, apiKey);
  fyn.api = createApi();
}

/** The next player is somebody else, or has signed in anew. */
export function letGoOfPlayer(): void {
  playing = undefined;
  stopWaiting();
  askedAhead = Promise.resolve();
  // What is refused from now on concerns nobody here.
  fyn.api.onSignedOut = nothing;
  endRights();
}

/** Has the player's farm on its way while the start is still busy. Who is not on the maker's portal yet has none before. */
export function askForFarm(): void {
  if (!theUser.get().zelvId) return;
  takeUpPlayer();
  askedAhead = read((found, fail) => {
    // Nobody has told the player yet: the start asks again, as if for the first time.
    const refused = (): void => {
      letGoOfPlayer();
      fail();
    };
    fyn.api.onSignedOut = refused;
    theAccount.get(theUser.userId, found, refused);
  });
}

/**
 * Reads who plays, and opens the first screen. While the servers are closed the player sees the game all the same, and
 * can try again.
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

/** Everybody has an account on the maker's portal. Who has none yet gets one. */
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
  settle(askedAhead, ask, ask);
}

/** The game goes on without them. */
function readEmotes(next: () => void): void {
  generateEmoteHash(
    () => {},
    (error) => apiError(error, () => readEmotes(() => {})),
  );
  next();
}

/** Who has played for a while and still has no name is asked for one. New players choose theirs in the tutorial. */
function askForName(): void {
  if (isNewPlayer()) return;
  const { userId } = theUser;
  theProfiles.get(userId, (profile) => {
    // Where the service cannot tell the name, there may be one.
    if (!profile._empty || profile._untold || theUser.userId !== userId) return;
    void askName();
  });
}
