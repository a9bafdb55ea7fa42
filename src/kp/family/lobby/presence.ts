import { isText, string } from '../../../core/strings.ts';
import type { GameRecord } from '../../../vod/records.ts';
import { notify, poke as pokeOnce } from '../../../vod/user/messages.ts';
import { profile } from '../../../vod/user/profile.ts';
import { Alert } from '../../../widgets/alert.ts';
import { showFailure } from './failure.ts';
import type { Lobby } from './lobby.ts';
import { Ping } from './ping.ts';

/** Checks which players are still there. */

/** Statuses that mean that the player has been removed from the game, or that it no longer exists. */
const NOT_IN_GAME = [403, 404];

/** Asks the player to confirm that they are still there. If several others want to know, there is only one question. */
export function afk(lobby: Lobby): HTMLElement | undefined {
  const open = document.querySelector<HTMLElement>('.gc_alert.afk');
  if (open) return open;
  const alert = Alert.start(string('titlePoke'), string('msgAreYouAfk'), undefined, () =>
    lobby.sendCommand({ reply: 1 }),
  );
  alert?.classList.add('afk');
  return alert;
}

/** Sends a ping to all other players of a game. Those who do not answer in time count as offline. */
export function ping(lobby: Lobby, { gameId, users = [] }: GameRecord): void {
  const { user, watching } = lobby;
  const asked = (): void => {
    const others = users.filter((id) => id !== user.userId);
    new Ping(watching, gameId, others, (silent) => {
      if (lobby.isIn(gameId)) for (const id of silent) lobby.offline(id);
    });
  };
  notify(user, gameId, { ping: 1 }, asked, (status, error) => {
    const title = `titleGame${status}`;
    showFailure(isText(title) ? string(title) : string('titleError'), 'Game', status, error, () => {
      if (NOT_IN_GAME.includes(status) && lobby.isIn(gameId)) lobby.leaveGame();
    });
  });
}

/** Pokes one player, who is removed from the game if there is no answer in time. */
export function poke(lobby: Lobby, userId: string): void {
  const { user, gameName, watching, game } = lobby;
  if (!game) return;
  const { gameId } = game;
  const remove = (silent: string[]): void => {
    if (!lobby.isIn(gameId)) return;
    const gone = (): void => {
      if (lobby.isIn(gameId)) for (const id of silent) lobby.userHasLeft(id);
    };
    user.kickUser(gameName, gameId, silent, gone, (status, error) => lobby.onHttpError(status, error));
  };
  const asked = (): void => {
    if (!lobby.isIn(gameId)) return;
    profile(userId, ({ display }) => lobby.addPost(undefined, string('msgPokeSent', { name: display })));
    new Ping(watching, gameId, [userId], remove);
  };
  pokeOnce(user, gameId, userId, asked, (status, error = {}) => {
    if (status === null) Alert.start(string('titleSorry'), string('msgPokeSpam'));
    else lobby.onHttpError(status, error);
  });
}
