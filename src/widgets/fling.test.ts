/*
 * Checks the fling arithmetic as pure functions with plain numbers, without a browser: how far
 * content coasts, where it lands and which page a flick opens.
 */
import { expect, test } from 'vitest';
import { coast, flickTo, land } from './fling.ts';

const moves = (...steps: [t: number, dy: number][]) => steps.map(([t, dy]) => ({ t, dx: 0, dy }));

// In the first row, three moves of -16 in 32 ms give -48 / 32 = -1.5 px/ms, hence 300 ms and -225
// px.
test.each([
  ['an even fling', moves([0, -16], [16, -16], [32, -16]), { dx: 0, dy: -225, time: 300 }],
  [
    'a slow last move shortens the fling',
    moves([0, -30], [16, -30], [32, -8]),
    { dx: 0, dy: -56, time: 150 },
  ],
  [
    'moves before a change of direction count only as time',
    moves([0, -9], [16, 10], [32, -16], [48, -16]),
    { dx: 0, dy: -44, time: 133 },
  ],
  [
    'moves before a pause do not count',
    moves([0, -50], [300, -16], [316, -16], [332, -16]),
    { dx: 0, dy: -225, time: 300 },
  ],
  ['a single move is no fling', moves([0, -16]), undefined],
  ['no move is no fling', [], undefined],
])('%s', (_, samples, expected) => {
  const found = coast(samples);
  // Undefined passes through for gestures that are no fling. The time needs rounding, as the third
  // row gives 133.33.
  expect(found && { dx: found.dx + 0, dy: found.dy, time: Math.round(found.time) }).toEqual(expected);
});

// In the second row, -225 is first limited to -200, but the content ends at 200 - 300 = -100, so
// half remains.
test.each([
  ['moves the content by at most one viewport', 1000, -225, { to: -200, share: 1 }],
  ['stops at the end of the content, after a shorter time', 300, -225, { to: -100, share: 0.5 }],
  ['does not move content that fits into the viewport', 150, -225, { to: 0, share: 0 }],
])('a fling %s', (_, content, distance, expected) => {
  expect(land({ offset: 0, view: 200, content }, distance)).toEqual(expected);
});

// The threshold is strict: 21 turns the page, 20 does not. At -450, halfway between pages 1 and 2,
// the later one wins.
test.each([
  ['to the next page', -300, -21, 2],
  ['one page at most', -300, -500, 2],
  ['to the previous page', -300, 21, 0],
  ['no further than the last page', -640, -500, 2],
  ['no page if it is weak', -300, -20, 1],
  ['to the nearest page if it is weak', -450, -20, 2],
])('a flick turns %s', (_, offset, distance, page) => {
  const from = Math.trunc(-offset / 300);
  expect(flickTo({ offset, view: 300, content: 900 }, from, distance)).toBe(page);
});
