import { beforeEach, expect, test, vi } from 'vitest';
import { theGMsgs } from '../../vod/caches/messages.ts';
import { theGInvites } from '../../vod/caches/own.ts';
import { http } from '../../vod/http.ts';
import type { TubeMessage } from '../../vod/records.ts';
import { ask, newWorld, requests } from '../../vod/testing.ts';
import { User } from '../../vod/user/user.ts';
import { theUser } from '../../vod/users.ts';
import { createApi } from '../api/fynAPI.ts';
import { fyn } from '../fyn.ts';
import { type Team, theGuilds } from './guilds.ts';

/** The team that the player is in. */
let own: Team;

beforeEach(async () => {
  vi.restoreAllMocks();
  await newWorld('guilds');
  fyn.api = createApi();
  new User();
  await new Promise<void>((done, fail) => theUser.me('moss', () => done(), fail));
  http.apiKey = 'moss';
  own = await new Promise((done, fail) => theGuilds.mine(done, fail));
});

const notice = (guild: TubeMessage['guild']): TubeMessage => ({
  msgId: '1',
  created: 0,
  userId: theUser.userId,
  guild,
});

test('whoever looks at another team stays in their own', () => {
  const asked = requests();
  theGuilds.sync('other');
  asked[0]?.answer({ ...own, _id: 'other', members: { somebody: { created: 1 } } });
  expect([theGuilds.guildId, theGuilds.getFromCache('other')?._id]).toEqual([own._id, 'other']);
});

test('a service that cannot tell takes nobody out of their team, and one that can does', () => {
  const asked = requests();
  const failed = vi.fn();
  const look = (): void => {
    theGuilds.doubt();
    theGuilds.mine(() => {}, failed);
  };
  look();
  for (let i = 0; i < asked.length; i++) asked[i]?.refuse(500, { status: 500 });
  expect([failed.mock.lastCall?.[0], theGuilds.guildId]).toEqual([500, own._id]);
  asked.length = 0;
  look();
  asked[0]?.answer({ [theUser.userId]: { _id: theUser.userId, display: 'Moss' } });
  expect([failed.mock.lastCall?.[0], theGuilds.guildId]).toEqual([404, null]);
});

test.each<[string, () => void]>([
  ['looks', () => theGuilds.findOwn()],
  ['hears of it', () => theGuilds.hear(notice({ join: 1 }))],
  ['reads the old one', () => theGuilds.sync(own._id)],
])('who has changed teams on another device is in the new one once this one %s', async (_, learn) => {
  const { _id } = await ask<Team>('POST', '/1/guilds', { name: 'Night Owls' }, 'fern');
  // They have had a look at it here.
  await new Promise((done, fail) => theGuilds.get(_id, done, fail));
  await ask('DELETE', `/1/guilds/me/members/${theUser.userId}`, undefined, 'moss');
  await ask('POST', `/1/guilds/${_id}/members`, theUser.userId, 'moss');
  learn();
  await vi.waitFor(() => expect(theGuilds.guildId).toBe(_id));
});

test('invitations lapse for who joins a team on another device, and stay for who founds one there', async () => {
  const invitations = (): number => {
    const found = vi.fn();
    theGInvites.get(found);
    return Object.keys(found.mock.lastCall?.[0]).length;
  };
  const { userId } = theUser;
  const system = { guildId: 'owls' };
  theGInvites.add({ msgId: '2', created: Date.now(), userId: 'reed', targetId: userId, system });
  await ask('DELETE', `/1/guilds/me/members/${userId}`, undefined, 'moss');
  const { _id } = await ask<Team>('POST', '/1/guilds', { name: 'Night Owls' }, 'moss');
  theGuilds.hear(notice({ join: 1 }));
  await vi.waitFor(() => expect(theGuilds.guildId).toBe(_id));
  expect(invitations()).toBe(1);
  await ask('DELETE', `/1/guilds/me/members/${userId}`, undefined, 'moss');
  await ask('POST', `/1/guilds/${own._id}/members`, userId, 'moss');
  theGuilds.hear(notice({ join: 1 }));
  await vi.waitFor(() => expect(theGuilds.guildId).toBe(own._id));
  expect(invitations()).toBe(0);
});

test('nobody hears that a player has no team before the service can tell', () => {
  theGuilds.setGuild();
  const told = vi.fn();
  addEventListener('fyn.team', told, { once: true });
  const asked = requests();
  const [done, failed] = [vi.fn(), vi.fn()];
  theGuilds.expire(own._id);
  theGuilds.mine(done, failed);
  asked[0]?.refuse(500, { status: 500 });
  expect([failed.mock.calls.length, told.mock.calls.length]).toEqual([1, 0]);
  theGuilds.mine(done, failed);
  asked[1]?.answer(own);
  expect([done.mock.calls.length, told.mock.calls.length]).toEqual([1, 1]);
});

test('who leaves a team leaves its chat, and an answer that was on its way does not bring them back', () => {
  const asked = requests();
  theGMsgs.add(theUser.userId, { msgId: 'line', created: Date.now(), guild: { text: 'Hello' } });
  theGuilds.sync(own._id);
  theGuilds.hear(notice({ leave: theUser.userId }));
  asked[0]?.answer(own);
  expect([theGuilds.guildId, theGuilds.member()]).toEqual([null, false]);
  theGMsgs.get(theUser.userId, (lines) => expect(lines).toEqual([]));
});

test('the next player of this page finds again what was said in their own team', async () => {
  await ask('POST', '/1/guilds', { name: 'Night Owls' }, 'fern');
  await new Promise<void>((done, fail) => theUser.me('fern', () => done(), fail));
  http.apiKey = 'fern';
  theGMsgs.add(theUser.userId, { msgId: 'line', created: Date.now(), guild: { text: 'Hello' } });
  const team = await new Promise<Team>((done, fail) => theGuilds.mine(done, fail));
  expect(team.name).toBe('Night Owls');
  theGMsgs.get(theUser.userId, (lines) => expect(lines).toHaveLength(1));
});

test('invitations that are sent or withdrawn at once all count, whichever is answered last', async () => {
  const guests = await Promise.all(
    ['fern', 'reed'].map(async (key) => {
      const { user } = await ask<{ user: { userId: string } }>('GET', '/1/me?device=1', undefined, key);
      return user.userId;
    }),
  );
  for (const wait of ['late', 'delay']) {
    for (const verb of ['invite', 'uninvite'] as const) {
      await ask('POST', '/local/fail', { path: '/invites', status: 200, [wait]: 150 });
      await Promise.all(
        guests.map((guest) => new Promise((done, fail) => theGuilds[verb](guest, done, fail))),
      );
      const invited = verb === 'invite' ? guests : [];
      await vi.waitFor(() => expect(guests.filter((guest) => theGuilds.invited(guest))).toEqual(invited));
    }
  }
});
