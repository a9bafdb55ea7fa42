/*
 * Checks that well-formed avatar ids survive parsing unchanged, while malformed or absent ones
 * give the default face and colour with the passed sex, or female.
 */
import { expect, test } from 'vitest';
import { Avatar } from './avatar.ts';

test.each([
  ['m-happy-07', undefined, 'm-happy-07'],
  ['f-big_grin-12', undefined, 'f-big_grin-12'],
  ['f-nice-1a', 0, 'm-nice-01'],
  ['x-nice-01', 1, 'f-nice-01'],
  ['f-nice', undefined, 'f-nice-01'],
  [undefined, 0, 'm-nice-01'],
] as const)('the avatar id "%s" of a player of sex %s is read as %s', (id, sex, known) => {
  expect(String(new Avatar().fromString(id, sex))).toBe(known);
});
