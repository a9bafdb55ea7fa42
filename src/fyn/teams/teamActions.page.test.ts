/*
 * Checks inviting, leaving, founding and joining through what the player would see: the toast with
 * the id smokey, the busy indicator and the dialogs. Some tests catch the requests in a list and
 * answer them by hand, while others set up a world in which the ask function changes a team
 * without the page noticing. Leaving and founding are tried while the page's idea of the team is
 * outdated in this way.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { setClock } from '../../core/clock.ts';
import { ask, newWorld, requests } from '../../vod/testing.ts';
import { User } from '../../vod/user/user.ts';
import { theUser } from '../../vod/users.ts';
import { press } from '../../widgets/pressable.ts';
import { stage } from '../../widgets/testing.ts';
import { Wait } from '../../widgets/wait.ts';
import { createApi } from '../api/fynAPI.ts';
import { fyn } from '../fyn.ts';
import { type Team, theGuilds } from '../models/guilds.ts';
import { showNewTeam } from './newTeam.ts';
import { inviteAnyDay, inviteToTeam, leaveTeam } from './teamActions.ts';
import { showTeamProfile } from './teamProfile.ts';
import '../texts.ts';

beforeEach(() => vi.restoreAllMocks());

test('inviting a player shows the busy indicator, and inviting a member sends no request', () => {
  stage();
  new User();
  const members: Team['members'] = { [theUser.userId]: { created: 1, admin: 1 }, moss: { created: 1 } };
  const team: Team = { _id: 'owls', name: 'Owls', members, invites: {}, c: 2, points: 0, created: 1 };
  theGuilds.setGuild(team);
  const asked = requests();
  inviteAnyDay('moss');
  expect(asked).toEqual([]);
  expect(document.getElementById('smokey')?.textContent).toContain('in a team already');
  inviteAnyDay('reed');
  expect(Wait.busy()).toBe(true);
  // The refused invitation of moss left no request, so the first one in the list belongs to reed.
  asked[0]?.answer({ ...team, invites: { reed: 1 } });
  expect([Wait.busy(), theGuilds.invited('reed')]).toEqual([false, true]);
});

test('a player who leaves a team right after being removed reads that they are not in it any more', async () => {
  stage();
  await newWorld('removed');
  fyn.api = createApi();
  new User().initUser(await new Promise((done, fail) => theUser.me('moss', done, fail)));
  // The page has to know the team before the removal, as leaveTeam returns at once without one.
  // The removal then bypasses the page, so that leaving fails with status 404 and leads to the
  // toast checked below.
  await new Promise((done, fail) => theGuilds.mine(done, fail));
  await ask('DELETE', `/1/guilds/me/members/${theUser.userId}`, undefined, 'moss');
  leaveTeam();
  press(document.querySelector<HTMLElement>('#yesConfirm') ?? expect.fail());
  const toast = await vi.waitUntil(() => document.getElementById('smokey')?.textContent);
  expect(toast).toContain('Moss is no longer in the team.');
  await vi.waitFor(() => expect(theGuilds.guild).toBeNull());
});

// The days without invitations are tested together with the day on either side. 2 January 2027 is
// a Saturday, so getUTCDay gives 6, 0, 1 and 2 for the four rows, and only 0 and 1 stop the
// request.
test.each([
  ['Saturday', 2, 1],
  ['Sunday', 3, 0],
  ['Monday', 4, 0],
  ['Tuesday', 5, 1],
])('on a %s, %i January, %i invitations are sent', (_, day, sent) => {
  stage();
  new User();
  setClock(Date.UTC(2027, 0, day, 12));
  const members: Team['members'] = { [theUser.userId]: { created: 1, admin: 1 } };
  theGuilds.setGuild({ _id: 'owls', name: 'Owls', members, invites: {}, c: 1, points: 0, created: 1 });
  const asked = requests();
  inviteToTeam('reed');
  expect(asked).toHaveLength(sent);
  setClock(Date.now());
});

test('founding a team again after a lost response joins the existing one', async () => {
  stage();
  await newWorld('founding');
  await ask('POST', '/local/player', { to: 'fern', points: 500 });
  fyn.api = createApi();
  new User().initUser(await new Promise((done, fail) => theUser.me('fern', done, fail)));
  theGuilds.setGuild();
  // Founds the team without the page, as if the response had been lost: the page still believes
  // that fern has no team.
  await ask('POST', '/1/guilds', { name: 'Growers' }, 'fern');
  showNewTeam('Growers');
  const found = await vi.waitUntil(() => document.querySelector<HTMLElement>('#newguild #buttonAccept'));
  press(found);
  await vi.waitFor(() => expect(theGuilds.guild?.name).toBe('Growers'));
  await vi.waitFor(() => expect(document.querySelector('#newguild, .gc_alert')).toBeNull());
});

test('joining a team again after a lost response shows no error', async () => {
  stage();
  new User();
  theGuilds.setGuild();
  const team: Team = { _id: 'owls', name: 'Owls', members: {}, invites: {}, c: 2, points: 0, created: 1 };
  vi.spyOn(theGuilds, 'get').mockImplementation((_, found) => found(team));
  const join = vi.spyOn(theGuilds, 'joinTeam').mockImplementation(() => {});
  showTeamProfile({ guildId: 'owls', showJoinBtn: true });
  press(document.querySelector<HTMLElement>('#guildProfile #join') ?? expect.fail());
  // Has to follow the press, since onAction shows a toast and sends nothing once the player has a
  // team. With the team set, the 409 counts as the result of a repeated tap, and the dialog closes
  // without an alert.
  theGuilds.setGuild(team);
  join.mock.calls[0]?.[2](409, {});
  expect(document.querySelector('#guildProfile, .gc_alert')).toBeNull();
});
