/*
 * Plays auctions and trades through requests to the game and checks the statuses, balances and
 * barns that result. Each test builds its own world, gets its players from `farmClient`, and uses
 * `/local/` addresses to hand out items or to steer a rival bidder. Auctions settle only as time
 * passes, so balances are read again after `wait`. The steps within a test build on each other:
 * every expected balance follows from the one before it.
 */
import { expect, test } from 'vitest';
import { LETTER } from '../../src/fyn/models/letterTypes.ts';
import { type Ask, farmClient, newMessages, serve, world } from '../testing.ts';

serve();

interface Listings {
  listings: { id: number; itemId: number; bidAmount: number; numBids: number }[];
}
/** Returns the types of the messages that the auction house has sent to a player. */
const letterTypes = async (ask: Ask, key: string): Promise<unknown[]> =>
  (await newMessages(ask, key)).map(({ msg }) => msg?.type);

test('the highest bidder wins an auction for little more than the second-highest bid, and the others keep their money', async () => {
  const ask = world('auction');
  const players = {
    fern: await farmClient(ask, 'fern'),
    moss: await farmClient(ask, 'moss'),
    reed: await farmClient(ask, 'reed'),
  };
  const { fern, moss, reed } = players;
  const money = async () => [
    (await fern.account()).credits,
    (await moss.account()).credits,
    (await reed.account()).credits,
  ];
  const carrots = (await fern.barn()).find(({ itemId }) => itemId === 101);
  await fern.act('POST', `/1/auction/create/${carrots?.id}`, {
    quantity: 3,
    listingType: 'standard',
    startAmount: 10,
  });
  const search = '/fynapi/1/auction/listings?filter=user&state=active&type=all&sortBy=endingAt&sortDir=asc';
  const [lot] = (await ask<Listings>('GET', search, undefined, 'fern')).body.listings;
  // A misspelled search gets an error.
  expect((await fern.act('GET', '/1/auction/listings?state=open')).status).toBe(400);
  const bid = ({ act }: typeof fern, amount: number) =>
    act('POST', `/1/auction/${lot?.id}/bid`, { bid: amount });

  // Three refusals: the seller's bid on the own lot, 9 below the start of 10, and 501 from a
  // player who has 500.
  expect([(await bid(fern, 20)).status, (await bid(moss, 9)).status, (await bid(moss, 501)).status]).toEqual([
    406, 406, 406,
  ]);
  // A bid is a maximum, and the listing shows only what is needed to lead. Moss offers 50, but the
  // price stays at the start of 10. Reed's 30 loses and lifts it to 30; reed's 80 then leads at 50
  // + 1 = 51.
  expect((await bid(moss, 50)).Misc?.listing).toMatchObject({ bidAmount: 10, numBids: 1 });
  expect((await bid(reed, 30)).Misc).toMatchObject({ listing: { bidAmount: 30 }, outbid: 1 });
  expect((await bid(reed, 80)).Misc?.listing).toMatchObject({ bidAmount: 51 });
  // The leader's whole maximum is held, not the price shown: 500 - 80 = 420 for reed. Moss has the
  // 50 back, and fern has paid a fee of 5.
  expect(await money()).toEqual([495, 500, 420]);
  await fern.wait(1800);
  // Once the auction is over, reed gets 80 - 51 = 29 back, which makes 449, and fern receives 51,
  // which makes 546.
  expect(await money()).toEqual([546, 500, 449]);
  expect((await reed.barn()).find(({ itemId }) => itemId === 101)?.count).toBe(8);
  expect([await letterTypes(ask, 'fern'), await letterTypes(ask, 'moss')]).toEqual([
    [LETTER.sold],
    expect.arrayContaining([LETTER.outbid]),
  ]);
});

test('the trading post accepts only complete payments and limits the number of trades', async () => {
  const ask = world('post');
  const { act, barn, account } = await farmClient(ask, 'fern');
  const trade = async (id: number) => (await act('POST', `/1/tradingpost/${id}/trade`, {})).status;
  await ask('POST', '/local/give', { to: 'fern', items: { Egg: 4, Milk: 1 } });
  // Trade 2 wants 4 Egg and 2 Milk. The refusal must leave the goods in the barn, or one more Milk
  // would not be enough below.
  expect(await trade(2)).toBe(406);
  await ask('POST', '/local/give', { to: 'fern', items: { Milk: 1 } });
  expect(await trade(2)).toBe(200);
  expect((await barn()).map(({ itemStringKey }) => itemStringKey)).toEqual(
    expect.not.arrayContaining(['Egg', 'Milk']),
  );
  // Trade 3 costs 100 barn bucks and is open once a day, so the second try gets 405 and costs
  // nothing: 500 - 100 = 400.
  expect([await trade(3), await trade(3), (await account()).credits]).toEqual([200, 405, 400]);
});

test('a rival keeps bidding up to a maximum, and a high start bid costs a higher fee', async () => {
  const ask = world('rival');
  const fern = await farmClient(ask, 'fern');
  const steer = (more: object): Promise<unknown> => ask('POST', '/local/auction', { listing: 1002, ...more });
  const bid = async (amount: number): Promise<void> =>
    void (await fern.act('POST', '/1/auction/1002/bid', { bid: amount }));
  // The address of a single listing answers with a list too, hence the index.
  const lot = async () =>
    (await ask<Listings['listings']>('GET', '/fynapi/1/auction/listings/1002', undefined, 'fern')).body[0];
  await steer({ rival: 'reed', most: 60, endsIn: 20_000 });
  await bid(30);
  await fern.wait(5);
  expect(await lot()).toMatchObject({ numBids: 2, bidAmount: expect.any(Number) });
  expect((await fern.account()).credits).toBe(470);
  await bid(100);
  await fern.wait(5);
  await fern.wait(20);
  // The rival stops at 60, and that becomes the price. Of the 100 held, 40 come back: 500 - 60 =
  // 440.
  expect([(await lot())?.bidAmount, (await fern.account()).credits]).toEqual([60, 440]);

  const [stack] = await fern.barn();
  const listing = { quantity: 1, listingType: 'standard', startAmount: 200 };
  await fern.act('POST', `/1/auction/create/${stack?.id}`, listing);
  // The fee is 440 - 410 = 30 for a start of 200, against 5 for the start of 10 in the first test.
  expect((await fern.account()).credits).toBe(410);
});
