import { expect, test } from 'vitest';
import { farmClient, newMessages, serve, world } from '../testing.ts';

serve();

interface GiftList {
  gifts: { giftId: string; itemId?: number; canPeek: boolean; canUnwrap: boolean }[];
  timeRemainingTillOpening: number;
}

test('a gift costs its price and a fee, stays hidden until the basket opens, and can then be moved to the barn', async () => {
  const ask = world('gifts');
  const [fern, moss] = [await farmClient(ask, 'fern'), await farmClient(ask, 'moss', 'fern')];
  const read = async () =>
    (await ask<GiftList>('GET', `/fynapi/user/${fern.me}/plot/1_0/gifts?size=50&offset=0`, undefined, 'fern'))
      .body;
  await fern.act('POST', '/1/plot/1_0/buyLand/4', { payType: 'fc' });
  await fern.on('1_0', 'place/660', { source: 'store', payType: 'bb' });
  // Three carrots cost 2 each. The fee of 10 doubles twice.
  const order = { itemId: 101, source: 'store', payType: 'bb', giftPayType: 'bb', quantity: 3 };
  const { Accounts } = await moss.on('1_0', 'gift/101', order);
  expect(Accounts?.[moss.me]?.credits).toBe(500 - 6 - 40);
  expect((await moss.on('1_0', 'gift/101', { ...order, quantity: 50 })).stringKey).toBe(
    'bodyNotEnoughCredits',
  );

  const closed = await read();
  expect(closed).toMatchObject({
    gifts: [{ canPeek: true, canUnwrap: false }],
    timeRemainingTillOpening: 600,
  });
  expect(closed.gifts[0]).not.toHaveProperty('itemId');
  const gift = `/user/${fern.me}/plot/1_0/gift/${closed.gifts[0]?.giftId}`;
  expect((await moss.act('GET', `${gift}/peek`)).status).toBe(403);
  const early = await fern.act('GET', `${gift}/unwrap`);
  expect(early.Notification).toMatchObject([{ type: 'error' }]);
  await fern.wait(600);
  expect((await fern.act('GET', `${gift}/unwrap`)).Misc?.giftItem).toMatchObject({ itemId: 101, count: 3 });
  await fern.act('GET', `${gift}/move`);
  expect((await fern.barn()).find(({ itemId }) => itemId === 101)?.count).toBe(8);
  expect((await read()).gifts).toEqual([]);
});

test('two friends exchange plants once the owner accepts, or get them back after a day', async () => {
  const ask = world('trade');
  const [fern, moss] = [await farmClient(ask, 'fern'), await farmClient(ask, 'moss', 'fern')];
  const carrots = async ({ barn }: typeof fern) => (await barn()).find(({ itemId }) => itemId === 101)?.count;
  await ask('POST', '/local/give', { to: 'fern', items: { Corn: 1 } });
  const put = async ({ act, owner }: typeof fern, itemId: number) =>
    (await act('PUT', `/1/user/${owner}/plot/1_4/trade`, { source: 'inventory', itemId })).Accounts?.[owner]
      ?.sectors?.sector_1_4;

  await put(moss, 101);
  expect(await carrots(moss)).toBe(4);
  await fern.wait(86_400);
  expect([await carrots(moss), (await fern.plot('1_4'))?.details]).toEqual([5, {}]);

  await put(moss, 101);
  const open = await put(fern, 103);
  expect(open?.actions).toMatchObject({ acceptTrade: 1 });
  // The previous offer can no longer be accepted.
  await put(moss, 101);
  expect((await fern.act('POST', `/1/user/plot/1_4/trade/${open?.tradeId}`, {})).status).toBe(404);
  const { tradeId } = (await fern.plot('1_4')) ?? {};
  await fern.act('POST', `/1/user/plot/1_4/trade/${tradeId}`, {});
  expect(await fern.plot('1_4')).toMatchObject({ occupant: { itemId: 101 }, isFriend: 1 });
  expect((await moss.barn()).find(({ itemId }) => itemId === 103)?.count).toBe(1);
});

test('the heaviest cockerel of the day wins, and only its owner and the spies see the weight', async () => {
  const ask = world('contest');
  const [fern, moss] = [await farmClient(ask, 'fern'), await farmClient(ask, 'moss', 'fern')];
  const land = (await fern.act('GET', '/1/plot/1_0/buyList')).body as unknown as {
    id: number;
    pool: string;
  }[];
  await fern.act('POST', `/1/plot/1_0/buyLand/${land.find(({ pool }) => pool === 'contest')?.id}`, {
    payType: 'bb',
  });
  await fern.on('1_0', 'place/663', { source: 'store', payType: 'bb' });
  const feed = () =>
    fern.act('POST', `/2/user/${fern.me}/plot/1_0/applyItem/613?plotType=sector`, {
      source: 'store',
      payType: 'bb',
    });
  expect((await feed()).Misc?.deltaWeight).toBeGreaterThan(0);
  expect((await moss.plot('1_0'))?.occupant).not.toHaveProperty('weight');
  await moss.on('1_0', 'spy');
  // The owner is notified of the rub, but not of the spy.
  await moss.on('1_0', 'rub');
  expect((await newMessages(ask, 'fern')).map(({ system }) => system?.data)).toEqual([
    { userId: fern.me, crd: '1_0', action: 'rub' },
  ]);
  expect((await moss.plot('1_0'))?.occupant.weight).toBe((await fern.plot('1_0'))?.occupant.weight);
  await fern.wait(86_400);
  expect((await fern.plot('1_0'))?.occupant.itemId).toBe(0);
  expect((await fern.barn()).map(({ itemStringKey }) => itemStringKey)).toContain('GoldenCorn');
});
