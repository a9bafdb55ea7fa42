import { now } from '../../core/clock.ts';
import { theCrons } from '../../core/cron.ts';
import { DAY, MINUTE } from '../../core/dates.ts';
import { both } from '../../core/flow.ts';
import type { Fail, Ok } from '../../core/http.ts';
import { error as errorText } from '../../core/strings.ts';
import { raise } from '../../platform/events.ts';
import { Cache, OUTDATED, Store } from '../../vod/cache.ts';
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
import { statusFirst } from './answers.ts';
import { theFarmerProfile } from './farmers.ts';
import { theItem } from './items.ts';

/** What the client knows of the auction house. */

/** An auction as the game shows it: its players have the ids by which they are known everywhere else. */
export interface Listing extends Omit<ListingRecord, 'sellerId' | 'bidderId' | 'endingAt'> {
  quantity: number;
  sellerId?: GamesId;
  /** Whoever has bid most, and the winner once it is over. */
  bidderId?: GamesId;
  endingAt: Milliseconds;
  _expire: Milliseconds;
}

type Failed = (error: GameError) => void;

const SECOND = 1000;
/** After this time, no bid of the last moment can change an auction any more, whoever's clock is a little ahead. */
export const SETTLED = 2 * SECOND;

export const isClosed = ({ endingAt }: Listing): boolean => now() > endingAt;

/** Only others can buy what somebody sells. */
export const canBid = (listing: Listing): boolean =>
  !isClosed(listing) && listing.sellerId !== theUser.userId;

/** The money in which an auction is paid. */
export const moneyOf = ({ typeId }: Pick<ListingRecord, 'typeId'>): 'bb' | 'vc' =>
  typeId === 1 ? 'bb' : 'vc';

/** Who is meant by a portal account. */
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

class AuctionListing extends Store<Listing> {
  constructor() {
    super('alist', 'page');
  }

  get(id: number | string, success: (listing: Listing) => void, fail: Failed): void {
    this.find(String(id), success, (_, error) => fail(error));
  }

  /** Those that are still known at the house, by their ids; nothing for all others. */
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
          // The player may have opened one of them already.
          for (const { id } of raised) raise(window, 'fyn.listing', id);
        }),
      fail,
    );
  }

  /**
   * Takes up what the house says of an auction after a bid, and tells the screens. Word that somebody has bid more may
   * come before that answer: then the house is asked who leads.
   */
  take(record: ListingRecord, success: (listing?: Listing) => void = () => {}): void {
    // Nobody knows how long it was under way.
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

  /** Something has happened to an auction: the screens read it anew. */
  follow(id: number): void {
    this.expire(String(id));
    raise(window, 'fyn.listing', id);
  }

  /** Asks whether somebody has bid meanwhile. The screens hear of it only then: what they show may be under a finger. */
  look(id: number, fail: Fail = () => {}): void {
    const key = String(id);
    const keep = this.keeper([key]);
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

  /** An auction ends before the players' eyes: who has won it is read once that is certain. */
  settle(id: number): void {
    const job = `auction${id}`;
    // More than one clock may run for it.
    theCrons.stop(job);
    theCrons.once(job, () => this.follow(id), SETTLED);
  }

  private keep(listing: Listing): Listing {
    const newest = this.newest(listing);
    if (newest === listing) this.set(String(listing.id), listing);
    return newest;
  }

  /** Bids are only ever added: what knows of more of them is newer, whenever it was asked for. */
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

/** 0 stands for nobody. */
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

/** What is sold, and who sells and bids, is known before anybody sees the listings. What cannot be had has no name. */
function normalize(
  records: ListingRecord[],
  asked: Milliseconds,
  callback: (listings: Listing[]) => void,
): void {
  const known = listingsOf(records) ?? [];
  const ids = known.flatMap(({ sellerId, bidderId }) => [sellerId || [], bidderId || []].flat());
  const complete = (people: Record<string, { userId: GamesId } | null>): void => {
    const who = (zelvId?: ZelvId | 0): GamesId | undefined => (zelvId ? people[zelvId]?.userId : undefined);
    callback(
      known.map(({ quantity = 1, sellerId, bidderId, ...listing }) => ({
        ...listing,
        quantity,
        sellerId: who(sellerId),
        bidderId: who(bidderId),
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
 * An open auction is known for a moment, never beyond its end; one that is over stays as it is. An answer that was long
 * under way tells how it stood when the question left.
 */
export function staleAt(endingAt: Milliseconds, asked: Milliseconds): Milliseconds {
  const time = now();
  if (asked > endingAt + SETTLED) return time + 10 * MINUTE;
  return asked > endingAt ? endingAt + SETTLED : Math.min(time + 10 * SECOND, endingAt);
}

/** The ids of the auctions that the player watches. */
class WatchListing extends Store<number[]> {
  constructor() {
    super('wlist', 'page');
  }

  get(success: (ids: number[]) => void, fail: Failed): void {
    this.find(theUser.userId, success, (_, error) => fail(error));
  }

  /** Watches an auction, or leaves it. */
  change(id: number, watched: boolean, done: () => void = () => {}, fail: Failed = () => {}): void {
    const changed = (): void => {
      const key = theUser.userId;
      const list = this.getFromCache(key);
      const others = list?.filter((one) => one !== id) ?? [];
      // A list that is on its way may not have the change in it.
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

/** How many trophies the auction house still asks of a farmer; nothing where it is open to them. */
export function trophiesAsked(farmer: FarmerProfile, levels = CONFIG.ahl ?? {}): number | undefined {
  if (farmer.isVIP) return undefined;
  const since = Object.keys(levels)
    .map(Number)
    .toSorted((a, b) => b - a)
    .find((start) => start <= farmer.createTimeStamp);
  const asked = since === undefined ? 0 : Number(levels[since]);
  return farmer.numCompletedTrophies < asked ? asked : undefined;
}

/** Whether the player may enter the auction house, and how many trophies it asks for if not. */
export const access = (answer: (asked?: number) => void): void =>
  theFarmerProfile.get(theUser.userId, (farmer) => answer(trophiesAsked(farmer)));
