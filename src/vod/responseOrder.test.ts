import { expect, test, vi } from 'vitest';
import { trackRequest, UpdateOrder } from './responseOrder.ts';

type Kind = 'change' | 'read';

test.each<[first: Kind, second: Kind, order: string, accepted: [boolean, boolean], isRefetched: boolean]>([
  ['read', 'read', 'in order', [true, true], false],
  ['read', 'read', 'in reverse order', [true, false], true],
  ['read', 'change', 'in order', [true, true], false],
  ['read', 'change', 'in reverse order', [true, false], true],
  // The server may have read the data before it changed them.
  ['change', 'read', 'in order', [true, false], true],
  ['change', 'change', 'in order', [true, true], true],
  ['change', 'change', 'in reverse order', [true, false], true],
])('a %s and a %s, answered %s: accepted responses are %o', (first, second, order, accepted, isRefetched) => {
  vi.useFakeTimers();
  const refetch = vi.fn();
  const updates = new UpdateOrder(refetch);
  const responses = [first, second].map((kind) => trackRequest(kind === 'change'));
  if (order !== 'in order') responses.reverse();
  const results = responses.map((runHandlers) => {
    let isAccepted = false;
    runHandlers(() => {
      isAccepted = updates.acceptsUpdate('farm', () => true);
    });
    return isAccepted;
  });
  vi.runAllTimers();
  vi.useRealTimers();
  expect(results).toEqual(accepted);
  expect(refetch).toHaveBeenCalledTimes(isRefetched ? 1 : 0);
});
