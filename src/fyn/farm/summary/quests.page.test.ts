import { expect, test, vi } from 'vitest';
import { make } from '../../../platform/dom.ts';
import { raise } from '../../../platform/events.ts';
import { theUser } from '../../../vod/users.ts';
import { stage } from '../../../widgets/testing.ts';
import type { GameError } from '../../api/records.ts';
import { fyn } from '../../fyn.ts';
import { theItem } from '../../models/items.ts';
import { theUserQuests } from '../../models/social.ts';
import '../../texts.ts';
import { Quests } from './quests.ts';
import './texts.ts';

test.each<[string, GameError, string]>([
  ['why', { status: 406, message: 'It is over.' }, 'It is over.'],
  ['for how long', { status: 406, name: 'CantSkip', data: { timeUntilSkip: 120 } }, '2m'],
])('a player who cannot skip a quest hears %s', async (_, refusal, told) => {
  vi.spyOn(theItem, 'all').mockImplementation((_ids, found) => found([]));
  const quest = {
    class: 'easy',
    action: 'water',
    count: 5,
    reward: { itemId: 1, count: 1, progress: 0 },
  } as const;
  const record = { dailyLimitReached: 0, numCompletedToday: 0, timeRemaining: 60 } as const;
  vi.spyOn(theUserQuests, 'get').mockImplementation((_user, found) =>
    found({ ...record, userQuests: { one: quest }, timeUntilSkip: 0, skipFee: { vcPrice: 1 } }),
  );
  vi.spyOn(fyn.api, 'doSkipQuest').mockImplementation((_quest, _payType, _done, fail) => fail(refusal));
  const place = make('div');
  stage(300, 300, place);
  Quests.on(place, { userId: theUser.userId });
  await vi.waitFor(() => expect(place.querySelector('.skipQuest')).not.toBeNull());
  raise(place.querySelector('.skipQuest') ?? place, 'gc.drag.click');
  await vi.waitFor(() => expect(document.querySelector('#smokey')?.textContent).toContain(told));
});
