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
import { showFailure } from './failure.ts';
import type { Lobby } from './lobby.ts';

/** The search for a game to play. Only `icode` also joins the game. */

interface GameRequest {
  /** Players of the new game. Default: only this player. */
  users?: string[];
  /** Strangers cannot join. */
  lock?: boolean;
}

/**
 * Creates a private game or finds an open one. If no other player is looking for a game yet, neither callback runs: the
 * game arrives later through the message channel, and the player is asked to join it.
 */
export function createGame(
  lobby: Lobby,
  { users = [lobby.user.userId], lock }: GameRequest,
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

/** Shows that the game is waiting for another player, with a button to cancel. */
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

/**
 * Returns to a game that the player has left a moment ago, for example by reloading the page. Otherwise finds another
 * one.
 */
export function joinLounge(
  lobby: Lobby,
  { lock }: Pick<GameRequest, 'lock'>,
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

/** Joins the game of an invitation code, given here or in the page's URL. Returns false if there is no code. */
export function icode(lobby: Lobby, code: string | undefined, failed: () => void): boolean {
  const { user, gameName, url } = lobby;
  const wantedCode = code ?? url.query.icode;
  if (typeof wantedCode !== 'string') return false;
  theMessages.pull(user.userId, ({ _game }) => _game === gameName);
  user.icode(
    gameName,
    wantedCode,
    (game) => lobby.joinGame(game),
    (status, error: ApiError & { location?: string }) => {
      const elsewhere = status === 400 ? safeUrl(error.location) : undefined;
      if (elsewhere) gotoUrl(elsewhere);
      else showFailure(string('titleInvite'), 'Icode', status, error, failed);
    },
  );
  return true;
}
