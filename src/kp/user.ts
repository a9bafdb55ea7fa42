import type { Fail, Ok } from '../core/http.ts';
import type { Dictionary } from '../core/strings.ts';
import { theGames } from '../vod/caches/games.ts';
import { theMessages } from '../vod/caches/messages.ts';
import { http } from '../vod/http.ts';
import type { GameRecord } from '../vod/records.ts';
import { User as VodUser } from '../vod/user/user.ts';

/** What the paths of the social-game service begin with. */
export const KP_VERSION = '/gc/kp/1';

/** The signed-in player, who can also ask the social-game service. */
export class User extends VodUser {
  version(): string {
    return KP_VERSION;
  }

  /** The texts of a game in a language; without `noMerge`, what has no words in it comes in English. */
  dictionaries(
    game: string,
    languageId: string,
    { noMerge }: { noMerge?: boolean },
    success: Ok<Dictionary>,
    fail: Fail,
  ): void {
    const query = noMerge ? '?merge=0' : '';
    const url = `${KP_VERSION}/dictionaries/${game}/${languageId}${query}`;
    this.get<Dictionary>(url, (texts) => success(texts ?? {}), fail);
  }

  getGames(game: string, success: Ok<unknown>, fail: Fail): void {
    this.get(`${KP_VERSION}/games/${game}`, success, fail);
  }

  getGame(gameId: string, success: Ok<GameRecord>, fail: Fail): void {
    this.get(`${KP_VERSION}/games/${gameId}`, success, fail);
  }

  /** Status 202: nobody is there to play with yet. */
  joinGame(game: string, success: Ok<GameRecord>, fail: Fail): void {
    this.post(`${KP_VERSION}/games/${game}`, {}, success, fail);
  }

  postGame(game: string, gameId: string, payload: unknown, success: Ok<unknown>, fail: Fail): void {
    this.post(`${KP_VERSION}/games/${game}/${gameId}`, payload, success, fail);
  }

  /** The game is forgotten here whatever the service says. With `sync`, the request outlives the page. */
  leaveGame(game: string, gameId: string, sync = false): void {
    theMessages.del(gameId).save();
    theGames.del(gameId).save();
    const url = `${KP_VERSION}/games/${game}/${gameId}/users/${this.userId}`;
    http.del(
      url,
      sync ? { sync: 1 } : undefined,
      () => {},
      () => {},
    );
  }

  kickUser(game: string, gameId: string, userIds: string[], success: Ok<unknown>, fail: Fail): void {
    this.del(`${KP_VERSION}/games/${game}/${gameId}/users/${userIds.join(',')}`, success, fail);
  }

  getGameData(game: string, gameId: string, success: Ok<unknown>, fail: Fail): void {
    this.get(`${KP_VERSION}/gamedata/${game}/${gameId}`, success, fail);
  }

  icode(game: string, code: string, success: Ok<GameRecord>, fail: Fail): void {
    this.get(`${KP_VERSION}/icodes/${game}/${code}`, success, fail);
  }

  getLevel(game: string, level: number, { move }: { move?: string }, success: Ok<unknown>, fail: Fail): void {
    const query = move ? `?move=${http.escape(move)}` : '';
    this.get(`${KP_VERSION}/levels/${game}/${level}${query}`, success, fail);
  }

  postLevel(game: string, level: number, data: unknown, success: Ok<unknown>, fail: Fail): void {
    this.post(`${KP_VERSION}/levels/${game}/${level}`, data, success, fail);
  }

  submitScore(
    game: string,
    _k: string,
    score: number,
    move: unknown,
    success: Ok<unknown>,
    fail: Fail,
  ): void {
    this.post(`${KP_VERSION}/leaders/${game}?size=51`, { _k, score, move }, success, fail);
  }

  getLeaders(game: string, success: Ok<unknown>, fail: Fail): void {
    this.get(`${KP_VERSION}/leaders/${game}?size=50`, success, fail);
  }

  getScores(success: Ok<unknown>, fail: Fail): void {
    this.get(`${KP_VERSION}/configs/scores`, success, fail);
  }

  getConfigs(success: Ok<unknown>, fail: Fail): void {
    this.get(`${KP_VERSION}/configs/kp`, success, fail);
  }

  getAds(game: string, success: Ok<unknown>, fail: Fail): void {
    this.get(`${KP_VERSION}/ads/${game}`, success, fail);
  }

  define(word: string, success: Ok<unknown>, fail: Fail): void {
    this.get(`${KP_VERSION}/defines/${http.escape(word)}`, success, fail);
  }

  /** What has happened since a moment, in some channels. */
  feeds<T>(
    channels: string,
    { since = 0, ass = false }: { since?: number; ass?: boolean },
    success: Ok<T>,
    fail: Fail,
  ): void {
    const url = `${KP_VERSION}/feeds/${this.userId}/${channels}?la=${since}${ass ? '&ass=1' : ''}`;
    this.get(url, success, fail);
  }

  comments(channel: string, userId: string, since: number, success: Ok<unknown>, fail: Fail): void {
    this.get(`${KP_VERSION}/comments/${userId}/${channel}?la=${since}`, success, fail);
  }

  postComment(channel: string, userId: string, text: string, success: Ok<unknown>, fail: Fail): void {
    this.post(`${KP_VERSION}/comments/${userId}/${channel}`, { text }, success, fail);
  }

  getWallet(success: Ok<unknown>, fail: Fail): void {
    this.get(`${KP_VERSION}/wallets/${this.userId}`, success, fail);
  }
}
