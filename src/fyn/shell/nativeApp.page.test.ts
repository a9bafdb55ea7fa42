/*
 * Checks the bridge between the game and the phone app in a browser page: which campaign a
 * referrer leaves behind, which provider events start a video, how messages resume after long
 * absences, and which menu entries the iPhone app hides. The tests drive the real handlers through
 * DOM events and watch the outcome with spies. Static variables and the stored referrer are shared
 * state, so they are reset before each test.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { HOUR } from '../../core/dates.ts';
import { GC } from '../../core/gc.ts';
import { theStaticVars } from '../../vod/staticVars.ts';
import { Tuber } from '../../vod/tuber.ts';
import { User } from '../../vod/user/user.ts';
import { CONFIG } from '../config.ts';
import { fyn_confirm } from '../ui/dialogs/popup.ts';
import { followPauses, redeem, registerCallbacks } from './nativeApp.ts';
import { configMenuOptions } from './navigation/menus.ts';

beforeEach(() => {
  theStaticVars.reset();
  GC.native.referrer = undefined;
});

test.each([
  ['utm_source=sms&utm_campaign=spring', 'spring'],
  ['c=a&utm_campaign=b', 'b'],
  ['token=&c=d', 'd'],
  ['utm_source=sms', undefined],
  ['token=t1&c=d', undefined],
])('from the referrer %s, the campaign %s is stored', (referrer, campaign) => {
  const me = new User();
  const ask = vi.spyOn(me, 'get');
  redeem(referrer);
  expect(GC.native.referrer).toBe(campaign);
  theStaticVars.get('fyn5', (settings) => expect(settings?.referrer).toBe(campaign));
  // Nobody is signed in, so no invitation can be redeemed.
  expect(ask).not.toHaveBeenCalled();
});

test('videos start when their provider is ready, and other events are ignored', () => {
  const showAds = vi.fn();
  GC.UnityAds = { showAds };
  registerCallbacks();
  const dispatch = (key: string, value: unknown): void => {
    window.dispatchEvent(new CustomEvent('gc.vod', { detail: { key, value } }));
  };
  // None of these three may start a video: the first has the wrong action, the second is a key
  // that EVENT_HANDLERS only inherits, and the third carries no status.
  dispatch('unityAds', { status: 200, action: 'finished' });
  dispatch('constructor', {});
  dispatch('unityAds', null);
  expect(showAds).not.toHaveBeenCalled();
  dispatch('unityAds', { status: 200, action: 'initialized' });
  expect(showAds).toHaveBeenCalledOnce();
});

test('messages arrive again if the player leaves the app twice and then declines to reload', () => {
  vi.useFakeTimers();
  new User();
  Tuber._started = true;
  const start = vi.spyOn(Tuber, 'start').mockImplementation(() => {});
  followPauses();
  const leave = (time: number): void => {
    document.dispatchEvent(new Event('pause'));
    vi.advanceTimersByTime(time);
    document.dispatchEvent(new Event('resume'));
  };
  leave(2 * HOUR);
  // The first absence stops the messages and opens the question. The second one finds them stopped
  // already, so the earlier connected state must survive it for the single start expected below.
  leave(2 * HOUR);
  expect(start).not.toHaveBeenCalled();
  const [question] = document.querySelectorAll('#confirm');
  if (question) fyn_confirm.of(question)?.close();
  expect(start).toHaveBeenCalledOnce();
  vi.useRealTimers();
});

test('only the iPhone app has no links to the sister game', () => {
  CONFIG.mhUrl = 'https://sister.example/';
  const entries = (apple: boolean): string[] => {
    Object.assign(GC, { apple });
    return configMenuOptions().map(({ id }) => id);
  };
  GC.native.ready = 1;
  // Both calls change the same GC object, so each list is complete before the next call switches
  // the platform.
  const [inAppleApp, elsewhere] = [entries(true), entries(false)];
  expect(elsewhere.filter((id) => !inAppleApp.includes(id))).toEqual(['mh', 'mhmarathon']);
  expect(inAppleApp).toContain('auction');
});
