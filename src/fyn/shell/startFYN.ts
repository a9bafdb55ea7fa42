import { Core } from '../../core/core.ts';
import { GC } from '../../core/gc.ts';
import { fixLanguage } from '../../core/language.ts';
import { path } from '../../core/path.ts';
import { type Address, parseUrl, urlToString } from '../../core/url.ts';
import { setErrorHook, watchErrors } from '../../kp/errors.ts';
import { savePrivateRecord } from '../../vod/deviceOwner.ts';
import { http } from '../../vod/http.ts';
import { Fullscreen } from '../../widgets/fullscreen.ts';
import { fyn } from '../fyn.ts';
import { getUrlPrefix } from '../host.ts';
import { report } from './errorDialog.ts';
import { FYNGame } from './game.ts';
import { setLinkLanguage } from './loadStrings.ts';

declare global {
  interface Window {
    startFYN?: () => void;
    theGame?: FYNGame;
  }
}

const MAIN = 'FYN';

/** Starts the game, once for each page. */
export function startFYN(): void {
  const address = parseUrl(location.href);
  const { upin } = address.query;
  processUrlParameters(address);
  // The confirmation comes first, so that the player's data already includes it.
  if (typeof upin === 'string') confirmUpdate(upin, begin);
  else begin();
}

function begin(linkStatus = 0): void {
  fixLanguage();
  if (GC.native.ready) Core.style(`${getUrlPrefix()}/css/app.css?seed=${Math.trunc(Math.random() * 1000)}`);
  setErrorHook(report);
  watchErrors();
  window.g_step = 'address';
  Fullscreen.hideAddressBar(MAIN, false, () => {
    window.g_step = 'load';
    const game = Object.assign(new FYNGame(MAIN), { linkStatus });
    fyn.theGame = game;
    window.theGame = game;
    game.load();
  });
}

/** Processes the parameters in the page's address, and removes them, so that a reload does not repeat them. */
function processUrlParameters(address: Address): void {
  const { lang, rdr_token: token, ak, uid } = address.query;
  const done = ['lang', 'upin'];
  if (typeof lang === 'string') setLinkLanguage(lang);
  if (token && keepToken(String(token))) done.push('rdr_token');
  if (ak && uid) {
    savePrivateRecord('mhuser', { ak, userId: uid });
    done.push('ak', 'uid');
  }
  if (!done.some((name) => address.query[name])) return;
  for (const name of done) delete address.query[name];
  history.replaceState(history.state, '', urlToString(address));
}

/** Tells the server that the player has opened a link in an email. */
function confirmUpdate(pin: string, done: (status: number) => void): void {
  http.post(path`/1/updates/${pin}`, '{}', () => done(200), done);
}

function keepToken(token: string): boolean {
  try {
    localStorage.setItem('rdr', token);
    return true;
  } catch (error) {
    window.alert(`error trying to store the token: ${error}`);
    return false;
  }
}
