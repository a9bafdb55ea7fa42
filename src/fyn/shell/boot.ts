import { GA } from '../../core/analytics.ts';
import { Core } from '../../core/core.ts';
import { guid } from '../../core/digest.ts';
import { onceInApp } from '../../core/gc.ts';
import { followPictures } from '../../core/line.ts';
import { make } from '../../platform/dom.ts';
import { html } from '../../platform/markup.ts';
import { askOutside } from '../../platform/outside/ask.ts';
import { settings } from '../../platform/settings.ts';
import { readAddressBook } from '../../vod/facebook.ts';
import { showSysInfo, startAds } from '../doors.ts';
import { fyn } from '../fyn.ts';
import { FYN_VERSION, findShell, getUrlPrefix, host, isProduction, type Shell } from '../host.ts';
import { getStaticVars } from '../ui/screen/deviceSettings.ts';
import { openPackOf } from './gallery.ts';
import { startFYN } from './startFYN.ts';

declare global {
  interface Window {
    production?: boolean;
    nativeShell?: Shell;
    FYN_VERSION?: string;
    fyn?: object;
  }
}

/** The names by which pages and the phone app's own scripts wait for the framework, and for the game. */
const BUNDLES = ['/gc/kp/static/widgets/widgets', '/gc/kp/static/games/fyn'];
/** The game's page as a messenger opens it, with its own script, which vouches for the player. */
const KIK_PAGE = '/fyn5/index-kik.html';

/** Runs first on the game's page: finds out where it is, and starts the game there. */
export function boot(): void {
  followPictures();
  Core.style(`/gc/kp/static/css/fyn.css?seed=${Core.revision()}`);
  const production = isProduction();
  host.nativeShell = findShell();
  Object.assign(window, { production, nativeShell: host.nativeShell, FYN_VERSION, zelvDebug, startFYN });
  for (const bundle of BUNDLES) Core.executed(bundle);
  if (production) console.log = console.debug = () => {};
  else window.fyn = fyn;
  if (leaves(production)) return;
  if (location.protocol === 'https:') secureRequests();
  Core.style(`${getUrlPrefix()}/css/app.css?version=${FYN_VERSION}`);
  onceInApp(readAddressBook);
  loadOutside();
  openPackOf('start');
  const { kikScriptUrl } = settings;
  // Who plays is asked for early, and the messenger has to be there by then.
  if (!inMessenger() || !kikScriptUrl) return startFYN();
  askOutside((answered) => Core.include(kikScriptUrl, answered(startFYN), answered(startFYN)), startFYN);
}

/** Sends the page to where it belongs. Then it starts there, and not here. */
function leaves(production: boolean): boolean {
  const path = host.nativeShell.isNative ? '/fyn5cap/' : '/fyn5/';
  const secure = !production || location.protocol === 'https:';
  const stays = inMessenger() || location.pathname === path;
  if (secure && stays) return false;
  const address = new URL(location.href);
  if (!stays) address.pathname = path;
  if (!secure) address.protocol = 'https:';
  location.replace(address);
  return true;
}

const inMessenger = (): boolean => location.pathname === KIK_PAGE;

/** Outside parties that the operator works with. The game starts without waiting for them. */
function loadOutside(): void {
  if (!inMessenger()) GA.start();
  if (settings.videoAdsUrl) Core.include(settings.videoAdsUrl);
  if (settings.adTagsUrl) startAds();
}

/** Addresses of files that a service still gives without HTTPS are asked for with it. */
function secureRequests(): void {
  const policy = make('meta');
  policy.httpEquiv = 'Content-Security-Policy';
  policy.content = 'upgrade-insecure-requests';
  document.head.append(policy);
}

/** Shows a line to somebody who looks for a fault on a device. */
function zelvDebug(message: string): void {
  getStaticVars(({ debug }) => {
    if (debug) showSysInfo(html`${message}`, guid());
  });
}
