/*
 * Turns calls into requests below /gc/kp/1. The request methods put their arguments into an
 * encoded path and pass it with the caller's callbacks to the inherited get, post or del. Answers
 * go on to success as they come, except in dictionaries(), which checks their shape. The paths of
 * leaveGame(), feeds() and getWallet() contain this.userId, which must therefore be set before the
 * call.
 */
import type { Fail, Ok } from '../core/http.ts';
import { below, path } from '../core/path.ts';
import type { Dictionary } from '../core/strings.ts';
import { withQuery } from '../core/url.ts';
import { theGames } from '../vod/caches/games.ts';
import { theMessages } from '../vod/caches/messages.ts';
import { http } from '../vod/http.ts';
import type { GameRecord } from '../vod/records.ts';
import { tableOf, text } from '../vod/shapes.ts';
import { User as VodUser } from '../vod/user/user.ts';

/** URL prefix of the social games' API. */
export const KP_VERSION = path`/gc/kp/1`;
/**
 * Inserted values are percent-encoded, so the word "c+" becomes "c%2B". The elements of an array
 * are joined with plain commas.
 */
const kpApi = below(KP_VERSION);

/** The signed-in player, with the requests to the social games' API. */
export class User extends VodUser {
  version(): string {
    return KP_VERSION;
  }

  /**
   * Fetches the texts of a game in a language. Without `noMerge`, missing translations are filled in with English
   * texts.
   */
  dictionaries(
    game: string,
    languageId: string,
    { noMerge }: { noMerge?: boolean },
    success: Ok<Dictionary>,
    fail: Fail,
  ): void {
    const url = withQuery(kpApi`/dictionaries/${game}/${languageId}`, noMerge ? { merge: 0 } : {});
    // If the shape check yields nothing, success gets an empty dictionary, so callers need no
    // check for null.
    this.get(url, (texts) => success(tableOf(text)(texts) ?? {}), fail);
  }

  getGames(game: string, success: Ok<unknown>, fail: Fail): void {
    this.get(kpApi`/games/${game}`, success, fail);
  }

  /**
   * Has the same form of address as getGames(), with an id in place of the game's name: "7" gives
   * /games/7.
   */
  getGame(gameId: string, success: Ok<GameRecord>, fail: Fail): void {
    this.get(kpApi`/games/${gameId}`, success, fail);
  }

  /** Fails with status 202 if there is no other player yet. */
  joinGame(game: string, success: Ok<GameRecord>, fail: Fail): void {
    this.post(kpApi`/games/${game}`, {}, success, fail);
  }

  postGame(game: string, gameId: string, payload: unknown, success: Ok<unknown>, fail: Fail): void {
    this.post(kpApi`/games/${game}/${gameId}`, payload, success, fail);
  }

  /** Deletes the game from the caches, whatever the server answers. With `sync`, the request outlives the page. */
  leaveGame(game: string, gameId: string, sync = false): void {
    // Both caches are changed before the request is sent, so code that runs during the request no
    // longer finds the game in them.
    theMessages.del(gameId).save();
    theGames.del(gameId).save();
    const url = kpApi`/games/${game}/${gameId}/users/${this.userId}`;
    // Uses http directly to pass the headers. The callbacks are empty: the caller does not learn
    // the result, and the caches stay as they are.
    http.del(
      url,
      sync ? { sync: 1 } : undefined,
      () => {},
      () => {},
    );
  }

  /**
   * Removes several players with one request: ['a', 'b'] gives users/a,b.
   */
  kickUser(game: string, gameId: string, userIds: string[], success: Ok<unknown>, fail: Fail): void {
    this.del(kpApi`/games/${game}/${gameId}/users/${userIds}`, success, fail);
  }

  getGameData(game: string, gameId: string, success: Ok<unknown>, fail: Fail): void {
    this.get(kpApi`/gamedata/${game}/${gameId}`, success, fail);
  }

  icode(game: string, code: string, success: Ok<GameRecord>, fail: Fail): void {
    this.get(kpApi`/icodes/${game}/${code}`, success, fail);
  }

  /**
   * The move travels in the query, encoded: "a+b c" gives ?move=a%2Bb%20c. Without a move, the
   * address has no query.
   */
  getLevel(game: string, level: number, { move }: { move?: string }, success: Ok<unknown>, fail: Fail): void {
    this.get(withQuery(kpApi`/levels/${game}/${level}`, { move }), success, fail);
  }

  postLevel(game: string, level: number, data: unknown, success: Ok<unknown>, fail: Fail): void {
    this.post(kpApi`/levels/${game}/${level}`, data, success, fail);
  }

  submitScore(
    game: string,
    _k: string,
    score: number,
    move: unknown,
    success: Ok<unknown>,
    fail: Fail,
  ): void {
    this.post(kpApi`/leaders/${game}?size=51`, { _k, score, move }, success, fail);
  }

  getLeaders(game: string, success: Ok<unknown>, fail: Fail): void {
    this.get(kpApi`/leaders/${game}?size=50`, success, fail);
  }

  getScores(success: Ok<unknown>, fail: Fail): void {
    this.get(kpApi`/configs/scores`, success, fail);
  }

  getConfigs(success: Ok<unknown>, fail: Fail): void {
    this.get(kpApi`/configs/kp`, success, fail);
  }

  getAds(game: string, success: Ok<unknown>, fail: Fail): void {
    this.get(kpApi`/ads/${game}`, success, fail);
  }

  define(word: string, success: Ok<unknown>, fail: Fail): void {
    this.get(kpApi`/defines/${word}`, success, fail);
  }

  /** Fetches everything that has happened in some channels since a time. */
  feeds<T>(
    channels: string,
    { since = 0, ass = false }: { since?: number; ass?: boolean },
    success: Ok<T>,
    fail: Fail,
  ): void {
    // Splitting makes the channels an array, which keeps the commas between them plain: "x,mail"
    // stays x,mail.
    const url = kpApi`/feeds/${this.userId}/${channels.split(',')}`;
    // A false value is left out of the query, but 0 is kept. The defaults therefore give ?la=0,
    // and since 5 with ass gives ?la=5&ass=1.
    this.get(withQuery(url, { la: since, ass: ass && 1 }), success, fail);
  }

  comments(channel: string, userId: string, since: number, success: Ok<unknown>, fail: Fail): void {
    this.get(kpApi`/comments/${userId}/${channel}?la=${since}`, success, fail);
  }

  /**
   * The path has the user before the channel, the reverse of the parameters: ('wall', 'a') gives
   * comments/a/wall.
   */
  postComment(channel: string, userId: string, text: string, success: Ok<unknown>, fail: Fail): void {
    this.post(kpApi`/comments/${userId}/${channel}`, { text }, success, fail);
  }

  getWallet(success: Ok<unknown>, fail: Fail): void {
    this.get(kpApi`/wallets/${this.userId}`, success, fail);
  }
}
