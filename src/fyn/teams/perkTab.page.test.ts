import { beforeEach, expect, test, vi } from 'vitest';
import { make, setContent } from '../../platform/dom.ts';
import { trackRequest } from '../../vod/responseOrder.ts';
import { User } from '../../vod/user/user.ts';
import { theUser } from '../../vod/users.ts';
import { press } from '../../widgets/pressable.ts';
import { stage } from '../../widgets/testing.ts';
import { fyn } from '../fyn.ts';
import { type Team, theGuilds } from '../models/guilds.ts';
import { thePerks } from '../models/social.ts';
import { perkTab } from './perkTab.ts';
import '../texts.ts';

let place: HTMLElement;
let team: Team;
const open = (): void => {
  setContent(place);
  perkTab(make('div'), place, team);
};
const buyAll = (): void => {
  for (const button of place.querySelectorAll<HTMLElement>('.upgrade')) press(button);
};

beforeEach(() => {
  vi.restoreAllMocks();
  place = stage();
  new User();
  const members: Team['members'] = { [theUser.userId]: { created: 1, admin: 1 } };
  team = { _id: 'owls', name: 'Owls', members, invites: {}, c: 1, points: 20, created: 1 };
  theGuilds.setGuild(team);
  const perk = { maxLevel: 10, reward: { opBy: 1 } };
  vi.spyOn(thePerks, 'get').mockImplementation((found) => found({ farming: perk, fishing: perk }));
  vi.spyOn(fyn.api, 'getTeamProfile').mockImplementation((found) =>
    found({ gift: { level: 0, points: 0, ptsReq: 50 }, progress: {} }),
  );
});

test('a perk is bought once and shows its new level, even if the tab is redrawn before the response', () => {
  const buy = vi.spyOn(fyn.api, 'buyPerk').mockImplementation(() => {});
  for (let time = 0; time < 2; time++) {
    open();
    buyAll();
  }
  expect(buy.mock.calls.map(([perkId]) => perkId)).toEqual(['farming', 'fishing']);
  for (const [, success] of buy.mock.calls) success({ progress: { farming: { level: 2 } } });
  expect(place.textContent).toContain('2 of 10');
});

test('two perks that are bought at once both show their new level, even if the first response arrives last', () => {
  const answers: ((...perkIds: string[]) => void)[] = [];
  vi.spyOn(fyn.api, 'buyPerk').mockImplementation((_, success) => {
    const deliver = trackRequest(true);
    answers.push((...perkIds) => {
      const progress = Object.fromEntries(perkIds.map((perkId) => [perkId, { level: 1 }]));
      deliver(() => success({ progress }));
    });
  });
  open();
  buyAll();
  answers[1]?.('farming', 'fishing');
  answers[0]?.('farming');
  expect(place.textContent?.match(/1 of 10/g)).toHaveLength(2);
});
