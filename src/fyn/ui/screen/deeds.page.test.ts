import { expect, test, vi } from 'vitest';
import { newWorld, requests } from '../../../vod/testing.ts';
import { theUser } from '../../../vod/users.ts';
import { deed } from './deeds.ts';

test('what the service does long after its answer was lost is seen without a tap', async () => {
  await newWorld('deeds');
  theUser.set({ userId: 'fern' });
  const asked = requests();
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  deed()(true);
  vi.advanceTimersByTime(5000);
  expect(asked).toEqual([]);
  deed()(false);
  vi.advanceTimersByTime(5000);
  vi.useRealTimers();
  expect(asked.map(({ url }) => url).join()).toContain('/wallets/fern');
});
