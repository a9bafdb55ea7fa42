import { theCrons } from '../../core/cron.ts';
import { setContent } from '../../platform/dom.ts';
import { logout as signOut } from '../../vod/user/signIn.ts';
import { User } from '../../vod/user/user.ts';
import { theUser } from '../../vod/users.ts';
import { createApi } from '../api/fynAPI.ts';
import { fyn, type TheGame } from '../fyn.ts';
import { endLoading } from './loadingScreen.ts';
import { render } from './navigation/navigation.ts';
import { startRoutes, stopRoutes } from './routes.ts';

const TUBE_DELAY = 5000;

/** Turns a signed-in page into the running game: after the start, and after each sign-in that follows a sign-out. */
export function start(game: TheGame): void {
  fyn.user = { ...theUser.get() };
  fyn.api = createApi();
  const screen = document.getElementById('FYN');
  if (screen) screen.style.visibility = 'visible';
  render();
  startRoutes();
  endLoading();
  if (!game.url.query.read) theCrons.once('tube', () => game.startTube(), TUBE_DELAY);
}

/** Signs the player out, and waits for the next one. */
export function logout(game: TheGame): void {
  theCrons.stop('tube');
  stopRoutes();
  history.replaceState(history.state, '', '#');
  const main = document.getElementById('main');
  if (main) setContent(main);
  const next = (): void => game.login(() => start(game));
  signOut(User.instance, next, next);
}
