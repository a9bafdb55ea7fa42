import { GA } from '../../core/analytics.ts';
import { retryLostPictures } from '../../core/connection.ts';
import { Core } from '../../core/core.ts';
import { guid } from '../../core/digest.ts';
import { whenAppReady } from '../../core/gc.ts';
import { make } from '../../platform/dom.ts';
import { html } from '../../platform/markup.ts';
import { callExternal } from '../../platform/outside/callExternal.ts';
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

/** Bundle names that pages and the phone app's scripts wait for: the framework and the game. */
const BUNDLES = ['/gc/kp/static/widgets/widgets', '/gc/kp/static/games/fyn'];
/** The game's page inside a messenger app. It has its own script, which identifies the player. */
const KIK_PAGE = '/fyn5/index-kik.html';

/** The entry point of the game's page. Redirects to the right address if necessary, or else starts the game. */
export function boot(): void {
  retryLostPictures();
  Core.style(`/gc/kp/static/css/fyn.css?seed=${Core.revision()}`);
  const production = isProduction();
  host.nativeShell = findShell();
  Object.assign(window, { production, nativeShell: host.nativeShell, FYN_VERSION, zelvDebug, startFYN });
  for (const bundle of BUNDLES) Core.executed(bundle);
  if (production) console.log = console.debug = () => {};
  else window.fyn = fyn;
  if (redirectIfNeeded(production)) return;
  if (location.protocol === 'https:') secureRequests();
  Core.style(`${getUrlPrefix()}/css/app.css?version=${FYN_VERSION}`);
  whenAppReady(readAddressBook);
  loadOutside();
  openPackOf('start');
  const { kikScriptUrl } = settings;
  // The startup soon asks who the player is, so the messenger's script must be loaded first.
  if (!inMessenger() || !kikScriptUrl) return startFYN();
  callExternal((answered) => Core.include(kikScriptUrl, answered(startFYN), answered(startFYN)), startFYN);
}

/** Redirects the page to its proper address, and returns whether it does. The game then starts there. */
function redirectIfNeeded(production: boolean): boolean {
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

/** Loads third-party scripts for statistics, videos and ads. The game starts without waiting for them. */
function loadOutside(): void {
  if (!inMessenger()) GA.start();
  if (settings.videoAdsUrl) Core.include(settings.videoAdsUrl);
  if (settings.adTagsUrl) startAds();
}

/** Makes the browser use HTTPS for files whose addresses a server still returns without it. */
function secureRequests(): void {
  const policy = make('meta');
  policy.httpEquiv = 'Content-Security-Policy';
  policy.content = 'upgrade-insecure-requests';
  document.head.append(policy);
}

/** Shows a message on devices with the debug setting. */
function zelvDebug(message: string): void {
  getStaticVars(({ debug }) => {
    if (debug) showSysInfo(html`${message}`, guid());
  });
}
