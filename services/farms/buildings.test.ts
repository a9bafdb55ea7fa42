/*
 * Plays through the farm hand, the sanctuary and a pet, using requests as the game sends them.
 * Each test has a world of its own and moves its time forward with `wait`, so the steps within a
 * test build on each other and their order matters. The tests also rely on the initial farms, such
 * as the farm hand at 0_0 and the sanctuary at 0_2.
 */
import { expect, test } from 'vitest';
import { farmClient, serve, world } from '../testing.ts';

serve();

test('a member’s farm hand waters and harvests, rests, and can be activated again', async () => {
  const ask = world('hand');
  const { me, act, account, status, barn, wait } = await farmClient(ask, 'fern');
  const hand = async () => (await account()).freeholds?.freehold_0_0;
  expect((await hand())?.occupant.status).toBe('locked');
  await act('POST', `/1/user/${me}/use/8_630`, { source: 'store', payType: 'vc' });
  await act('GET', '/farmHand/activate');
  expect(await hand()).toMatchObject({ occupant: { status: 'working', numBuilt: 1, numDebug: 1 } });
  // The carrot is watered immediately, ripens, and is harvested in the next round.
  const carrots = async () => (await barn()).find(({ itemId }) => itemId === 101)?.count ?? 0;
  const before = await carrots();
  await wait(60);
  // More carrots in the barn and no status on the plot together show that the crop was harvested
  // and not just delivered.
  expect([(await carrots()) > before, await status('0_1')]).toEqual([true, undefined]);
  // This brings the time since activation to 600 seconds, when the farm hand has stopped working.
  await wait(540);
  expect((await hand())?.occupant.status).toBe('resting');
  // A resting farm hand is not idle, so activating it changes nothing and reports a problem, which
  // is the one notification.
  expect((await act('GET', '/farmHand/activate')).Notification).toHaveLength(1);
  await wait(300);
  expect((await hand())?.actions).toHaveProperty('activate');
});

test('a sanctuary full of helpers increases harvests for an hour', async () => {
  const ask = world('sanctuary');
  const [fern, moss] = [await farmClient(ask, 'fern'), await farmClient(ask, 'moss')];
  await ask('POST', '/local/give', { to: 'moss', items: { Butterfly: 12 } });
  const sent = await moss.act('POST', `/1/sanctuary/${fern.me}/cupid/608`, {
    source: 'inventory',
    quantity: 12,
  });
  // Of the 12 butterflies only 10 fit, and the other 2 must stay in the barn.
  expect(sent.Accounts?.[fern.me]?.freeholds?.freehold_0_2?.occupant.elves).toBe(10);
  expect((await moss.barn()).find(({ itemId }) => itemId === 608)?.count).toBe(2);
  const { Notification } = await fern.act('POST', '/1/user/plot/0_0/harvest?plotType=sector');
  expect(Notification).toMatchObject([{ bonus: 1 }]);
  // The hour ends the bonus and also empties the sanctuary, which can then be filled again.
  await fern.wait(3600);
  expect((await fern.account()).freeholds?.freehold_0_2?.occupant.elves).toBe(0);
});

test('a friend’s pet can be tested, healed, and petted once an hour', async () => {
  const ask = world('pet');
  const moss = await farmClient(ask, 'moss', 'fern');
  await ask('POST', '/local/give', { to: 'moss', items: { PetTest: 2, PetMask: 1, Milk: 2 } });
  const treat = (id: number) =>
    moss.act('POST', `/2/user/${moss.owner}/plot/0_4/applyItem/${id}?plotType=freehold`, {
      source: 'inventory',
    });
  expect((await treat(609)).Misc?.testResult).toBe('sick');
  await treat(610);
  expect((await treat(609)).Misc?.testResult).toBe('well');
  // Both tests are counted, the one before the mask and the one after it, but only the first was
  // positive.
  expect((await moss.act('GET', '/2/disease/stats')).body).toMatchObject({ healthtest: 2, positive: 1 });
  const given = await moss.on('0_4', 'donate/403/use/2?plotType=freehold');
  expect(given.Accounts?.[moss.owner]?.freeholds?.freehold_0_4?.details.phase?.list?.all?.value).toBe(50);
  const pet = async () => (await moss.on('0_4', 'pet?plotType=freehold')).Notification?.length;
  // The elements of the array are awaited one after the other, so the second call comes within the
  // hour of the first and gets the notification.
  expect([await pet(), await pet()]).toEqual([0, 1]);
});
