import { afterEach, expect, test, vi } from 'vitest';
import { MINUTE } from '../../core/dates.ts';
import { GC } from '../../core/gc.ts';
import { newWorld } from '../../vod/testing.ts';
import { fyn } from '../fyn.ts';
import { announcePayment } from '../models/gameEvents.ts';
import { subscribeInApp } from './inApp.ts';
import '../ui/texts.ts';

afterEach(() => {
  vi.useRealTimers();
  GC.InAppStore = undefined;
  Object.assign(window, { nativeRuntime: undefined });
});

test("the phone's app store accepts one order at a time, and none for an unknown product", async () => {
  await newWorld('store');
  vi.useFakeTimers({ toFake: ['Date', 'setTimeout'], shouldAdvanceTime: true });
  Object.assign(window, { nativeRuntime: { platform: 'ios' } });
  const order = vi.fn((key: string) => key !== 'unknown');
  GC.InAppStore = { order };
  vi.spyOn(fyn.api, 'checkForSubscription').mockImplementation((_, found) => found([]));
  const subscribe = (key: string): Promise<string> =>
    new Promise((done) =>
      subscribeInApp(
        key,
        () => done('ordered'),
        () => done('refused'),
      ),
    );
  expect(await subscribe('unknown')).toBe('refused');
  expect(await subscribe('month')).toBe('ordered');
  // The server does not list the subscription yet.
  expect(await subscribe('month')).toBe('refused');
  expect(order).toHaveBeenCalledTimes(2);
  announcePayment();
  expect(await subscribe('month')).toBe('ordered');
  // The store does not report a cancelled payment. The confirmation of a successful one may arrive up to 3 seconds
  // after the player is back.
  const wait = [expect.any(Function), 3000];
  const later = vi.spyOn(window, 'setTimeout');
  const back = (): unknown => document.dispatchEvent(new Event('resume'));
  const pause = (): unknown => vi.advanceTimersByTime(MINUTE);
  for (const [leave, isPaid] of [
    [back, false],
    [pause, false],
    [pause, true],
  ] as const) {
    leave();
    const next = vi.fn();
    subscribe('month').then(next);
    await vi.waitFor(() => expect(later).toHaveBeenCalledWith(...wait));
    later.mockClear();
    if (isPaid) announcePayment();
    vi.advanceTimersByTime(3000);
    await vi.waitFor(() => expect(next).toHaveBeenCalledWith(isPaid ? 'refused' : 'ordered'));
  }
});
