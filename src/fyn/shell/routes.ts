import { theUser } from '../../vod/users.ts';
import { closeLayers } from '../../widgets/layerStack.ts';
import {
  openAuctions,
  openForum,
  showBlings,
  showCalendar,
  showChats,
  showDerby,
  showFarm,
  showFish,
  showFriends,
  showHallOfFame,
  showLeaderboard,
  showMarathon,
  showNewsletter,
  showProfiles,
  showSettings,
  showSpin,
  showStore,
  showTeam,
  showTeamFinder,
  showTrade,
  showTransactions,
  showWorkshop,
  showZedo,
} from '../doors.ts';
import { fyn } from '../fyn.ts';
import { setCurrentMenuIcon } from './navigation/navigation.ts';
import { Router } from './router.ts';

const HOME = '#/';

const router = new Router()
  .map(HOME, () => showFarm(own()))
  .map('#/user/:userId', ({ userId }) => showFarm(userId))
  .map('#/user/:userId/:crd', ({ userId, crd }) => showFarm(userId, { crd }))
  .map('#/zedo', () => showZedo())
  .map('#/store', () => showStore())
  .map('#/blings', () => showBlings(own()))
  .map('#/blings/:userId', ({ userId }) => showBlings(userId))
  .map('#/trans', () => showTransactions())
  .map('#/friends', () => showFriends())
  .map('#/mail', () => showChats())
  .map('#/mail/:userId', ({ userId }) => showChats({ userId }))
  .map('#/team', () => showTeam())
  .map('#/teamfinder', () => showTeamFinder())
  .map('#/forum', () => openForum())
  .map('#/forum/sid/:sid', (thread) => openForum(thread))
  .map('#/forum/tid/:tid', (topic) => openForum(topic))
  .map('#/forum/tid/:tid/page/:page', (topic) => openForum(topic))
  .map('#/auctions', () => openAuctions())
  .map('#/auctions/:key/:val', ({ key, val }) => openAuctions(wanted(key, val)))
  .map('#/trade', () => showTrade())
  .map('#/derby', () => showDerby())
  .map('#/fish', () => showFish())
  .map('#/spin', () => showSpin())
  .map('#/workshop', () => showWorkshop())
  .map('#/calendar', () => showCalendar())
  .map('#/leaderboard', () => showLeaderboard())
  .map('#/leaderboard/:boardId', ({ boardId }) => showLeaderboard(boardId))
  .map('#/halloffame', () => showHallOfFame())
  .map('#/mhmarathon', () => showMarathon())
  .map('#/newsletter', () => showNewsletter())
  .map('#/profiles', () => showProfiles())
  .map('#/settings', () => showSettings())
  .map('#/logout', () => fyn.theGame?.onSignOut())
  // Notifications of the phone app link to this address.
  .map('#1', goHome);

/** Ids of the menu buttons, by address. */
const MARKS: Record<string, string> = {
  [HOME]: 'myfarm',
  '#/zedo': 'zedo',
  '#/store': 'store',
  '#/friends': 'friends',
  '#/mail': 'mail',
  '#/team': 'team',
};

/** Opens the screen of the current address, and follows its changes. */
export function startRoutes(): void {
  removeEventListener('hashchange', leave);
  // Runs before the router's listener, so that dialogs close before the new screen is built.
  addEventListener('hashchange', leave);
  // The player is already signed in, so the address of the sign-in is replaced by the screen behind it.
  const [screen, signIn] = location.hash.split('/login');
  if (signIn !== undefined) history.replaceState(null, '', screen === '#' ? HOME : screen);
  router.start(HOME);
  mark();
}

export function stopRoutes(): void {
  removeEventListener('hashchange', leave);
  router.stop();
}

function leave(): void {
  closeLayers();
  mark();
}

const mark = (): void => setCurrentMenuIcon(MARKS[location.hash]);

const own = (): string => theUser.get().userId ?? '';

/** Replaces the address, so that the way back does not lead here again. */
function goHome(): void {
  location.replace(HOME);
}

/** Converts a link into the auction house to its search options. */
function wanted(key: string, value: string): Parameters<typeof openAuctions>[0] {
  if (key === 'user') return { userId: value };
  if (key === 'item') return { itemId: value };
  if (key === 'list') return { listingId: value };
  if (key === 'text') return { search: decoded(value) };
  return {};
}

function decoded(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    return text;
  }
}
