/*
 * Tests the leaderboard in a real document: its rows, the order in which names are loaded, and the
 * time left until a list ends. Name requests are intercepted and kept in `asked`, and a test
 * answers them when it chooses, so it can check what is requested before any name arrives. The
 * expected texts are read from visible elements only.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { now } from '../../../core/clock.ts';
import { DAY, HOUR, MINUTE } from '../../../core/dates.ts';
import { make, remove } from '../../../platform/dom.ts';
import { theDisplays } from '../../../vod/caches/profiles.ts';
import type { Profile } from '../../../vod/records.ts';
import { User } from '../../../vod/user/user.ts';
import { press } from '../../../widgets/pressable.ts';
import { stage } from '../../../widgets/testing.ts';
import { kp_leaders, type LeadersOptions, timeLeft } from './leaders.ts';

const HOSTILE = '<img src=x>';
/** The requested ids, each with a function that sends the response. */
let asked: [string[], () => void][];

beforeEach(() => {
  vi.restoreAllMocks();
  stage();
  new User().userId = 'me';
  asked = [];
  // The ids may be one value or an array, and `flat` makes a list of both. The answer is stored as
  // a function instead of being given at once.
  vi.spyOn(theDisplays, 'get').mockImplementation((ids: unknown, found: (people: never) => void) => {
    const people = [ids].flat().map((id): [string, Profile] => [String(id), { display: `${HOSTILE}${id}` }]);
    asked.push([people.map(([id]) => id), () => found(Object.fromEntries(people) as never)]);
  });
});

/**
 * By default `checkVisibility` ignores `visibility: hidden`, so the option is needed to leave out
 * such elements too. Runs of white space from the markup are collapsed to one space.
 */
const words = (selector: string): string[] =>
  [...document.querySelectorAll<HTMLElement>(selector)]
    .filter((element) => element.checkVisibility({ visibilityProperty: true }))
    .map(({ textContent }) => textContent.replace(/\s+/g, ' ').trim());
const tap = (index: number): void =>
  press(document.querySelectorAll<HTMLElement>('.tabs > *')[index] as HTMLElement);
const open = (options: Partial<LeadersOptions> & Pick<LeadersOptions, 'leaders'>): kp_leaders =>
  kp_leaders.on(make('div'), options);
/**
 * Scores fall by one per row, so row `i` has rank `i + 1`. Only a list of at least 30 rows
 * contains the player's own row, at index 29.
 */
const leaders = (count: number, prefix = 'p') =>
  Array.from({ length: count }, (_, i) => ({ userId: `${prefix}${i}`, me: i === 29, score: 1_234_567 - i }));

// Times are rounded down: 59,999 ms is still 59 seconds. A full day or more is given in words, so
// one millisecond less than a day switches to hours, minutes and seconds.
test.each([
  [2 * DAY, 'in 2 days'],
  [DAY + HOUR + MINUTE + 1000, 'tomorrow'],
  [DAY, 'tomorrow'],
  [DAY - 1, '23:59:59'],
  [HOUR + MINUTE + 1000, '01:01:01'],
  [HOUR, '01:00:00'],
  [MINUTE, '00:01:00'],
  [59_999, '00:00:59'],
])('%i ms are shown as %s', (time, text) => {
  expect(timeLeft(time)).toBe(text);
});

test('a list shows names and scores, loads the visible rows first, and scrolls to the player’s own row', async () => {
  const board = open({ leaders: { friends: leaders(40), leadersW: leaders(1, 'w') }, rank: true });
  expect([words('.tabs > *'), words('.rank').length]).toEqual([['FRIENDS', 'WEEKLY'], 40]);
  // Of the 40 rows, only 10 are requested at first. The next request follows once these are
  // answered.
  expect(asked.map(([ids]) => ids.length)).toEqual([10]);
  asked[0]?.[1]();
  asked[1]?.[1]();
  // Rows get their real height only when they become visible.
  await vi.waitFor(() => {
    // The top of the player's own row must lie half the view's height below the top of the view. A
    // precision of -1 allows a difference of less than 5 pixels.
    const [me, view] = ['.me', '.ranks'].map((part) => document.querySelector(part)?.getBoundingClientRect());
    expect((me?.top ?? 0) - (view?.top ?? 0)).toBeCloseTo((view?.height ?? 0) / 2, -1);
  });
  expect(words('.row')[1]).toBe(`2 ${HOSTILE}p1 1,234,566`);
  const viewed = vi.fn();
  board.viewProfile.addListener(viewed);
  press(document.querySelectorAll<HTMLElement>('.row')[3] as HTMLElement);
  expect(viewed).toHaveBeenCalledExactlyOnceWith('p3');
  tap(1);
  expect(words('.row')).toEqual([`1 ${HOSTILE}w0 1,234,567`]);
});

test('the player’s own score is the first row of every list, even if it is 0', () => {
  const onRow = vi.fn();
  const onClose = vi.fn();
  open({ leaders: { friends: leaders(1) }, mine: 0, onRow, onClose });
  // The loop also reaches requests that are added to `asked` while it runs, so follow-up requests
  // are answered as well.
  for (const [, answer] of asked) answer();
  expect(words('.row')).toEqual([`${HOSTILE}me 0`, `${HOSTILE}p0 1,234,567`]);
  // The weekly list got no leaders at all, yet it has one row, for the player's own score.
  expect(onRow.mock.calls.map(([list, index]) => [list, index])).toEqual([
    ['friends', 0],
    ['friends', 1],
    ['leadersW', 0],
  ]);
  press(document.querySelector('.exit') as HTMLElement);
  expect([onClose.mock.calls.length, document.querySelector('.leaderboard')]).toEqual([1, null]);
});

test('daily and weekly lists show when they end, by the server’s clock', () => {
  // The server's clock is five minutes ahead. Measured by the local clock, the day would end in
  // 01:05:00 instead of the expected 01:00:00. The extra 500 ms below keep the rounded time at the
  // full hour although a moment passes before it is read.
  const ahead = now() + 5 * MINUTE;
  vi.spyOn(User.instance, 'get').mockImplementation((url, success) => {
    expect(url).toBe('/gc/kp/1/crons/leaders/words');
    success({ now: ahead, endDay: ahead + HOUR + 500, endWeek: ahead + 2 * DAY + 500 } as never);
    return { abort() {}, header: () => null };
  });
  const show = ['leadersD', 'leadersW', 'friends'];
  const options = { show, leaders: {}, game: 'words' };
  open(options);
  const shown = [0, 1, 2].map((tab) => {
    tap(tab);
    return words('.expire');
  });
  expect(shown).toEqual([['01:00:00'], ['in 2 days'], []]);
  // A game's own markup may have no element for the remaining time.
  const own = make('div');
  // There are four tabs for three lists, and the fourth must not remain visible.
  own.innerHTML = `<b class="title"></b><div class="tabs"><i></i><i></i><i></i><i></i></div>
    <div class="ranks"><div><div class="rankList"></div></div></div><i class="exit"></i>`;
  // The first board is removed, or its tabs would be counted with those of the second.
  for (const layer of document.querySelectorAll('.gc_fullscreen')) remove(layer);
  kp_leaders.on(own, options);
  expect(words('.tabs > *')).toEqual(['DAILY', 'WEEKLY', 'FRIENDS']);
});
