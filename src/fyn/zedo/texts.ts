import { addTexts } from '../../core/strings.ts';

/** What the barn, the pages about items, and the trophies say. */
const texts = {
  // The shelves.
  buttonSelect: 'Select',
  labelSellables: 'Can be sold',
  labelAuctionables: 'Can be auctioned',
  titleBatchItems: 'Choose several',
  bodyConfirmSellItems: 'Sell all of these?',

  // One stack.
  labelIsFoodItem: 'Animals like to eat this.',
  buttonMoveToTop: 'Move to top',
  buttonList: 'Auction',
  buttonUse: 'Use',
  buttonSell: 'Sell',
  labelSell: 'Sell',
  bodyConfirmGeneric: 'Are you sure?',
  bodyConfirmSellTrophyItem: 'Selling this counts for a trophy. Sell it now?',
  bodySellStack: 'You sold {0} {1} for {2}.',
  bodyUseItem: 'You used {0} {1}.',
  bodyUpdated: 'Saved.',
  titleLevelUp: 'Level up',
  bodyItemLvlUp: '{0} is now at level {1}!',
  msgCurrentEmoteLvl: 'This emote is at level {0}.',
  errorMaxLevelReached_emotes: 'This emote has reached its highest level, {0}.',
  titleCraft: 'Choose what to craft',
  confirmHeirloomCrafting: 'Craft an heirloom for {0}?',
  titleReGift: 'Choose what to exchange',
  confirmReGift: 'Exchange your {0} for another gift?',

  // Sold by mistake.
  titleRecallSoldItems: 'Buy back',
  bodyUndoSellLimitConfirm: 'You can buy back one thing at a time. Take this one?',
  bodyRecallSuccess: 'It is back in your barn.',
  bodyCannotUndoSell: 'This sale counted for a trophy, so it cannot be undone.',
  bodyNextRecallAllowedIn: 'You can buy back the next thing in {0}.',
  bodyWaitForNextRecall: 'You bought something back on {0}. Please wait for another {1}.',

  // The barn itself.
  labelSlots_1: '{0} place',
  labelSlots_s: '{0} places',
  labelPurchased: 'Yours',
  bodyConfirmUpgradeInventory: 'Make your barn bigger?',
  msgZedoUpgraded: 'Your barn has more room now!',
  bodyConfirmChangeZedoStyle: 'Give your barn this look?',
  bodyZedoStyleChanged: 'What a lovely barn!',

  // All about an item.
  titleProduces: 'Gives',
  titleRequirements: 'Needs',
  titleMaintenance: 'Care',
  titleOwners: 'Owners',
  labelComesFrom: 'Comes from',
  labelBlings: 'Trophies',
  labelEach: 'each',
  labelFreq_1: ', {0} time',
  labelFreq_s: ', {0} times',
  labelCycle_1: '{0} harvest',
  labelCycle_s: '{0} to {1} harvests',
  labelItemProduceSellPriceAbbr: '<img class="icon" src="{0}" alt=""> {1} {2}',
  labelItemListDaily: 'Daily spin',
  labelItemListSuper: 'Super spin',
  labelItemListWorkshop: 'Workshop',
  labelLBOverallShort: 'All farming',
  labelLBVeggieShort: 'Vegetables',
  labelLBTreeShort: 'Trees',
  labelLBAnimalsShort: 'Animals',
  labelHelping: 'For helping',
  labelTrickTreat: 'Trick or treat',
  reduceTimeInSec: 'Saves {0}.',
  bodyFoodTimeDescription: 'Time between meals: {0}%',
  bodyHormoneDescription: 'Adds {0} to the risk of bursting.',
  bodyHormoneDescriptionGain: 'Adds {0} to {1} kg.',
  bodyNoCustomOwners: 'Nobody has one yet.',
  labelItemNotAvailable: 'No {0} today',
  bodyItemNotAvailable: 'The store has no {0} right now. Look in the auction house!',
  bodyCopiedToClipboard: '{0} is copied. Paste it into a message!',
  labelAddToWishList: 'Add to wish list',
  msgAddedToWishList: '{0} is on your wish list.',

  // Trophies.
  labelWhoseBlings: 'Trophies of {0}',
  bodyFarmBlingInfo: 'Tap a trophy to show it on the farm.',
  labelNextReward: 'Next reward at level {0}',
  titleLevelReward: 'Rewards for your level',
  labelTrophyQuestTemplate1: 'Harvest {0} {1}',
  labelTrophyQuestTemplate2: 'Sell {0} {1}',
};

declare module '../../core/strings.ts' {
  interface Texts extends Readonly<typeof texts> {}
}
addTexts(texts);
