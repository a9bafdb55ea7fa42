import { Core } from '../../core/core.ts';
import { GC } from '../../core/gc.ts';
import { settleLanguage } from '../../core/language.ts';
import { path } from '../../core/path.ts';
import { type Address, parseUrl, queryToString } from '../../core/url.ts';
import { setErrorHook, watchErrors } from '../../kp/errors.ts';
import { http } from '../../vod/http.ts';
import { Fullscreen } from '../../widgets/fullscreen.ts';
import { fyn } from '../fyn.ts';
import { getUrlPrefix } from '../host.ts';
import { FYNGame } from './game.ts';
import { speakAsLinked } from './loadStrings.ts';
import { report } from './report.ts';

declare global {
  interface Window {
    startFYN?: () => void;
    theGame?: FYNGame;
  }
}

const MAIN = 'FYN';
const RELOCATION = 500;

/** Starts the game, once for each page. */
export function startFYN(): void {
  carryOut(parseUrl(location.href));
  settleLanguage();
  if (GC.native.ready) Core.style(`${getUrlPrefix()}/css/app.css?seed=${Math.trunc(Math.random() * 1000)}`);
  setErrorHook(report);
  watchErrors();
  window.g_step = 'address';
  Fullscreen.hideAddressBar(MAIN, false, () => {
    window.g_step = 'load';
    const game = new FYNGame(MAIN);
    fyn.theGame = game;
    window.theGame = game;
    game.load();
  });
}

/** Does what the page's address asks for; then the page starts again without it. */
function carryOut({ query, fragment = '' }: Address): void {
  const { lang, upin, rdr_token: token, ak, uid, apiKey } = query;
  // On a slow connection, nobody has been signed in by then.
  const again = apiKey ? `?${queryToString({ apiKey })}` : '?';
  if (typeof lang === 'string') speakAsLinked(lang);
  if (typeof upin === 'string') confirmUpdate(upin, () => relocate(again));
  else if (lang) relocate(again);
  if (token && keep('rdr', String(token))) relocate(again);
  if (ak && uid && GC.supportLS) {
    keep('mhuser', JSON.stringify({ ak, userId: uid }));
    relocate(`?#${fragment}`);
  }
}

let departure: ReturnType<typeof setTimeout> | undefined;

/** The last address that is asked for counts. */
function relocate(address: string): void {
  clearTimeout(departure);
  departure = setTimeout(() => location.assign(address), RELOCATION);
}

/** Tells the service that the player has followed the link of a letter. */
function confirmUpdate(pin: string, done: () => void): void {
  http.post(path`/1/updates/${pin}`, '{}', done, done);
}

function keep(key: string, value: string): boolean {
  try {
    localStorage.setItem(key, value);
    return true;
  } catch (error) {
    if (key === 'rdr') window.alert(`error trying to store the token: ${error}`);
    return false;
  }
}
