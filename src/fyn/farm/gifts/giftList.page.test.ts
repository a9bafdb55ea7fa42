import { beforeEach, expect, test, vi } from 'vitest';
import { now } from '../../../core/clock.ts';
import { make } from '../../../platform/dom.ts';
import { raise } from '../../../platform/events.ts';
import { ask, newWorld } from '../../../vod/testing.ts';
import { User } from '../../../vod/user/user.ts';
import { theUser } from '../../../vod/users.ts';
import { dismissTop } from '../../../widgets/layerStack.ts';
import { press } from '../../../widgets/pressable.ts';
import { pause, stage } from '../../../widgets/testing.ts';
import type { GiftRecord } from '../../api/endpoints/gifts.ts';
import { createApi } from '../../api/fynAPI.ts';
import { fyn } from '../../fyn.ts';
import { type Farm, theAccount } from '../../models/account.ts';
import { showModal } from '../../ui/dialogs/modal.ts';
import { plotOf } from '../testing.ts';
import { showGifts } from './giftList.ts';
import '../../texts.ts';

beforeEach(async () => {
  await newWorld('gifts');
  fyn.api = createApi();
  const me = new User();
  me.initUser(await new Promise((done, fail) => theUser.me('fern', done, fail)));
});

test('only the owner can take gifts out of a basket, even if the server allows more', async () => {
  const { userId } = theUser;
  const gift = { giftId: '1', gifter: userId, itemId: 115, count: 2, canUnwrap: 1, canMove: 1 } as const;
  vi.spyOn(fyn.api, 'getGifts').mockImplementation((_, __, ___, done) =>
    done({ gifts: [gift], totalGifts: 1 }),
  );
  const offered = async (owner: string): Promise<number> => {
    stage();
    showGifts(plotOf(owner));
    await vi.waitFor(() => expect(document.querySelector('.gift')).not.toBeNull());
    return document.querySelectorAll('.gift > .button').length;
  };
  expect(await offered(userId)).toBe(2);
  expect(await offered('somebody else')).toBe(0);
});

test('several gifts can be taken without waiting, and the other gifts keep their position', async () => {
  stage();
  const gifts = ['1', '2', '3'].map(
    (giftId) => ({ giftId, gifter: theUser.userId, itemId: 115, canMove: 1 }) as const,
  );
  vi.spyOn(fyn.api, 'getGifts').mockImplementation((_, __, ___, done) => done({ gifts, totalGifts: 3 }));
  const answers: (() => void)[] = [];
  vi.spyOn(fyn.api, 'doMoveGift').mockImplementation((_, __, ___, done) => void answers.push(() => done({})));
  showGifts(plotOf(theUser.userId));
  await vi.waitFor(() => expect(document.querySelectorAll('.gift .shown')).toHaveLength(3));
  const buttons = [...document.querySelectorAll<HTMLElement>('.gift > .button')];
  const last = buttons[2]?.getBoundingClientRect();
  for (const button of buttons.slice(0, 2)) press(button);
  expect(answers).toHaveLength(2);
  for (const answer of answers) answer();
  expect(document.querySelectorAll('.gift')).toHaveLength(1);
  expect(buttons[2]?.getBoundingClientRect()).toEqual(last);
});

test('an unwrapped gift ignores further taps until its item is loaded', async () => {
  stage();
  const gift = { giftId: '1', gifter: theUser.userId, canUnwrap: 1 } as const;
  vi.spyOn(fyn.api, 'getGifts').mockImplementation((_, __, ___, done) =>
    done({ gifts: [gift], totalGifts: 1 }),
  );
  const giftItem = { _id: '1', itemId: 115, count: 2, canMove: 1 } as const;
  const opened = vi
    .spyOn(fyn.api, 'doUnwrapGift')
    .mockImplementation((_, __, ___, done) => done({ Misc: { giftItem } }));
  await ask('POST', '/local/fail', { path: '/item/id/115', status: 200, late: 500 });
  showGifts(plotOf(theUser.userId));
  const button = await vi.waitUntil(() => document.querySelector<HTMLElement>('.gift > .button'));
  for (let taps = 0; taps < 2; taps++) press(button);
  await vi.waitFor(() => expect(document.querySelector('.gift .name')?.textContent).toContain('×2'));
  expect(opened).toHaveBeenCalledOnce();
});

test('gifts that arrive while the list is open are added at its end', async () => {
  stage();
  const gamesId = theUser.userId;
  const gifts: GiftRecord[] = [];
  const arrive = (giftId: string): void => {
    gifts.push({ giftId, gifter: 'moss' });
    const sectors = { sector_0_0: plotOf(gamesId, { actions: { showGifts: gifts.length } }) };
    theAccount.set(gamesId, { account: { ...({} as Farm), sectors }, _expire: now() + 60_000 });
    raise(window, 'fyn.plot', { gamesId, plotType: 'sector', s_crd: '0_0' });
  };
  const read = vi.spyOn(fyn.api, 'getGifts').mockImplementation((_, __, { offset = 0 }, done) => {
    done({ gifts: gifts.slice(offset), totalGifts: gifts.length });
  });
  const shown = (): string[] => [...document.querySelectorAll('.gift')].map(({ id }) => id);
  showGifts(plotOf(gamesId));
  await vi.waitFor(() => expect(document.querySelector('.last')?.textContent).toBe('That is all.'));
  for (const id of ['1', '2']) arrive(id);
  expect(shown()).toEqual(['1', '2']);
  expect(read).toHaveBeenCalledTimes(3);
});

test('the list reopens when its gifts can be unwrapped, but not before a dialog over it is closed', async () => {
  stage();
  const times = [1, 1, 0];
  vi.spyOn(fyn.api, 'getGifts').mockImplementation((_, __, ___, done) =>
    done({ gifts: [], totalGifts: 0, timeRemainingTillOpening: times.shift() }),
  );
  const says = (text: string): Promise<void> =>
    vi.waitFor(() => expect(document.getElementById('farmGiftsList')?.textContent).toContain(text));
  showGifts(plotOf(theUser.userId));
  await says('unwrap them in');
  dismissTop();
  await says('unwrap them in');
  const question = showModal(make('p'));
  await pause(1500);
  question.close();
  await says('ready to unwrap');
});
