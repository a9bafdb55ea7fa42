/*
 * Lets two requests leave one after the other, hears their answers in either order, and checks
 * which answers are accepted and whether the data is read again. A "deed" may change data on the
 * server; a "look" only reads it.
 */
import { expect, test, vi } from 'vitest';
import { trackRequest, UpdateOrder } from './order.ts';

type Kind = 'deed' | 'look';

test.each<[first: Kind, second: Kind, heard: string, counts: [boolean, boolean], isReadAnew: boolean]>([
  ['look', 'look', 'in order', [true, true], false],
  ['look', 'look', 'the second first', [true, false], true],
  ['look', 'deed', 'in order', [true, true], false],
  ['look', 'deed', 'the second first', [true, false], true],
  // The server may have read the data before it changed them.
  ['deed', 'look', 'in order', [true, false], true],
  ['deed', 'deed', 'in order', [true, true], true],
  ['deed', 'deed', 'the second first', [true, false], true],
])('a %s and a %s, answered %s: accepted responses are %o', (first, second, heard, counts, isReadAnew) => {
  vi.useFakeTimers();
  const readAnew = vi.fn();
  const words = new UpdateOrder(readAnew);
  const answers = [first, second].map((kind) => trackRequest(kind === 'deed'));
  // The expected pair follows the order of hearing, so after this its first value belongs to the
  // later request.
  if (heard !== 'in order') answers.reverse();
  const told = answers.map((hear) => {
    let isTaken = false;
    hear(() => {
      isTaken = words.acceptsUpdate('farm', () => true);
    });
    return isTaken;
  });
  // Reading anew is postponed by a timer, so the timers must run before the calls are counted.
  vi.runAllTimers();
  vi.useRealTimers();
  expect(told).toEqual(counts);
  expect(readAnew).toHaveBeenCalledTimes(isReadAnew ? 1 : 0);
});
