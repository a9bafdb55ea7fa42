/*
 * Checks the barn from the outside: requests are sent as the players Fern and Moss, and the
 * replies are compared with the barn and the balance afterwards. Each test names a world of its
 * own and gets its helpers for a player from farmClient. Within a test, the steps build on one
 * another: a stack is looked up first because the endpoints address it by its slot ID, and later
 * expectations count on the earlier sales and purchases.
 */
import { expect, test } from 'vitest';
import type { BarnStack, ShopReply, StoreOffer } from '../../src/fyn/api/records.ts';
import { farmClient, newMessages, serve, world } from '../testing.ts';

serve();

const named = (stacks: BarnStack[], key: string): BarnStack | undefined =>
  stacks.find(({ itemStringKey }) => itemStringKey === key);

test('items can be bought back for the price they were sold at, but only one sale at a time', async () => {
  const ask = world('sale');
  const { act, barn, account } = await farmClient(ask, 'fern');
  const carrots = named(await barn(), 'Carrot');
  const sell = (count: number) => act('POST', `/1/inventory/zedo/slot/${carrots?.id}/sell/${count}`, {});
  // A new barn holds 5 carrots, so takeFromBarn refuses to give 6, and the stack stays whole for
  // the sales below.
  expect((await sell(6)).status).toBe(406);
  expect((await sell(2)).Misc?.monetaryChange).toEqual({ bbs: 2 });
  await sell(3);
  // Sales of 2 and 3 use up all 5 carrots, and an empty stack is removed, not kept with a count of
  // 0. At 1 coin each, 505 means that the balance was 500 before.
  expect([named(await barn(), 'Carrot'), (await account()).credits]).toEqual([undefined, 505]);

  const recallable = async () =>
    (await ask<{ list: { _id: string }[] }>('GET', '/fynapi/1/undoSell?', undefined, 'fern')).body.list;
  // The latest sale comes first, so `last` is the sale of 3 carrots and `first` the one of 2.
  const [last, first] = await recallable();
  await act('POST', `/1/undoSell/slot/${last?._id}`, {});
  expect(await act('POST', `/1/undoSell/slot/${first?._id}`, {})).toMatchObject({
    stringKey: 'bodyBuyBackLimitReached',
  });
  expect([named(await barn(), 'Carrot')?.count, (await account()).credits]).toEqual([3, 502]);
  // Only the player's other devices are notified.
  expect(await newMessages(ask, 'fern')).toEqual([]);
});

test('the barn can be enlarged step by step, and a purchase that does not fit costs nothing', async () => {
  const ask = world('space');
  const { act, barn, account } = await farmClient(ask, 'fern');
  const buy = (id: number) => act('POST', `/1/shop/${id}/buy/1`, { payType: 'bb' });
  let id = 102;
  // Each item that is new to the barn takes a slot. The loop leaves `id` at an item that has not
  // been tried yet, so it cannot join a stack and needs a free slot.
  while ((await barn()).length < 20) await buy(id++);
  const { credits } = await account();
  expect(await buy(id)).toMatchObject({ status: 406, stringKey: 'bodyZedoFull' });
  expect((await account()).credits).toBe(credits);
  const { body } = await ask<{ upgrades: StoreOffer[] }>(
    'GET',
    '/fynapi/inventory/zedo/upgradeList',
    undefined,
    'fern',
  );
  const [next] = body.upgrades;
  const { Misc } = await act('GET', `/inventory/zedo/upgrade?payType=bbs&size=${next?.inventorySize}`);
  expect(Misc?.inventory?.zedo.maxSize).toBe(30);
  expect((await buy(id)).status).toBe(200);
});

test('using an emote raises its level, and a membership opens plots, even on a friend’s farm', async () => {
  const ask = world('use');
  const fern = await farmClient(ask, 'fern');
  const moss = await farmClient(ask, 'moss');
  await fern.act('POST', '/1/shop/700/buy/2', { payType: 'vc' });
  const unicorns = named(await fern.barn(), 'Unicorn');
  const used = await fern.act('POST', `/1/inventory/zedo/slot/${unicorns?.id}/use/2`, {});
  expect(used).toMatchObject({
    Accounts: { [fern.me]: { emoticons: { Unicorn: 2 } } },
    Misc: { itemUsed: {} },
  });

  expect((await moss.plot('5_0'))?.plotLocked).toEqual({ fwb: 1 });
  await fern.act('POST', `/1/user/${moss.me}/use/8_631`, { source: 'store', payType: 'vc' });
  expect((await moss.plot('5_0'))?.plotLocked).toBeUndefined();
  await moss.wait(8 * 86_400);
  // The lock is back once eight days, given in seconds, have passed.
  expect((await moss.plot('5_0'))?.plotLocked).toEqual({ fwb: 1 });
});

test('items bought with crop coins are stacked separately, and only a VIP can auction them', async () => {
  const ask = world('reserved');
  const { act, barn } = await farmClient(ask, 'fern');
  for (const payType of ['vc', 'fc', 'fc']) await act('POST', '/1/shop/700/buy/1', { payType });
  const stacks = (await barn()).filter(({ itemId }) => itemId === 700);
  expect(stacks.map(({ count, isPromo }) => [count, isPromo])).toEqual([
    [1, 0],
    [2, 2],
  ]);
  const list = async (place: number) =>
    (await act('POST', `/1/auction/create/${stacks[place]?.id}`, { quantity: 1 })).status;
  // The stack bought with "vc" can be auctioned. The one bought with "fc" has an isPromo of 2 and
  // is refused until the membership is used below.
  expect([await list(0), await list(1)]).toEqual([200, 406]);
  await ask('POST', '/local/give', { to: 'fern', items: { VipMonth: 1 } });
  const membership = named(await barn(), 'VipMonth');
  await act('POST', `/1/inventory/zedo/slot/${membership?.id}/use/1`, {});
  expect(await list(1)).toBe(200);
});

test('the store limits how many of some items a player can buy per day', async () => {
  const ask = world('caps');
  const { act, wait } = await farmClient(ask, 'fern');
  await ask('POST', '/local/player', { to: 'fern', points: 10_000 });
  const { body } = await ask<ShopReply>('GET', '/fynapi/1/shop/4,', undefined, 'fern');
  const wand = body.shopItems[4]?.find(({ itemStringKey }) => itemStringKey === 'MagicWand');
  const buy = async (count: number) =>
    (await act('POST', `/1/shop/${wand?.itemId}/buy/${count}`, { payType: 'vc' })).status;
  // The limit is 10: after 9, another 2 would make 11 and are refused, but 1 still fits. The
  // refused purchase does not count.
  expect([wand?.rateLimit?.limit, await buy(9), await buy(2), await buy(1)]).toEqual([10, 200, 406, 200]);
  await wait(86_401);
  expect(await buy(2)).toBe(200);
});
