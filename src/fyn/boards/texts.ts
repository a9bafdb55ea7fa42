import { addTexts } from '../../core/strings.ts';

/** Texts of the leaderboards, and of sharing. */
const texts = {
  labelLBSecret1: 'Secret board',
  labelLBHeirloom: 'Most heirlooms',
  labelLBTopFisher: 'Best fisher',
  labelLBAuctionOverall: 'All-time auctions {0}',
  labelLBAuctionWeekly: "This week's auctions {0}",
  labelLBBestGifter: 'Best gifts',
  labelLBMostGift: 'Most gifts',
  labelLBMostProfit: 'Best harvest',
  labelLBVeggie: 'Vegetables',
  labelLBTree: 'Orchards',
  labelLBAnimals: 'Animals',
  labelLBHelpful: 'Most helpful',
  labelLBWatering: 'Watering',
  labelLBDebugging: 'Chasing bugs',
  labelLBFeeding: 'Feeding',
  labelLBDonor: 'Donations',
  bodyChampionDuration: 'Champion for {0}',
  bodyFormerChampionDuration: 'Was champion for {0}',
  labelWeeks_1: '{0} week',
  labelWeeks_s: '{0} weeks',
  labelAllFarmers: 'All farmers',
  labelFriendsOnly: 'Friends',
  labelNoRank: 'n/a',
  labelMoveBoard: 'Move "{0}"',
  bodyEmptyBoard: 'Nobody is here yet.',
  titleShareFarmer: 'Share this farmer',
  titleShareAuction: 'Share this auction',
  titleShareForum: 'Share this thread',
  labelShareWith: 'Share with',
  bodySomethingAbout: 'Say something about it',
  buttonShare: 'Share',
  bodyShareSent: 'Shared!',
};

declare module '../../core/strings.ts' {
  interface Texts extends Readonly<typeof texts> {}
}
addTexts(texts);
