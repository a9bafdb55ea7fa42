import { addTexts } from '../../core/strings.ts';

/** Texts of the item details. */
const texts = {
  bodyForgotToType: 'Type what you are looking for.',
  pediaSearchResultsCount: 'Found for "{0}": {1}',
  titleLootsOf: 'Rewards of {0}',
  labelCopyTag: 'Copy its name for a message',
  labelSearchInAuction: 'Auctions',
  labelViewAll: 'Show all',
  titleProduces: 'Gives',
  titleRequirements: 'Needs',
  titleMaintenance: 'Care',
  titleOwners: 'Owners',
  labelComesFrom: 'Comes from',
  labelBlings: 'Trophies',
  labelFreq_1: ', {0} time',
  labelFreq_s: ', {0} times',
  labelHarvests_1: '{0} harvest',
  labelHarvests_s: '{0} harvests',
  labelCycle_1: '{0} harvest',
  labelCycle_s: '{0} to {1} harvests',
  labelTrophyQuestTemplate1: 'Harvest {1} ×{0}',
  labelTrophyQuestTemplate2: 'Sell {1} ×{0}',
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
  bodyFoodTimeDescription: 'Time between meals: {0}',
  bodyHormoneDescription: 'Adds {0} to the risk of bursting.',
  bodyHormoneDescriptionGain: 'Adds {0} to {1} kg.',
  bodyNoCustomOwners: 'Nobody has one yet.',
  labelItemNotAvailable: 'No {0} today',
  bodyItemNotAvailable: 'The store has no {0} right now. Look in the auction house!',
  bodyCopiedToClipboard: '{0} is copied. Paste it into a message!',
  labelAddToWishList: 'Add to wish list',
  msgAddedToWishList: '{0} is on your wish list.',
};

declare module '../../core/strings.ts' {
  interface Texts extends Readonly<typeof texts> {}
}
addTexts(texts);
