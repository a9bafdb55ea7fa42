/*
 * Plays through trophies and quests over HTTP, each test in a world of its own. Items come from a
 * local route, sales go through the farm client, and the effects are read back from the service.
 */
import { expect, test } from 'vitest';
import type { QuestsRecord } from '../../src/fyn/api/records.ts';
import { farmClient, newMessages, serve, world } from '../testing.ts';

serve();

test('actions count for a trophy until it is won, which raises the level and opens a plot', async () => {
  const ask = world('trophy');
  const { me, act, plot, barn } = await farmClient(ask, 'fern');
  const trophies = async (path: string) =>
    (await ask('GET', `/fynapi/1/user/${me}/bling/${path}`, undefined, 'fern')).body;
  // The player starts with one trophy won and none in progress.
  expect([await trophies('completedTrophies'), await trophies('tInProgress')]).toEqual([[643], {}]);
  expect((await plot('4_0'))?.plotLocked).toEqual({ level: 2 });
  await ask('POST', '/local/give', { to: 'fern', items: { Egg: 10, Milk: 9 } });
  // The stack is looked up by key before every sale, since its id has to come from the current
  // barn.
  const sell = async (key: string, count: number) => {
    const stack = (await barn()).find(({ itemStringKey }) => itemStringKey === key);
    return act('POST', `/1/inventory/zedo/slot/${stack?.id}/sell/${count}`, {});
  };
  await sell('Egg', 10);
  await sell('Milk', 9);
  // All that was given has been sold, and the trophy is listed but not yet won. One more Milk
  // decides it.
  expect(await trophies('tInProgress')).toEqual({ 805: 0 });
  await ask('POST', '/local/give', { to: 'fern', items: { Milk: 1 } });
  await sell('Milk', 1);
  expect(await trophies('completedTrophies')).toEqual([643, 805]);
  expect((await plot('4_0'))?.plotLocked).toBeUndefined();
  const [letter] = await newMessages(ask, 'fern');
  // The letter names only the new trophy, while the total includes the one from the start.
  expect(letter?.system).toMatchObject({ newlyCompletedTrophyIds: [805], numTrophiesCompleted: 2 });
});

test('a completed daily quest brings its reward, and a quest can be skipped every ten minutes, or for credits', async () => {
  const ask = world('quests');
  const { me, act, barn } = await farmClient(ask, 'fern');
  const quests = async () =>
    (await ask<QuestsRecord>('GET', `/fynapi/1/user/${me}/quests`, undefined, 'fern')).body;
  // Skips whichever quest is first. The ids are read again each time because a skip replaces a
  // quest.
  const skip = async (query = '') =>
    act('DELETE', `/1/quests/${Object.keys((await quests()).userQuests)[0]}${query}`);
  expect((await skip()).status).toBe(200);
  expect(await skip()).toMatchObject({ name: 'CantSkip', data: { timeUntilSkip: 600 } });
  // Paying works during the pause and takes one credit.
  expect((await skip('?payType=vc')).Wallet).toEqual({ points: 99 });

  await ask('POST', '/local/give', { to: 'fern', items: { Corn: 10 } });
  const corn = (await barn()).find(({ itemId }) => itemId === 103);
  const open = Object.values((await quests()).userQuests);
  // The player began with the first three quests of the rotation. Two skips have replaced both
  // harvest quests with the next two, selling and feeding, so selling ten Corn now completes a
  // quest.
  expect(open.some(({ action }) => action === 'sell')).toBe(true);
  const { Notification, Misc } = await act('POST', `/1/inventory/zedo/slot/${corn?.id}/sell/10`, {});
  expect(Notification).toMatchObject([{ type: 'info', stringKey: { value: 'newlyCompletedUserQuest' } }]);
  expect(Misc?.userQuestsDataUpdated).toBe(1);
});
