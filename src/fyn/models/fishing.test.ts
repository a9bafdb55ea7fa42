/*
 * Checks the calculations for the fishing contest: when it ends, how many casts are left today,
 * and which quests a catch moves forward. The first two depend on the clock, so their tests set a
 * UTC time on fake timers. The quests are compared by name.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { FishRecord } from '../api/endpoints/teams.ts';
import { castsLeft, type FishQuest, fishingEnds, questsAdvancedBy } from './fishing.ts';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

// 22 December 2026 is a Tuesday. Midnight itself is not rounded up, so the contest ends right
// then. One millisecond later, the next midnight is a Wednesday, and (2 - 3 + 7) % 7 adds 6 days.
test.each([
  ['2026-12-21T23:30:00Z', 2, '2026-12-22'],
  ['2026-12-22T00:00:00Z', 2, '2026-12-22'],
  ['2026-12-22T00:00:00.001Z', 2, '2026-12-29'],
  ['2026-12-22T12:00:00Z', 0, '2026-12-27'],
  ['2026-12-22T12:00:00Z', undefined, '2026-12-29'],
  ['2026-12-22T12:00:00Z', Number.NaN, '2026-12-29'],
])('the contest that runs at %s ends on weekday %s', (time, dow, end) => {
  vi.setSystemTime(new Date(time));
  expect(new Date(fishingEnds({ dow })).toISOString()).toBe(`${end}T00:00:00.000Z`);
});

test('casts are counted by the day of the month, free ones first', () => {
  vi.setSystemTime(new Date('2026-12-07T10:00:00Z'));
  const rules = { dailyMax: 3, payMax: 10, fishCost: 1 };
  const left = (record: Partial<FishRecord>) => castsLeft(rules, { catches: [], ...record });
  // On the 7th, `c6` does not count. Each cast reduces both numbers: 2 casts leave 3 - 2 = 1 and
  // 10 - 2 = 8.
  expect([left({ c6: 9 }), left({ c7: 2 }), left({ c7: 5 }), left({ c7: 12 })]).toEqual([
    { free: 3, paid: 10 },
    { free: 1, paid: 8 },
    { free: 0, paid: 5 },
    { free: 0, paid: 0 },
  ]);
});

test('a catch advances all matching quests that were not complete before', () => {
  const quest = (name: string, more: Partial<FishQuest>): FishQuest => ({
    ...{ name, type: 'count', target: 10, p: 5, percent: 50, progress: '', description: '' },
    ...more,
  });
  // `p` already contains the catch, which weighs 3. A count of 10 was 9 before, below the target,
  // but 11 was 10. A sum of 13 was 10 before: below 12, but not below 10.
  const quests = [
    quest('any', {}),
    quest('this', { item: 7 }),
    quest('other', { item: 8 }),
    quest('too heavy', { value: 5 }),
    quest('just complete', { p: 10 }),
    quest('complete before', { p: 11 }),
    quest('weight', { type: 'sum', target: 12, p: 13 }),
    quest('weight before', { type: 'sum', target: 10, p: 13 }),
  ];
  const moved = questsAdvancedBy(quests, { id: 7, w: 3 }).map(({ name }) => name);
  expect(moved).toEqual(['any', 'this', 'just complete', 'weight']);
});
