/*
 * Checks the arrangements and gaps that `layOut` chooses for seats of 40 by 40.
 */
import { expect, test } from 'vitest';
import { layOut } from './layout.ts';

test.each([
  ['side by side', [400, 50], [48, 136, 224, 312], [5, 5, 5, 5]],
  ['one above the other', [100, 400], [30, 30, 30, 30], [48, 136, 224, 312]],
  ['two by two', [100, 100], [6, 52, 6, 52], [6, 6, 52, 52]],
  ['side by side in a place that is too small', [60, 60], [0, 40, 80, 120], [10, 10, 10, 10]],
] as const)('seats are placed %s', (_, [width, height], xs, ys) => {
  // In the first case the gap across is (400 - 160) / 5 = 48, so x grows by 48 + 40 = 88.
  const places = layOut({ width, height }, { width: 40, height: 40 });
  expect([places.map(({ x }) => x), places.map(({ y }) => y)]).toEqual([xs, ys]);
});
