import { retryWhenOnline } from '../core/connection.ts';
import { lazyDialog, lazyOperation, lazyScreen } from './lazyModules.ts';

/**
 * Modules open each other only through these functions, which load them on demand. While the page is idle, all modules
 * are loaded in this order.
 */

const plotDialog = () => import('./farm/plots/dialog/plotDialog.ts');
const inputs = () => import('./farm/plots/pickers/inputs.ts');
const farm = () => import('./farm/farmView.ts');
const barn = () => import('./zedo/zedoView.ts');
const store = () => import('./store/storeView.ts');
const friends = () => import('./friends/friendView.ts');
/** The player may need these modules for the first taps, so they are loaded right after the first screen. */
export const FIRST_MODULES = [plotDialog, inputs, farm, barn, store, friends];

export const showPlot = lazyDialog(plotDialog, 'showPlot');
/** Lets the player choose an item to put into a plot. */
export const pickInput = lazyDialog(inputs, 'pickInput');

// Screens with a URL of their own.
export const showFarm = lazyScreen(farm, 'showFarm');
export const showZedo = lazyScreen(barn, 'showZedo');
export const showStore = lazyScreen(store, 'showStore');
export const showFriends = lazyScreen(friends, 'showFriends');
export const showBlings = lazyScreen(() => import('./blings/blingView.ts'), 'showBlings');
export const showTransactions = lazyScreen(() => import('./wallet/transactions.ts'), 'showTransactions');
export const showChats = lazyScreen(() => import('./mail/chatsView.ts'), 'showChats');
export const showTeam = lazyScreen(() => import('./teams/teamView.ts'), 'showTeam');
export const showTeamFinder = lazyScreen(() => import('./teams/teamFinder.ts'), 'showTeamFinder');
export const openForum = lazyScreen(() => import('./forum/forumView.ts'), 'openForum');
export const openAuctions = lazyScreen(() => import('./market/auctionHouse.ts'), 'openAuctions');
export const showTrade = lazyScreen(() => import('./market/tradeView.ts'), 'showTrade');
export const showDerby = lazyScreen(() => import('./derby/derbyView.ts'), 'showDerby');
export const showFish = lazyScreen(() => import('./fishing/fishView.ts'), 'showFish');
export const showSpin = lazyScreen(() => import('./luck/spinView.ts'), 'showSpin');
export const showWorkshop = lazyScreen(() => import('./luck/workshopView.ts'), 'showWorkshop');
export const showCalendar = lazyScreen(() => import('./luck/calendarView.ts'), 'showCalendar');
/** The older stamp card, which no menu links to. */
export const showStamps = lazyScreen(() => import('./luck/stamps.ts'), 'showStamps');
export const showLeaderboard = lazyScreen(() => import('./boards/boardView.ts'), 'showLeaderboard');
export const showHallOfFame = lazyScreen(() => import('./boards/hallOfFame.ts'), 'showHallOfFame');
export const showMarathon = lazyScreen(() => import('./news/marathon.ts'), 'showMarathon');
export const showNewsletter = lazyScreen(() => import('./news/newsletter.ts'), 'showNewsletter');
export const showProfiles = lazyScreen(() => import('./profile/profileView.ts'), 'showProfiles');
export const showSettings = lazyScreen(() => import('./settings/settingsView.ts'), 'showSettings');

// Dialogs on top of the screens.
export const pickTrophy = lazyDialog(() => import('./blings/trophy.ts'), 'pickTrophy');
export const giveGift = lazyDialog(() => import('./farm/gifts/giftShop.ts'), 'giveGift');
export const showGifts = lazyDialog(() => import('./farm/gifts/giftList.ts'), 'showGifts');
export const buyPlot = lazyDialog(() => import('./farm/plots/buildings/unlock.ts'), 'buyPlot');
export const swapPlots = lazyDialog(() => import('./farm/swap/swapView.ts'), 'swapPlots');
export const showLootTable = lazyDialog(() => import('./items/lootTable.ts'), 'showLootTable');
export const showSummary = lazyDialog(() => import('./farm/summary/summary.ts'), 'showSummary');
export const showPastNames = lazyDialog(() => import('./profile/pastNames.ts'), 'showPastNames');
export const showWallet = lazyDialog(() => import('./wallet/walletView.ts'), 'showWallet');
/** For a player who was redirected while the next screen is still loading. */
export const showWalletAnyway = lazyOperation(() => import('./wallet/walletView.ts'), 'showWallet');
export const subscribeInApp = lazyOperation(() => import('./wallet/inApp.ts'), 'subscribeInApp');
export const resumePayment = lazyOperation(() => import('./wallet/payByPhone.ts'), 'resumePayment');
const vip = () => import('./club/vipSubscription.ts');
/** Draws the ways to become a VIP player inside another module's element. */
export const drawVip = lazyOperation(vip, 'drawVip');
/** Reads the data for `drawVipPack`, which then draws at once. */
export const readVipPack = lazyOperation(vip, 'readVipPack', retryWhenOnline);
export const drawVipPack = lazyOperation(vip, 'drawVipPack');
export const buyMembership = lazyDialog(() => import('./club/packages.ts'), 'buyMembership');
export const rentPlots = lazyDialog(() => import('./club/packages.ts'), 'rentPlots');
/** Sells the player an item that they lack, by its id or string key. */
export const buyFromStore = lazyDialog(() => import('./store/buyDialog.ts'), 'buyFromStore');
/** Puts goods from the barn up for auction. */
export const createAuction = lazyDialog(() => import('./market/createAuction.ts'), 'createAuction');
/**
 * Shows an auction on top of any screen. `more` gets the name of the item if the player wants to see similar auctions.
 */
export const showAuction = lazyDialog(() => import('./market/auctionDetail.ts'), 'showAuction');
/** Shows the profile of a player, with everything that can be done there. */
export const showUserProfile = lazyDialog(() => import('./profile/card.ts'), 'showUserProfile');
/** Shows a message from the mascot, or its welcome to a new player. No screen does so yet. */
export const speak = lazyDialog(() => import('./luck/mascot.ts'), 'speak');
export const welcome = lazyDialog(() => import('./luck/mascot.ts'), 'welcome');
/** Shows all ways to invite people who do not play yet. */
export const showInvites = lazyDialog(() => import('./friends/invites/invites.ts'), 'showInvites');
/** Invites only people from the phone's address book. */
export const inviteContacts = lazyDialog(() => import('./friends/invites/addressBook.ts'), 'inviteContacts');
/**
 * Shows the part of the barn that a farmer shares with friends: on top of the farm, or inside another module's element.
 */
export const showPublicBarn = lazyDialog(() => import('./farm/publicBarn.ts'), 'showPublicBarn');
export const drawPublicBarn = lazyOperation(() => import('./farm/publicBarn.ts'), 'drawPublicBarn');
/** Shows the photos of a player, starting with the given one. */
export const showAlbum = lazyDialog(() => import('./profile/albumView.ts'), 'showAlbum');
export const showWishList = lazyDialog(() => import('./market/wishList.ts'), 'showWishList');
/** Accept the id or the string key of an item. */
export const showItemInfo = lazyDialog(() => import('./items/itemInfo.ts'), 'showItemInfo');
export const showItemNA = lazyDialog(() => import('./items/itemInfo.ts'), 'showItemNA');
export const mewheistPersona = lazyOperation(() => import('./blings/persona/persona.ts'), 'mewheistPersona');
export const viewTrophy = lazyDialog(() => import('./blings/trophy.ts'), 'viewTrophy');
/** Shows the trophies that the player has almost won. */
export const showNearest = lazyDialog(() => import('./blings/nearest.ts'), 'showNearest');
export const showAddFriend = lazyDialog(() => import('./friends/friends.ts'), 'showAddFriend');
export const showRemoveFriend = lazyDialog(() => import('./friends/friends.ts'), 'showRemoveFriend');
export const addFriend = lazyOperation(() => import('./friends/friends.ts'), 'addFriend');
export const showBlock = lazyDialog(() => import('./friends/friends.ts'), 'showBlock');
export const block = lazyOperation(() => import('./friends/friends.ts'), 'block');
export const unblock = lazyOperation(() => import('./friends/friends.ts'), 'unblock');
/** Asks for an email address that the player can confirm, and gives the reason. */
export const auditEmail = lazyDialog(() => import('./settings/email.ts'), 'auditEmail');
export const showUserCustomsStore = lazyDialog(() => import('./club/customItems.ts'), 'showUserCustomsStore');
/** Offers a box of surprises every month. No screen does so yet. */
export const showMonthlyMystery = lazyDialog(() => import('./club/monthlyMystery.ts'), 'showMonthlyMystery');
/** Lets the player choose a friend or, if offered, all friends. */
export const pickFriend = lazyDialog(() => import('./friends/picker.ts'), 'pickFriend');
export const showOnlineUsers = lazyDialog(() => import('./profile/onlineUsers.ts'), 'showOnlineUsers');
/** Opens the search for items. With a search text, it shows the results at once. */
export const showPedia = lazyDialog(() => import('./items/pedia.ts'), 'showPedia');
export const showSwitchableAccounts = lazyDialog(
  () => import('./settings/switchAccount.ts'),
  'showSwitchableAccounts',
);
export const showFeeds = lazyDialog(() => import('./news/feedsPanel.ts'), 'showFeeds');
/** Shows the next step of the tutorial if one is due and no dialog is open. */
export const showTutorial = lazyOperation(
  () => import('./tutorial/tutorial.ts'),
  'showTutorial',
  retryWhenOnline,
);

/** Shows the profile of a team. On a leaderboard, it includes what each member has contributed. */
export const showTeamProfile = lazyDialog(() => import('./teams/teamProfile.ts'), 'showTeamProfile');
/** Changes to the members of the player's team. */
export const inviteToTeam = lazyOperation(() => import('./teams/teamActions.ts'), 'inviteToTeam');
export const uninviteFromTeam = lazyOperation(() => import('./teams/teamActions.ts'), 'uninviteFromTeam');
export const kickFromTeam = lazyOperation(() => import('./teams/teamActions.ts'), 'kickFromTeam');
export const promoteInTeam = lazyOperation(() => import('./teams/teamActions.ts'), 'promoteInTeam');
export const leaveTeam = lazyOperation(() => import('./teams/teamActions.ts'), 'leaveTeam');
export const disbandTeam = lazyOperation(() => import('./teams/teamActions.ts'), 'disbandTeam');
/** Lists the items that the player has received. */
export const showRewards = lazyOperation(() => import('./farm/gifts/rewards.ts'), 'showRewards');
/** Shares a farmer, an auction or a thread with friends. */
export const share = lazyDialog(() => import('./boards/share.ts'), 'share');

/**
 * Shows announcements from the makers of the game. One callback runs after they are closed, the other if there are
 * none.
 */
export const checkBroadcast = lazyOperation(
  () => import('./news/broadcast.ts'),
  'checkBroadcast',
  retryWhenOnline,
);
export const showSisterGame = lazyOperation(
  () => import('./news/sisterGame.ts'),
  'showSisterGame',
  retryWhenOnline,
);
export const askName = lazyOperation(() => import('./profile/askName.ts'), 'askName', retryWhenOnline);
/** Shows an offer to a player who has just started the game, if there is one. */
export const greetPlayer = lazyOperation(
  () => import('./wallet/startupOffer.ts'),
  'greetPlayer',
  retryWhenOnline,
);
export const showSuperGiftRewards = lazyOperation(
  () => import('./farm/gifts/rewards.ts'),
  'showSuperGiftRewards',
);
export const showLevelUp = lazyOperation(() => import('./farm/levelUp.ts'), 'showLevelUp');
export const showInterstitial = lazyOperation(
  () => import('./farm/interstitial.ts'),
  'showInterstitial',
  retryWhenOnline,
);
export const showSeason = lazyOperation(() => import('./farm/seasons.ts'), 'showSeason', retryWhenOnline);

/** Marks an auction as changed. Screens that show it read it again. */
export const followListing = lazyOperation(() => import('./models/auctions.ts'), 'followListing');
/** Opens a payment page in the tab where the player placed the order. */
export const openPaymentPage = lazyOperation(() => import('./api/payment.ts'), 'openPaymentPage');

// Used at startup.
/** Reads the version of the phone app, and offers its update. */
export const checkAppVersion = lazyOperation(
  () => import('./shell/appUpdate.ts'),
  'checkVersion',
  retryWhenOnline,
);
export const startAds = lazyOperation(() => import('./ui/screen/ads.ts'), 'startAds', retryWhenOnline);
/** Plays a rewarded video for a player who has opened the game for that. */
export const offerVideo = lazyOperation(() => import('./wallet/videos.ts'), 'offerVideo');
export const showLanding = lazyOperation(() => import('./tutorial/landing.ts'), 'showLanding');
/** Marks a step of the tutorial as complete, after the player has done it without guidance. */
export const finishTutorialStep = lazyOperation(
  () => import('./tutorial/tutorial.ts'),
  'finishTutorialStep',
  retryWhenOnline,
);
export const showSysInfo = lazyOperation(() => import('./ui/dialogs/sysInfo.ts'), 'showSysInfo');
export const showCall = lazyOperation(() => import('./ui/dialogs/sysInfo.ts'), 'showCall');
