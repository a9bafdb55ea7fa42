/*
 * Checks that scaling down keeps a photo's proportions.
 */
import { expect, test } from 'vitest';
import { fitted } from './photoData.ts';

// 333 x 1000 gives 166.5, rounded down to 166; 9000 x 5 gives 0.27, raised to 1.
test.each([
  [1000, 800, [500, 400]],
  [800, 1000, [400, 500]],
  [1200, 300, [500, 125]],
  [333, 1000, [166, 500]],
  [300, 200, [300, 200]],
  [9000, 5, [500, 1]],
])('a photo of %i x %i keeps its proportions', (width, height, size) => {
  expect(fitted(width, height)).toEqual(size);
});
