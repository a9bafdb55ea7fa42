/*
 * Checks which pages are offered with five adjacent ones; the current page counts from 0, the
 * shown numbers from 1, and a dot is a gap.
 */
import { expect, test } from 'vitest';
import { pagesAround } from './paging.ts';

test.each([
  [0, 1, '1'],
  [1, 3, '1 2 3'],
  [0, 7, '1 2 3 4 5 6 7'],
  [0, 8, '1 2 3 4 5 . 8'],
  [3, 10, '1 2 3 4 5 6 . 10'],
  [4, 10, '1 2 3 4 5 6 7 . 10'],
  [5, 10, '1 . 4 5 6 7 8 9 10'],
  [9, 10, '1 . 6 7 8 9 10'],
  [12, 10, '1 . 6 7 8 9 10'],
])('on page %i of %i, the player can go to %s', (page, pages, shown) => {
  const found = pagesAround(page, pages, 5).map((one) => (one === undefined ? '.' : one + 1));
  expect(found.join(' ')).toBe(shown);
});
