import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { GC } from '../../../core/gc.ts';
import { empty } from '../../../platform/dom.ts';
import { requests } from '../../../vod/testing.ts';
import { Alert } from '../../../widgets/alert.ts';
import { createApi } from '../../api/fynAPI.ts';
import type { NotificationDetail } from '../../api/records.ts';
import { fyn } from '../../fyn.ts';
import { theItem } from '../../models/items.ts';
import { theUserQuests } from '../../models/social.ts';
import { theSuperGift } from '../../models/superGifts.ts';
import '../../texts.ts';
import { onError } from '../screen/failures.ts';
import { processNotification } from '../screen/replies.ts';
import { smokeySimple } from './toast.ts';

beforeEach(() => {
  GC.disableBilling = true;
});
afterEach(() => {
  GC.disableBilling = undefined;
  Alert.stop();
  vi.restoreAllMocks();
  empty(document.body);
});

const nothing = (): void => {};

/** Returns the text of all toasts, alerts and notices. */
const read = (): string =>
  [...document.querySelectorAll('#smokey, .gc_alert, #notification')]
    .map(({ textContent }) => textContent?.replace(/\s+/g, ' ').trim())
    .join();

test.each([4900, 60_000])(
  'a toast in a hidden tab is still there when the player returns %i ms later, and then fades out',
  (away) => {
    vi.useFakeTimers();
    const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
    smokeySimple('Paid');
    vi.advanceTimersByTime(away);
    hidden.mockReturnValue(false);
    document.dispatchEvent(new Event('visibilitychange'));
    vi.advanceTimersByTime(4000);
    expect(read()).toBe('Paid');
    vi.advanceTimersByTime(2000);
    expect(read()).toBe('');
    vi.useRealTimers();
  },
);

const minutes = (count: number): number => Date.now() + count * 60_000 + 500;

test.each<[failure: Parameters<ReturnType<typeof onError>>, text: RegExp, callsBack: boolean]>([
  [[{ status: 500 }], /^The farm is very busy/, true],
  [[{ status: 404, stringKey: 'bodyMissingItems' }], /^We could not find this item/, true],
  [[{ status: 304 }], /^$/, true],
  [[{ message: 'No rain' }], /^Oops! No rain$/, true],
  [[{ stringKey: 'bodyOfALaterClient', message: 'No rain' }], /^Oops! No rain$/, true],
  [[{ status: 436, stringKey: 'bodyInsufficientVC' }], /^Nothing can be bought here/, true],
  [[436], /^Nothing can be bought here/, false],
  [
    [{ stringKey: 'bodyTooSoonToCancel', data: { canCancel: minutes(2) } }],
    /cancel this in [12]m \d+s/,
    true,
  ],
  [[403, { reason: 'Spam', duration: 3_600_000 }], /Banned.*'Spam'/, false],
  [[500, {}], /^Sorry!/, false],
])('the failure %j shows %s', (failure, text, callsBack) => {
  const after = vi.fn();
  onError('', after)(...failure);
  expect(read()).toMatch(text);
  expect(after.mock.calls).toEqual(callsBack ? [[failure[0]]] : []);
});

test.each([
  ['Plot', /Nothing to do here/],
  ['Zedo', /not in your barn/],
  ['Public Zedo', /could not find this item/],
  ['Charity', /taken this already/],
  ['Store', /^Oops! Not found$/],
])('status 404 in the context %j shows %s', (context, text) => {
  onError(context)({ status: 404, message: 'Not found' });
  expect(read()).toMatch(text);
});

const reward: NotificationDetail = {
  type: 'info',
  stringKey: {
    value: 'newlyCompletedUserQuest',
    input: { rewardItems: [{ count: 3, item: { itemId: 5 } }] },
  },
};
const refusal = (value: string): NotificationDetail => ({ type: 'error', stringKey: { value } });

test.each<[notices: NotificationDetail[], text: RegExp, refused: boolean]>([
  [[], /^$/, false],
  [[refusal('errorDoesNotNeedInput')], /^Nothing to do here/, true],
  [[refusal('bodyInsufficientVC')], /^Nothing can be bought here/, true],
  [[refusal('bodyMissingItems')], /^Sorry! We could not find this item/, true],
  [[{ type: 'error' }], /^$/, true],
  [[{ type: 'info', stringKey: { value: 'newlyCompletedUserQuest' } }], /^$/, false],
  [[reward], /reward: Corn ×3\./, false],
])('the notices %j show %s', (Notification, text, refused) => {
  theItem.set('5', { item: { itemId: 5, itemDisplayName: 'Corn', itemImgUrl: '' } as never, _expire: 9e15 });
  expect(processNotification({ Notification })).toBe(refused);
  expect(read()).toMatch(text);
});

test.each([
  [{ userQuestsDataUpdated: 1 } as const, theUserQuests],
  [{ superGiftProgress: 3 }, theSuperGift],
])('after an action with the result %j, the cache for it is loaded again', async (Misc, cache) => {
  fyn.api = createApi();
  const asked = requests();
  const look = (): void => cache.get('fern', nothing, nothing);
  look();
  await vi.waitFor(() => expect(asked).toHaveLength(1));
  asked[0]?.answer({});
  look();
  processNotification({ Misc });
  look();
  await vi.waitFor(() => expect(asked).toHaveLength(2));
});
