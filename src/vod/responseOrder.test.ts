import { expect, test, vi } from 'vitest';
import { trackRequest, UpdateOrder } from './responseOrder.ts';

type Kind = 'change' | 'read';

test.each<[first: Kind, second: Kind, heard: string, counts: [boolean, boolean], isReadAnew: boolean]>([
  ['read', 'read', 'in order', [true, true], false],
  ['read', 'read', 'in reverse order', [true, false], true],
  ['read', 'change', 'in order', [true, true], false],
  ['read', 'change', 'in reverse order', [true, false], true],
  // The server may have read the data before it changed them.
  ['change', 'read', 'in order', [true, false], true],
  ['change', 'change', 'in order', [true, true], true],
  ['change', 'change', 'in reverse order', [true, false], true],
])('a %s and a %s, answered %s: accepted responses are %o', (first, second, heard, counts, isReadAnew) => {
  vi.useFakeTimers();
  const readAnew = vi.fn();
  const words = new UpdateOrder(readAnew);
  const answers = [first, second].map((kind) => trackRequest(kind === 'change'));
  if (heard !== 'in order') answers.reverse();
  const told = answers.map((hear) => {
    let isTaken = false;
    hear(() => {
      isTaken = words.acceptsUpdate('farm', () => true);
    });
    return isTaken;
  });
  vi.runAllTimers();
  vi.useRealTimers();
  expect(told).toEqual(counts);
  expect(readAnew).toHaveBeenCalledTimes(isReadAnew ? 1 : 0);
});
