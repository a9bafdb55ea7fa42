import { beforeEach, expect, test, vi } from 'vitest';
import { requests } from '../../vod/testing.ts';
import { User } from '../../vod/user/user.ts';
import { theUser } from '../../vod/users.ts';
import { press } from '../../widgets/pressable.ts';
import { stage } from '../../widgets/testing.ts';
import { type Team, theGuilds } from '../models/guilds.ts';
import { showTeamSettings } from './settings.ts';
import '../shell/texts.ts';
import '../ui/texts.ts';

const team = (more: Partial<Team> = {}): Team => ({
  ...{ _id: 'owls', name: 'Owls', invites: {}, c: 1, points: 0, created: 1, motd: 'We hoot' },
  members: { [theUser.userId]: { created: 1, admin: 1 } },
  ...more,
});

beforeEach(() => {
  vi.restoreAllMocks();
  stage();
  new User();
  theGuilds.setGuild(team());
});

test.each([
  [
    'not sent if the player has not edited it, even if it has changed in the meantime',
    undefined,
    ['/privacy'],
  ],
  ['sent if the player has edited it', 'We fly', ['/motd', '/privacy']],
  ['sent if the player has cleared it', '', ['/motd', '/privacy']],
])('the motto is %s when the settings are saved', (_, typed, saved) => {
  const asked = requests();
  showTeamSettings();
  const dialog = document.getElementById('guildSettings');
  const motto = dialog?.querySelector('input');
  expect(motto?.value).toBe('We hoot');
  if (motto && typed !== undefined) motto.value = typed;
  else theGuilds.setGuild(team({ motd: 'We sleep' }));
  const submit = dialog?.querySelector<HTMLElement>('#submit');
  if (submit) press(submit);
  asked[0]?.answer(team({ motd: typed }));
  expect(asked.map(({ url }) => url.slice(url.lastIndexOf('/')))).toEqual(saved);
});
