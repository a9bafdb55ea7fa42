import { expect, test } from 'vitest';
import { exchanges } from './exchanges.ts';

test.each([
  ['none if the order has not changed', 'abc', []],
  ['one for two swapped plots', 'bac', [[0, 1]]],
  [
    'two for three rotated plots',
    'cab',
    [
      [0, 2],
      [1, 2],
    ],
  ],
])('the exchanges for a new order of plots: %s', (_, after, expected) => {
  const found = exchanges([...'abc'], [...after]);
  expect(found).toEqual(expected);
  const order = [...'abc'];
  for (const [i, j] of found) [order[i], order[j]] = [String(order[j]), String(order[i])];
  expect(order.join('')).toBe(after);
});
