import { whenBack } from '../core/line.ts';
import { door, layerDoor, screenDoor } from './door.ts';

/** The one place where a room opens another. When the page is idle, all are loaded in this order. */

const plotDialog = () => import('./farm/plots/dialog/plotDialog.ts');
const inputs = () => import('./farm/plots/pickers/inputs.ts');
const farm = () => import('./farm/farmView.ts');
const barn = () => import('./zedo/zedoView.ts');
const store = () => import('./store/storeView.ts');
const friends = () => import('./friends/friendView.ts');
/** The first taps may need them: they come right after the first screen. */
export const FIRST_ROOMS = [plotDialog, inputs, farm, barn, store, friends];

export const showPlot = layerDoor(plotDialog, 'showPlot');
/** Lets the player choose what a plot is given. */
export const pickInput = layerDoor(inputs, 'pickInput');

// Screens, by the parts of the game's address.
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
/** The older card, which no menu leads to. */
export const showStamps = screenDoor(() => import('./luck/stamps.ts'), 'showStamps');
export const showLeaderboard = screenDoor(() => import('./boards/boardView.ts'), 'showLeaderboard');
export const showHallOfFame = screenDoor(() => import('./boards/hallOfFame.ts'), 'showHallOfFame');
export const showMarathon = screenDoor(() => import('./news/marathon.ts'), 'showMarathon');
export const showNewsletter = screenDoor(() => import('./news/newsletter.ts'), 'showNewsletter');
export const showProfiles = screenDoor(() => import('./profile/profileView.ts'), 'showProfiles');
export const showSettings = screenDoor(() => import('./settings/settingsView.ts'), 'showSettings');

// What lies over them.
export const pickTrophy = layerDoor(() => import('./blings/trophy.ts'), 'pickTrophy');
export const giveGift = layerDoor(() => import('./farm/gifts/giftShop.ts'), 'giveGift');
export const showGifts = layerDoor(() => import('./farm/gifts/giftList.ts'), 'showGifts');
export const buyPlot = layerDoor(() => import('./farm/plots/buildings/unlock.ts'), 'buyPlot');
export const swapPlots = layerDoor(() => import('./farm/swap/swapView.ts'), 'swapPlots');
export const showLootTable = layerDoor(() => import('./items/lootTable.ts'), 'showLootTable');
export const showSummary = layerDoor(() => import('./farm/summary/summary.ts'), 'showSummary');
export const showPastNames = layerDoor(() => import('./profile/cardNames.ts'), 'showPastNames');
export const showWallet = layerDoor(() => import('./wallet/walletView.ts'), 'showWallet');
/** For a player who has been sent on, and whose next screen is still on its way. */
export const showWalletAnyway = door(() => import('./wallet/walletView.ts'), 'showWallet');
export const subscribeInApp = door(() => import('./wallet/inApp.ts'), 'subscribeInApp');
export const resumePayment = door(() => import('./wallet/carrier.ts'), 'resumePayment');
const vip = () => import('./club/vipSubscription.ts');
/** Ways to become VIP, inside a place of another room. */
export const drawVip = door(vip, 'drawVip');
/** Where this has been read, its drawing is there at once. */
export const readVipPack = door(vip, 'readVipPack', whenBack);
export const drawVipPack = door(vip, 'drawVipPack');
export const buyMembership = layerDoor(() => import('./club/packages.ts'), 'buyMembership');
export const rentPlots = layerDoor(() => import('./club/packages.ts'), 'rentPlots');
/** Buys an item that the player lacks, by its string key. */
export const buyFromStore = layerDoor(() => import('./store/buyDialog.ts'), 'buyFromStore');
/** Puts goods from the barn up for auction. */
export const createAuction = layerDoor(() => import('./market/createAuction.ts'), 'createAuction');
/** One auction, wherever the player is. Who wants more of the same gets its name. */
export const showAuction = layerDoor(() => import('./market/auctionDetail.ts'), 'showAuction');
/** The card of a player: who they are, and what can be done with them. */
export const showUserProfile = layerDoor(() => import('./profile/card.ts'), 'showUserProfile');
/** The mascot speaks to the player, or welcomes a new one. */
export const speak = layerDoor(() => import('./luck/mascot.ts'), 'speak');
export const welcome = layerDoor(() => import('./luck/mascot.ts'), 'welcome');
/** Ways to bring people into the game who do not play yet. */
export const showInvites = layerDoor(() => import('./friends/invites/invites.ts'), 'showInvites');
/** The same for the people in the phone's address book alone. */
export const inviteContacts = layerDoor(() => import('./friends/invites/addressBook.ts'), 'inviteContacts');
/** What a farmer shows their friends of the barn: over the farm, or inside a place of another room. */
export const showPublicBarn = layerDoor(() => import('./farm/publicBarn.ts'), 'showPublicBarn');
export const drawPublicBarn = door(() => import('./farm/publicBarn.ts'), 'drawPublicBarn');
/** The photos of a player, from one of them on. */
export const showAlbum = layerDoor(() => import('./profile/albumView.ts'), 'showAlbum');
export const showWishList = layerDoor(() => import('./market/wishList.ts'), 'showWishList');
/** By an item's id, or by its string key. */
export const showItemInfo = layerDoor(() => import('./items/itemInfo.ts'), 'showItemInfo');
export const showItemNA = layerDoor(() => import('./items/itemInfo.ts'), 'showItemNA');
export const mewheistPersona = door(() => import('./blings/persona/persona.ts'), 'mewheistPersona');
export const viewTrophy = layerDoor(() => import('./blings/trophy.ts'), 'viewTrophy');
/** The trophies that the player is about to win. */
export const showNearest = layerDoor(() => import('./blings/nearest.ts'), 'showNearest');
export const showAddFriend = layerDoor(() => import('./friends/friends.ts'), 'showAddFriend');
export const showRemoveFriend = layerDoor(() => import('./friends/friends.ts'), 'showRemoveFriend');
export const addFriend = door(() => import('./friends/friends.ts'), 'addFriend');
export const showBlock = layerDoor(() => import('./friends/friends.ts'), 'showBlock');
export const block = door(() => import('./friends/friends.ts'), 'block');
export const unblock = door(() => import('./friends/friends.ts'), 'unblock');
/** Asks for an address that the player can confirm, for a reason. */
export const auditEmail = layerDoor(() => import('./settings/email.ts'), 'auditEmail');
export const showUserCustomsStore = layerDoor(() => import('./club/cloner.ts'), 'showUserCustomsStore');
export const showMonthlyMystery = layerDoor(() => import('./club/monthlyMystery.ts'), 'showMonthlyMystery');
/** Lets the player choose a friend or, where that is offered, all of them. */
export const pickFriend = layerDoor(() => import('./friends/picker.ts'), 'pickFriend');
export const showOnlineUsers = layerDoor(() => import('./profile/cardOnline.ts'), 'showOnlineUsers');
/** Looks items up, at once where a word is given. */
export const showPedia = layerDoor(() => import('./items/pedia.ts'), 'showPedia');
export const showSwitchableAccounts = layerDoor(
  () => import('./settings/accounts.ts'),
  'showSwitchableAccounts',
);
export const showFeeds = layerDoor(() => import('./news/feedsPanel.ts'), 'showFeeds');
/** Shows the next step of a tutorial, when one is due and nothing lies over the game. */
export const showTutorial = door(() => import('./tutorial/tutorial.ts'), 'showTutorial', whenBack);

/** Tells about a team, and as a board has it: with what each member has added. */
export const showTeamProfile = layerDoor(() => import('./teams/teamProfile.ts'), 'showTeamProfile');
/** What the lead of a team does with others. */
export const inviteToTeam = door(() => import('./teams/manager.ts'), 'inviteToTeam');
export const uninviteFromTeam = door(() => import('./teams/manager.ts'), 'uninviteFromTeam');
export const kickFromTeam = door(() => import('./teams/manager.ts'), 'kickFromTeam');
export const promoteInTeam = door(() => import('./teams/manager.ts'), 'promoteInTeam');
export const leaveTeam = door(() => import('./teams/manager.ts'), 'leaveTeam');
export const disbandTeam = door(() => import('./teams/manager.ts'), 'disbandTeam');
/** Lists what the player has received. */
export const showRewards = door(() => import('./farm/gifts/rewards.ts'), 'showRewards');
/** Shares a farmer, an auction or a thread with friends. */
export const share = layerDoor(() => import('./boards/share.ts'), 'share');

/** Tells what the makers have to say, or calls back. */
export const checkBroadcast = door(() => import('./news/broadcast.ts'), 'checkBroadcast', whenBack);
export const showSisterGame = door(() => import('./news/sisterGame.ts'), 'showSisterGame', whenBack);
export const askName = door(() => import('./profile/askName.ts'), 'askName', whenBack);
/** What the game has to say to a player who has just come: such as offers. */
export const greetPlayer = door(() => import('./wallet/startupOffer.ts'), 'greetPlayer', whenBack);
export const showSuperGiftRewards = door(() => import('./farm/gifts/rewards.ts'), 'showSuperGiftRewards');
export const showLevelUp = door(() => import('./farm/levelUp.ts'), 'showLevelUp');

/** An auction has changed: whoever looks at it sees it anew. */
export const followListing = door(() => import('./models/auctions.ts'), 'followListing');
/** Opens the page to pay at, where the player has ordered. */
export const takePage = door(() => import('./api/payment.ts'), 'takePage');

// At the start.
export const startAds = door(() => import('./ui/screen/ads.ts'), 'startAds', whenBack);
/** Plays a film that pays, for who came to the game for it. */
export const offerVideo = door(() => import('./wallet/videos.ts'), 'offerVideo');
export const showLanding = door(() => import('./tutorial/landing.ts'), 'showLanding');
/** The player has done a step of the tutorial without being led. */
export const finishTutorialStep = door(
  () => import('./tutorial/tutorial.ts'),
  'finishTutorialStep',
  whenBack,
);
export const showSysInfo = door(() => import('./ui/dialogs/sysInfo.ts'), 'showSysInfo');
export const showCall = door(() => import('./ui/dialogs/sysInfo.ts'), 'showCall');
