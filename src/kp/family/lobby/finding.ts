import { now } from '../../../core/clock.ts';
import { date, MINUTE } from '../../../core/dates.ts';
import type { ApiError, Fail, Ok } from '../../../core/http.ts';
import { string } from '../../../core/strings.ts';
import { safeUrl } from '../../../platform/address.ts';
import { make } from '../../../platform/dom.ts';
import { theGames } from '../../../vod/caches/games.ts';
import { theMessages } from '../../../vod/caches/messages.ts';
import type { GameRecord } from '../../../vod/records.ts';
import { createGame as createPrivate } from '../../../vod/user/messages.ts';
import { gotoUrl } from '../../../vod/user/portal.ts';
import { onClick } from '../../../widgets/taps.ts';
import { gc_wait, Wait } from '../../../widgets/wait.ts';
import { tellFailure } from './failure.ts';
import type { Lobby } from './lobby.ts';

/** Finding a game to play. None of these joins it, but for the one that follows an invitation. */

interface Wish {
  /** Who is to play; only the player, when left out. */
  users?: string[];
  /** Without strangers. */
  lock?: boolean;
}

/**
 * Makes a game, or finds an open one. Where nobody else is looking for one yet, neither callback runs: the game comes by
 * the player's channel, and the player is asked to join it.
 */
export function createGame(
  lobby: Lobby,
  { users = [lobby.user.userId], lock }: Wish,
  success: Ok<GameRecord>,
  fail: Fail,
): void {
  const { user, gameName } = lobby;
  const created: Ok<GameRecord> = (game) => {
    theGames.set(game.gameId, game).save();
    Wait.stop();
    success(game);
  };
  const failed: Fail = (status, error) => {
    Wait.stop();
    fail(status, error);
  };
  lobby.wait(string(lock ? 'waitCreateGame' : 'waitJoinLounge'));
  if (lock) createPrivate(user, gameName, users, created, failed);
  else
    user.joinGame(gameName, created, (status, error) => {
      if (status === 202) waitForPlayers(lobby);
      else failed(status, error);
    });
}

let search: HTMLElement | undefined;

/** The player waits for somebody else, or gives up. */
function waitForPlayers(lobby: Lobby): void {
  search = lobby.wait(string('waitPlayers'));
  const cancel = lobby.paintButton(make('button'), undefined, string('buttonCancel'));
  onClick(cancel, endSearch);
  if (search) gc_wait.of(search)?.body().append(cancel);
}

export function endSearch(): void {
  if (search && Wait.dlg() === search) Wait.stop();
  search = undefined;
}

/** Takes up a game that the player has left a moment ago, such as by reloading the page, or else looks for another. */
export function joinLounge(
  lobby: Lobby,
  { lock }: Pick<Wish, 'lock'>,
  success: Ok<GameRecord>,
  fail: Fail,
): void {
  const fits = ({ lastAccess, queue, users = [] }: GameRecord): boolean => {
    if (now() - date(lastAccess).getTime() > MINUTE) return false;
    return lock ? !queue : Boolean(queue) || users.length !== 1;
  };
  for (const game of theGames.all(lobby.gameName)) {
    if (fits(game)) return success(game);
    lobby.user.leaveGame(lobby.gameName, game.gameId);
  }
  createGame(lobby, { lock }, success, fail);
}

/** Joins the game of an invitation's code, or of the one in the page's address. False when there is none. */
export function icode(lobby: Lobby, code: string | undefined, failed: () => void): boolean {
  const { user, gameName, url } = lobby;
  const wanted = code ?? url.query.icode;
  if (typeof wanted !== 'string') return false;
  theMessages.pull(user.userId, ({ _game }) => _game === gameName);
  user.icode(
    gameName,
    wanted,
    (game) => lobby.joinGame(game),
    (status, error: ApiError & { location?: string }) => {
      const elsewhere = status === 400 ? safeUrl(error.location) : undefined;
      if (elsewhere) gotoUrl(elsewhere);
      else tellFailure(string('titleInvite'), 'Icode', status, error, failed);
    },
  );
  return true;
}
