import { now, watchClock } from '../../core/clock.ts';
import { theCrons } from '../../core/cron.ts';
import { date, HOUR } from '../../core/dates.ts';
import { GC } from '../../core/gc.ts';
import { path } from '../../core/path.ts';
import { kp_wizard } from '../../kp/wizard/wizard.ts';
import { setContent } from '../../platform/dom.ts';
import { afterPictures } from '../../platform/images.ts';
import { followStorage } from '../../vod/cache.ts';
import { theFriends } from '../../vod/caches/people.ts';
import { thePresence } from '../../vod/caches/profiles.ts';
import { localStorage } from '../../vod/storage.ts';
import { shareMessages, Tuber } from '../../vod/tuber.ts';
import { forumMod } from '../../vod/user/forumMod.ts';
import { logout as signOut } from '../../vod/user/signIn.ts';
import { User } from '../../vod/user/user.ts';
import { theUser } from '../../vod/users.ts';
import { endBusy } from '../../widgets/busy.ts';
import { closeLayers, dismissTop, topLayer } from '../../widgets/onTop.ts';
import { calls } from '../api/fynAPI.ts';
import { CONFIG, grant } from '../config.ts';
import { loadAhead, loadRooms } from '../door.ts';
import {
  checkBroadcast,
  FIRST_ROOMS,
  greetPlayer,
  resumePayment,
  showCall,
  showSisterGame,
} from '../doors.ts';
import { fyn, type TheGame } from '../fyn.ts';
import { isProduction } from '../host.ts';
import { theAccount } from '../models/account.ts';
import { theApiKeys } from '../models/apiKeys.ts';
import { theFeeds } from '../models/feeds.ts';
import { followOtherTabs } from '../models/otherTabs.ts';
import { SALES, theStoreSummary } from '../models/store.ts';
import { theWallet } from '../models/wallet.ts';
import { dress } from '../pictures.ts';
import { followDeeds } from '../ui/screen/deeds.ts';
import { getStaticVars } from '../ui/screen/deviceSettings.ts';
import { onError } from '../ui/screen/failures.ts';
import { isOccupied, whileThere } from '../ui/screen/opening.ts';
import { waitPanel } from '../ui/screen/screen.ts';
import { endLoading } from './loadingScreen.ts';
import { newFeeds, render } from './navigation/navigation.ts';
import { getUser, letGoOfPlayer, takeUpPlayer } from './player.ts';
import { stopRoutes } from './routes.ts';

const TUBE_DELAY = 5000;
const GREETING_DELAY = 1000;
/** By then, the first screen has asked for its pictures. */
const FIRST_SCREEN = 300;
const ROOMS_DELAY = 2000;
const nothing = (): void => {};

/** Turns a signed-in page into the running game: after the start, and after each sign-in that follows a sign-out. */
export function start(game: TheGame): void {
  // For what looks at the page from outside: the game itself has a switch in its settings.
  localStorage.setItem('debugMode', 0);
  takeUpPlayer();
  fyn.api.onSignedOut = () => onError()(401);
  calls.trace = (attempt) => CONFIG.debug && showCall(attempt);
  render();
  followDevice();
  getUser(() => reveal(game));
}

/** Also called when the player has tried again after a failure. */
function reveal(game: TheGame): void {
  Tuber.isDue = !game.url.query.read;
  if (Tuber.isDue) theCrons.once('tube', () => game.startTube(), TUBE_DELAY);
  // Who comes for a film that pays is shown nothing else.
  if (game.url.query.rewardedVideo === undefined) theCrons.once('greeting', tellNews, GREETING_DELAY);
  const { userId } = theUser;
  forumMod(
    User.instance,
    (isModerator) => {
      if (isModerator && theUser.userId === userId) grant({ wallet: 1, iab: 1, paypal: 1, mod: 1, fish: 1 });
    },
    nothing,
  );
  theFeeds.start(newFeeds);
  // What the first taps wait for.
  void loadAhead(FIRST_ROOMS);
  theStoreSummary.preload([SALES]);
  theFriends.get(userId, (friends) => thePresence.get(friends, nothing), nothing);
  bringMore(game);
  theCrons.once('rooms', () => void loadRooms().then(showTools).catch(console.warn), ROOMS_DELAY);
  document.body.classList.toggle('winter', Boolean(CONFIG.winter));
  const screen = document.getElementById('FYN');
  if (screen) screen.style.visibility = 'visible';
  endLoading();
  getStaticVars((settings) => {
    // Another player of this device has nothing to do with it.
    if ((settings.pin || settings.wpin) && settings.asker === theUser.userId) resumePayment(settings);
  });
  const { referrer } = GC.native;
  const { promo } = theUser.get();
  if (referrer && !promo) {
    User.instance.put(path`/1/users/${userId}/promo`, referrer, nothing, nothing);
  }
}

/** Says that a screen, an answer or a long list is on its way. */
const AWAITED = '#wait, #fynLoader, .onTheWay';

/** What would take the connection and the processor from what the player waits for. */
function bringMore(game: TheGame): void {
  const bring = (): void => {
    if (document.querySelector(AWAITED)) return bringMore(game);
    const main = document.getElementById('main');
    // The land at the foot of all screens but the farm.
    if (main) dress(main, 'countryside');
    game.loadLater();
    theStoreSummary.preload();
  };
  theCrons.once('more', () => afterPictures(bring), FIRST_SCREEN);
}

/** The machines of those who work on the game show in the console what it knows. */
async function showTools(): Promise<void> {
  if (isProduction()) return;
  const { openConsole } = await import('./console/console.ts');
  openConsole();
}

/** Whoever closes the makers' news, and does not follow them to another screen, is greeted, too. */
function tellNews(): void {
  if (isOccupied()) return;
  checkBroadcast(greet, () => theCrons.once('greeting', whileThere(greet), GREETING_DELAY));
}

/**
 * One greeting is enough: the offer for the start, or the makers' other game where there is none. Who has only just come
 * is shown around instead.
 */
function greet(): void {
  if (date(theUser.get().created).getTime() + HOUR > now()) return;
  const tellOfSister = whileThere(() => void showSisterGame());
  void greetPlayer(CONFIG.carrier || CONFIG.me ? nothing : tellOfSister);
}

/** Signs the player out, and waits for the next one. */
export function logout(game: TheGame): void {
  theAccount.del(theUser.userId);
  theApiKeys.del(theUser.userId);
  leave();
  const screen = document.getElementById('FYN');
  // Its bars would open the wallet of nobody.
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

/** Ends what the player has been doing. */
function leave(): void {
  letGoOfPlayer();
  endBusy();
  closeLayers();
  for (const job of ['tube', 'greeting', 'rooms', 'feed', 'more']) theCrons.stop(job);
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
  followStorage();
  // Any answer tells the time.
  watchClock(() => User.instance.loggedIn() && theWallet.refresh());
  followOtherTabs();
  followDeeds();
  // Only the phone app raises it.
  document.addEventListener('backbutton', onBackKeyDown);
}

/**
 * The phone's back button closes what lies on top, or goes back. At home, and where the sign-in begins, it leaves the
 * game.
 */
function onBackKeyDown(): void {
  const layer = topLayer();
  const signIn = layer && kp_wizard.of(layer);
  const isFirst = signIn ? signIn.stackSize() === 1 : !layer && location.hash === '#/';
  if (isFirst && GC.android) GC.native.exitApp?.();
  else if (!isFirst && !dismissTop()) history.back();
}
