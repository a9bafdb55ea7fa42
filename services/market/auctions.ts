/*
 * Runs auctions from listing to settlement. `open` stores a lot and schedules `close` through
 * `endAt`, and in between `bid` moves the price and withholds the highest bidder's maximum. Three
 * things must stay in step: the last entry of `bids` is the highest bidder, `most` is the sum
 * withheld from them, and `price` is what they would pay now. `close` relies on all three when it
 * divides the money. Searches and answers turn listings into records with `shownTo`, which hides
 * maximums from everyone else.
 */
import type { AuctionSearch } from '../../src/fyn/api/endpoints/auctions.ts';
import type { ItemId, ListingRecord } from '../../src/fyn/api/records.ts';
import { LETTER } from '../../src/fyn/models/letterTypes.ts';
import { addBarn, forceIntoBarn, type Reserve, stackOf, takeFromBarn } from '../barn/barn.ts';
import { isVip } from '../farms/farm.ts';
import { Answer } from '../game/answer.ts';
import { game } from '../game/service.ts';
import { itemById, itemNamed } from '../items/catalogue.ts';
import { addMoney, balance, type Currency, changeBalance, currencyOf, sellTo } from '../money/purse.ts';
import { MASCOT, SEEDED_IDS } from '../people/initialPlayers.ts';
import { type Player, players } from '../people/player.ts';
import { send } from '../people/sessions.ts';
import { zelvIdOf } from '../people/zelv.ts';
import { bodyFields, type Call, currentPlayer, found, HttpError, ids, page } from '../server/router.ts';
import { stateOf, type World } from '../server/world.ts';

/**
 * The auction house. Bidders name the most that they would pay. This amount is withheld until the auction ends or they
 * are outbid. The price rises only as far as needed to beat the second-highest bidder.
 */

const AUCTION_DURATION = 30 * 60_000;
const HIGHEST_START = 100_000;
/** Part of the start bid that is charged as a fee, if that is more than the usual fee. */
const FEE_SHARE = 0.15;
/** Milliseconds until a rival bids again. */
const RIVAL_DELAY = 4000;

/**
 * `amount` is the price that the bid led to or the sum that was outbid, and it appears in the
 * public history. A highest bidder's maximum is kept in `most` instead.
 */
interface Bid {
  bidder: Player;
  amount: number;
  createdAt: number;
}

/**
 * Before the first bid, `price` equals `start`, `most` is 0 and `bids` is empty.
 */
interface Listing {
  id: number;
  itemId: ItemId;
  quantity: number;
  isPromo?: Reserve;
  seller: Player;
  currency: Currency;
  start: number;
  /** `price` is what the highest bidder would pay now, `most` is their maximum. */
  price: number;
  most: number;
  bids: Bid[];
  endingAt: number;
  closed: boolean;
  /** Cancels the scheduled end of the auction. */
  cancelEnd: () => void;
  /** A simulated bidder who outbids every other player, up to a maximum. */
  rival?: { player: Player; most: number };
}

/**
 * The first use of a world's auction house fills it with sample lots that end 30, 60, 90 and 120
 * minutes later. A lot whose seller does not exist is skipped.
 */
const house = stateOf((world: World) => {
  const begun = { listings: [] as Listing[], next: 1000 };
  const first: [who: string, item: string, count: number, currency: Currency, start: number][] = [
    ['moss', 'GoldenCorn', 2, 'vc', 3],
    ['reed', 'Pumpkin', 5, 'bb', 40],
    ['moss', 'Honey', 3, 'bb', 20],
    ['reed', 'MagicWand', 1, 'vc', 2],
  ];
  first.forEach(([who, key, quantity, currency, start], i) => {
    const seller = players(world).get(SEEDED_IDS.get(who) ?? '');
    if (!seller) return;
    const lot = { itemId: itemNamed(key).itemId, quantity, seller, currency, start };
    // `begun` is passed on directly because the state is still being built, so `house(world)`
    // cannot be asked for it yet.
    open(world, begun, lot, AUCTION_DURATION * (i + 1));
  });
  return begun;
});
type House = ReturnType<typeof house>;

const watched = stateOf((_: Player) => ({ list: [] as number[] }));

type Lot = Pick<Listing, 'itemId' | 'quantity' | 'isPromo' | 'seller' | 'currency' | 'start'>;

function open(world: World, all: House, lot: Lot, lasts = AUCTION_DURATION): Listing {
  const endingAt = world.now() + lasts;
  const listing: Listing = {
    ...lot,
    id: all.next++,
    price: lot.start,
    most: 0,
    bids: [],
    endingAt,
    closed: false,
    // An empty function, so that `endAt` can cancel without checking whether anything was
    // scheduled.
    cancelEnd: () => {},
  };
  all.listings.push(listing);
  endAt(listing, endingAt);
  return listing;
}

function endAt(listing: Listing, time: number): void {
  // The old schedule must go first. `close` does not check whether it has already run, so two
  // pending ends would pay and deliver twice.
  listing.cancelEnd();
  listing.endingAt = time;
  listing.cancelEnd = listing.seller.world.scheduleAt(time, () => close(listing));
}

/** Lists items without taking them from a barn. */
export const offer = (world: World, lot: Lot, lasts: number): Listing =>
  open(world, house(world), lot, lasts);

/** Changes the end of an auction, or adds a rival. Used by tests and for the sample data. */
export function controlAuction(
  world: World,
  id: number,
  { endsIn, rival }: { endsIn?: number; rival?: Listing['rival'] },
): void {
  const lot = found(house(world).listings.find((one) => one.id === id));
  // Compared with undefined so that 0 counts as a value and ends the auction right away. The time
  // is counted from now, not from the old end.
  if (endsIn !== undefined) endAt(lot, world.now() + endsIn);
  if (rival) lot.rival = rival;
}

/**
 * Depends on the order of `bids`, so code that adds an entry must keep the highest bidder last.
 */
const highest = ({ bids }: Listing): Player | undefined => bids.at(-1)?.bidder;

/** Returns a function that converts listings for a player. Only the highest bidder sees their own maximum. */
function shownTo(player: Player): (lot: Listing) => ListingRecord {
  return (lot) => {
    // Without bids `bidderId` is 0. After the end, `maxBidAmount` is missing even for the winner.
    const { id, itemId, quantity, isPromo, currency, price, endingAt, bids, seller, most, closed } = lot;
    const winner = highest(lot);
    return {
      ...{ id, itemId, quantity, isPromo, endingAt, numBids: bids.length, bidAmount: price },
      typeId: currency === 'bb' ? 1 : 2,
      sellerId: zelvIdOf(seller),
      bidderId: winner ? zelvIdOf(winner) : 0,
      ...(winner === player && !closed && { maxBidAmount: most }),
    };
  };
}

/**
 * Closes an auction: the winner gets the items and the seller the money. Without bids, the seller gets the items back.
 */
function close(listing: Listing): void {
  const { itemId, quantity, isPromo, seller, currency, price, most } = listing;
  const winner = highest(listing);
  listing.closed = true;
  if (!winner) {
    forceIntoBarn(seller, itemId, quantity, isPromo);
    return sendAuctionNotice(seller, LETTER.ended, listing);
  }
  const memo = { type: 'auction', itemId } as const;
  // The whole maximum was withheld when the bid was placed, so the winner gets the difference
  // back. With a maximum of 50 and a price of 31, 19 returns to the winner and 31 goes to the
  // seller.
  changeBalance(winner, currency, most - price, memo);
  changeBalance(seller, currency, price, memo);
  forceIntoBarn(winner, itemId, quantity, isPromo);
  sendAuctionNotice(winner, LETTER.won, listing);
  sendAuctionNotice(seller, LETTER.sold, listing);
}

/** Sends a message of a certain type. The client has the text for it. */
function sendAuctionNotice(
  player: Player,
  type: number,
  { id, itemId, quantity, currency, price, most }: Listing,
): void {
  const listingType = currency === 'bb' ? 'standard' : 'premium';
  // The percentage is 0 because the seller's fee was already charged when the listing was created.
  const sums = { winBidAmount: price, maxBidAmount: most, feePercentage: 0 };
  const msg = { type, listingId: id, listingType, item: { itemId }, quantity, ...sums };
  send(player, { userId: MASCOT, targetId: player.userId, msg });
}

const FILTERS: Record<AuctionSearch['filter'], (one: Listing, player: Player) => boolean> = {
  all: () => true,
  watchlist: ({ id }, player) => watched(player).list.includes(id),
  user: ({ seller }, player) => seller === player,
};
const STATES: Record<AuctionSearch['state'], (one: Listing) => boolean> = {
  all: () => true,
  active: ({ closed }) => !closed,
  expired: ({ closed }) => closed,
};
const RANKS: Record<AuctionSearch['sortBy'], (one: Listing) => number> = {
  endingAt: ({ endingAt }) => endingAt,
  numBids: ({ bids }) => bids.length,
  bidAmount: ({ price }) => price,
};

/** Returns the choice with this name. Refuses unknown names. */
function pick<T>(choices: Record<string, T>, name: string): T {
  // Only own keys count, so a name such as "toString" from the query is refused like any other
  // unknown one.
  const choice = Object.hasOwn(choices, name) ? choices[name] : undefined;
  if (!choice) throw new HttpError(400, `Unknown search option: "${name}".`);
  return choice;
}

game.on('GET', '/1/auction/listings', (call) => {
  const player = currentPlayer(call);
  const { query } = call;
  const isWanted = pick(FILTERS, query.get('filter') ?? 'all');
  const rank = pick(RANKS, query.get('sortBy') ?? 'endingAt');
  const direction = query.get('sortDir') === 'desc' ? -1 : 1;
  const isInState = pick(STATES, query.get('state') ?? 'active');
  const type = query.get('type') ?? 'all';
  const search = (query.get('search') ?? '').toLowerCase();
  const matching = house(call.world).listings.filter((one) => {
    if (!isWanted(one, player) || !isInState(one)) return false;
    if (type !== 'all' && one.currency !== currencyOf(type)) return false;
    return matches(one, search);
  });
  // Sorting is stable, so equal ranks keep the order in which they were listed, in both
  // directions.
  const sorted = matching.toSorted((a, b) => (rank(a) - rank(b)) * direction);
  const offset = Number(query.get('offset') ?? 0);
  const listings = sorted.slice(offset, offset + Number(query.get('limit') ?? 25)).map(shownTo(player));
  // The number covers all matches, not just this page, so that the client can tell how many pages
  // there are.
  return { listings, numListings: matching.length };
});

/**
 * Ids have to match completely, while a part of the item's name is enough. An empty search matches
 * everything.
 */
function matches({ id, itemId, seller }: Listing, search: string): boolean {
  const exact = [String(id), String(itemId), seller.userId, zelvIdOf(seller)];
  return (
    !search || exact.includes(search) || Boolean(itemById(itemId)?.itemName.toLowerCase().includes(search))
  );
}

const listing = ({ world, params }: Call<{ id: string }>): Listing =>
  found(house(world).listings.find(({ id }) => String(id) === params.id));

game.on('GET', '/1/auction/listings/:ids', (call) =>
  house(call.world)
    .listings.filter(({ id }) => ids(call.params.ids).includes(String(id)))
    .map(shownTo(currentPlayer(call))),
);
// The newest entry comes first. `toReversed` makes a copy, which matters because the order of
// `bids` decides who is winning.
game.on('GET', '/1/auction/:id/history', (call) =>
  page(call, listing(call).bids.toReversed()).map(({ bidder, amount, createdAt }) => ({
    gamesId: bidder.userId,
    bidAmount: amount,
    createdAt,
  })),
);

game.on('GET', '/1/auction/watchlist', (call) => watched(currentPlayer(call)).list);
game.on('PUT', '/1/auction/watchlist/:id', (call) => {
  const mine = watched(currentPlayer(call));
  // The lookup refuses ids without a listing, and the set keeps a listing from being watched
  // twice.
  mine.list = [...new Set([...mine.list, listing(call).id])];
  return {};
});
game.on('DELETE', '/1/auction/watchlist/:id', (call) => {
  const mine = watched(currentPlayer(call));
  mine.list = mine.list.filter((id) => String(id) !== call.params.id);
  return {};
});

/** Standard listings are paid and sold in barn bucks, premium ones in credits. */
game.on('POST', '/1/auction/create/:slot', (call) => {
  const player = currentPlayer(call);
  const stack = stackOf(player, call.params.slot);
  const { quantity, listingType, startAmount } = bodyFields(call);
  const start = Math.max(Math.floor(Number(startAmount ?? 0)), 0);
  // Written as a negation so that a start bid that is not a number is refused as well: NaN passes
  // through `Math.max` and fails every comparison.
  if (!(start <= HIGHEST_START)) {
    const more = { name: 'AuctionHouseExceededBidCap', data: { cap: HIGHEST_START } };
    throw new HttpError(406, 'The start bid is too high.', more);
  }
  const { itemId, isPromo } = stack;
  // Items marked 1 are barred from auctions for everybody, and those marked 2 for players without
  // VIP.
  const isReserved = isPromo === 1 || (isPromo === 2 && !isVip(player));
  if (itemById(itemId)?.doNotListInAuctionHouse || isReserved) {
    throw new HttpError(406, 'This cannot be auctioned.', { stringKey: 'bodyCannotSell' });
  }
  const currency = listingType === 'premium' ? 'vc' : 'bb';
  const least =
    currency === 'vc' ? itemNamed('PremiumListing').vcPrice : itemNamed('StandardListing').buyPrice;
  // A start bid of 50 gives 7.5, rounded up to 8. That is charged if the fixed price for this kind
  // of listing is not higher.
  const fee = Math.max(least ?? 0, Math.ceil(start * FEE_SHARE));
  const count = Number(quantity);
  // The listing is opened in the innermost callback, so it comes into being only if both the sale
  // of the fee and the removal from the barn get that far. The same `count` is taken and listed.
  sellTo(player, currency, fee, () =>
    takeFromBarn(player, stack, count, () =>
      open(call.world, house(call.world), {
        itemId,
        quantity: count,
        isPromo,
        seller: player,
        currency,
        start,
      }),
    ),
  );
  return addBarn(addMoney(new Answer(), player), player);
});

game.on('POST', '/1/auction/:id/bid', (call) => {
  const player = currentPlayer(call);
  const lot = listing(call);
  const amount = Math.floor(Number(bodyFields(call).bid));
  // The first bid may equal the start bid but must be at least 1. Later ones must exceed the
  // current price by 1, including those of the highest bidder.
  const least = lot.bids.length ? lot.price + 1 : Math.max(lot.start, 1);
  // The refusal carries the current listing, so the client can show the price that the bid failed
  // against.
  const refuse = (message: string, stringKey: string): HttpError =>
    new HttpError(406, message, { stringKey, listing: shownTo(player)(lot) });
  if (lot.closed) throw refuse('This auction is over.', 'errorAuctionOver');
  if (lot.seller === player) throw refuse('You cannot bid on your own auction.', 'bodyInvalidSelection');
  // The negation also catches a bid that is not a number.
  if (!(amount >= least)) throw refuse('The bid is too low.', 'bodyBidTooLow');
  const outbid = bid(lot, player, amount);
  letRivalAnswer(lot);
  const answer = new Answer().misc({ listing: shownTo(player)(lot), ...(outbid && { outbid: 1 }) });
  return addMoney(answer, player);
});

/** Places a bid. Returns true if another player remains the highest bidder. */
export function bid(lot: Listing, player: Player, amount: number): boolean {
  // `most` is copied before anything changes, because the refund below needs the former bidder's
  // maximum. A tie goes to the earlier bidder, as the comparison includes equality.
  const { currency, most } = lot;
  const former = highest(lot);
  const createdAt = player.world.now();
  if (former && former !== player && amount <= most) {
    // The other player's maximum covers this bid: the price rises, and this player pays nothing.
    lot.bids.splice(-1, 0, { bidder: player, amount, createdAt });
    // The highest bidder's entry stays last and takes on the new price. With a maximum of 50 and a
    // rival bid of 35, both entries show 35, and the 50 stays hidden.
    for (const top of lot.bids.slice(-1)) top.amount = amount;
    lot.price = amount;
    return true;
  }
  // Players who raise their own maximum pay only the difference: from 50 to 80 costs 30, and the
  // price stays as it is.
  const kept = former === player ? most : 0;
  // An own bid that does not exceed the withheld sum changes nothing. The result is false because
  // the player is still in the lead.
  if (amount <= kept) return false;
  sellTo(player, currency, amount - kept, () => {
    if (former && former !== player) {
      changeBalance(former, currency, most, { type: 'auction', itemId: lot.itemId });
      // One more than the former maximum is enough to win: a bid of 80 against 50 makes the price
      // 51, while 80 is withheld.
      lot.price = Math.min(most + 1, amount);
      // The notice has to be sent before `lot.most` is overwritten. It then contains the former
      // bidder's own maximum and not that of the new one.
      sendAuctionNotice(former, LETTER.outbid, lot);
    }
    // An auction can start at 0, but once there is a bid the price is at least 1.
    lot.price = Math.max(lot.price, 1);
    lot.most = amount;
    lot.bids.push({ bidder: player, amount: lot.price, createdAt });
  });
  return false;
}

/**
 * Lets a rival, if there is one, bid after a delay, and repeats this until the rival leads or
 * cannot exceed the price. Against a hidden maximum of 100 and a price of 40, a rival with enough
 * money bids 51, 65, 82 and then 104, which wins at a price of 101.
 */
function letRivalAnswer(lot: Listing): void {
  const { rival, currency } = lot;
  if (!rival) return;
  const { player, most } = rival;
  player.world.scheduleAt(player.world.now() + RIVAL_DELAY, () => {
    const amount = Math.min(Math.round(lot.price * 1.25) + 1, most, balance(player, currency));
    // All of this is checked when the delay is over, since the auction may have ended or the price
    // may have risen meanwhile. It also stops a rival whose maximum or balance is used up.
    if (lot.closed || highest(lot) === player || amount <= lot.price) return;
    // If another player remains the highest bidder, the rival tries again.
    if (bid(lot, player, amount)) letRivalAnswer(lot);
  });
}
