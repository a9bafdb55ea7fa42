/*
 * Keeps rarely needed requests callable, with paths built in three ways: written out in full,
 * below the shared auction base, or through unlock. Many results are typed unknown, so a caller
 * has to check the shape before reading a field. Requests that act on something use free or
 * bought, and reads use get or list.
 */
import { below, type Path, path } from '../../../core/path.ts';
import type { QueryValues } from '../../../core/url.ts';
import type { ActionReply, EmoteRecord, GamesId, ItemId, StoreOffer } from '../records.ts';
import { bought, free, get, list } from '../request.ts';
import type { BoardId, ScoreRow } from './boards.ts';
import type { PageOptions } from './farm.ts';
import type { ItemSource } from './plots.ts';
import type { Promotion } from './store.ts';

/**
 * A tag for paths under the auction base: with the id 'a7', auction`/${id}/bid` stands for
 * /fynapi/auction/a7/bid.
 */
const auction = below(path`/fynapi/auction`);
/**
 * Cuts off a fraction so that the path holds a whole number: 12.7 becomes 12. getItemUnlock uses
 * the result as it is, and itemUnlockDonate appends /donate to it.
 */
const unlock = (itemId: ItemId): Path => path`/fynapi/itemUnlock/${Math.trunc(itemId)}`;

/** Endpoints that still exist, but that no screen uses any more. The local services implement only some of them. */
export const older = {
  doSellAll: (userId: GamesId) => bought.get<unknown>(path`/fynapi/user/${userId}/inventory/silo/sellAll`),
  getItemUnlocks: () => get<unknown>(path`/fynapi/itemUnlock`),
  getItemUnlock: (itemId: ItemId) => get<unknown>(unlock(itemId)),
  itemUnlockDonate: (itemId: ItemId) => bought.get<unknown>(below(unlock(itemId))`/donate`),
  // Takes no player and yields one flat list, unlike getSanctuaryUpgradeItems in gifts, which
  // sorts the offers into three groups.
  getSanctuaryUpgradeItems_: () => list<StoreOffer>(path`/fynapi/sanctuary/upgradeItems`),
  getEmoteData_legacy: () => list<EmoteRecord>(path`/fynapi/1/emotes`),

  friends: () => get<unknown>(path`/fynapi/friends`),
  profiles: (userIds: readonly GamesId[]) => get<unknown>(path`/fynapi/profiles/${userIds}`),
  getProfiles: (userIds: readonly GamesId[]) => get<unknown>(path`/fynapi/profiles/${userIds}/display`),
  getPresence: (userIds: readonly GamesId[]) => get<unknown>(path`/fynapi/profiles/${userIds}/presence`),
  // This path starts at /1 rather than /fynapi, as do those of checkEmail and getWalletDictionary.
  lookupUserIdsFromZelvIds: (ids: readonly string[]) => get<unknown>(path`/1/userIds/${ids}`),
  checkEmail: (email: string) => get<unknown>(path`/1/emails/${email}`),

  getFYNFeeds: (userId: GamesId) => get<unknown>(path`/fynapi/user/${userId}/fynfeeds`),
  /**
   * `readers` selects who sees the entry: friends of the player who causes it, friends of the player it is about, or
   * both.
   */
  postFYNFeeds: (userId: GamesId, readers: { source: 0 | 1; target: 0 | 1 }, feed: object) =>
    free.post<unknown>(
      path`/fynapi/user/${userId}/fynfeeds?source=${readers.source}&target=${readers.target}`,
      feed,
    ),
  getIMSummary: (userId: GamesId) => get<unknown>(path`/fynapi/im/${userId}/summary`),
  getIMThreadInfo: (userId: GamesId) => get<unknown>(path`/fynapi/im/${userId}/threadInfo`),
  getIMThreadMsgs: (userId: GamesId, threadId: string) =>
    get<unknown>(path`/fynapi/im/${userId}/thread/${threadId}`),

  // The defaults apply to each field separately: { offset: 20 } asks for 10 rows from 20, and {}
  // for the first 10. The argument itself is required.
  getMyLeaders2: (boardId: BoardId, { offset = 0, size = 10 }: PageOptions) =>
    list<ScoreRow>(path`/gc/kp/1/gleaders/${boardId}`, { offset, size }),
  // Both numbers are truncated, so a limit of 25.9 is sent as 25.
  getLeaders: (boardId: number, limit: number) =>
    get<unknown>(path`/fynapi/leaderboard/${Math.trunc(boardId)}`, { limit: Math.trunc(limit) }),

  getAuctionListing: (ids: readonly (string | number)[]) => get<unknown>(auction`/${ids}`),
  getAuctionHistory: (id: string) => get<unknown>(auction`/${id}/bidHistory`),
  doAuctionBid: (id: string, bidAmount: number) => bought.post<unknown>(auction`/${id}/bid`, { bidAmount }),
  doAuctionCreate: (listing: object) => bought.post<unknown>(auction`/create`, listing),
  doAddToWatchList: (id: string) => free.post<unknown>(auction`/${id}/addToWatchList`),
  doRemoveFromWatchList: (id: string) => free.post<unknown>(auction`/${id}/removeFromWatchList`),
  doClearWatchList: () => free.post<unknown>(auction`/clearWatchList`),

  getWalletDictionary: (lang: string) => get<Record<string, string>>(path`/1/dictionaries/wallet/${lang}`),
  // A count of 0 becomes undefined, the same as leaving the argument out. Each value in the answer
  // can be one promotion or an array, so check with Array.isArray before looping.
  getPromosWithExclusives: (category: string, numExclusives?: number) =>
    get<Record<string, Promotion | Promotion[]>>(path`/fynapi/1/promo/category/${category}`, {
      numExclusives: numExclusives || undefined,
    }),

  pushMsgSettings: () => get<Record<string, unknown>>(path`/fynapi/settings/push`),
  // Writes to the path that pushMsgSettings reads.
  updatePushMsgSettings: (settings: object) => free.put<unknown>(path`/fynapi/settings/push`, settings),
  saveSession: (client: object) => free.put<unknown>(path`/fynapi/1/session/client`, client),
  // The rented item is the itemId argument, which goes into the path. The item argument is the
  // body and may carry an itemId of its own.
  rent: (userId: GamesId, itemId: ItemId, rentType: string, item: ItemSource) =>
    bought.post<ActionReply>(path`/fynapi/1/user/${userId}/plots/${rentType}/rent/${itemId}`, item),
  getFWBBuyItems: (userId: GamesId) => get<unknown>(path`/fynapi/fwb/${userId}`),
  // The options travel in the query, since this purchase is a GET without a body.
  doFWBBuy: (userId: GamesId, itemId: ItemId, options: QueryValues) =>
    bought.get<ActionReply>(path`/fynapi/fwb/${userId}/${itemId}`, options),
};
