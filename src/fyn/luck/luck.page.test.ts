import { beforeEach, expect, test, vi } from 'vitest';
import { GC } from '../../core/gc.ts';
import { make } from '../../platform/dom.ts';
import { resources } from '../../platform/images.ts';
import { theStaticVars } from '../../vod/staticVars.ts';
import { ask, newWorld, requests } from '../../vod/testing.ts';
import { User } from '../../vod/user/user.ts';
import { theUser } from '../../vod/users.ts';
import { press } from '../../widgets/pressable.ts';
import { stage } from '../../widgets/testing.ts';
import { createApi } from '../api/fynAPI.ts';
import { fyn } from '../fyn.ts';
import { theInventory } from '../models/inventory.ts';
import { theItem } from '../models/items.ts';
import { showCalendar } from './calendarView.ts';
import { speak } from './mascot.ts';
import { showPayTable } from './payTable.ts';
import { checkRate } from './rating.ts';
import { fyn_loots } from './reveal.ts';
import { showSpin } from './spinView.ts';
import { showStamps } from './stamps.ts';
import { showWorkshop } from './workshopView.ts';
import '../texts.ts';

const find = (selector: string): HTMLElement | null => document.querySelector<HTMLElement>(selector);
const all = (selector: string): HTMLElement[] => [...document.querySelectorAll<HTMLElement>(selector)];
const shows = (selector: string, text: string): Promise<void> =>
  vi.waitFor(() => expect(find(selector)?.textContent).toContain(text));
async function tap(selector: string): Promise<void> {
  await vi.waitFor(() => expect(find(selector)).not.toBeNull());
  const button = find(selector);
  if (button) press(button);
}

beforeEach(async () => {
  vi.restoreAllMocks();
  await newWorld('luck');
  stage();
  fyn.api = createApi();
  const me = new User();
  me.initUser(await new Promise((done, fail) => theUser.me('fern', done, fail)));
  Object.assign(fyn.user, { bb: 500, credits: 100 });
});

test('the stamp card offers one stamp a day, which a double tap sets only once', async () => {
  const sent = vi.spyOn(fyn.api, 'stamp');
  showStamps();
  await tap('.available > .cell');
  await tap('.available > .cell');
  await shows('#smokey', 'is in your barn');
  expect(sent).toHaveBeenCalledTimes(1);
  expect(all('.completed')).toHaveLength(1);
  // The next stamp is available tomorrow.
  showStamps();
  await vi.waitFor(() => expect(all('.completed')).toHaveLength(1));
  expect(all('.day')).toHaveLength(20);
  expect(find('.available')).toBeNull();
});

test('a stamp that was set on another device is shown, and after any other error the player can try again', async () => {
  showStamps();
  await vi.waitFor(() => expect(find('.available')).not.toBeNull());
  await ask('POST', '/local/fail', { path: '/1/calendar', status: 503 });
  await tap('.available > .cell');
  await shows('#smokey', 'no stamp this time');
  expect(find('.completed')).toBeNull();
  await ask('POST', '/fynapi/1/calendar', {}, 'fern');
  await tap('.available > .cell');
  await shows('#smokey', 'has its stamp already');
  expect(all('.completed')).toHaveLength(1);
});

test('another calendar day is unlocked with a token, or for its price, and can then be stamped', async () => {
  const unlock = vi.spyOn(fyn.api, 'unlockCalendarDay');
  showCalendar();
  await vi.waitFor(() => expect(find('.today')).not.toBeNull());
  const [first, second] = all('.day:not(.available)').map(({ dataset }) => `.day[data-day="${dataset.day}"]`);
  await tap(`${first} > .nonVip`);
  await tap('#yesConfirm');
  await vi.waitFor(() => expect(find(`${first}.available`)).not.toBeNull());
  await ask('POST', '/local/give', { to: 'fern', items: { CalendarToken: 1 } });
  theInventory.expireAll();
  await tap(`${second} > .nonVip`);
  await shows('.modalContainer', 'token');
  await tap('#yesConfirm');
  await vi.waitFor(() => expect(find(`${second}.available`)).not.toBeNull());
  expect(unlock.mock.calls.map(([, source]) => source)).toEqual(['pay', 'inventory']);
  await tap(`${second} > .nonVip`);
  await vi.waitFor(() => expect(find(`${second} > .nonVip.completed`)).not.toBeNull());
});

test('a calendar day is paid for once, even if the player leaves, or unlocks it elsewhere before confirming', async () => {
  const unlock = vi.spyOn(fyn.api, 'unlockCalendarDay');
  showCalendar();
  await vi.waitFor(() => expect(find('.today')).not.toBeNull());
  const [first, second] = all('.day:not(.available)').map(({ dataset }) => dataset.day);
  const day = (number?: string): string => `.day[data-day="${number}"]`;
  await ask('POST', '/local/fail', { path: '/calendar/unlock', status: 200, delay: 300 });
  await tap(`${day(first)} > .nonVip`);
  await tap('#yesConfirm');
  await vi.waitFor(() => expect(unlock).toHaveBeenCalledTimes(1));
  stage();
  showCalendar();
  await vi.waitFor(() => expect(find(`${day(first)}.available`)).not.toBeNull());

  await tap(`${day(second)} > .nonVip`);
  await vi.waitFor(() => expect(find('#yesConfirm')).not.toBeNull());
  await ask('POST', `/fynapi/2/calendar/unlock?day=${second}&source=pay`, {}, 'fern');
  await tap('#yesConfirm');
  await vi.waitFor(() => expect(find(`${day(second)}.available`)).not.toBeNull());
  expect(unlock).toHaveBeenCalledTimes(1);
});

test('each tap continues with the next text of the mascot, which disappears after the last', async () => {
  const done = vi.fn();
  speak(['Good morning!', 'The hens are up.'], done);
  await shows('.said > .msg', 'Good morning!');
  await tap('#mascot');
  await tap('#mascot');
  await shows('.said > .msg', 'The hens are up.');
  expect(done).not.toHaveBeenCalled();
  await tap('#mascot');
  await vi.waitFor(() => expect(done).toHaveBeenCalledTimes(1));
  expect(find('#mascot')).toBeNull();
});

test('the list of prizes has pages, and ignores a late response about another type', async () => {
  vi.spyOn(theItem, 'all').mockImplementation((ids, callback) =>
    callback(ids.map((itemId) => ({ itemId, itemDisplayName: `Prize ${itemId}` }) as never)),
  );
  const asked = requests();
  showPayTable();
  await tap('#paytable .menu li:nth-child(2) > button');
  await tap('#paytable .back');
  await tap('#paytable .menu li:nth-child(4) > button');
  await vi.waitFor(() => expect(asked).toHaveLength(2));
  const prizes = (from: number, to: number) =>
    Array.from({ length: to - from + 1 }, (_, i) => ({ id: from + i }));
  asked[1]?.answer(prizes(1, 6));
  asked[0]?.answer(prizes(11, 12));
  const names = (): (string | null)[] => all('#paytable .prizes .said').map(({ textContent }) => textContent);
  await vi.waitFor(() => expect(names()).toEqual(['Prize 1', 'Prize 2', 'Prize 3', 'Prize 4']));
  await tap('#paytable .prizes button');
  expect(names()).toEqual(['Prize 5', 'Prize 6', 'Unknown', 'Unknown']);
  expect(find('#paytable .prizes button')).toBeNull();
});

test('while the available spins are loading, the knob does nothing, and they are not requested again', async () => {
  const asked = requests();
  showSpin();
  await tap('.knob');
  await vi.waitFor(() => expect(asked).toHaveLength(1));
  asked[0]?.answer({ daily: 0, super: 0, next: 1 });
  await vi.waitFor(() => expect(asked).toHaveLength(2));
  await tap('.knob');
  await new Promise((done) => setTimeout(done, 2500));
  expect(asked).toHaveLength(2);
  asked[1]?.answer({ daily: 2, super: 0, next: 0 });
  await vi.waitFor(() => expect(all('.reel.drowned')).toHaveLength(1));
  expect(find('#invites')).toBeNull();
});

test('leaving during a spin and returning before the response does not offer the same spin again', async () => {
  const { spin } = fyn.api;
  const answered = vi.fn();
  vi.spyOn(fyn.api, 'spin').mockImplementation((kind, _, fail) => spin(kind, answered, fail));
  showSpin();
  await tap('#buttonReward');
  await tap('.knob');
  await vi.waitFor(() => expect(answered).toHaveBeenCalledOnce());
  stage();
  showSpin();
  await vi.waitFor(() => expect(all('.reel.drowned')).toHaveLength(3));
  expect(find('#invitehelp')).toBeNull();
});

test('a player who skips the bags still sees everything they have won', async () => {
  const closed = vi.fn();
  const won = { type: 'seeds', win: 1, name: 'Corn', count: 5 } as const;
  const loot = [won, { type: 'misc', name: 'Hay' }, { ...won, name: 'Wheat', count: 1 }];
  fyn_loots.on(make('div'), { loot, isSuper: false }).closed.addListener(closed);
  await vi.waitFor(() => expect(find('.win')).not.toBeNull());
  expect(all('.bag > .label').map(({ textContent }) => textContent)).toEqual(['DAY 1', 'DAY 2', 'DAY 3']);
  document.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true }));
  await shows('#windlg', 'Corn (5)');
  expect(find('#windlg')?.textContent).toContain('Wheat');
  expect(find('#windlg')?.textContent).not.toContain('Hay');
  await tap('#buttonWin');
  await vi.waitFor(() => expect(closed).toHaveBeenCalledTimes(1));
});

test('a spin that has won nothing does not congratulate the player', async () => {
  fyn_loots.on(make('div'), { loot: [{ type: 'misc', win: 0, name: 'Hay' }], isSuper: false });
  await vi.waitFor(() => expect(find('.win')).not.toBeNull());
  document.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true }));
  await shows('#windlg', 'Spin every day');
  expect(find('#loots')?.outerHTML).not.toMatch(/You Win|Awesome/);
  expect(find('#windlg')?.textContent).not.toMatch(/You Win|Awesome/);
});

test('the phone app asks for a rating after some spins, and never again', async () => {
  const rate = async (): Promise<number | undefined> => {
    checkRate();
    return new Promise((done) => theStaticVars.get('fyn', (app) => done(app?.rate)));
  };
  expect(await rate()).toBeUndefined();
  vi.spyOn(GC, 'native', 'get').mockReturnValue({ ...GC.native, ready: 1 });
  const counted = [];
  for (let spin = 0; spin < 6; spin++) counted.push(await rate());
  expect(counted).toEqual([undefined, 2, 1, 0, -1, -1]);
  expect(all('.gc_fullscreen')).toHaveLength(1);
});

test('leaving an unavailable workshop does not leave the game, even if a link has opened it', async () => {
  const back = vi.spyOn(history, 'back').mockImplementation(() => {});
  vi.spyOn(navigation, 'canGoBack', 'get').mockReturnValue(false);
  location.hash = '#/workshop';
  await ask('POST', '/local/fail', { path: '/workshop/info', status: 500 });
  showWorkshop();
  await shows('#smokey', 'did not work');
  expect(location.hash).toBe('#/');
  expect(back).not.toHaveBeenCalled();
});

test('a double tap on a card does not cover its prize, or pay for another card in its place', async () => {
  const sent = vi.spyOn(fyn.api, 'doWorkshopSpin');
  showWorkshop();
  const clock = vi.spyOn(performance, 'now').mockReturnValue(performance.now());
  await tap('.card');
  await vi.waitFor(() => expect(find('.card.hover')).not.toBeNull());
  await tap('.card');
  expect(find('.card.hover')).not.toBeNull();
  clock.mockRestore();

  await ask('POST', '/local/fail', { path: '/workshop/spin', status: 0 });
  const seen: string[] = [];
  const watcher = new MutationObserver(() =>
    seen.push(find('.card') ? `card ${all('.shield').length}` : 'none'),
  );
  watcher.observe(document.body, { childList: true, subtree: true });
  await tap('.card:not(.hover)');
  await vi.waitFor(() => expect(seen.join()).toContain('none,card 1'));
  watcher.disconnect();
  expect(sent).toHaveBeenCalledTimes(2);
});

test.each([
  ['the first response arrives last', { status: 200, late: 500 }, {}],
  ['the first response is lost, which redraws the cards', { status: 0 }, { status: 200, delay: 1000 }],
])('after two quick cards, the number of elves is right even if %s', async (_, coin, helper) => {
  showWorkshop();
  await shows('.numGremlins', '3');
  await ask('POST', '/local/fail', { path: '/workshop/spin', ...coin });
  await tap('.card:nth-child(2)');
  await ask('POST', '/local/fail', { path: '/workshop/spin', status: 200, ...helper });
  await tap('.card:nth-child(1)');
  await new Promise((done) => setTimeout(done, 1500));
  await shows('.numGremlins', '2');
});

test('a gold card costs credits if there are too few crop coins, and shows that', async () => {
  await ask('POST', '/local/player', { to: 'fern', fc: 2, points: 10 });
  const credits = 'data:image/gif;base64,R0lGODlhAQABAIAAAAAAAP///yH5BAEAAAAALAAAAAABAAEAAAIBRAA7';
  resources.images.icon_credits = credits;
  showWorkshop();
  await vi.waitFor(() => expect(find('.premium .cost img')?.getAttribute('src')).toBe(credits));
  await tap('.premium');
  await tap('#yesConfirm');
  await vi.waitFor(() => expect(find('.premium.hover')).not.toBeNull());
  await vi.waitFor(() => expect(fyn.user).toMatchObject({ cropCoins: 2, credits: 7 }));
});

test('if the response for a card is lost, the message says that it may have worked, not that it failed', async () => {
  showWorkshop();
  await vi.waitFor(() => expect(find('.card')).not.toBeNull());
  await ask('POST', '/local/fail', { path: '/workshop/', status: 0, times: 2 });
  await tap('.card');
  await shows('#smokey', 'may have worked');
  await vi.waitFor(() => expect(find('.card')).not.toBeNull());
});
