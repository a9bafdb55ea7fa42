/*
 * Checks that a lost response leads to a new fetch of the player's data, and that callbacks belong
 * to the player who sent the request.
 */
import { expect, test, vi } from 'vitest';
import { newWorld, requests } from '../../../vod/testing.ts';
import { theUser } from '../../../vod/users.ts';
import { responseCallbacks } from './sendChange.ts';
import { trackChange } from './trackChange.ts';

test("after a lost response, the player's data is fetched again without a tap", async () => {
  await newWorld('changes');
  theUser.set({ userId: 'fern' });
  const asked = requests();
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  trackChange()(true);
  // Reaches the first refetch delay of 5000 milliseconds, so a refetch after a normal response
  // would show up here.
  vi.advanceTimersByTime(5000);
  expect(asked).toEqual([]);
  trackChange()(false);
  vi.advanceTimersByTime(5000);
  vi.useRealTimers();
  expect(asked.map(({ url }) => url).join()).toContain('/wallets/fern');
});

test('after a change of player, the callbacks of earlier requests do not run', () => {
  theUser.set({ userId: 'fern' });
  const called = vi.fn();
  const [taken, failed] = responseCallbacks({
    onSuccess: called,
    explainError: called,
    onRefused: called,
    onLostResponse: called,
  });
  // The callbacks already exist at this point, so they still belong to `fern` when a success and
  // two kinds of failure arrive.
  theUser.set({ userId: 'moss' });
  taken({});
  failed({ status: 404 });
  failed({ unreachable: true });
  expect(called).not.toHaveBeenCalled();
  expect(document.querySelector('#smokey')).toBeNull();
});
