import { cancelRetries } from '../core/connection.ts';
import { privateCaches, saveNow } from './cache.ts';
import { http } from './http.ts';
import type { UserRecord } from './records.ts';
import type { User } from './user/user.ts';
import { theUser } from './users.ts';

/**
 * A session starts and ends only here: for automatic sign-in, the wizard, the message channel and the account switch.
 * This way, the API key, the stored record and the caches always belong to the same player.
 */
export function beginSession(me: User, user: UserRecord): void {
  switchPlayer(me, user);
  http.apiKey = user.apiKey ?? null;
  saveNow();
  for (const cache of privateCaches()) cache.init();
}

export function endSession(me: User): void {
  switchPlayer(me, undefined);
  me.device = '';
  theUser.reset();
  http.apiKey = null;
}

/**
 * Adopts the API key that another tab has received for the same player since. If there is none, the rejected key means
 * that the session has ended.
 */
export function takeNewerKey(me: User): boolean {
  const newer = theUser.newer();
  if (newer) renewSession(me, { apiKey: newer.apiKey ?? undefined, tubeId: newer.tubeId });
  return Boolean(newer);
}

/** Adopts a new message channel, a new API key, or both. */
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

function switchPlayer(me: User, user: UserRecord | undefined): void {
  cancelRetries();
  // The server has not confirmed yet that this player is a forum moderator.
  if (user?.userId !== me.userId) me.isMod = false;
  me.user = user;
  me.userId = user?.userId ?? '';
  me.tubeId = user?.tubeId ?? '';
}
