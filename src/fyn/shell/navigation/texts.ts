/*
 * Registers the English names of screens, menu entries and buttons when the module is loaded, so
 * it must be imported before any of them is looked up. The soft hyphen in the leaderboard's name
 * lets it break on narrow buttons.
 */
import { addTexts } from '../../../core/strings.ts';

/** The names of the screens in the menus. */
const texts = {
  labelSomethingNew: 'Something new',
  labelMyFarm: 'My farm',
  labelMyZedo: 'Barn',
  labelFriends: 'Friends',
  labelStore: 'Store',
  labelMail: 'Mail',
  labelTeam: 'Team',
  labelWallet: 'Wallet',
  labelMenu: 'Menu',
  labelFeeds: 'News',
  labelCustomCloner: 'Custom items',
  labelTeamFinder: 'Find a team',
  labelOnlineNow: 'Online now',
  labelForum: 'Forums',
  labelLeaderBoard: 'Leader\u00adboards',
  labelHallOfFame: 'Hall of fame',
  labelAuctionHouse: 'Auction house',
  labelMyBlings: 'Trophies',
  labelManageSubscription: 'Subscription',
  titleDerby: 'Fishing derby',
  labelWorkshop: 'Workshop',
  labelCalendar: 'Calendar',
  labelPedia: 'All about items',
  labelMewheist: 'Mewheist',
  labelMewheistPromo: 'Mewheist news',
  labelMewheistMarathon: 'Marathon',
  titleTradingPost: 'Trading post',
  titleNewsLetter: 'Newsletter',
  labelSettings: 'Settings',
  labelLogout: 'Sign out',
  labelMyFriends: 'My friends',
  btnTeam: 'My team',
  titleAuction: 'Auction house',
  titleTrans: 'Money history',
  labelMhMarathon: 'Marathon',
};

/**
 * Merges the keys into the shared Texts interface, so adding an entry above also extends the type,
 * without a second list to maintain.
 */
declare module '../../../core/strings.ts' {
  interface Texts extends Readonly<typeof texts> {}
}
addTexts(texts);
