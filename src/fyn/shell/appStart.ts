import { now, onClockChange } from '../../core/clock.ts';
import { theCrons } from '../../core/cron.ts';
import { date, HOUR } from '../../core/dates.ts';
import { GC } from '../../core/gc.ts';
import { path } from '../../core/path.ts';
import { kp_wizard } from '../../kp/wizard/wizard.ts';
import { setContent } from '../../platform/dom.ts';
import { afterPictures } from '../../platform/images.ts';
import { syncWithOtherTabs } from '../../vod/cache.ts';
import { theFriends } from '../../vod/caches/people.ts';
import { thePresence } from '../../vod/caches/profiles.ts';
import { localStorage } from '../../vod/storage.ts';
import { shareMessages, Tuber } from '../../vod/tuber.ts';
import { forumMod } from '../../vod/user/forumMod.ts';
import { logout as signOut } from '../../vod/user/signIn.ts';
import { User } from '../../vod/user/user.ts';
import { theUser } from '../../vod/users.ts';
import { endBusy } from '../../widgets/busy.ts';
import { closeLayers, dismissTop, topLayer } from '../../widgets/layerStack.ts';
import { apiHooks } from '../api/fynAPI.ts';
import { CONFIG, grant } from '../config.ts';
import {
  checkBroadcast,
  FIRST_MODULES,
  greetPlayer,
  resumePayment,
  showCall,
  showSisterGame,
} from '../doors.ts';
import { fyn, type TheGame } from '../fyn.ts';
import { isProduction } from '../host.ts';
import { preloadAllModules, preloadModules } from '../lazyModules.ts';
import { theAccount } from '../models/account.ts';
import { theApiKeys } from '../models/apiKeys.ts';
import { theFeeds } from '../models/feeds.ts';
import { listenToOtherTabs } from '../models/otherTabs.ts';
import { SALES, theStoreSummary } from '../models/store.ts';
import { theWallet } from '../models/wallet.ts';
import { setPictureVariables } from '../pictures.ts';
import { getStaticVars } from '../ui/screen/deviceSettings.ts';
import { onError } from '../ui/screen/failures.ts';
import { isOccupied, whileThere } from '../ui/screen/opening.ts';
import { waitPanel } from '../ui/screen/screen.ts';
import { refetchAfterLostResponses } from '../ui/screen/trackChange.ts';
import { endLoading } from './loadingScreen.ts';
import { newFeeds, render } from './navigation/navigation.ts';
import { getUser, resetCurrentPlayer, setCurrentPlayer } from './player.ts';
import { stopRoutes } from './routes.ts';

const TUBE_DELAY = 5000;
const GREETING_DELAY = 1000;
/** Milliseconds after which the first screen has requested its pictures. */
const FIRST_SCREEN = 300;
const MODULES_DELAY = 2000;
const nothing = (): void => {};

/** Starts the game for the signed-in player: when the page loads, and after each later sign-in. */
export function start(game: TheGame): void {
  // The game does not read this value. Its own debug setting is `CONFIG.debug`.
  localStorage.setItem('debugMode', 0);
  setCurrentPlayer();
  fyn.api.onSignedOut = () => onError()(401);
  apiHooks.trace = (request) => CONFIG.debug && showCall(request);
  render();
  followDevice();
  getUser(() => reveal(game));
}

/** Shows the game. Runs again when the player retries after a failure. */
function reveal(game: TheGame): void {
  Tuber.isDue = !game.url.query.read;
  if (Tuber.isDue) theCrons.once('tube', () => game.startTube(), TUBE_DELAY);
  // A player who comes to watch a rewarded video is not greeted.
  if (game.url.query.rewardedVideo === undefined) theCrons.once('greeting', showNews, GREETING_DELAY);
  const { userId } = theUser;
  forumMod(
    User.instance,
    (isModerator) => {
      if (isModerator && theUser.userId === userId) grant({ wallet: 1, iab: 1, paypal: 1, mod: 1, fish: 1 });
    },
    nothing,
  );
  theFeeds.start(newFeeds);
  // Loads the modules that the first taps need.
  void preloadModules(FIRST_MODULES);
  theStoreSummary.preload([SALES]);
  theFriends.get(userId, (friends) => thePresence.get(friends, nothing), nothing);
  loadRemaining(game);
  theCrons.once('modules', () => void preloadAllModules().then(showTools).catch(console.warn), MODULES_DELAY);
  document.body.classList.toggle('winter', Boolean(CONFIG.winter));
  const screen = document.getElementById('FYN');
  if (screen) screen.style.visibility = 'visible';
  endLoading();
  getStaticVars((settings) => {
    // Only the player who has started the payment can complete it.
    if ((settings.pin || settings.wpin) && settings.asker === theUser.userId) resumePayment(settings);
  });
  const { referrer } = GC.native;
  const { promo } = theUser.get();
  if (referrer && !promo) {
    User.instance.put(path`/1/users/${userId}/promo`, referrer, nothing, nothing);
  }
}

/** Elements that exist while a screen, a response or a long list is loading. */
const AWAITED = '#wait, #fynLoader, .onTheWay';

/** Loads less urgent data once nothing is loading that the player waits for. */
function loadRemaining(game: TheGame): void {
  const bring = (): void => {
    if (document.querySelector(AWAITED)) return loadRemaining(game);
    const main = document.getElementById('main');
    // The landscape at the bottom of all screens except the farm.
    if (main) setPictureVariables(main, 'countryside');
    game.loadLater();
    theStoreSummary.preload();
  };
  theCrons.once('more', () => afterPictures(bring), FIRST_SCREEN);
}

/** Opens the developers' tools in the browser console, except in production. */
async function showTools(): Promise<void> {
  if (isProduction()) return;
  const { openConsole } = await import('./console/console.ts');
  openConsole();
}

/**
 * Shows the developers' news, if any, and then the greeting. A player who has followed the news to another screen is
 * not greeted.
 */
function showNews(): void {
  if (isOccupied()) return;
  checkBroadcast(greet, () => theCrons.once('greeting', whileThere(greet), GREETING_DELAY));
}

/**
 * Shows a single greeting: the starter offer, or else the sister game. During their first hour, new players see the
 * tutorial instead.
 */
function greet(): void {
  if (date(theUser.get().created).getTime() + HOUR > now()) return;
  void greetPlayer(CONFIG.carrier || CONFIG.me ? nothing : () => void showSisterGame());
}

/** Signs the player out, and opens the sign-in. */
export function logout(game: TheGame): void {
  theAccount.del(theUser.userId);
  theApiKeys.del(theUser.userId);
  leave();
  const screen = document.getElementById('FYN');
  // While nobody is signed in, the bars must not respond: there is no wallet to open.
  screen?.toggleAttribute('inert', true);
  signOut(User.instance, () => {
    screen?.toggleAttribute('inert', false);
    game.login(() => start(game));
  });
}

export function changePlayer(game: TheGame): void {
  leave();
  start(game);
}

/** Stops everything that belongs to the current player. */
function leave(): void {
  resetCurrentPlayer();
  endBusy();
  closeLayers();
  for (const job of ['tube', 'greeting', 'modules', 'feed', 'more']) theCrons.stop(job);
  stopRoutes();
  history.replaceState(history.state, '', '#');
  const main = document.getElementById('main');
  if (main) setContent(main, waitPanel());
}

let followsDevice = false;

function followDevice(): void {
  const { amazon, amazonPushRegId } = GC;
  if (amazon && amazonPushRegId) fyn.api.setAmazonPushRegId(amazonPushRegId, nothing, nothing);
  if (followsDevice) return;
  followsDevice = true;
  shareMessages();
  syncWithOtherTabs();
  // After a change of the device's clock, any response from the server corrects the time.
  onClockChange(() => User.instance.loggedIn() && theWallet.refresh());
  listenToOtherTabs();
  refetchAfterLostResponses();
  // Only the phone app sends this event.
  document.addEventListener('backbutton', onBackKeyDown);
}

/**
 * The phone's back button closes the topmost dialog, or else goes back. On the player's own farm and on the first page
 * of the sign-in, it exits the game.
 */
function onBackKeyDown(): void {
  const layer = topLayer();
  const signIn = layer && kp_wizard.of(layer);
  const isFirst = signIn ? signIn.stackSize() === 1 : !layer && location.hash === '#/';
  if (isFirst && GC.android) GC.native.exitApp?.();
  else if (!isFirst && !dismissTop()) history.back();
}
