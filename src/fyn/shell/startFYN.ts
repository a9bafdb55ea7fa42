import { Core } from '../../core/core.ts';
import { GC } from '../../core/gc.ts';
import { Utils } from '../../core/language.ts';
import { string, strings } from '../../core/strings.ts';
import { type Address, parseUrl } from '../../core/url.ts';
import { _stack, excuse, setErrorHook, watchErrors } from '../../kp/errors.ts';
import { make } from '../../platform/dom.ts';
import { settings } from '../../platform/settings.ts';
import { http } from '../../vod/instances.ts';
import { Fullscreen } from '../../widgets/fullscreen.ts';
import { fyn } from '../fyn.ts';
import { getUrlPrefix } from '../host.ts';
import { gameTexts } from '../texts.ts';
import { ask } from './dialogs.ts';
import { FYNGame } from './game.ts';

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
  const { lang, upin, rdr_token: token, ak, uid } = query;
  if (typeof lang === 'string') Utils.languageId(lang);
  if (typeof upin === 'string') confirmUpdate(upin, () => relocate('?'));
  else if (lang) relocate('?');
  if (token && keep('rdr', String(token))) relocate('?');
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
  http.post(`/1/updates/${encodeURIComponent(pin)}`, '{}', done, done);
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

let reporting = false;

/** Says sorry, and offers to start again. One such dialog is enough. */
function report(message: string): void {
  const { error, stack } = _stack.submit(message);
  if (reporting) return;
  reporting = true;
  // The dictionaries may not be there yet.
  if (!strings.table.titleError) strings.table = gameTexts();
  const fill = (body: HTMLElement): void => {
    body.append(make('p', 'msg', excuse()));
    if (location.host === settings.productionHost) return;
    body.append(make('p', 'msg', error), make('pre', '', stack.join('\n')));
  };
  const close = (): void => {
    reporting = false;
  };
  ask({ title: string('titleError'), text: fill }, () => location.reload(), close);
}
