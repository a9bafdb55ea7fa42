/*
 * Checks how points turn into a team's level and its progress towards the next one.
 */
import { expect, test } from 'vitest';
import { theGuilds } from './guilds.ts';

// 124 points are 24 of the 25 between 100 and 125, thus 96 percent. From 6850, each level takes
// 200.
test.each([
  [undefined, 0, 0],
  [15, 1, 50],
  [124, 10, 96],
  [6849, 99, 99],
  [6850, 100, 0],
  [7000, 100, 75],
  [7050, 101, 0],
])('%s points make level %i, and %i percent of the next one', (points, level, percent) => {
  expect([theGuilds.level(points), theGuilds.experience(points).percent]).toEqual([level, percent]);
});
