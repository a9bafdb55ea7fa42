/*
 * Tests the profile card, the report form, and the lists of online players and past names through
 * the page, by tapping buttons and waiting for text. Each test starts in a new world with `fern`
 * as the current user, and with the ids of Moss and Reed looked up by name. Requests to
 * `/local/fail` arrange slow or failing answers, so that responses overlap with later taps.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { now, setClock } from '../../core/clock.ts';
import { DAY } from '../../core/dates.ts';
import { theDisplays, theProfiles } from '../../vod/caches/profiles.ts';
import { ask, newWorld } from '../../vod/testing.ts';
import { User } from '../../vod/user/user.ts';
import { theUser } from '../../vod/users.ts';
import { press } from '../../widgets/pressable.ts';
import { stage } from '../../widgets/testing.ts';
import { createApi } from '../api/fynAPI.ts';
import { fyn } from '../fyn.ts';
import { addFavorite } from '../ui/players/favorites.ts';
import { showUserProfile } from './card.ts';
import { showOnlineUsers } from './onlineUsers.ts';
import { showPastNames } from './pastNames.ts';
import { reportUser } from './playerReport.ts';
import '../texts.ts';

let moss = '';
let reed = '';

const find = (selector: string): HTMLElement | null => document.querySelector<HTMLElement>(selector);
/**
 * A missing element gives undefined, which fails the assertion, so `waitFor` tries again until the
 * element exists and has the text.
 */
const shows = (selector: string, text: string): Promise<void> =>
  vi.waitFor(() => expect(find(selector)?.textContent).toContain(text));
/**
 * Waits for the element first, so a tap can directly follow the call that opens its dialog.
 */
async function tap(selector: string): Promise<void> {
  await vi.waitFor(() => expect(find(selector)).not.toBeNull());
  const button = find(selector);
  if (button) press(button);
}
const wait = (ms: number): Promise<void> => new Promise((done) => setTimeout(done, ms));

beforeEach(async () => {
  vi.restoreAllMocks();
  await newWorld('card');
  stage();
  // Some tests spy on methods of this object, so it must exist before they start.
  fyn.api = createApi();
  const me = new User();
  // The user's data must have arrived before `initUser` can take it, so the callbacks are wrapped
  // in a promise.
  me.initUser(await new Promise((done, fail) => theUser.me('fern', done, fail)));
  moss = await ask('GET', '/1/names/Moss');
  reed = await ask('GET', '/1/names/Reed');
});

// Some tests move the clock to a fixed day, which must not carry over to the next test.
afterEach(() => setClock(Date.now()));

test('late responses about an earlier player do not change the card of the last one', async () => {
  const body = { name: 'UserNotFound' };
  // The answers about Moss come 300 ms late, when the card already belongs to Reed.
  await ask('POST', '/local/fail', { path: `/user/${moss}`, status: 404, body, times: 9, delay: 300 });
  showUserProfile(moss);
  showUserProfile(reed);
  expect(document.querySelectorAll('#profileModal').length).toBe(1);
  await shows('.displayBox', 'Reed');
  // Outlasts the delay of 300 ms, so the late failures have arrived before the card is checked
  // again.
  await wait(600);
  expect(find('.displayBox')?.textContent).toContain('Reed');
  expect(find('#notification')).toBeNull();
});

test('an unknown player has no card', async () => {
  showUserProfile('ffffffffffffffffffffffff');
  await shows('#notification', 'could not find');
  expect(find('#profileModal')).toBeNull();
});

test('several taps on a thumb rate a friend once, and the rating can be changed', async () => {
  // The spy only counts calls. The real method still runs, so the rating reaches the server.
  const rated = vi.spyOn(fyn.api, 'likeFriend');
  showUserProfile(moss);
  await tap('[data-id=like]');
  await tap('[data-id=like]');
  await vi.waitFor(() => expect(find('[data-id=like]')?.ariaPressed).toBe('true'));
  expect(rated).toHaveBeenCalledTimes(1);
  await tap('[data-id=dislike]');
  await vi.waitFor(() => expect(find('[data-id=dislike]')?.ariaPressed).toBe('true'));
  expect(find('[data-id=like]')?.ariaPressed).toBe('false');
});

test('after taps on both thumbs, the last one counts, even if the first request is slow', async () => {
  // Only the path of a rating of 1 is slow. The dislike is tapped in the meantime, and the stored
  // rating must end as 0.
  await ask('POST', '/local/fail', { path: 'farmerRating/1', status: 200, delay: 300 });
  showUserProfile(moss);
  await tap('[data-id=like]');
  await tap('[data-id=dislike]');
  // Checked without waiting: the thumb changes before the server has answered.
  expect(find('[data-id=dislike]')?.ariaPressed).toBe('true');
  await wait(500);
  await vi.waitFor(async () => {
    const { users } = await ask<{ users: object }>('GET', `/fynapi/1/profiles/${moss}`, undefined, 'fern');
    expect(users).toMatchObject({ [moss]: { farmerRating: 0 } });
  });
});

test('a card that reopens while a favourite is being saved shows the favourite in the end', async () => {
  await ask('POST', '/local/fail', { path: '/friends/fav/', status: 200, delay: 300 });
  // The save starts before the card opens, so the options first offer to add the favourite and
  // then, once it is saved, to remove it.
  addFavorite(moss);
  showUserProfile(moss);
  await tap('[data-id=btnMore]');
  await shows('.options', 'Add to favorites');
  await shows('.options', 'Remove from favorites');
});

test('a report has a minimum length, and stays open if it cannot be sent', async () => {
  reportUser(moss);
  await tap('#report .row:nth-of-type(5)');
  const write = async (text: string): Promise<void> => {
    const field = document.querySelector<HTMLTextAreaElement>('#report textarea');
    if (field) field.value = text;
    await tap('#report .report');
  };
  // 24 characters are too few, and 25 are enough: the quotation mark in the second text supplies
  // the missing one. It also shows that the message is escaped properly, since `JSON.parse` would
  // otherwise fail at the end.
  await write('x'.repeat(24));
  await shows('#smokey', 'a little more');
  expect(find('#confirmModal')).toBeNull();
  await ask('POST', '/local/fail', { path: '/1/reports', status: 500, body: {} });
  await write(`"${'x'.repeat(24)}`);
  await tap('#yesConfirm');
  await shows('#smokey', 'did not work');
  // The text is not entered again, so the form must have kept it after the failure.
  await tap('#report .report');
  await tap('#yesConfirm');
  await shows('#smokey', 'Thank you');
  const [report] = await ask<{ message: string }[]>('GET', '/local/reports');
  expect(JSON.parse(report?.message ?? '')).toBe(`"${'x'.repeat(24)}`);
});

/**
 * Returns the birthday of somebody who turns 18 in the given number of days. On 9 May 2026, 0
 * gives 2008-05-09, an adult, and 1 gives 2008-05-10, who is still 17. The parts are read in local
 * time, because a UTC date could be a day off.
 */
const birthday = (days: number): string => {
  const date = new Date(now() + days * DAY);
  date.setFullYear(date.getFullYear() - 18);
  return `${date.getFullYear()}-${String(date.getMonth() + 1).padStart(2, '0')}-${String(date.getDate()).padStart(2, '0')}`;
};

test.each([
  ['today', 0, '#onlineFarmers', 'Online'],
  ['tomorrow', 1, '#smokey', 'adults'],
  ['on an unknown date', undefined, '#confirmModal', 'birthday'],
])('only adults see who is online: 18 years old %s (in days: %s)', async (_, days, place, text) => {
  // Months count from 0, so this is 9 May. Noon keeps the date well away from midnight.
  setClock(new Date(2026, 4, 9, 12).getTime());
  theProfiles.set(theUser.userId, {
    display: 'Fern',
    birthday: days === undefined ? undefined : birthday(days),
  });
  showOnlineUsers();
  await shows(place, text);
});

test('online players are listed once, without minors, and can be filtered by gender', async () => {
  const everybody = await ask<string[]>('GET', '/1/displays');
  const ids = await Promise.all(everybody.slice(0, 23).map((name) => ask<string>('GET', `/1/names/${name}`)));
  const [first = '', child = '', ...others] = ids;
  // The first player gets a known gender for the filter, and the second turns 18 only tomorrow, so
  // the list must leave that one out.
  theDisplays.set(first, { display: 'Ivy', sex: 0 }).set(child, { display: 'Kit', birthday: birthday(1) });
  const asked = vi.spyOn(fyn.api, 'getOnlineNow').mockImplementation((found) => found(ids));
  showOnlineUsers();
  // Counts visible rows only, because a row that is filtered out may still be in the document.
  const rows = (): (string | undefined)[] =>
    [...document.querySelectorAll<HTMLElement>('.userListBox > .playerRow')]
      .filter((row) => row.checkVisibility())
      .map(({ dataset }) => dataset.uid);
  await vi.waitFor(() => {
    // Scrolls far past the end on each try, so that rows which are added only on scrolling appear
    // too.
    find('.userListBox')?.scrollTo(0, 99_999);
    expect(rows()).toEqual([first, ...others]);
  });
  expect(asked).toHaveBeenCalledTimes(1);
  // The third button leaves out players whose `sex` is 0, and the second one brings them back.
  await tap('#onlineFarmers .btnGroup > :nth-child(3)');
  expect(rows()).not.toContain(first);
  await tap('#onlineFarmers .btnGroup > :nth-child(2)');
  expect(rows()).toContain(first);
});

test('if nobody of the chosen gender is online, the list says so', async () => {
  theDisplays.set(reed, { display: 'Reed', sex: 0 });
  vi.spyOn(fyn.api, 'getOnlineNow').mockImplementation((found) => found([reed]));
  showOnlineUsers();
  await shows('.userListBox', 'Reed');
  const saysSo = (): boolean | undefined => find('.userListBox > .emptyList')?.checkVisibility();
  // False rather than undefined: the note is already in the list, but hidden.
  expect(saysSo()).toBe(false);
  await tap('#onlineFarmers .btnGroup > :nth-child(3)');
  expect(saysSo()).toBe(true);
});

test('earlier names are shown as plain text, not as HTML', async () => {
  vi.spyOn(fyn.api, 'getDisplayNameHistory').mockImplementation((_, found) =>
    found({ history: ['<b>Mossy</b>'], item: {} as never }),
  );
  showPastNames(moss);
  // `textContent` contains the tags only if they were escaped. Parsed as HTML, the name would read
  // `Mossy`.
  await shows('#pastNames li', '<b>Mossy</b>');
});
