/*
 * Tests teams, leaderboards and fishing through requests to the server. Each test opens a world
 * under its own name and acts there as one or two players. The steps within a test build on each
 * other, so their order matters: membership, balances and bait carry over from one step to the
 * next.
 */
import { expect, test } from 'vitest';
import type { TeamRecord } from '../../src/vod/records.ts';
import { farmClient, newMessages, serve, who, world } from '../testing.ts';

serve();

test('a player founds a team, a friend joins by invitation, and becomes the lead when the founder leaves', async () => {
  const ask = world('team');
  const [fern, moss] = [await who(ask, 'fern'), await who(ask, 'moss')];
  const team = async (method: string, path: string, body: unknown, key: string) =>
    ask<TeamRecord>(method, `/1/guilds${path}`, body, key);
  const { body: made } = await team('POST', '', { name: 'Owls' }, 'fern');
  expect(made).toMatchObject({ c: 1, members: { [fern.userId]: { admin: 1 } } });
  // What the founder has left after paying for the team.
  expect((await ask('GET', `/1/wallets/${fern.userId}`, undefined, 'fern')).body).toEqual({ points: 80 });
  await team('POST', `/${made._id}/privacy`, { pub: 0, minLevel: 0, casual: 1, focus: 1 }, 'fern');

  const old = `/me/members/${moss.userId}`;
  const enter = async () => (await team('POST', `/${made._id}/members`, moss.userId, 'moss')).status;
  // At first moss is still in another team and has no invitation. Leaving that team is not enough,
  // because the new one is no longer public.
  expect([await enter(), (await team('DELETE', old, undefined, 'moss')).status, await enter()]).toEqual([
    403, 200, 403,
  ]);
  await team('POST', '/me/invites', moss.userId, 'fern');
  expect((await newMessages(ask, 'moss')).at(-1)?.system).toMatchObject({ guildName: 'Owls' });
  expect(await enter()).toBe(200);

  await newMessages(ask, 'moss');
  await team('POST', `/${made._id}/msgs`, { text: 'Hello' }, 'fern');
  expect((await newMessages(ask, 'moss')).at(-1)?.guild).toEqual({ text: 'Hello' });
  await ask('POST', `/1/contacts/${moss.userId}/ignores`, { userId: fern.userId }, 'moss');
  await team('POST', `/${made._id}/msgs`, { text: 'Can you hear me?' }, 'fern');
  // This later message shows that moss still receives messages. As it is the only one in the list,
  // the chat from the ignored player was held back.
  await ask('POST', '/local/message', { to: 'moss', message: { msg: { text: 'Anything else?' } } });
  expect(await newMessages(ask, 'moss')).toEqual([
    expect.objectContaining({ msg: { text: 'Anything else?' } }),
  ]);
  expect((await team('PUT', '/me/motd', 'Ours', 'moss')).status).toBe(403);
  await team('DELETE', `/me/members/${fern.userId}`, undefined, 'fern');
  // Works only because the lead passed to moss when fern left.
  expect((await team('PUT', '/me/motd', 'Ours', 'moss')).body).toMatchObject({ motd: 'Ours', c: 1 });
});

test('a harvest counts on the leaderboards of the farmer and of the team', async () => {
  const ask = world('boards');
  const { me, act } = await farmClient(ask, 'moss');
  const score = async (id: string, board: number) =>
    (await ask<{ s: number; r: number }>('GET', `/gc/kp/1/gscores/${id}/${board}`, undefined, 'moss')).body;
  const { s: before } = await score(me, 2);
  const harvest = await act('POST', '/1/user/plot/0_0/harvest?plotType=sector');
  const profit = (harvest.Notification?.[0]?.count ?? 0) * 2;
  // Both boards are read under the farmer's own ID and show the same profit.
  expect([before, (await score(me, 2)).s, (await score(me, 23)).s]).toEqual([0, profit, profit]);
  const { body: friends } = await ask('GET', `/gc/kp/1/gleaders/1/${me}?offset=0&size=1`, undefined, 'moss');
  expect(friends).toMatchObject([{ u: me, r: 1, s: 1200 + profit }]);
});

test('a member fishes for the team with bait from the barn, three times a day for free and then for money', async () => {
  const ask = world('fishing');
  const moss = await farmClient(ask, 'moss');
  // Sets both balances, so that nothing else can pay for a cast when the coins are at 0.
  const money = (fc: number) => ask('POST', '/local/player', { to: 'moss', fc, points: 0 });
  const fish = async (pay: 0 | 1) => {
    const bait = (await moss.barn()).find(({ itemStringKey }) => itemStringKey === 'Hay');
    return ask<{ last: { w: number } }>('POST', `/1/fishs/${moss.me}`, { stackId: bait?.id, pay }, 'moss');
  };
  const casts = [await fish(0), await fish(0), await fish(0), await fish(0)];
  // One coin pays for one cast; the next cast fails for want of money.
  for (const coins of [1, 0]) {
    await money(coins);
    casts.push(await fish(1));
  }
  expect(casts.map(({ status }) => status)).toEqual([200, 200, 200, 404, 200, 436]);
  // Refused casts have no last and add 0.
  const weight = casts.reduce((sum, { body }) => sum + (body.last?.w ?? 0), 0);

  const hay = (await moss.barn()).find(({ itemStringKey }) => itemStringKey === 'Hay');
  // Four casts succeeded and used up one Hay each, while the refused ones used none.
  expect(hay?.count).toBe(6);
  const { body: team } = await ask<TeamRecord>('GET', '/1/guilds/me', undefined, 'moss');
  const { body: quests } = await ask('GET', `/1/trophys/${team._id}`, undefined, 'moss');
  expect(quests).toMatchObject({ fishCount10: { p: 4 }, fish2000: { p: weight } });

  // Seven days cross a Tuesday whatever day the test starts on, so the list of the week is empty
  // again.
  await moss.wait(7 * 24 * 3600);
  const { body: week } = await ask('GET', `/1/fishs/${moss.me}`, undefined, 'moss');
  expect(week).toMatchObject({ catches: [] });
});
