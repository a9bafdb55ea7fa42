/*
 * Plays through the daily spins and the monthly calendar by sending requests as one player, each
 * test in a world of its own. Time is moved with `wait`, so streaks and missed days need no real
 * delay.
 */
import { expect, test } from 'vitest';
import { farmClient, serve, world } from '../testing.ts';

serve();
const DAY = 86_400;

test('the daily spin gets another reel for each consecutive day, and starts over after a missed day', async () => {
  const ask = world('spins');
  const { wait } = await farmClient(ask, 'fern');
  const state = async () =>
    (await ask<{ daily: number; next: number }>('GET', '/fynapi/1/companion/spins', undefined, 'fern')).body;
  // Gives the number of reels on success and the status on failure, so one list can show both.
  const spin = async (kind = 'daily') => {
    const { status, body } = await ask<unknown[]>('POST', `/fynapi/1/companion/spins/${kind}`, {}, 'fern');
    return status === 200 ? body.length : status;
  };
  // The elements are awaited from left to right, so their order is the order of the requests.
  expect([(await state()).daily, await spin(), await spin(), (await state()).daily]).toEqual([1, 1, 405, 0]);
  await wait((await state()).next);
  expect([(await state()).daily, await spin()]).toEqual([2, 2]);
  // The last spin was on the day before this wait, so one whole day passes without a spin and the
  // streak breaks.
  await wait(2 * DAY);
  expect((await state()).daily).toBe(1);
  expect([await spin('super'), await spin('super')]).toEqual([1, 405]);
});

test('each day of the calendar can be stamped once, and another day can be opened for credits', async () => {
  const ask = world('calendar');
  const { act, barn } = await farmClient(ask, 'fern');
  const clock = await ask<{ now: number }>('POST', '/local/clock', {});
  const today = new Date(clock.body.now).getUTCDate();
  // This differs from today and exists in every month: 28 leads to 1, and 31 leads to 4.
  const other = (today % 28) + 1;
  const stamp = async (day: number, type = 'nonVip') =>
    (await act('POST', `/2/calendar?type=${type}&day=${day}`, {})).status;
  const count = async () => (await barn()).reduce((sum, stack) => sum + stack.count, 0);
  const before = await count();
  // The last 406 comes from the VIP check, since today is open and its VIP stamp is still free.
  expect([await stamp(today), await stamp(today), await stamp(other), await stamp(today, 'vip')]).toEqual([
    200, 400, 406, 406,
  ]);
  expect(await count()).toBeGreaterThan(before);
  expect((await act('POST', `/2/calendar/unlock?day=${other}&source=pay`, {})).Wallet).toEqual({
    points: 98,
  });
  // A day that is already open is not charged again.
  for (const day of [other, today]) await act('POST', `/2/calendar/unlock?day=${day}&source=pay`, {});
  expect((await act('GET', '/user')).Wallet).toEqual({ points: 98 });
  expect(await stamp(other)).toBe(200);
});
