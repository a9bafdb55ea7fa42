import { beforeEach, expect, test, vi } from 'vitest';
import { GC } from '../../core/gc.ts';
import { setContent } from '../../platform/dom.ts';
import { trusted } from '../../platform/markup.ts';
import { ask, newWorld } from '../../vod/testing.ts';
import { User } from '../../vod/user/user.ts';
import { theUser } from '../../vod/users.ts';
import { press } from '../../widgets/pressable.ts';
import { pause, stage } from '../../widgets/testing.ts';
import { classic } from './classic.ts';
import type { Step } from './steps.ts';
import { showTutorial } from './tutorial.ts';
import '../texts.ts';

const MORE = '<div id="menuBar"><button class="more">More</button></div>';
const SIGN = '<div id="main">Farm</div><div id="farmSummary">Sign</div>';
const phone = { version: 1, sms: () => {}, mms: () => {} };

beforeEach(async () => {
  await newWorld('tutorial');
  stage();
  location.hash = '#/';
});

test.each<[what: string, hash: string, page: string, done: Step[], next: Step | undefined, inApp?: boolean]>([
  ['nothing under a dialog', '#/', `${SIGN}<p class="modal-container">Hi</p>`, ['SellZedo2'], undefined],
  ['nothing beside a toast', '#/', `${SIGN}<p id="smokey">Hi</p>`, ['SellZedo2'], undefined],
  ['the new level itself', '#/', '<p id="levelUp" class="modal-container">2</p>', [], 'LevelUp'],
  ['the spin that waits', '#/spin', `${MORE}<b class="counter">Now</b>`, ['BuyAndUseBasic2'], undefined],
  ['the way on', '#/spin', `${MORE}<b class="counter">07:12</b>`, ['BuyAndUseBasic2'], 'ShowOnlineUsers'],
  ['a greeting abroad', '#/user/ivy', SIGN, ['ShowOnlineUsers4'], 'Comment'],
  ['how to invite others, too', '#/user/ivy', SIGN, ['ShowOnlineUsers4', 'Comment'], 'Invite'],
  ['a name, once something is sold', '#/', SIGN, ['SellZedo2'], 'Welcome'],
  ['an invitation before, in the phone app', '#/', SIGN, ['SellZedo2'], 'Invite', true],
])('a newcomer is shown %s', (_, hash, page, done, next, inApp) => {
  Object.assign(GC.native, inApp ? { ready: 1, phone } : { ready: 0, phone: undefined });
  setContent(document.body, trusted(page));
  location.hash = hash;
  const offer = classic.find((step) => done.includes(step));
  Object.assign(GC.native, { ready: 0, phone: undefined });
  expect(offer?.step).toBe(next);
});

test('who has no confirmed address is asked for one, once a visit', async () => {
  await ask('POST', '/local/player', { to: 'fern', verified: 0 });
  new User().initUser(await new Promise((success, fail) => theUser.me('fern', success, fail)));
  showTutorial();
  const cross = await vi.waitFor(() => {
    const found = document.querySelector<HTMLElement>('.dialogContainer .close');
    expect(found).not.toBeNull();
    return found;
  });
  if (cross) press(cross);
  expect(document.querySelector('.dialogContainer')).toBeNull();
  showTutorial();
  await pause(300);
  expect(document.querySelector('.dialogContainer')).toBeNull();
});
