import { afterEach, expect, test, vi } from 'vitest';
import { GC } from '../../core/gc.ts';
import { newWorld } from '../../vod/testing.ts';
import { fyn } from '../fyn.ts';
import { tellPaid } from '../models/news.ts';
import { subscribeInApp } from './inApp.ts';
import '../ui/texts.ts';

afterEach(() => {
  GC.InAppStore = undefined;
  Object.assign(window, { nativeRuntime: undefined });
});

test("the phone's own store has one order at a time, and none for what it does not know", async () => {
  await newWorld('store');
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
});
