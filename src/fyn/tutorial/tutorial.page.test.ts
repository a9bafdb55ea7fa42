/*
 * Tests the tutorials at three levels: which step a tour finds for a given page, how a single hint
 * behaves, and how the whole sequence runs with timers and stored progress. The first level calls
 * find with a made-up list of completed steps, the second calls showHint directly, and the third
 * goes through showTutorial. That last level shares one Tutorial object between the tests, because
 * its module creates it once, so its sets of asked players and counted reminders outlive a single
 * test.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { theCrons } from '../../core/cron.ts';
import { GC } from '../../core/gc.ts';
import { make, setContent } from '../../platform/dom.ts';
import { html, trusted } from '../../platform/markup.ts';
import { theFriends } from '../../vod/caches/people.ts';
import { ask, newWorld } from '../../vod/testing.ts';
import { setProfile } from '../../vod/user/profile.ts';
import { User } from '../../vod/user/user.ts';
import { theUser } from '../../vod/users.ts';
import { Drag } from '../../widgets/drag.ts';
import { press } from '../../widgets/pressable.ts';
import { pause, stage } from '../../widgets/testing.ts';
import { createApi } from '../api/fynAPI.ts';
import { fyn } from '../fyn.ts';
import { LANDMARKS, plotId } from '../landmarks.ts';
import { type Farm, theAccount } from '../models/account.ts';
import { theInventory } from '../models/inventory.ts';
import { showModal } from '../ui/dialogs/modal.ts';
import { classic } from './classic.ts';
import { showHint } from './hint.ts';
import { type DueStep, STEPS, type Step, type Tour } from './steps.ts';
import { finishTutorialStep, resetTutorial, showTutorial } from './tutorial.ts';
import { tutorialME } from './tutorialME.ts';
import '../texts.ts';

const MORE = '<div id="menuBar"><button class="more">More</button></div>';
const SIGN = '<div id="main">Farm</div><div id="farmSummary">Sign</div>';
const phone = { version: 1, sms: () => {}, mms: () => {} };

beforeEach(async () => {
  await newWorld('tutorial');
  // On a slow machine, the next hint for the previous player would open in this test.
  theCrons.stop('tutorial');
  stage();
  location.hash = '#/';
});

// Each case gives the address, the page, the completed steps and the expected step. The two cases
// for the spin differ only in the counter: 'Now' yields no step, while a remaining time such as
// 07:12 leads on to the menu.
test.each<[what: string, hash: string, page: string, done: Step[], next: Step | undefined, inApp?: boolean]>([
  ['the new level', '#/', '<p id="levelUp" class="modal-container">2</p>', [], 'LevelUp'],
  [
    'none while a spin is available',
    '#/spin',
    `${MORE}<b class="counter">Now</b>`,
    ['BuyAndUseBasic2'],
    undefined,
  ],
  [
    'the menu, after the spin',
    '#/spin',
    `${MORE}<b class="counter">07:12</b>`,
    ['BuyAndUseBasic2'],
    'ShowOnlineUsers',
  ],
  ['a comment, on the farm of another player', '#/user/ivy', SIGN, ['ShowOnlineUsers4'], 'Comment'],
  [
    'an invitation of friends, after the comment',
    '#/user/ivy',
    SIGN,
    ['ShowOnlineUsers4', 'Comment'],
    'Invite',
  ],
  ['the form for a name, after the first sale', '#/', SIGN, ['SellZedo2'], 'Welcome'],
  ['an invitation of friends first, in the phone app', '#/', SIGN, ['SellZedo2'], 'Invite', true],
])('next hint for a new player: %s', (_, hash, page, done, next, inApp) => {
  // Both branches set both fields, so a case does not depend on the one before it.
  Object.assign(GC.native, inApp ? { ready: 1, phone } : { ready: 0, phone: undefined });
  setContent(document.body, trusted(page));
  location.hash = hash;
  const offer = classic.find((step) => done.includes(step));
  // Restored before the assertion, so that a failing case does not leave the phone app switched on
  // for the next one.
  Object.assign(GC.native, { ready: 0, phone: undefined });
  expect(offer?.step).toBe(next);
});

test('no step leads to an element that a dialog covers', () => {
  setContent(document.body, trusted(SIGN));
  // Only the first sale counts as done, which makes 'Welcome' the next step as soon as nothing
  // covers the farm.
  const find = (): Step | undefined => classic.find((step) => step === 'SellZedo2')?.step;
  const dialog = showModal(make('p'));
  expect(find()).toBeUndefined();
  dialog.close();
  expect(find()).toBe('Welcome');
});

test('a hint appears over the dialog that it is about, but not over another one', () => {
  const dialog = `<div class="${LANDMARKS.plotContent}"><button id="actionSanctuaryUpgrade">Upgrade</button></div>`;
  const hint = (): Element | null => document.getElementById('tutorial');
  const show = (offer?: DueStep): void =>
    offer && showHint({ offer, isReminder: () => false, signOut: () => {} }, () => {});
  setContent(document.body, trusted(SIGN));
  const { element } = showModal(trusted(dialog));
  const offer = tutorialME.find(() => false);
  show(offer);
  // The hint must be a direct child of the dialog's element, not just be present somewhere on the
  // page.
  expect([offer?.step, hint()?.parentElement]).toEqual(['TreeHouseIntro', element]);
  hint()?.remove();
  // The first dialog is still open below this one. The same offer must now produce no hint,
  // although its target is still in the document.
  showModal(make('p'));
  show(offer);
  expect(hint()).toBeNull();
});

test.each([
  ['takes the focus on a computer', false, true],
  ['does not take the focus on a phone, where only text is typed', true, false],
])('after a key press, a hint %s', (_, isPhone, takesFocus) => {
  setContent(document.body, trusted(SIGN));
  // Every media query gets the same answer, so this decides alone whether the hint takes the
  // device for a phone.
  vi.spyOn(window, 'matchMedia').mockReturnValue({ matches: isPhone } as MediaQueryList);
  Drag.byKeys = true;
  const offer = { step: 'Comment', anchor: '#farmSummary' } as const;
  showHint({ offer, isReminder: () => false, signOut: () => {} }, () => {});
  expect(document.activeElement?.matches('.follow')).toBe(takesFocus);
  // This flag is static and would otherwise carry over into the following tests.
  Drag.byKeys = false;
  vi.restoreAllMocks();
});

/** Returns all steps that a tutorial shows while the farm does not change. */
function lead({ find }: Tour, completed: readonly Step[]): Step[] {
  // A copy, so that the list of the test case stays unchanged.
  const done = new Set<Step>(completed);
  const shown: Step[] = [];
  // Treats every step as done once it is found, until none is left. For a new player this gives
  // Water, Harvest, Debug, FeedZedo and then undefined. Only find is involved, so chained and
  // reopened steps play no part here.
  for (let next = find((step) => done.has(step)); next; next = find((step) => done.has(step))) {
    shown.push(next.step);
    done.add(next.step);
  }
  return shown;
}

/** Creates a farm for a new player and shows its plots. */
async function settle(credential: object): Promise<void> {
  new User().initUser(await new Promise((success, fail) => theUser.register(credential, success, fail)));
  fyn.api = createApi();
  const { sectors } = await new Promise<Farm>((found, fail) => theAccount.get(theUser.userId, found, fail));
  // The result is not used. The wait makes sure that the barn has been fetched before a test
  // searches for steps.
  await new Promise((found, fail) => theInventory.get(found, fail));
  // One button per sector, with the id that belongs to its plot, stands in for the drawn farm.
  const fields = Object.values(sectors).map(
    ({ s_crd }) => html`<button id="${plotId(s_crd)}">${s_crd}</button>`,
  );
  setContent(
    document.body,
    html`<div id="main">${fields}</div><p id="menuBar"><b data-id="friends">Friends</b></p>`,
  );
  // Updates of the farm and the barn would start a step while the test is still preparing.
  theCrons.stop('tutorial');
}

const CARE: Step[] = ['Water', 'Harvest', 'Debug'];
// The sold steps count as done from the start, so they are missing from the expected list. The
// last case combines the portal's tour with a farm from outside the portal, and gets 'Explore'
// where the case before it gets 'UseCalf1'.
test.each<[who: string, tour: Tour, inPortal: 0 | 1, sold: Step[], steps: Step[]]>([
  ['a new player', classic, 0, [], [...CARE, 'FeedZedo']],
  [
    'a player who has sold something',
    classic,
    0,
    ['SellZedo2'],
    ['Welcome', ...CARE, 'FeedZedo', 'GoToEmptyPlot', 'FriendPlot'],
  ],
  ['a player from the portal', tutorialME, 1, [], [...CARE, 'UseCalf1']],
  [
    'a player without plots for animals',
    tutorialME,
    0,
    ['SellZedo2'],
    ['Welcome', ...CARE, 'Explore', 'VorevIntro', 'VisitVorev'],
  ],
])('the tutorial skips steps that are impossible for %s', async (_, tour, me, sold, steps) => {
  // Comes before the registration in settle, because the new farm depends on this setting.
  await ask('POST', '/local/config', { me });
  await settle({ email: 'nina@farm.example', password: 'melons' });
  // Until the list of friends has loaded, the hint for players without friends does not appear.
  expect(lead(tour, sold)).not.toContain('VorevIntro');
  // With the list loaded, 'VorevIntro' becomes possible, as the last case shows.
  await new Promise((found, fail) => theFriends.get(theUser.userId, found, fail));
  expect(lead(tour, sold)).toEqual(steps);
});

test('a player without a confirmed email address is asked for one, once per visit', async () => {
  await ask('POST', '/local/player', { to: 'fern', verified: 0 });
  new User().initUser(await new Promise((success, fail) => theUser.me('fern', success, fail)));
  showTutorial();
  const cross = await vi.waitFor(() => {
    const found = document.querySelector<HTMLElement>('.dialogContainer .close');
    expect(found).not.toBeNull();
    return found;
  }, 10_000);
  if (cross) press(cross);
  expect(document.querySelector('.dialogContainer')).toBeNull();
  showTutorial();
  // The second call has no delay, so its check has run by the end of this pause. The tutorial
  // remembers the player's id and does not ask again.
  await pause(300);
  expect(document.querySelector('.dialogContainer')).toBeNull();
});

test('exactly three hints remind a guest that they may have an account', async () => {
  await settle({ deviceId: 'phone' });
  // Without this, the introduction would open on the home farm and no hint would follow.
  finishTutorialStep('Intro');
  showTutorial();
  const reminded: boolean[] = [];
  // One word from each text of Water, Harvest, Debug and FeedZedo, in the order in which the steps
  // become due.
  for (const words of ['thirsty', 'Ripe', 'bugs', 'hungry']) {
    const hint = await vi.waitFor(() => {
      const found = document.getElementById('tutorial');
      expect(found?.textContent).toContain(words);
      return found;
    }, 5000);
    reminded.push(Boolean(hint?.querySelector('#tutorialSkip')));
    const skip = hint?.querySelector<HTMLElement>('.skip');
    if (skip) press(skip);
  }
  // The set of reminders grows to 1, 2 and 3, which is within REMINDERS. The fourth step makes it
  // 4, so that hint has no bar.
  expect(reminded).toEqual([true, true, true, false]);
});

test('resetting the tutorial shows the introduction again', async () => {
  await settle({ deviceId: 'phone' });
  // Marks the introduction as done first, so that the reset has something to undo.
  finishTutorialStep('Intro');
  resetTutorial();
  showTutorial();
  await vi.waitFor(() => expect(document.getElementById('tutorialWelcome')).not.toBeNull());
});

test('after giving their age, the player is led to other players at once, and only once', async () => {
  await settle({ email: 'nina@farm.example', password: 'melons' });
  setContent(document.body, trusted(`<div id="main"></div>${MORE}`));
  for (const step of STEPS) if (!/^ShowOnlineUsers[34]$/.test(step)) finishTutorialStep(step);
  // While the age is unknown, steps 3 and 4 of ShowOnlineUsers count as completed. The birthday of
  // an adult opens them, and reopenSteps then follows the chain backwards: 2 leads to 3, and 1
  // leads to 2. The first hint of the chain is therefore due again.
  await new Promise((success, fail) =>
    setProfile(User.instance, { display: 'Nina', birthday: '1990-04-12' }, success, fail),
  );
  const hint = (): Element | null => document.getElementById('tutorial');
  showTutorial();
  await vi.waitFor(() => expect(hint()?.textContent).toContain('more to find'));
  hint()?.remove();
  // The player has seen the others, but did not ask anyone for a friendship.
  for (const step of STEPS) if (step !== 'ShowOnlineUsers4') finishTutorialStep(step);
  // A second copy of the module starts like the first one after a reload.
  const copy = './tutorial.ts?reloaded';
  // The query makes the loader treat this as another module with its own Tutorial, which reads the
  // stored steps anew. Step 4 is optional and never reopens step 3, so the chain stays closed.
  const reloaded: { showTutorial: typeof showTutorial } = await import(/* @vite-ignore */ copy);
  reloaded.showTutorial();
  await pause(300);
  expect(hint()).toBeNull();
});

test('a hint does not overlap a toast above a low dialog', () => {
  setContent(document.body, trusted('<div id="main">Farm</div><p id="smokey">Done!</p>'));
  const toast = document.getElementById('smokey');
  toast?.setAttribute('style', 'position: fixed; top: 8px; margin: 0');
  const offer = { step: 'Spin', anchor: '#main', calm: true } as const;
  showHint({ offer, isReminder: () => false, signOut: () => {} }, () => {});
  const hint = document.querySelector<HTMLElement>('.hintBox');
  // A missing hint gives NaN, which fails the comparison instead of passing unnoticed.
  expect(Number.parseFloat(hint?.style.top ?? '')).toBeGreaterThan(
    toast?.getBoundingClientRect().bottom ?? 0,
  );
});

test('a tap that the shield blocks does not complete a step', () => {
  setContent(document.body, trusted('<button id="seed">Potato</button><div class="shield"></div>'));
  const offer = { step: 'BuyAndUseBasic2', anchor: '#seed', clickThrough: true } as const;
  const done = vi.fn();
  showHint({ offer, isReminder: () => false, signOut: () => {} }, done);
  // A selector without a match falls back to the body.
  const tap = (place: string): void => press(document.querySelector<HTMLElement>(place) ?? document.body);
  tap('.shield');
  expect(done).not.toHaveBeenCalled();
  tap('#seed');
  // 'passed' is neither 'declined' nor 'followed', so the tutorial would simply finish the step.
  expect(done).toHaveBeenCalledWith('passed');
});
