import { expect, test } from 'vitest';
import { coast } from './fling.ts';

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
