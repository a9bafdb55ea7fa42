import { addTexts } from '../../core/strings.ts';

/** What the leaderboards say, and what players share. */
const texts = {
  labelLBSecret1: 'Secret board',
  labelLBHighestLevel: 'Highest level',
  labelLBHeirloom: 'Most heirlooms',
  labelLBGProfit: 'Team farming',
  labelLBGFish: 'Team fishing',
  labelLBTopFisher: 'Best fisher',
  labelLBAuctionOverall: 'Auctions of all time {0}',
  labelLBAuctionWeekly: 'Auctions of the week {0}',
  labelLBTopCatch: 'Heaviest catch',
  labelLBBestGifter: 'Best gifts',
  labelLBMostGift: 'Most gifts',
  labelLBMostProfit: 'Best harvest',
  labelLBVeggie: 'Vegetables',
  labelLBTree: 'Orchards',
  labelLBAnimals: 'Animals',
  labelLBChallenge: 'Heaviest cockerel',
  labelLBHelpful: 'Most helpful',
  labelLBWatering: 'Watering',
  labelLBDebugging: 'Chasing bugs',
  labelLBFeeding: 'Feeding',
  labelLBDonor: 'Donations',
  labelNoGuild: 'No team',
  labelAllFarmers: 'All farmers',
  labelFriendsOnly: 'Friends',
  labelWeight: '{0} kg',
  labelNoRank: 'n/a',
  labelMoveBoard: 'Move "{0}"',
  bodyEmptyBoard: 'Nobody is here yet.',
  titleShareFarmer: 'Share this farmer',
  titleShareAuction: 'Share this auction',
  titleShareForum: 'Share this thread',
  labelShareWith: 'Share with',
  labelAllFriends: 'All friends',
  bodySomethingAbout: 'Say something about it',
  buttonShare: 'Share',
  bodyShareSent: 'Shared!',
};

declare module '../../core/strings.ts' {
  interface Texts extends Readonly<typeof texts> {}
}
addTexts(texts);
