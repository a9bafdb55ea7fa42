import { expect, test, vi } from 'vitest';
import { string } from '../../../core/strings.ts';
import { make } from '../../../platform/dom.ts';
import { raise } from '../../../platform/events.ts';
import { theUser } from '../../../vod/users.ts';
import { stage } from '../../../widgets/testing.ts';
import type { GameError, QuestsRecord } from '../../api/records.ts';
import { fyn } from '../../fyn.ts';
import { theItem } from '../../models/items.ts';
import { clearQuestCache, theUserQuests } from '../../models/social.ts';
import '../../texts.ts';
import { Quests } from './quests.ts';
import './texts.ts';

const reward = { itemId: 1, count: 1, progress: 0 };
const record: QuestsRecord = {
  userQuests: { one: { class: 'easy', action: 'water', count: 5, reward } },
  dailyLimitReached: 0,
  numCompletedToday: 0,
  timeRemaining: 60,
  timeUntilSkip: 0,
  skipFee: { vcPrice: 1 },
};

/** Draws the player's own quests and skips the first one. */
async function skip(): Promise<HTMLElement> {
  vi.spyOn(theItem, 'all').mockImplementation((_ids, found) => found([]));
  const place = make('div');
  stage(300, 300, place);
  Quests.on(place, { userId: theUser.userId });
  const button = await vi.waitUntil(() => place.querySelector('.skipQuest'));
  raise(button, 'gc.drag.click');
  return place;
}

test.each<[string, GameError, string]>([
  ['the reason', { status: 406, message: 'It is over.' }, 'It is over.'],
  ['how long to wait', { status: 406, name: 'CantSkip', data: { timeUntilSkip: 120 } }, '2m'],
])('if a quest cannot be skipped, the message says %s', async (_, refusal, message) => {
  vi.spyOn(theUserQuests, 'get').mockImplementation((_user, found) => found(record));
  vi.spyOn(fyn.api, 'doSkipQuest').mockImplementation((_quest, _payType, _done, fail) => fail(refusal));
  await skip();
  await vi.waitFor(() => expect(document.querySelector('#smokey')?.textContent).toContain(message));
});

test('a skipped quest ignores taps until the next one is loaded', async () => {
  const read = vi.spyOn(theUserQuests, 'get').mockImplementation((_user, found) => found(record));
  vi.spyOn(fyn.api, 'doSkipQuest').mockImplementation((_quest, _payType, done) => {
    read.mockImplementation(() => {});
    done({ Misc: {} });
  });
  const place = await skip();
  await vi.waitFor(() => expect(place.querySelector('.questWrapper[inert]')).not.toBeNull());
  read.mockImplementation((_user, _found, fail) => fail({ status: 503 }));
  clearQuestCache();
  expect(place.textContent).toBe(string('buttonRetry'));
});
