/*
 * Registers the English texts of the barn under the keys by which the other modules look them up.
 * Numbers in braces are positions of the arguments, not an order of appearance: bodySellStack gets
 * quantity, name and price, so 3 apples read "Sold: Apples ×3, for …". Importing the module is
 * enough to register the texts, and that has to happen before one of them is shown.
 */
import { addTexts } from '../../core/strings.ts';

/** Texts of the barn. */
const texts = {
  // The shelves.
  labelShow: 'Show',
  btnRecall: 'Buy back',
  labelMoreRoom: 'More room, and a new look',
  labelVacant: 'Your barn is empty. Harvest something!',
  buttonSelect: 'Select',
  labelSellables: 'For sale',
  labelAuctionables: 'For auction',
  titleBatchItems: 'Choose several',
  bodyConfirmSellItems: 'Sell all of these?',

  // One stack.
  storeStacks: 'Most that fit in one place:',
  storeStacksUnlimited: 'Any number fits in one place.',
  storeAuctionable: 'Can be auctioned.',
  storeAuctionableVipOnly: 'VIP players can auction this.',
  storeNotAuctionable: 'Cannot be auctioned.',
  labelWishedFor: 'Friends who would like this',
  bodyCannotSell: 'Nobody buys this.',
  labelIsFoodItem: 'Animals like to eat this.',
  buttonMoveToTop: 'Move to top',
  buttonSell: 'Sell',
  labelSell: 'Sell',
  bodyConfirmSellTrophyItem: 'Selling this counts toward a trophy. Sell it now?',
  bodySellStack: 'Sold: {1} ×{0}, for {2}.',
  bodyUseItem: 'Used: {1} ×{0}.',
  bodyItemLvlUp: '{0} is now at level {1}!',
  msgCurrentEmoteLvl: 'This emote is at level {0}.',
  errorMaxLevelReached_emotes: 'This emote has reached its highest level, {0}.',
  titleCraft: 'Choose what to craft',
  confirmHeirloomCrafting: 'Craft an heirloom for {0}?',
  titleReGift: 'Choose what to exchange',
  confirmReGift: 'Exchange your {0} for another gift?',

  // Buying back items that were sold by mistake.
  labelNothingSold: 'You have not sold anything lately.',
  titleRecallSoldItems: 'Buy back',
  bodyUndoSellLimitConfirm: 'After that, you have to wait a while before you can buy back anything else.',
  bodyRecallSuccess: 'It is back in your barn.',
  bodyCannotUndoSell: 'This sale counted toward a trophy, so it cannot be undone.',
  bodyNextRecallAllowedIn: 'You can buy back the next thing in {0}.',
  bodyWaitForNextRecall: 'You bought something back on {0}. Please wait another {1}.',

  // The barn itself.
  titleMoreRoom: 'More room',
  titleNewLook: 'A new look',
  bodyBarnIsLargest: 'Your barn is as large as can be.',
  labelPurchased: 'Yours',
  bodyConfirmUpgradeInventory: 'Make your barn bigger?',
  msgZedoUpgraded: 'Your barn has more room now!',
  bodyConfirmChangeZedoStyle: 'Give your barn this look?',
  bodyZedoStyleChanged: 'What a lovely barn!',
};

/**
 * Merges the keys into the interface of the strings module. A new entry in the object above is
 * thereby known to the type checker, without a second list to maintain.
 */
declare module '../../core/strings.ts' {
  interface Texts extends Readonly<typeof texts> {}
}
// Runs once, on import. The barn's view imports this module for that effect alone, so that import
// must stay although it names nothing.
addTexts(texts);
