import { whenBack } from '../core/line.ts';
import { door, layerDoor, screenDoor } from './door.ts';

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
export const FIRST_ROOMS = [plotDialog, inputs, farm, barn, store, friends];

export const showPlot = layerDoor(plotDialog, 'showPlot');
/** Lets the player choose an item to put into a plot. */
export const pickInput = layerDoor(inputs, 'pickInput');

// Screens with a URL of their own.
export const showFarm = screenDoor(farm, 'showFarm');
export const showZedo = screenDoor(barn, 'showZedo');
export const showStore = screenDoor(store, 'showStore');
export const showFriends = screenDoor(friends, 'showFriends');
export const showBlings = screenDoor(() => import('./blings/blingView.ts'), 'showBlings');
export const showTransactions = screenDoor(() => import('./wallet/transactions.ts'), 'showTransactions');
export const showChats = screenDoor(() => import('./mail/chatsView.ts'), 'showChats');
export const showTeam = screenDoor(() => import('./teams/teamView.ts'), 'showTeam');
export const showTeamFinder = screenDoor(() => import('./teams/teamFinder.ts'), 'showTeamFinder');
export const openForum = screenDoor(() => import('./forum/forumView.ts'), 'openForum');
export const openAuctions = screenDoor(() => import('./market/auctionHouse.ts'), 'openAuctions');
export const showTrade = screenDoor(() => import('./market/tradeView.ts'), 'showTrade');
export const showDerby = screenDoor(() => import('./derby/derbyView.ts'), 'showDerby');
export const showFish = screenDoor(() => import('./fishing/fishView.ts'), 'showFish');
export const showSpin = screenDoor(() => import('./luck/spinView.ts'), 'showSpin');
export const showWorkshop = screenDoor(() => import('./luck/workshopView.ts'), 'showWorkshop');
export const showCalendar = screenDoor(() => import('./luck/calendarView.ts'), 'showCalendar');
/** The older stamp card, which no menu links to. */
export const showStamps = screenDoor(() => import('./luck/stamps.ts'), 'showStamps');
export const showLeaderboard = screenDoor(() => import('./boards/boardView.ts'), 'showLeaderboard');
export const showHallOfFame = screenDoor(() => import('./boards/hallOfFame.ts'), 'showHallOfFame');
export const showMarathon = screenDoor(() => import('./news/marathon.ts'), 'showMarathon');
export const showNewsletter = screenDoor(() => import('./news/newsletter.ts'), 'showNewsletter');
export const showProfiles = screenDoor(() => import('./profile/profileView.ts'), 'showProfiles');
export const showSettings = screenDoor(() => import('./settings/settingsView.ts'), 'showSettings');

// Dialogs on top of the screens.
export const pickTrophy = layerDoor(() => import('./blings/trophy.ts'), 'pickTrophy');
export const giveGift = layerDoor(() => import('./farm/gifts/giftShop.ts'), 'giveGift');
export const showGifts = layerDoor(() => import('./farm/gifts/giftList.ts'), 'showGifts');
export const buyPlot = layerDoor(() => import('./farm/plots/buildings/unlock.ts'), 'buyPlot');
export const swapPlots = layerDoor(() => import('./farm/swap/swapView.ts'), 'swapPlots');
export const showLootTable = layerDoor(() => import('./items/lootTable.ts'), 'showLootTable');
export const showSummary = layerDoor(() => import('./farm/summary/summary.ts'), 'showSummary');
export const showPastNames = layerDoor(() => import('./profile/cardNames.ts'), 'showPastNames');
export const showWallet = layerDoor(() => import('./wallet/walletView.ts'), 'showWallet');
/** For a player who was redirected while the next screen is still loading. */
export const showWalletAnyway = door(() => import('./wallet/walletView.ts'), 'showWallet');
export const subscribeInApp = door(() => import('./wallet/inApp.ts'), 'subscribeInApp');
export const resumePayment = door(() => import('./wallet/carrier.ts'), 'resumePayment');
const vip = () => import('./club/vipSubscription.ts');
/** Draws the ways to become a VIP player inside another module's element. */
export const drawVip = door(vip, 'drawVip');
/** Reads the data for `drawVipPack`, which then draws at once. */
export const readVipPack = door(vip, 'readVipPack', whenBack);
export const drawVipPack = door(vip, 'drawVipPack');
export const buyMembership = layerDoor(() => import('./club/packages.ts'), 'buyMembership');
export const rentPlots = layerDoor(() => import('./club/packages.ts'), 'rentPlots');
/** Sells the player an item that they lack, by its id or string key. */
export const buyFromStore = layerDoor(() => import('./store/buyDialog.ts'), 'buyFromStore');
/** Puts goods from the barn up for auction. */
export const createAuction = layerDoor(() => import('./market/createAuction.ts'), 'createAuction');
/**
 * Shows an auction on top of any screen. `more` gets the name of the item if the player wants to see similar auctions.
 */
export const showAuction = layerDoor(() => import('./market/auctionDetail.ts'), 'showAuction');
/** Shows the profile of a player, with everything that can be done there. */
export const showUserProfile = layerDoor(() => import('./profile/card.ts'), 'showUserProfile');
/** Shows a message from the mascot, or its welcome to a new player. */
export const speak = layerDoor(() => import('./luck/mascot.ts'), 'speak');
export const welcome = layerDoor(() => import('./luck/mascot.ts'), 'welcome');
/** Shows all ways to invite people who do not play yet. */
export const showInvites = layerDoor(() => import('./friends/invites/invites.ts'), 'showInvites');
/** Invites only people from the phone's address book. */
export const inviteContacts = layerDoor(() => import('./friends/invites/addressBook.ts'), 'inviteContacts');
/**
 * Shows the part of the barn that a farmer shares with friends: on top of the farm, or inside another module's element.
 */
export const showPublicBarn = layerDoor(() => import('./farm/publicBarn.ts'), 'showPublicBarn');
export const drawPublicBarn = door(() => import('./farm/publicBarn.ts'), 'drawPublicBarn');
/** Shows the photos of a player, starting with the given one. */
export const showAlbum = layerDoor(() => import('./profile/albumView.ts'), 'showAlbum');
export const showWishList = layerDoor(() => import('./market/wishList.ts'), 'showWishList');
/** Accept the id or the string key of an item. */
export const showItemInfo = layerDoor(() => import('./items/itemInfo.ts'), 'showItemInfo');
export const showItemNA = layerDoor(() => import('./items/itemInfo.ts'), 'showItemNA');
export const mewheistPersona = door(() => import('./blings/persona/persona.ts'), 'mewheistPersona');
export const viewTrophy = layerDoor(() => import('./blings/trophy.ts'), 'viewTrophy');
/** Shows the trophies that the player has almost won. */
export const showNearest = layerDoor(() => import('./blings/nearest.ts'), 'showNearest');
export const showAddFriend = layerDoor(() => import('./friends/friends.ts'), 'showAddFriend');
export const showRemoveFriend = layerDoor(() => import('./friends/friends.ts'), 'showRemoveFriend');
export const addFriend = door(() => import('./friends/friends.ts'), 'addFriend');
export const showBlock = layerDoor(() => import('./friends/friends.ts'), 'showBlock');
export const block = door(() => import('./friends/friends.ts'), 'block');
export const unblock = door(() => import('./friends/friends.ts'), 'unblock');
/** Asks for an email address that the player can confirm, and gives the reason. */
export const auditEmail = layerDoor(() => import('./settings/email.ts'), 'auditEmail');
export const showUserCustomsStore = layerDoor(() => import('./club/cloner.ts'), 'showUserCustomsStore');
export const showMonthlyMystery = layerDoor(() => import('./club/monthlyMystery.ts'), 'showMonthlyMystery');
/** Lets the player choose a friend or, if offered, all friends. */
export const pickFriend = layerDoor(() => import('./friends/picker.ts'), 'pickFriend');
export const showOnlineUsers = layerDoor(() => import('./profile/cardOnline.ts'), 'showOnlineUsers');
/** Opens the search for items. With a search text, it shows the results at once. */
export const showPedia = layerDoor(() => import('./items/pedia.ts'), 'showPedia');
export const showSwitchableAccounts = layerDoor(
  () => import('./settings/accounts.ts'),
  'showSwitchableAccounts',
);
export const showFeeds = layerDoor(() => import('./news/feedsPanel.ts'), 'showFeeds');
/** Shows the next step of the tutorial if one is due and no dialog is open. */
export const showTutorial = door(() => import('./tutorial/tutorial.ts'), 'showTutorial', whenBack);

/** Shows the profile of a team. On a leaderboard, it includes what each member has contributed. */
export const showTeamProfile = layerDoor(() => import('./teams/teamProfile.ts'), 'showTeamProfile');
/** Changes to the members of the player's team. */
export const inviteToTeam = door(() => import('./teams/manager.ts'), 'inviteToTeam');
export const uninviteFromTeam = door(() => import('./teams/manager.ts'), 'uninviteFromTeam');
export const kickFromTeam = door(() => import('./teams/manager.ts'), 'kickFromTeam');
export const promoteInTeam = door(() => import('./teams/manager.ts'), 'promoteInTeam');
export const leaveTeam = door(() => import('./teams/manager.ts'), 'leaveTeam');
export const disbandTeam = door(() => import('./teams/manager.ts'), 'disbandTeam');
/** Lists the items that the player has received. */
export const showRewards = door(() => import('./farm/gifts/rewards.ts'), 'showRewards');
/** Shares a farmer, an auction or a thread with friends. */
export const share = layerDoor(() => import('./boards/share.ts'), 'share');

/**
 * Shows announcements from the makers of the game. One callback runs after they are closed, the other if there are
 * none.
 */
export const checkBroadcast = door(() => import('./news/broadcast.ts'), 'checkBroadcast', whenBack);
export const showSisterGame = door(() => import('./news/sisterGame.ts'), 'showSisterGame', whenBack);
export const askName = door(() => import('./profile/askName.ts'), 'askName', whenBack);
/** Shows an offer to a player who has just started the game, if there is one. */
export const greetPlayer = door(() => import('./wallet/startupOffer.ts'), 'greetPlayer', whenBack);
export const showSuperGiftRewards = door(() => import('./farm/gifts/rewards.ts'), 'showSuperGiftRewards');
export const showLevelUp = door(() => import('./farm/levelUp.ts'), 'showLevelUp');

/** Marks an auction as changed. Screens that show it read it again. */
export const followListing = door(() => import('./models/auctions.ts'), 'followListing');
/** Opens a payment page in the tab where the player placed the order. */
export const takePage = door(() => import('./api/payment.ts'), 'takePage');

// Used at startup.
export const startAds = door(() => import('./ui/screen/ads.ts'), 'startAds', whenBack);
/** Plays a rewarded video for a player who has opened the game for that. */
export const offerVideo = door(() => import('./wallet/videos.ts'), 'offerVideo');
export const showLanding = door(() => import('./tutorial/landing.ts'), 'showLanding');
/** Marks a step of the tutorial as complete, after the player has done it without guidance. */
export const finishTutorialStep = door(
  () => import('./tutorial/tutorial.ts'),
  'finishTutorialStep',
  whenBack,
);
export const showSysInfo = door(() => import('./ui/dialogs/sysInfo.ts'), 'showSysInfo');
export const showCall = door(() => import('./ui/dialogs/sysInfo.ts'), 'showCall');
