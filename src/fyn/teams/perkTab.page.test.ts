import { expect, test, vi } from 'vitest';
import { make, setContent } from '../../platform/dom.ts';
import { User } from '../../vod/user/user.ts';
import { theUser } from '../../vod/users.ts';
import { press } from '../../widgets/pressable.ts';
import { stage } from '../../widgets/testing.ts';
import { fyn } from '../fyn.ts';
import { type Team, theGuilds } from '../models/guilds.ts';
import { thePerks } from '../models/social.ts';
import { perkTab } from './perkTab.ts';
import '../texts.ts';

test('a perk is bought once, and shows, also where the tab is drawn anew before the answer', () => {
  const place = stage();
  new User();
  const members: Team['members'] = { [theUser.userId]: { created: 1, admin: 1 } };
  const team: Team = { _id: 'owls', name: 'Owls', members, invites: {}, c: 1, points: 20, created: 1 };
  theGuilds.setGuild(team);
  vi.spyOn(thePerks, 'get').mockImplementation((found) =>
    found({ farming: { maxLevel: 10, reward: { opBy: 1 } } }),
  );
  vi.spyOn(fyn.api, 'getTeamProfile').mockImplementation((found) =>
    found({ gift: { level: 0, points: 0, ptsReq: 50 }, progress: {} }),
  );
  const buy = vi.spyOn(fyn.api, 'buyPerk').mockImplementation(() => {});
  const open = (): void => {
    setContent(place);
    perkTab(make('div'), place, team);
  };
  for (let time = 0; time < 2; time++) {
    open();
    const button = place.querySelector<HTMLElement>('.upgrade');
    if (button) press(button);
  }
  expect(buy).toHaveBeenCalledOnce();
  buy.mock.lastCall?.[1]({ progress: { farming: { level: 2 } } });
  expect(place.textContent).toContain('2 of 10');
});
