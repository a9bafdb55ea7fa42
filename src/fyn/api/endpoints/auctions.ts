import { below, path } from '../../../core/path.ts';
import type { ActionReply, GamesId, ListingRecord, Milliseconds } from '../records.ts';
import { bought, free, get, list, withDefaults } from '../request.ts';
import type { PageOptions } from './farm.ts';

/** Filters for a search at the auction house. */
export interface AuctionSearch {
  offset: number;
  limit: number;
  /** All auctions, those that the player watches, or their own. */
  filter: 'all' | 'watchlist' | 'user';
  sortBy: 'endingAt' | 'numBids' | 'bidAmount';
  sortDir: 'asc' | 'desc';
  state: 'active' | 'all' | 'expired';
  /** Currency: barn bucks or credits. */
  type: 'all' | 'bbs' | 'vc';
  /** The id of a player, an item or an auction, or any words. */
  search?: string;
}

export interface BidRecord {
  gamesId: GamesId;
  bidAmount: number;
  createdAt: Milliseconds | string;
}

/** A standard auction takes bids in barn bucks, a premium one in credits. */
export interface NewListing {
  quantity: number;
  listingType: 'standard' | 'premium';
  /** `null` if the field is empty. */
  startAmount: number | null;
}

const house = below(path`/fynapi/1/auction`);

export const auctions = {
  searchListings: ({ search, ...wanted }: AuctionSearch) => {
    const { offset, limit, filter, sortBy, sortDir, state, type } = wanted;
    const place = house`/listings?offset=${offset}&limit=${limit}&filter=${filter}&sortBy=${sortBy}`;
    const all = below(place)`&sortDir=${sortDir}&state=${state}&type=${type}`;
    // An empty search text is valid as well.
    const url = search === undefined ? all : below(all)`&search=${search}`;
    return withDefaults(get<{ listings: ListingRecord[]; numListings: number }>(url), {
      listings: [],
      numListings: 0,
    });
  },
  getListings: (ids: readonly string[]) => list<ListingRecord>(house`/listings/${ids}`),
  createListing: (slotId: string, listing: NewListing) =>
    bought.post<ActionReply>(house`/create/${slotId}`, listing),
  getBids: (listingId: number, { offset = 0, size = 25 }: PageOptions) =>
    list<BidRecord>(house`/${listingId}/history`, { offset, size }),
  bidOn: (listingId: number, bid: number) => bought.post<ActionReply>(house`/${listingId}/bid`, { bid }),

  getWatchList: () => list<number>(house`/watchlist`),
  watchListing: (listingId: number) => free.put<unknown>(house`/watchlist/${listingId}`),
  unwatchListing: (listingId: number) => free.del(house`/watchlist/${listingId}`),
};
