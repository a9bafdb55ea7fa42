import { addTexts } from '../../core/strings.ts';

/** Texts of the startup. */
const texts = {
  errorBrowser: 'This browser cannot show the game. Please try another one.',
  msgReload: 'You have been away for a while. Do you want to load the game again?',
  msgEmailConfirmed: 'Thank you! Your email address is confirmed.',
  errorLink404: 'This link has been used before, or it is too old.',
  // Messages from other players and from the game.
  feedDidSomeWork: '{0} did some work here.',
  feedDidSomeWorkFarm: '{0} did some work on your farm.',
  feedLeftAComment: '{0} left a comment:',
  gotGiftFrom: '{0} has sent your team a gift!',
  bodyWootWoot: 'Woot woot!',
  bodyZedoUpdated: 'There is something new in your barn.',
  bodyPurchaseComplete: 'Thank you! Your purchase is complete.',
  msgCropCoinReward: 'You have earned {0}!',
  msgPayPalAdaptiveCharge: 'You have paid {0} for {1} credits on {2}.',
  titleMysteryLootDelivered: 'Your mystery box has arrived!',
  titlePlantingTrade: 'A friend offers you a trade.',
  titleSubscriptionReward: 'Your VIP rewards have arrived!',
  bodyDerbyAboutToStart: 'The fishing derby is about to start!',
  labelTakeMeThere: 'Take me there',
};

declare module '../../core/strings.ts' {
  interface Texts extends Readonly<typeof texts> {}
}
addTexts(texts);
