import { date } from '../../core/dates.ts';
import type { ApiError, Fail, Ok } from '../../core/http.ts';
import { below } from '../../core/path.ts';
import { withQuery } from '../../core/url.ts';
import { thePokes } from '../buds.ts';
import { batchSaves } from '../cache.ts';
import { theGameConfigs, theGames } from '../caches/games.ts';
import { theIMsgs, theMessages } from '../caches/messages.ts';
import { theStats } from '../caches/people.ts';
import { api } from '../http.ts';
import type { GameConfig, GameRecord, GameStatsRecord, TubeMessage } from '../records.ts';
import { theUser } from '../users.ts';
import type { User } from './user.ts';

/** Messages to other players, and the games of the lobby. */

/** Message type of a text that a player has typed. */
const TYPED = 101;

export function postMsg(
  me: User,
  targetId: string,
  text: string,
  success: Ok<TubeMessage>,
  fail: Fail,
): void {
  const keep = storeSentMessage(targetId);
  me.post<TubeMessage>(api`/imsgs/${targetId}`, typed(text), (message) => success(keep(message)), fail);
}

/** Returns the request body for a text that a player has typed. */
export const typed = (text: string) => ({ _persist: 1, _echo: 1, text, type: TYPED });

/** Returns a function that stores a message from this player once the server has accepted it. */
export function storeSentMessage(targetId: string): (message: TubeMessage) => TubeMessage {
  const { userId } = theUser;
  return (message) => {
    Object.assign(message, { _read: 1, created: date(message.created) });
    // Another player may have signed in since. Earlier messages from others may still be on their way, so the time of
    // the latest message (`theLA`) only changes when this one comes back through the channel.
    if (theUser.userId === userId) batchSaves(() => theIMsgs.add(targetId, message));
    return message;
  };
}

/** Sends a message to all players of a game, or to some of them. */
export function notify(
  me: User,
  gameId: string,
  payload: object,
  success: Ok<TubeMessage>,
  fail: Fail,
  userIds?: string[],
): void {
  const sent = (message: TubeMessage): void => {
    if (message.msg?.text) theMessages.add(gameId, message);
    success(message);
  };
  const all = api`/games/${gameId}/messages`;
  me.post<TubeMessage>(userIds ? below(all)`/${userIds}` : all, payload, sent, fail);
}

/** Asks a slow player whether they are still there: once a minute at most. */
export function poke(
  me: User,
  gameId: string,
  targetId: string,
  success: Ok<TubeMessage>,
  fail: (status: number | null, error?: ApiError) => void,
): void {
  thePokes.poke(gameId, targetId, (allowed) => {
    if (allowed) notify(me, gameId, { ping: 1, query: 'afk' }, success, fail, [targetId]);
    else fail(null);
  });
}

export const messages = (): typeof theMessages => theMessages;
export const getSystemMsgs = (me: User, success: Ok<TubeMessage[]>): void =>
  theMessages.get(me.userId, success);
export const chatMessages = (gameId: string, success: Ok<TubeMessage[]>): void =>
  theMessages.get(gameId, success);
export const gameStats = (gameName: string, userId: string, success: Ok<GameStatsRecord>): void =>
  theStats.get(gameName, userId, success);

export const addGamesPlayed = (me: User, game: string, success: Ok<unknown>, fail: Fail): void =>
  void me.post(api`/gamesplayed/${me.userId}`, { played: 1, game }, success, fail);
export const getGamesPlayed = (me: User, userId: string, success: Ok<unknown>, fail: Fail): void =>
  void me.get(api`/gamesplayed/${userId}`, success, fail);
export const scores = (me: User, game: string, success: Ok<unknown>, fail: Fail): void =>
  void me.get(api`/scores/${me.userId}/${game}`, success, fail);

export const createGame = (
  me: User,
  game: string,
  users: string[],
  success: Ok<GameRecord>,
  fail: Fail,
): void => void me.post(api`/games`, { game, users }, success, fail);
const setQueue =
  (queue: 0 | 1) =>
  (me: User, gameId: string, success: Ok<GameRecord>, fail: Fail): void =>
    void me.post(api`/games/${gameId}`, { queue }, success, fail);
export const enqueue = setQueue(1);
export const dequeue = setQueue(0);

export function getGameConfig(gameId: string, success: Ok<GameConfig>, fail: Fail): void {
  theGames.get(gameId, ({ game }) => theGameConfigs.get(game, success, fail), fail);
}

export function sendIcode(
  me: User,
  payload: object,
  { silent = false }: { silent?: boolean },
  success: Ok<string>,
  fail: Fail,
): void {
  me.post(withQuery(api`/icodes`, { silent: silent && 1 }), payload, success, fail);
}

export const createIcode = (me: User, game: string, gameId: string, success: Ok<string>, fail: Fail): void =>
  sendIcode(me, { game, data: { gameId } }, { silent: true }, success, fail);
export const queryIcode = <T>(me: User, code: string, success: Ok<T>, fail: Fail): void =>
  void me.get(api`/icodes/${code}`, success, fail);
export const inviteUser = (
  me: User,
  game: string,
  gameId: string,
  payload: object,
  success: Ok<string>,
  fail: Fail,
): void => sendIcode(me, { ...payload, game, data: { gameId } }, {}, success, fail);

/** Invites a Facebook friend. The player needs a linked Facebook account. */
export function appRequest(
  me: User,
  facebookId: string,
  msg: string,
  data: unknown,
  success: Ok<unknown>,
  fail: (status: number, error: object | string) => void,
): void {
  if (!theUser.get().facebookId) return fail(403, 'Not a facebook user');
  me.post(api`/facebook/requests/${facebookId}`, { msg, data }, success, fail);
}

export const postFB = (
  me: User,
  game: string,
  accessToken: string,
  text: string,
  success: Ok<unknown>,
  fail: Fail,
): void => void me.post(api`/facebook/feeds/${me.userId}`, { game, accessToken, text }, success, fail);
