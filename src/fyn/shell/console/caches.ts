/** The caches of the game, for the browser console. */
export { theAccount } from '../../models/account.ts';
export { theApiKeys } from '../../models/apiKeys.ts';
export { theListings, theWatchList, theZelvId } from '../../models/auctions.ts';
export { theBetaAccess } from '../../models/betaAccess.ts';
export { theBlocks } from '../../models/blocks.ts';
export { theEmotes } from '../../models/emotes.ts';
export { theFarmerProfile, theFarmStatus } from '../../models/farmers.ts';
export { theFeeds } from '../../models/feeds.ts';
export { theFish, theFishingRules } from '../../models/fishing.ts';
export { theGuildNames, theGuilds } from '../../models/guilds.ts';
export { theInventory } from '../../models/inventory.ts';
export { theItem, theItemByType } from '../../models/items.ts';
export { theLevels } from '../../models/levels.ts';
export { theLootTable } from '../../models/loot.ts';
export { theNewsletter } from '../../models/newsletter.ts';
export { thePandemic } from '../../models/pandemic.ts';
export { thePricePoint, thePrices, thePromos } from '../../models/prices.ts';
export { theRecentEmote, theRecentPurchase } from '../../models/recent.ts';
export { theChampions, theFriendScore, theLeaderboard, theScores } from '../../models/scores.ts';
export {
  theCharity,
  theComments,
  theConsumable,
  theFarmHelpers,
  theFavoriteFarmers,
  theMarathon,
  thePerks,
  theSpins,
  theTeamProfile,
  theTrades,
  theUserQuests,
  theWishList,
} from '../../models/social.ts';
export { theStoreSummary } from '../../models/store.ts';
export { theSuperGift } from '../../models/superGifts.ts';
export {
  theCompletedTrophies,
  theTrophy,
  theTrophyCategories,
  theTrophyCategory,
  theTrophyProgress,
} from '../../models/trophies.ts';
export { theWallet } from '../../models/wallet.ts';
