import { now } from '../../core/clock.ts';
import { theCrons } from '../../core/cron.ts';
import { DAY, MINUTE } from '../../core/dates.ts';
import { both } from '../../core/flow.ts';
import type { Fail, Ok } from '../../core/http.ts';
import { error as errorText } from '../../core/strings.ts';
import { raise } from '../../platform/events.ts';
import type { Reliable } from '../../platform/latest.ts';
import { BaseCache, Cache, OUTDATED } from '../../vod/cache.ts';
import { id, listOf, number, or, record, type Shape, time } from '../../vod/shapes.ts';
import { theUser } from '../../vod/users.ts';
import type { AuctionSearch } from '../api/endpoints/auctions.ts';
import type {
  FarmerProfile,
  GameError,
  GamesId,
  ListingRecord,
  Milliseconds,
  ZelvId,
} from '../api/records.ts';
import { CONFIG } from '../config.ts';
import { fyn } from '../fyn.ts';
import { theFarmerProfile } from './farmers.ts';
import { theItem } from './items.ts';
import { statusFirst } from './responseCache.ts';

/** Caches for the auction house. */

/** An auction as the game shows it. Players have their game ids instead of their portal ids. */
export interface Listing extends Omit<ListingRecord, 'sellerId' | 'bidderId' | 'endingAt'> {
  quantity: number;
  sellerId?: GamesId;
  /** The highest bidder, and the winner once the auction is over. */
  bidderId?: GamesId;
  endingAt: Milliseconds;
  _expire: Milliseconds;
}

type Failed = (error: GameError) => void;

const SECOND = 1000;
/**
 * Milliseconds. This long after its end, no late bid can change an auction any more, even if clocks differ slightly.
 */
export const RESULT_DELAY = 2 * SECOND;

export const isClosed = ({ endingAt }: Listing): boolean => now() > endingAt;

/** Players cannot bid on their own auctions. */
export const canBid = (listing: Listing): boolean =>
  !isClosed(listing) && listing.sellerId !== theUser.userId;

export const auctionCurrency = ({ typeId }: Pick<ListingRecord, 'typeId'>): 'bb' | 'vc' =>
  typeId === 1 ? 'bb' : 'vc';

/** Finds the game ids of portal accounts. */
class ZelvIds extends Cache<{ userId: GamesId; _expire: Milliseconds }> {
  constructor() {
    super('zelvId', 'page');
  }

  protected override fetchBatch(
    ids: string[],
    success: Ok<Record<string, { userId: GamesId; _expire: Milliseconds }>>,
    fail: Fail,
  ): void {
    fyn.api.lookupZelvIdsFromUserIds(
      ids,
      (found) => {
        const _expire = now() + 31 * DAY;
        const entries = Object.entries(found).map(([id, userId]) => [id, { userId, _expire }]);
        success(Object.fromEntries(entries));
      },
      statusFirst(fail),
    );
  }
}
export const theZelvId = new ZelvIds();

class AuctionListing extends BaseCache<Listing> {
  constructor() {
    super('alist', 'page');
  }

  get(id: number | string, success: (listing: Listing) => void, fail: Failed): void {
    this.find(String(id), success, (_, error) => fail(error));
  }

  /** Reads several auctions, by id. Those that the auction house no longer knows are null. */
  all(
    ids: readonly (number | string)[],
    success: (found: Record<string, Listing | null>) => void,
    fail: Failed,
  ): void {
    this.findAll(ids.map(String), success, (_, error) => fail(error));
  }

  search(wanted: AuctionSearch, success: (found: Listing[], total: number) => void, fail: Failed): void {
    const asked = now();
    fyn.api.searchListings(
      wanted,
      ({ listings, numListings }) =>
        normalize(listings, asked, (found) => {
          const raised = found.filter(({ id, numBids }) => numBids > (this.known(id)?.numBids ?? numBids));
          success(
            found.map((listing) => this.keep(listing)),
            numListings,
          );
          // The player may have opened one of these auctions already.
          for (const { id } of raised) raise(window, 'fyn.listing', id);
        }),
      fail,
    );
  }

  /**
   * Stores the state of an auction after a bid, and notifies the screens. If a message about a higher bid has arrived
   * before that response, the auction is read again.
   */
  take(record: ListingRecord, success: (listing?: Listing) => void = () => {}): void {
    // The age of this record is unknown, so it counts as old.
    normalize([record], 0, ([listing]) => {
      if (!listing) return success();
      const { id } = listing;
      if (this.known(id)?._expire === OUTDATED) {
        return this.get(id, success, () => success(listing));
      }
      success(this.keep(listing));
      raise(window, 'fyn.listing', id);
    });
  }

  /** Marks an auction as changed, and notifies the screens, which read it again. */
  follow(id: number): void {
    this.expire(String(id));
    raise(window, 'fyn.listing', id);
  }

  /** Checks for new bids. The screens are notified only if there are any, because a redraw may disturb a tap. */
  checkForBids(id: number, fail: Fail = () => {}): void {
    const key = String(id);
    const keep = this.responseHandler([key]);
    this.fetch(
      key,
      (listing) => {
        const known = this.known(id);
        if (known && known.numBids >= listing.numBids) return;
        if (keep({ [key]: listing })) raise(window, 'fyn.listing', id);
      },
      fail,
    );
  }

  /** Reads the winner of an auction that ends while the player is watching, as soon as the result is final. */
  readFinalResult(id: number): void {
    const job = `auction${id}`;
    // Several countdowns may run for the same auction.
    theCrons.stop(job);
    theCrons.once(job, () => this.follow(id), RESULT_DELAY);
  }

  private keep(listing: Listing): Listing {
    const newest = this.newest(listing);
    if (newest === listing) this.set(String(listing.id), listing);
    return newest;
  }

  /**
   * Returns the newer state of an auction. Bids are only ever added, so the state with more bids is newer, whenever it
   * was requested.
   */
  private newest(listing: Listing): Listing {
    const known = this.known(listing.id);
    return known && known.numBids > listing.numBids ? known : listing;
  }

  private known(id: number): Listing | null {
    return this.getFromCache(String(id), true);
  }

  protected override fetch(key: string, success: Ok<Listing>, fail: Fail): void {
    this.fetchBatch(
      [key],
      (found) => {
        const [listing] = Object.values(found);
        if (listing) success(listing);
        else fail(404, { status: 404, msg: errorText('Auction', 404) });
      },
      fail,
    );
  }

  protected override fetchBatch(keys: string[], success: Ok<Record<string, Listing>>, fail: Fail): void {
    const asked = now();
    fyn.api.getListings(
      keys,
      (records) =>
        normalize(records, asked, (found) =>
          success(Object.fromEntries(found.map((one) => [one.id, this.newest(one)]))),
        ),
      statusFirst(fail),
    );
  }
}
export const theListings = new AuctionListing();
export const followListing = (id: number): void => theListings.follow(id);

/** The server sends 0 for "no player". */
const account: Shape<ZelvId> = (value) => (value ? (id(value) as ZelvId | undefined) : undefined);

const listingsOf = listOf(
  record<ListingRecord & { endingAt: Milliseconds }>(
    {
      id: number,
      itemId: number,
      bidAmount: or(number, 0),
      numBids: or(number, 0),
      endingAt: time,
      typeId: or(number, 0),
    },
    {
      quantity: number,
      sellerId: account,
      bidderId: account,
      maxBidAmount: number,
      isPromo: number,
      rbq: (value) => value ?? undefined,
    },
  ),
);

/**
 * Prepares auctions for display, and loads their items, sellers and bidders. If one cannot be loaded, its name is
 * missing.
 */
function normalize(
  records: ListingRecord[],
  asked: Milliseconds,
  callback: (listings: Listing[]) => void,
): void {
  const known = listingsOf(records) ?? [];
  const ids = known.flatMap(({ sellerId, bidderId }) => [sellerId || [], bidderId || []].flat());
  const complete = (people: Record<string, { userId: GamesId } | null>): void => {
    const gameIdOf = (zelvId?: ZelvId | 0): GamesId | undefined =>
      zelvId ? people[zelvId]?.userId : undefined;
    callback(
      known.map(({ quantity = 1, sellerId, bidderId, ...listing }) => ({
        ...listing,
        quantity,
        sellerId: gameIdOf(sellerId),
        bidderId: gameIdOf(bidderId),
        _expire: staleAt(listing.endingAt, asked),
      })),
    );
  };
  both(
    (found) => theZelvId.get([...new Set(ids)], found, () => found({})),
    (found) => theItem.all([...new Set(known.map(({ itemId }) => itemId))], found, () => found([])),
    complete,
  );
}

/**
 * Returns when a cached auction expires. An open auction is valid for some seconds, and never beyond its end; one that
 * is over does not change any more. A slow response shows the state at the time of the request, `asked`.
 */
export function staleAt(endingAt: Milliseconds, asked: Milliseconds): Milliseconds {
  const time = now();
  if (asked > endingAt + RESULT_DELAY) return time + 10 * MINUTE;
  return asked > endingAt ? endingAt + RESULT_DELAY : Math.min(time + 10 * SECOND, endingAt);
}

/** Ids of the auctions that the player watches. */
class WatchListing extends BaseCache<number[]> {
  constructor() {
    super('wlist', 'page');
  }

  get(success: (ids: number[]) => void, fail: Failed): void {
    this.find(theUser.userId, success, (_, error) => fail(error));
  }

  /** Starts or stops watching an auction. */
  change(
    id: number,
    watched: boolean,
    done: Reliable<() => void> = () => {},
    fail: Reliable<Failed> = () => {},
  ): void {
    const changed = (): void => {
      const key = theUser.userId;
      const list = this.getFromCache(key);
      const others = list?.filter((one) => one !== id) ?? [];
      // A list that is just being read may not contain the change.
      if (list) this.set(key, watched ? [...others, id] : others);
      else this.expire(key);
      raise(window, 'fyn.watchList');
      done();
    };
    if (watched) fyn.api.watchListing(id, changed, fail);
    else fyn.api.unwatchListing(id, changed, fail);
  }

  protected override fetch(_: string, success: Ok<number[]>, fail: Fail): void {
    fyn.api.getWatchList(success, statusFirst(fail));
  }
}
export const theWatchList = new WatchListing();

/** Returns how many trophies a farmer needs to enter the auction house, or undefined if they can enter. */
export function requiredTrophies(farmer: FarmerProfile, levels = CONFIG.ahl ?? {}): number | undefined {
  if (farmer.isVIP) return undefined;
  const since = Object.keys(levels)
    .map(Number)
    .toSorted((a, b) => b - a)
    .find((start) => start <= farmer.createTimeStamp);
  const asked = since === undefined ? 0 : Number(levels[since]);
  return farmer.numCompletedTrophies < asked ? asked : undefined;
}

/** Checks whether the player may enter the auction house. If not, `answer` gets the number of trophies they need. */
export const access = (answer: (asked?: number) => void): void =>
  theFarmerProfile.get(theUser.userId, (farmer) => answer(requiredTrophies(farmer)));
