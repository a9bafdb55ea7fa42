import { expect, test } from 'vitest';
import type { ActionReply, ShopReply } from '../../src/fyn/api/records.ts';
import { farmClient, newMessages, serve, world } from '../testing.ts';

serve();

const problems = ({ Notification = [] }: ActionReply) =>
  Notification.flatMap(({ type, stringKey }) => (type === 'error' ? [stringKey?.value] : []));

test('a farm starts with a ripe plant, a thirsty one, an empty plot and a locked one', async () => {
  const { account } = await farmClient(world('farm'), 'fern');
  const { sectors = {}, relationship } = await account();
  expect([Object.keys(sectors).length, relationship]).toEqual([35, 'self']);
  expect(sectors.sector_0_0).toMatchObject({ occupant: { status: 'has_harvest' }, actions: { harvest: 1 } });
  expect(sectors.sector_0_1).toMatchObject({ occupant: { status: 'needs_water' }, actions: { water: 1 } });
  expect(sectors.sector_0_3).toMatchObject({ occupant: { itemId: 0 }, actions: { plant: { store: true } } });
  expect(sectors.sector_3_0).toMatchObject({ plotLocked: { bbs: 1 }, actions: {} });
});

test('a seed from the store is watered twice, ripens, waits for the player, and is harvested into the barn', async () => {
  const ask = world('life');
  const { on, wait, status, barn, act, plot } = await farmClient(ask, 'fern');
  const { body: shop } = await ask<ShopReply>('GET', '/fynapi/1/shop/1', undefined, 'fern');
  const potato = shop.shopItems[1]?.find(({ itemStringKey }) => itemStringKey === 'Potato');
  const id = potato?.itemId;
  await on('0_3', `place/${id}`, { source: 'store', payType: 'bb', itemId: id });
  expect(await status('0_3')).toBe('needs_water');
  await on('0_3', 'build');
  expect((await plot('0_3'))?.timeRemainTillAction).toEqual({ timeLeft: 25 });
  expect(problems(await on('0_3', 'build'))).toEqual(['errorDoesNotNeedBuild']);
  await wait(25);
  await on('0_3', 'build');
  // Ripe plants do not wither.
  await wait(30 * 86_400);
  expect(await status('0_3')).toBe('has_harvest');
  const { Notification } = await act('POST', '/1/user/plot/0_3/harvest?plotType=sector');
  expect(Notification).toMatchObject([{ type: 'harvestInfo', itemId: id }]);
  expect((await barn()).find(({ itemId }) => itemId === id)?.count).toBe(Notification?.[0]?.count);
  expect(await plot('0_3')).toMatchObject({ occupant: { itemId: 0 } });
});

test('a purchase or planting that fails changes nothing', async () => {
  const ask = world('money');
  const { me, on, account, act, barn, plot } = await farmClient(ask, 'fern');
  const before = await account();
  const refused = await act('POST', '/1/shop/301/buy/10', { payType: 'bb' });
  expect(refused).toMatchObject({ status: 406, stringKey: 'bodyNotEnoughCredits' });
  // Corn does not grow on a meadow, so nothing is charged.
  expect((await on('2_3', 'place/103', { source: 'store', payType: 'bb' })).status).toBe(406);
  expect((await on('0_3', 'place/101', { source: 'inventory', location: 'nowhere' })).status).toBe(404);
  expect([await account(), (await plot('0_3'))?.occupant.itemId]).toEqual([before, 0]);

  const stacks = (await barn()).length;
  const { Accounts, Misc } = await act('POST', '/1/shop/103/buy/5', { payType: 'bb' });
  // Five at once are cheaper.
  expect(Accounts?.[me]?.credits).toBe(500 - 24);
  expect(Misc?.inventory?.zedo.idList).toHaveLength(stacks + 1);
});

test('a friend who waters gets a reward and the owner is notified; a stranger has to become a friend first', async () => {
  const ask = world('help');
  const moss = await farmClient(ask, 'moss', 'fern');
  const { Accounts } = await moss.on('0_1', 'build');
  expect(Accounts?.[moss.me]?.credits).toBe(502);
  expect(Accounts?.[moss.owner]?.sectors?.sector_0_1?.occupant.handled).toEqual({
    [moss.me]: { actions: ['water'] },
  });
  expect(await newMessages(ask, 'fern')).toMatchObject([
    {
      userId: moss.me,
      system: { fynUpdate: 'plot', data: { userId: moss.owner, crd: '0_1', action: 'water' } },
    },
  ]);
  const { body: guest } = await ask<{ apiKey: string }>('POST', '/1/users/register', { deviceId: 'd' });
  const stranger = await farmClient(ask, guest.apiKey, 'fern');
  expect(await stranger.on('2_0', 'input/410', { source: 'inventory' })).toMatchObject({
    status: 442,
    body: { data: { userId: stranger.owner } },
  });
});

test('a plot for friends can be planted only by a friend, and the owner can ask for it', async () => {
  const ask = world('friend plot');
  const fern = await farmClient(ask, 'fern');
  expect((await fern.plot('1_4'))?.actions).toEqual({ help: 1, lands: 1, swap: 1 });
  expect((await fern.act('GET', '/plot/1_4/help')).Notification).toEqual([]);
  const moss = await farmClient(ask, 'moss', 'fern');
  expect((await moss.plot('1_4'))?.actions).toEqual({ plant: { store: true }, trade: 1 });
});
