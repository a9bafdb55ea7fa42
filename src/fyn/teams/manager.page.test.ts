import { expect, test } from 'vitest';
import { requests } from '../../vod/testing.ts';
import { User } from '../../vod/user/user.ts';
import { theUser } from '../../vod/users.ts';
import { stage } from '../../widgets/testing.ts';
import { Wait } from '../../widgets/wait.ts';
import { type Team, theGuilds } from '../models/guilds.ts';
import { inviteAnyDay } from './manager.ts';
import '../texts.ts';

test('an invitation shows that it is on its way, and none goes to a member', () => {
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
  asked[0]?.answer({ ...team, invites: { reed: 1 } });
  expect([Wait.busy(), theGuilds.invited('reed')]).toEqual([false, true]);
});
