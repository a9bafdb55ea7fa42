/*
 * Checks that the page keeps the right team for the player while responses fail, arrive late or
 * overtake each other, and while the team changes on another device. Before each test, `moss`
 * signs in and `mine` makes their team the current one. Some tests answer the captured requests by
 * hand to control the order. Others let `ask` change the team at the service without telling
 * `theGuilds`, as another device would.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { theGMsgs } from '../../vod/caches/messages.ts';
import { theGInvites } from '../../vod/caches/playerData.ts';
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

test('reading another team does not change the team of the player', () => {
  const asked = requests();
  theGuilds.sync('other');
  // The answer has no membership for the player, so `sync` caches the team but does not make it
  // the current one.
  asked[0]?.answer({ ...own, _id: 'other', members: { somebody: { created: 1 } } });
  expect([theGuilds.guildId, theGuilds.getFromCache('other')?._id]).toEqual([own._id, 'other']);
});

test('after a server error, the player stays in the team; if the server names no team, the player leaves it', () => {
  const asked = requests();
  const failed = vi.fn();
  const look = (): void => {
    theGuilds.expireMembership();
    theGuilds.mine(() => {}, failed);
  };
  look();
  // The length is read again in each round because a refused request can lead to another one:
  // after the profile, `mine` still tries the team that the last known profile names. That is why
  // the error is 500 and not 503.
  for (let i = 0; i < asked.length; i++) asked[i]?.refuse(500, { status: 500 });
  expect([failed.mock.lastCall?.[0], theGuilds.guildId]).toEqual([500, own._id]);
  // Without this, `asked[0]` below would still be a request from the first attempt.
  asked.length = 0;
  look();
  // This profile was read successfully and names no team, which `mine` reports as 404 after
  // clearing the current team.
  asked[0]?.answer({ [theUser.userId]: { _id: theUser.userId, display: 'Moss' } });
  expect([failed.mock.lastCall?.[0], theGuilds.guildId]).toEqual([404, null]);
});

// The first two ways mark the membership as outdated and call `mine`. The third finds that the old
// team no longer lists the player, ends the membership on this page, and then searches in the same
// way.
test.each<[string, () => void]>([
  ['asks for its own team', () => theGuilds.findOwn()],
  ['gets a message about it', () => theGuilds.onTeamMessage(notice({ join: 1 }))],
  ['reads the old team', () => theGuilds.sync(own._id)],
])('after a change of teams on another device, this one finds the new team when it %s', async (_, learn) => {
  const { _id } = await ask<Team>('POST', '/1/guilds', { name: 'Night Owls' }, 'fern');
  // The new team is already cached here.
  await new Promise((done, fail) => theGuilds.get(_id, done, fail));
  // Both changes bypass `theGuilds`, so `guildId` still names the old team when `learn` runs, and
  // the cached copy of the new team does not list the player yet.
  await ask('DELETE', `/1/guilds/me/members/${theUser.userId}`, undefined, 'moss');
  await ask('POST', `/1/guilds/${_id}/members`, theUser.userId, 'moss');
  learn();
  await vi.waitFor(() => expect(theGuilds.guildId).toBe(_id));
});

test('joining a team on another device cancels all invitations, founding one does not', async () => {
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
  // The same message arrives in both cases. What differs is whether the player leads the team that
  // `mine` then finds: a founder does, and keeps the invitation.
  theGuilds.onTeamMessage(notice({ join: 1 }));
  await vi.waitFor(() => expect(theGuilds.guildId).toBe(_id));
  expect(invitations()).toBe(1);
  await ask('DELETE', `/1/guilds/me/members/${userId}`, undefined, 'moss');
  await ask('POST', `/1/guilds/${own._id}/members`, userId, 'moss');
  theGuilds.onTeamMessage(notice({ join: 1 }));
  await vi.waitFor(() => expect(theGuilds.guildId).toBe(own._id));
  expect(invitations()).toBe(0);
});

test('the screens are not notified that the player has no team before the service confirms it', () => {
  // This raises `fyn.team` itself, so it must come before the listener is added.
  theGuilds.setGuild();
  const notified = vi.fn();
  addEventListener('fyn.team', notified, { once: true });
  const asked = requests();
  const [done, failed] = [vi.fn(), vi.fn()];
  // The cached profile still names the team. With the team expired, `mine` has to request it, and
  // `asked[0]` is that request.
  theGuilds.expire(own._id);
  theGuilds.mine(done, failed);
  asked[0]?.refuse(500, { status: 500 });
  expect([failed.mock.calls.length, notified.mock.calls.length]).toEqual([1, 0]);
  theGuilds.mine(done, failed);
  asked[1]?.answer(own);
  expect([done.mock.calls.length, notified.mock.calls.length]).toEqual([1, 1]);
});

test('leaving a team clears its chat, and a late response does not bring the player back', () => {
  const asked = requests();
  theGMsgs.add(theUser.userId, { msgId: 'line', created: Date.now(), guild: { text: 'Hello' } });
  // This request starts while the player is still a member. When its answer arrives, `guildId` has
  // changed, so `sync` ignores the team although it still lists the player.
  theGuilds.sync(own._id);
  theGuilds.onTeamMessage(notice({ leave: theUser.userId }));
  asked[0]?.answer(own);
  expect([theGuilds.guildId, theGuilds.member()]).toEqual([null, false]);
  theGMsgs.get(theUser.userId, (lines) => expect(lines).toEqual([]));
});

test('the next player on this page still has the chat of their own team', async () => {
  await ask('POST', '/1/guilds', { name: 'Night Owls' }, 'fern');
  await new Promise<void>((done, fail) => theUser.me('fern', () => done(), fail));
  http.apiKey = 'fern';
  theGMsgs.add(theUser.userId, { msgId: 'line', created: Date.now(), guild: { text: 'Hello' } });
  // If `guildId` still named the team of `moss` here, `setGuild` would take this for a change of
  // teams and clear the chat.
  const team = await new Promise<Team>((done, fail) => theGuilds.mine(done, fail));
  expect(team.name).toBe('Night Owls');
  theGMsgs.get(theUser.userId, (lines) => expect(lines).toHaveLength(1));
});

test('parallel invitations and withdrawals all take effect, whichever response arrives last', async () => {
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
      // An action succeeds even if its response was too old to be stored, so the cached team may
      // need another read before it shows both changes.
      await vi.waitFor(() => expect(guests.filter((guest) => theGuilds.invited(guest))).toEqual(invited));
    }
  }
});
