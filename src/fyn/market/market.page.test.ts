import { beforeEach, expect, test, vi } from 'vitest';
import { now, setClock } from '../../core/clock.ts';
import { DAY } from '../../core/dates.ts';
import { string } from '../../core/strings.ts';
import { make } from '../../platform/dom.ts';
import { raise } from '../../platform/events.ts';
import { ask, newWorld } from '../../vod/testing.ts';
import { User } from '../../vod/user/user.ts';
import { theUser } from '../../vod/users.ts';
import { press } from '../../widgets/pressable.ts';
import { stage } from '../../widgets/testing.ts';
import type { AuctionSearch } from '../api/endpoints/auctions.ts';
import type { TradeOffer } from '../api/endpoints/events.ts';
import { createApi } from '../api/fynAPI.ts';
import type { FarmerProfile } from '../api/records.ts';
import { fyn } from '../fyn.ts';
import { theAccount } from '../models/account.ts';
import { type Listing, RESULT_DELAY, requiredTrophies, staleAt, theListings } from '../models/auctions.ts';
import { type Barn, theInventory } from '../models/inventory.ts';
import { theTrades } from '../models/social.ts';
import { showAuction } from './auctionDetail.ts';
import { fyn_auctionList } from './auctionList.ts';
import { createAuction, listingFee } from './createAuction.ts';
import { closedBy } from './trades.ts';
import { showTrade } from './tradeView.ts';
import { showWishList } from './wishList.ts';
import '../texts.ts';

const HONEY = 1002;
const ALL: AuctionSearch = {
  offset: 0,
  limit: 25,
  filter: 'all',
  sortBy: 'endingAt',
  sortDir: 'asc',
  state: 'all',
  type: 'all',
};

const find = (selector: string): HTMLElement | null => document.querySelector<HTMLElement>(selector);
const shows = (selector: string, text: string): Promise<void> =>
  vi.waitFor(() => expect(find(selector)?.textContent).toContain(text));
async function tap(selector: string): Promise<void> {
  await vi.waitFor(() => expect(find(selector)).not.toBeNull());
  const button = find(selector);
  if (button) press(button);
}
function type(selector: string, text: string): void {
  const field = find(selector);
  if (!(field instanceof HTMLInputElement)) throw new Error(`There is no field ${selector}`);
  field.value = text;
  field.dispatchEvent(new Event('input', { bubbles: true }));
}

beforeEach(async () => {
  vi.restoreAllMocks();
  await newWorld('market');
  stage();
  fyn.api = createApi();
  const me = new User();
  me.initUser(await new Promise((done, fail) => theUser.me('fern', done, fail)));
  Object.assign(fyn.user, { bb: 500, credits: 5000 });
});

const farmer = (createTimeStamp: number, numCompletedTrophies: number, isVIP: 0 | 1 = 0): FarmerProfile => ({
  ...{ createTimeStamp, numCompletedTrophies, isVIP, farmNote: '', farmViewCount: 0 },
  ...{ leaderBoardRank: 0, numHBlings: 0, farmerRating: -1 },
});
const LEVELS = { 1000: 5, 2000: 10 };

test.each([
  ['everybody if there are no requirements', {}, farmer(2500, 0), undefined],
  ['a player who joined early and has enough trophies', LEVELS, farmer(1500, 7), undefined],
  ['no player who joined later and has the same number of trophies', LEVELS, farmer(2500, 7), 10],
  ['a player who joined before the first requirement applied', LEVELS, farmer(500, 0), undefined],
  ['every VIP player', LEVELS, farmer(2500, 0, 1), undefined],
])('the auction house is open to %s', (_, levels, who, asked) => {
  expect(requiredTrophies(who, levels)).toBe(asked);
});

test('an open auction is cached until its end at most, and its result only when it is final', () => {
  const time = now();
  const soon = time + 3000;
  expect(staleAt(soon, time)).toBe(soon);
  const over = time - 500;
  expect(staleAt(over, time)).toBe(over + RESULT_DELAY);
  expect(staleAt(time - DAY, time)).toBeGreaterThan(time + 500_000);
});

test('the winner is not taken from a response that was pending while the auction ended', async () => {
  await ask('POST', '/local/clock', { stop: true });
  await ask('POST', '/local/auction', { listing: HONEY, endsIn: 1000 });
  const look = (): Promise<Listing> =>
    new Promise((done, fail) => theListings.get(HONEY, done, ({ msg }) => fail(new Error(msg))));
  const { getListings } = fyn.api;
  const arrive = async (answer: () => void): Promise<void> => {
    await ask('POST', `/fynapi/1/auction/${HONEY}/bid`, { bid: 80 }, 'reed');
    setClock((await ask<{ now: number }>('POST', '/local/clock', { advance: 6000 })).now);
    answer();
  };
  vi.spyOn(fyn.api, 'getListings').mockImplementationOnce((ids, success, fail) =>
    getListings(ids, (listings) => void arrive(() => success(listings)), fail),
  );
  expect(await look()).toMatchObject({ numBids: 0 });
  expect(await look()).toMatchObject({ numBids: 1 });
});

test('a response that is older than a bid does not revert the bid', async () => {
  const look = (): Promise<Listing[]> => new Promise((done, fail) => theListings.search(ALL, done, fail));
  const [before] = (await look()).filter(({ id }) => id === HONEY);
  if (!before) throw new Error('Nobody sells honey.');
  theListings.set(String(HONEY), { ...before, numBids: 3, bidAmount: 90 });
  expect((await look()).find(({ id }) => id === HONEY)).toMatchObject({ numBids: 3, bidAmount: 90 });
});

test('a bid has to be higher than the highest one, and is sent once', async () => {
  await new Promise((done, fail) => theAccount.get(theUser.userId, done, fail));
  const sent = vi.spyOn(fyn.api, 'bidOn');
  showAuction(HONEY, () => {});
  await shows('.auctionFacts', '20');
  type('.bidding input', '20');
  await tap('.bidding .button');
  await shows('#smokey', 'Bid more');
  expect(sent).not.toHaveBeenCalled();
  type('.bidding input', '60');
  await tap('.bidding .button');
  await tap('.bidding .button');
  await shows('.verdict', 'highest bid');
  await shows('.verdict ~ .auctionFacts', 'Your limit');
  expect(sent).toHaveBeenCalledTimes(1);
  expect(fyn.user.bb).toBe(440);
  // Another player bids while the result is visible.
  await ask('POST', `/fynapi/1/auction/${HONEY}/bid`, { bid: 80 }, 'reed');
  theListings.follow(HONEY);
  await shows('.verdict', 'bid more than you');
  await tap('#okay');
  await vi.waitFor(() => expect(find('.verdict')).toBeNull());
  await shows('#auctionDetail .auctionFacts', 'Reed');
});

test.each([
  ['100', 'highest bid'],
  ['50', 'bid more than you'],
])('after leaving an auction, the player sees the result of a bid of %s', async (amount, verdict) => {
  await ask('POST', `/fynapi/1/auction/${HONEY}/bid`, { bid: 80 }, 'reed');
  showAuction(HONEY, () => {});
  await shows('.auctionFacts', 'Reed');
  type('.bidding input', amount);
  await tap('.bidding .button');
  await tap('#auctionDetail .close');
  expect(find('#auctionDetail')).toBeNull();
  await shows('#smokey', verdict);
});

test('a player who is outbid sees the new price in the same dialog', async () => {
  await ask('POST', `/fynapi/1/auction/${HONEY}/bid`, { bid: 80 }, 'reed');
  showAuction(HONEY, () => {});
  await tap('.bidding .button');
  await shows('.verdict', 'bid more than you');
  await tap('#okay');
  await vi.waitFor(() => expect(find('.verdict')).toBeNull());
  await shows('.auctionFacts', 'Reed');
  expect(find('.bidding input')).toHaveProperty('value', '31');
});

test('a player who refreshes an auction repeatedly sees new bids with the first response', async () => {
  showAuction(HONEY, () => {});
  await shows('.auctionFacts', 'Starting bid');
  await ask('POST', `/fynapi/1/auction/${HONEY}/bid`, { bid: 80 }, 'reed');
  const { getListings } = fyn.api;
  const asked = vi.spyOn(fyn.api, 'getListings').mockImplementation(() => {});
  asked.mockImplementationOnce((ids, success, fail) =>
    getListings(
      ids,
      (listings) => {
        void tap('.refresh').then(() => success(listings));
      },
      fail,
    ),
  );
  await tap('.refresh');
  await shows('.auctionFacts', 'Reed');
});

test('an open auction shows a bid that was first loaded with the list', async () => {
  showAuction(HONEY, () => {});
  await shows('.auctionFacts', 'Starting bid');
  await ask('POST', `/fynapi/1/auction/${HONEY}/bid`, { bid: 80 }, 'reed');
  theListings.search(
    ALL,
    () => {},
    () => {},
  );
  await shows('.auctionFacts', 'Reed');
});

test('in its last seconds, an auction shows new bids automatically', async () => {
  // Stops the clock, so that the auction does not end before the test, however slow the machine is.
  await ask('POST', '/local/clock', { stop: true });
  await ask('POST', '/local/auction', { listing: HONEY, endsIn: 9000 });
  const time = vi.spyOn(performance, 'now').mockReturnValue(1000);
  const sent = vi.spyOn(fyn.api, 'bidOn');
  showAuction(HONEY, () => {});
  await shows('.auctionFacts', 'Starting bid');
  // The next request is sent before the previous response arrives.
  const { getListings } = fyn.api;
  vi.spyOn(fyn.api, 'getListings').mockImplementation((...question) =>
    setTimeout(getListings, 2500, ...question),
  );
  await ask('POST', `/fynapi/1/auction/${HONEY}/bid`, { bid: 80 }, 'reed');
  await vi.waitFor(() => expect(find('.price.raised')).not.toBeNull());
  expect(find('.bidding input')).toHaveProperty('value', '25');
  await shows('.auctionFacts', 'Reed');
  // Ignored, because the player cannot have read the new amount yet.
  await tap('.bidding .button');
  expect(sent).not.toHaveBeenCalled();
  time.mockReturnValue(2000);
  await tap('.bidding .button');
  await shows('.verdict', 'bid more than you');
  expect(sent).toHaveBeenCalledTimes(1);
});

test.each([
  [1000, 0, 1000],
  [1000, 5000, 1000],
  [1000, 10_001, 1501],
  [1, 100, 15],
  [1, 340, 51],
])('with a minimum fee of %i, an auction with a starting bid of %i costs %i', (usual, first, fee) => {
  expect(listingFee(usual, first)).toBe(fee);
});

/** Opens the form for the first stack in the barn. */
async function sellSomething(created = (): void => {}): Promise<void> {
  const { stacks } = await new Promise<Barn>((done, fail) => theInventory.get(done, fail));
  const [stack] = stacks;
  if (!stack) throw new Error('The barn is empty.');
  createAuction({ itemId: stack.itemId, slotId: stack.id, maximum: stack.count, created });
}

test('a starting bid above the limit is reduced, and nothing is sent before the player confirms', async () => {
  const sent = vi.spyOn(fyn.api, 'createListing');
  const created = vi.fn();
  await sellSomething(created);
  await tap('#createAuction .btnGroup > :last-child');
  type('#createAuction .field:nth-of-type(4) input', '3000');
  await shows('#createAuction .fee', '450');
  expect(document.querySelector('#createAuction .fee img')).toHaveAccessibleName('Credits');
  await tap('#list');
  await tap('#yesConfirm');
  await shows('#createAuction .fee', '375');
  type('#createAuction .field:nth-of-type(4) input', '2.5');
  await tap('#list');
  await shows('#smokey', 'enter a number');
  expect(sent).not.toHaveBeenCalled();
  type('#createAuction .field:nth-of-type(4) input', '0');
  await tap('#list');
  await vi.waitFor(() => expect(created).toHaveBeenCalledTimes(1));
  expect(sent).toHaveBeenCalledTimes(1);
});

test('a new auction appears immediately in the list of the player’s own, even if the response is lost', async () => {
  const list = fyn_auctionList.on(make('div'), { filter: 'user', more: () => {} });
  stage(400, 400, list.element);
  await shows('.auctions', string('bodyNoOwnAuctions'));
  for (const [count, status] of [200, 0].entries()) {
    await ask('POST', '/local/fail', { path: '/auction/create', status });
    const created = vi.fn();
    await sellSomething(created);
    await tap('#list');
    await vi.waitFor(() => expect(document.querySelectorAll('.auctions .auction')).toHaveLength(count + 1));
    // This closes the dialog below, which would offer the same items again.
    expect(created).toHaveBeenCalledOnce();
  }
});

const HOUR = 3_600_000;
const offer = (more: Partial<TradeOffer>): TradeOffer => ({
  ...{ id: 1, wanted: [], offer: [], userNumTrades: 2 },
  ...more,
});

test.each<[string, Partial<TradeOffer>, RegExp | undefined]>([
  ['none are left', { numTradesLeft: 0 }, /No trades are left/],
  ['the number of trades is unlimited', { numTradesLeft: -1 }, undefined],
  ['the player has used up their trades', { limit: { count: 2, days: -1 } }, /No trades are left/],
  [
    'the player has to wait for the next trade',
    { limit: { count: 2, days: 7 }, limitEndsAt: now() + HOUR },
    /again in/,
  ],
  ['the waiting time is over', { limit: { count: 2, days: 7 }, limitEndsAt: now() - HOUR }, undefined],
  ['the player has a trade left', { limit: { count: 3, days: 1 }, limitEndsAt: now() + HOUR }, undefined],
])('a trade is open or closed as expected if %s', (_, more, reason) => {
  const { reason: actual } = closedBy(offer(more)) ?? {};
  if (reason) expect(actual).toMatch(reason);
  else expect(actual).toBeUndefined();
});

test('the trading post loads the barn and the trades in parallel', () => {
  stage(390, 700).id = 'main';
  const read = vi.spyOn(fyn.api, 'getInventory');
  showTrade();
  expect(read).toHaveBeenCalledTimes(1);
});

test('money that arrives while the trades load is counted, and does not restart loading', async () => {
  stage(390, 700).id = 'main';
  const trades = [offer({ wanted: [{ itemId: 888, count: 100 }] })];
  const read = vi.spyOn(theTrades, 'get').mockImplementationOnce(() => {});
  // Other changes, for example of the barn, may load the trades again.
  read.mockImplementation((found) => found(trades));
  showTrade();
  Object.assign(fyn.user, { bb: 1290 });
  raise(window, 'fyn.money', { bb: 1290 });
  expect(read).toHaveBeenCalledTimes(1);
  read.mock.calls[0]?.[0](trades);
  await shows('.trade', 'You have 1,290');
});

test('an open trade updates when the player receives what is missing, and shows full amounts', async () => {
  stage(390, 700).id = 'main';
  fyn.user.bb = 50;
  showTrade();
  await tap('.trade[data-id="3"]');
  await shows('#confirmTrade .lacking', 'You have 50');
  Object.assign(fyn.user, { bb: 1290 });
  raise(window, 'fyn.money', { bb: 1290 });
  await shows('#confirmTrade .tile', 'You have 1,290');
  expect(find('#confirmTrade .okay.disabled')).toBeNull();
  // The player has spent the money on another device in the meantime.
  await ask('POST', '/local/player', { to: 'fern', bb: 40 });
  await tap('#confirmTrade .okay');
  await shows('.trade[data-id="3"] .lacking', 'You have 40');
});

test.each([404, 405])('a player who accepts an offer that is gone (%i) reads so', async (status) => {
  stage(390, 700).id = 'main';
  showTrade();
  await tap('.trade[data-id="3"]');
  await ask('POST', '/local/fail', { path: '/tradingpost/3', status });
  await tap('#confirmTrade .okay');
  await shows('#smokey', 'No trades are left');
  expect(find('#confirmTrade')).toBeNull();
});

test('a wish that the server no longer has disappears from the list', async () => {
  for (const itemId of [115, 101]) await ask('PUT', '/fynapi/1/wishlist', { itemId, qty: 1 }, 'fern');
  showWishList(theUser.userId);
  await vi.waitFor(() => expect(document.querySelectorAll('#wishList .storeButton')).toHaveLength(2));
  await ask('DELETE', '/fynapi/1/wishlist/1', undefined, 'fern');
  await tap('#wishList .storeButton:last-of-type');
  await tap('#wishListItem .remove');
  await vi.waitFor(() => expect(document.querySelectorAll('#wishList .storeButton')).toHaveLength(1));
  expect(find('#wishListItem')).toBeNull();
  // After a lost response, the list shows whether the wish was removed.
  await ask('POST', '/local/fail', { path: '/wishlist/2', status: 0 });
  await tap('#wishList .storeButton');
  await tap('#wishListItem .remove');
  await shows('#wishList', 'No wishes yet');
  expect(find('#wishListItem')).toBeNull();
});

test.each([
  ['the list of wishes', '/wishlist/user'],
  ['the items on the list', '/item/id'],
])('after a failure, trying again loads %s', async (_, path) => {
  await ask('PUT', '/fynapi/1/wishlist', { itemId: 115, qty: 1 }, 'fern');
  await ask('POST', '/local/fail', { path, status: 500 });
  showWishList(theUser.userId);
  await tap('#wishList .emptyList .button');
  await vi.waitFor(() => expect(document.querySelectorAll('#wishList .storeButton')).toHaveLength(1));
});
