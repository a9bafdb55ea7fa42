import { addTexts } from '../../core/strings.ts';

/** Texts of the startup. */
const texts = {
  errorBrowser: 'This browser cannot show the game. Please try another one.',
  msgLoading: 'Loading...',
  msgReload: 'You have been away for a while. Do you want to load the game again?',
  msgEmailConfirmed: 'Thank you! Your email address is confirmed.',
  errorLink404: 'This link has been used before, or it is too old.',
  // Messages from other players and from the game.
  feedDidSomeWork: '{0} did some work here.',
  feedDidSomeWorkFarm: '{0} did some work on your farm.',
  feedLeftAComment: '{0} left a comment:',
  gotGiftFrom: '{0} has sent your team a gift!',
  bodyFeedFriendFWBSubscription: '{0} has given you a membership of the farm club! Days: {1}',
  bodyFeedFriendPlotRental: '{0} has rented {2} for you! Days: {1}',
  bodyZedoUpdated: 'There is something new in your barn.',
  bodyPurchaseComplete: 'Thank you! Your purchase is complete.',
  msgCropCoinReward: 'You have earned {0}!',
  msgPaypalRedirect: 'We are taking you to PayPal...',
  msgPayPalAdaptiveCharge: 'You have paid {0} for {1} credits on {2}.',
  titleAuctionOutbid: 'Somebody has outbid you.',
  titleAuctionSold: 'Your item was sold!',
  titleAuctionWon: 'You have won an auction!',
  titleAuctionEnded: 'Your auction found no buyer. Everything is back in your barn.',
  titleMysteryLootDelivered: 'Your mystery box has arrived!',
  titlePlantingTrade: 'A friend offers you a trade.',
  titleSubscriptionReward: 'Your VIP rewards have arrived!',
  msgDerbyProgress: 'Players ready for the derby: {0} of {1}',
  bodyDerbyAboutToStart: 'The fishing derby is about to start!',
  labelTakeMeThere: 'Take me there',

  // The player's account.
  titleLogoutWarning: 'Sign out?',
  bodyLogoutWarning: 'Make sure that you know your password, so that you can come back.',

  // Screens that are not open to every player.
  bodyVipAuctionAccess: 'VIP players can use the auction house at any level.',
  warnAuctionLevel: 'The auction house opens at level {0}.',
};

declare module '../../core/strings.ts' {
  interface Texts extends Readonly<typeof texts> {}
}
addTexts(texts);
