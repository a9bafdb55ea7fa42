/*
 * Checks numbers, placeholders, dates and relative times against a fixed clock and language, since
 * ages and time spans depend on the current time and the plural forms on the language.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ago } from './ago.ts';
import { date, formatDate, isDate, toAge } from './dates.ts';
import { format, thousands } from './format.ts';
import { numeral, Utils } from './language.ts';
import { addTexts, translate } from './strings.ts';

beforeEach(() => {
  // At noon UTC the local date is still June 15 for offsets from -12 up to just under +12 hours,
  // which `toAge` relies on here.
  vi.useFakeTimers({ now: new Date('2026-06-15T12:00:00Z') });
  vi.spyOn(Utils, 'languageId').mockReturnValue('en');
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

test('thousands are separated, and leading zeros can be returned separately', () => {
  expect([1234567, -1234, '1234.5678', 0].map((value) => thousands(value))).toEqual([
    '1,234,567',
    '-1,234',
    '1,234.5,678',
    '0',
  ]);
  const split = {};
  expect(thousands('0012', '', split)).toBe('0012');
  expect(split).toEqual({ zero: '00', num: '12' });
});

test('placeholders are filled by number, also with values that contain special characters', () => {
  // `$&` would insert the matched text if it were used as a plain replacement string. `{10}` has
  // no value and stays.
  expect(format('{0}{0} {1} {10}', 'x', '$&')).toBe('xx $& {10}');
  // Month 0 is January. Date and pattern both use local time, so the result is the same in every
  // time zone.
  expect(format('{0:yyyy/MM} and {0:dd}', new Date(2026, 0, 5))).toBe('2026/01 and 05');
  expect(format('{0:yyyy}', 'soon')).toBe('soon');
});

test('server times are read as UTC, and invalid text gives an invalid date', () => {
  expect(date('2026-06-15 11:59:30').toISOString()).toBe('2026-06-15T11:59:30.000Z');
  expect(date('2026-06-15T11:59:30.250Z').getMilliseconds()).toBe(250);
  expect(isDate(date('yesterday'))).toBe(false);
  // An invalid date comes back as the same object, not as text.
  expect(formatDate('yyyy', date('yesterday'))).toBeInstanceOf(Date);
  expect(ago('yesterday')).toBe('');
  expect(date(0).getTime()).toBe(Date.now());
});

test('relative times use the words and plural forms of the language', () => {
  // A negative count gives a time in the future.
  const minutes = (count: number): number => Date.now() - count * 60_000;
  addTexts({ labelMinutes: '{time} mins', labelHour: '1 hour', labelDaysIn: 'in {time} days' });
  addTexts({ labelAgoD_1: 'yesterday', labelAgoD_s: '{0} days ago' });
  const cases = [
    [59, '59 mins'],
    [60, '1 hour'],
    [-2 * 1440, 'in 2 days'],
    [-0.5, '0 mins'],
  ] as const;
  for (const [count, text] of cases) expect(ago(minutes(count))).toBe(text);
  expect([1, 2].map((days) => ago(minutes(days * 1440), 'labelAgo'))).toEqual(['yesterday', '2 days ago']);

  vi.mocked(Utils.languageId).mockReturnValue('ar');
  // Arabic has separate forms for 2 and for 3 to 10; 11 falls back to `_s`. The text for 1 is
  // still the one added above.
  translate({ labelAgoD_s: '{0} many', labelAgoD_2: 'two', labelAgoD_3: '{0} few' });
  expect([1, 2, 10, 11].map((days) => numeral(days, 'labelAgoD'))).toEqual([
    'yesterday',
    'two',
    '10 few',
    '11 many',
  ]);
});

test("a player's age changes on the birthday", () => {
  const days = ['2000-06-15', '2000-06-16', '2026-12-01', 'unknown', undefined];
  // The birthday on June 16 is a day away, so 26 becomes 25. The one in December 2026 would give
  // -1 and is raised to 0.
  expect(days.map((day) => toAge(day))).toEqual([26, 25, 0, undefined, undefined]);
});
