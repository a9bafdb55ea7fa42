import { expect, test } from 'vitest';
import { coast, flickTo, land } from './fling.ts';

const moves = (...steps: [t: number, dy: number][]) => steps.map(([t, dy]) => ({ t, dx: 0, dy }));

test.each([
  ['an even fling', moves([0, -16], [16, -16], [32, -16]), { dx: 0, dy: -225, time: 300 }],
  ['a slow end governs', moves([0, -30], [16, -30], [32, -8]), { dx: 0, dy: -56, time: 150 }],
  [
    'what came before a turn only takes time',
    moves([0, -9], [16, 10], [32, -16], [48, -16]),
    { dx: 0, dy: -44, time: 133 },
  ],
  [
    'an earlier burst does not count',
    moves([0, -50], [300, -16], [316, -16], [332, -16]),
    { dx: 0, dy: -225, time: 300 },
  ],
  ['one move is no fling', moves([0, -16]), undefined],
  ['nor is none', [], undefined],
])('%s', (_, samples, expected) => {
  const found = coast(samples);
  expect(found && { dx: found.dx + 0, dy: found.dy, time: Math.round(found.time) }).toEqual(expected);
});

test.each([
  ['goes on at most one view', 1000, -225, { to: -200, share: 1 }],
  ['is cut short by the end, in time as in way', 300, -225, { to: -100, share: 0.5 }],
  ['goes nowhere in content that fits', 150, -225, { to: 0, share: 0 }],
])('a fling %s', (_, content, distance, expected) => {
  expect(land({ offset: 0, view: 200, content }, distance)).toEqual(expected);
});

test.each([
  ['on', -300, -21, 2],
  ['one page only', -300, -500, 2],
  ['back', -300, 21, 0],
  ['not beyond the last', -640, -500, 2],
  ['nowhere when it is weak', -300, -20, 1],
  ['to the nearest page when it is weak', -450, -20, 2],
])('a flick turns %s', (_, offset, distance, page) => {
  const from = Math.trunc(-offset / 300);
  expect(flickTo({ offset, view: 300, content: 900 }, from, distance)).toBe(page);
});
