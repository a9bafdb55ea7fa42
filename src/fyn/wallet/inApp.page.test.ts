import { afterEach, expect, test, vi } from 'vitest';
import { MINUTE } from '../../core/dates.ts';
import { GC } from '../../core/gc.ts';
import { newWorld } from '../../vod/testing.ts';
import { fyn } from '../fyn.ts';
import { tellPaid } from '../models/news.ts';
import { subscribeInApp } from './inApp.ts';
import '../ui/texts.ts';

afterEach(() => {
  vi.useRealTimers();
  GC.InAppStore = undefined;
  Object.assign(window, { nativeRuntime: undefined });
});

test("the phone's own store has one order at a time, and none for what it does not know", async () => {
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
  // The service does not know of it yet.
  expect(await subscribe('month')).toBe('refused');
  expect(order).toHaveBeenCalledTimes(2);
  tellPaid();
  expect(await subscribe('month')).toBe('ordered');
  // Where the player thinks better of it, the store says nothing. "Paid" may still be on its way, for so long.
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
    if (isPaid) tellPaid();
    vi.advanceTimersByTime(3000);
    await vi.waitFor(() => expect(next).toHaveBeenCalledWith(isPaid ? 'refused' : 'ordered'));
  }
});
