import { addTexts } from '../../core/strings.ts';

/** Texts of the store. */
const texts = {
  // Offers.
  labelSales: 'Sales',
  labelCrops: 'Crops',
  labelTrees: 'Trees',
  labelLivestock: 'Animals',
  labelItems: 'Supplies',
  labelCustoms: 'Specials',
  labelNextSales: 'New sales in',
  labelJustForYou: 'Just for you',
  buttonOtherDeals: 'Other deals',
  labelItemInfo: 'All about it',
  storeRateLimit: 'At most {0} in {1}.',
  bodyCostsCoins: 'You need {0} for this.',
  labelAmountLeft: '{0} left',
  labelGetOne: 'Buy one',
  labelGetBundle: 'Buy {0}',
  labelPercentageOff: '{0}% off',
  bodyDealEnded: 'This deal is over.',
  bodyDealsEnding: 'New deals in {0}',
  bodyConfirmSwapDeals: 'See other deals for {0}?',
  bodyVCSellForXTimesMore: 'Its harvest sells for {0} times as much!',
  bodyCreditPurchaseConfirmQty: 'Buy {0} for {1}?',
  bodyNoAuctionUnlessVIP: 'Only VIP players can auction it afterwards.',
  bodyPurchaseSuccess: 'Bought: {1} ×{0}.',
};

declare module '../../core/strings.ts' {
  interface Texts extends Readonly<typeof texts> {}
}
addTexts(texts);
