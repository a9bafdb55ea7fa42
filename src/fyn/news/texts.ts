/*
 * Registers the texts of the news and the newsletter under their keys. This happens on import, so
 * other modules import the file for its effect alone. The type declaration makes the same keys
 * known to the compiler, and the numbers in braces are the places for arguments, counted from 0.
 */
import { addTexts } from '../../core/strings.ts';

/** What the news tell, and the newsletter. */
const texts = {
  bodyFeedTrickOrTreat: '{0} is out for sweets and would like {1}!',
  bodyFeedCockerelRub: '{0} asks for help: {1} wants to be stroked.',
  bodyFeedBreederHelp: '{0} looks for a partner for {1}.',
  bodyFeedNeedsGifts: '{0} has an empty basket: {1}.',
  bodyFeedNeedsHelp: '{0} could use some help with {1}.',
  bodyFeedPlantedInLand: '{0} has planted {1}.',
  bodyFeedPlantedInLandOf: '{0} has planted {1} on the farm of {2}.',
  bodyFeedHarvestFriend: '{0} has harvested {1} for you ({2}).',
  bodyFeedMovedLivestockToOwner: '{0} has brought {1} back to you.',
  bodyFeedAuctionOutbid: '{0} has outbid you on {1}.',
  bodyFeedClearFriendLand: '{0} has cleared a plot: {1}.',
  bodyFeedSoldFriendItem: '{0} has sold {1} for you, for {2}.',
  bodyFeedGiftedItemSelf: '{0} has put a gift in your basket!',
  bodyFeedGiftedItem: '{0} has a gift for {1}.',
  bodyFeedFriendLandUnlocked: '{0} has opened a new plot.',
  bodyFeedItemApplied: '{0} has used {1} on {2}.',
  bodyFeedFertilized: '{0} has fertilized {1}.',
  bodyAddedBreedableItem: '{0} has brought {1} together with your {2}.',
  bodyAddedBreedableItemFriend: '{0} has brought {1} to {2}, for {3}.',
  bodyRareItemFound: '{0} has found something rare: {1}!',
  bodyShareFarmerText: '{0} has a look at {1}: {2}',
  bodyShareFarmer: '{0} would like you to meet {1}.',
  bodyFeedAuction: 'An auction that may be for you.',
  bodyShareAuction: 'Have a look at this!',
  bodyShareForum: 'Have a look at this thread!',
  feedPromoMsg: 'Your prizes are in the barn!',
  bodyFeedHelperReward: '{0} has helped you, and there is a reward for it.',
  feedFriendAccepted: 'You and {0} are friends now!',
  feed_fishingDerbyInvite: 'A fishing derby is looking for players!',
  labelNoNotification: 'Nothing new yet. Friends bring news!',
  labelLatestNews: 'News',
  labelTopFisher: 'Best fishers',
  labelTopAuctions: 'Most traded',
  bodyNoNewsletter: 'There is no newsletter yet.',
};

/**
 * The interface takes its keys from the object, so a new text needs no second entry here. The
 * values have the type string, so this type doesn't tell the compiler how many arguments a text
 * needs.
 */
declare module '../../core/strings.ts' {
  interface Texts extends Readonly<typeof texts> {}
}
// The declaration above has no effect at run time. Without this call, the keys would still
// compile, but their texts would not be registered.
addTexts(texts);
