/*
 * Checks which tracker `GA.start` selects from what `window` offers, and which arguments an event
 * then arrives with. The choice depends on globals in `window`, `GC.native` and `GA`, so all of
 * them are reset after each test.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { settings } from '../platform/settings.ts';
import { GA } from './analytics.ts';
import { GC } from './gc.ts';

const APPS = ['appAnalytics', 'oldAnalytics', 'analyticsModule', 'webAnalytics', 'analyticsQueue'] as const;

afterEach(() => {
  for (const name of APPS) delete window[name];
  Object.assign(GC.native, { ready: 0, inline: undefined });
  Object.assign(GA, { tracker: undefined, init: undefined });
});

test('each app plug-in receives events in its own format', () => {
  const [log, done] = [vi.fn(), expect.any(Function)];
  window.appAnalytics = { logEvent: log, setCurrentScreen: vi.fn() };
  GA.start();
  // The empty label and the zero are falsy, so the plug-in's event object holds nothing but the
  // action.
  GA.track('fyn', 'promo', '', 0);
  expect(log).toHaveBeenLastCalledWith('fyn', { action: 'promo' });

  // `appAnalytics` takes precedence over `oldAnalytics`, so it has to go before the older one can
  // be selected.
  delete window.appAnalytics;
  window.oldAnalytics = { trackEvent: log, trackPage: vi.fn() };
  GA.start();
  GA.track('fyn', 'promo', 'spring', 2);
  expect(log).toHaveBeenLastCalledWith(done, done, 'fyn', 'promo', 'spring', 2);

  delete window.oldAnalytics;
  window.analyticsModule = () => ({ event: log, view: vi.fn() });
  GC.native.inline = true;
  GA.start();
  // With `inline` set, `start` only prepares `GA.init`. This event finds no tracker and is lost,
  // which leaves three calls in all.
  GA.track('fyn', 'early');
  GA.init?.();
  GA.track('fyn', 'promo', 'spring');
  expect(log).toHaveBeenCalledTimes(3);
  expect(log).toHaveBeenLastCalledWith('fyn', 'promo', 'spring', '', null, done, done);
});

test('on the web the page view is sent first, and errors of the tracker are ignored', async () => {
  const track = vi.fn(() => {
    throw new Error('No connection');
  });
  window.webAnalytics = { tracker: () => ({ _trackEvent: track, _trackPageview: track }) };
  Object.assign(settings, { analyticsAccount: 'A-1', analyticsScriptUrl: 'data:text/javascript,' });
  GA.start();
  GA.track('fyn', 'too early');
  expect(window.analyticsQueue).toEqual([
    ['_setAccount', 'A-1'],
    ['_trackPageview', location.pathname],
  ]);
  // The tracker is set in the callback of the script, so it appears some time after `start` has
  // returned.
  await vi.waitUntil(() => GA.tracker);
  GA.track('fyn', 'promo');
  expect(track).toHaveBeenCalledExactlyOnceWith('fyn', 'promo', undefined, undefined);
});
