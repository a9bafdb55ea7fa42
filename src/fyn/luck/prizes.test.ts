/*
 * Checks how repeated items are merged, premium cards kept apart and results sorted by descending
 * item id.
 */
import { expect, test } from 'vitest';
import { prizesOf } from './prizes.ts';

const prize = (itemId: number, quantity: number) => ({ itemId, quantity });

// Item 7 has 5, 1 and 5, hence 1 or more; item 9 has 2 twice.
test('the prizes contain each item once for each type of card, with its smallest quantity', () => {
  const items = [prize(7, 5), prize(9, 2), prize(7, 1), prize(9, 2), prize(7, 5)];
  const found = prizesOf({ items, premiumItems: [prize(7, 3), prize(8, 1)] });
  expect(
    found.map(({ itemId, quantity, orMore, isPremium }) => [itemId, quantity, orMore, isPremium]),
  ).toEqual([
    [9, 2, false, false],
    [8, 1, false, true],
    [7, 1, true, false],
    [7, 3, false, true],
  ]);
});
