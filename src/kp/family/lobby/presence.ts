import { isText, string } from '../../../core/strings.ts';
import type { GameRecord } from '../../../vod/records.ts';
import { notify, poke as pokeOnce } from '../../../vod/user/messages.ts';
import { profile } from '../../../vod/user/profile.ts';
import { Alert } from '../../../widgets/alert.ts';
import { tellFailure } from './failure.ts';
import type { Lobby } from './lobby.ts';
import { Ping } from './ping.ts';

/** Finding out who is still there. */

const GONE = [403, 404];

/** Asks the player whether anybody is there, once however often others want to know. */
export function afk(lobby: Lobby): HTMLElement | undefined {
  const open = document.querySelector<HTMLElement>('.gc_alert.afk');
  if (open) return open;
  const alert = Alert.start(string('titlePoke'), string('msgAreYouAfk'), undefined, () =>
    lobby.say({ reply: 1 }),
  );
  alert?.classList.add('afk');
  return alert;
}

/** Asks all others in a game. Who has not answered in time counts as offline. */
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
    tellFailure(isText(title) ? string(title) : string('titleError'), 'Game', status, error, () => {
      if (GONE.includes(status) && lobby.isIn(gameId)) lobby.leaveGame();
    });
  });
}

/** Asks one player, who has to leave the game when no answer comes in time. */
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
