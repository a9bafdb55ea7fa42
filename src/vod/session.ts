import { forgetLooks } from '../core/line.ts';
import { privateCaches, saveNow } from './cache.ts';
import { http } from './http.ts';
import type { UserRecord } from './records.ts';
import type { User } from './user/user.ts';
import { theUser } from './users.ts';

/**
 * The session changes hands here and nowhere else: the sign-in chain, the wizard, the message channel and the switch
 * of accounts all come this way, so that the key, the stored record and the player's caches always belong together.
 */
export function beginSession(me: User, user: UserRecord): void {
  takePlace(me, user);
  http.apiKey = user.apiKey ?? null;
  saveNow();
  for (const cache of privateCaches()) cache.init();
}

export function endSession(me: User): void {
  takePlace(me, undefined);
  me.device = '';
  theUser.reset();
  http.apiKey = null;
}

/**
 * Goes on with the key that another page of this browser has had for the same player since. Only where there is none has
 * a refused key ended the session.
 */
export function takeNewerKey(me: User): boolean {
  const newer = theUser.newer();
  if (newer) renewSession(me, { apiKey: newer.apiKey ?? undefined, tubeId: newer.tubeId });
  return Boolean(newer);
}

/** The service has given the player another channel, another key, or both. */
export function renewSession(me: User, renewed: { tubeId?: string; apiKey?: string }): void {
  if (renewed.tubeId) {
    me.tubeId = renewed.tubeId;
    theUser.setTubeId(renewed.tubeId);
  }
  if (renewed.apiKey) {
    http.apiKey = renewed.apiKey;
    theUser.setApiKey(renewed.apiKey);
  }
}

function takePlace(me: User, user: UserRecord | undefined): void {
  forgetLooks();
  // Until the service has said so, nobody keeps order in the forums.
  if (user?.userId !== me.userId) me.isMod = false;
  me.user = user;
  me.userId = user?.userId ?? '';
  me.tubeId = user?.tubeId ?? '';
}
