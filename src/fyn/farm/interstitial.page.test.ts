/*
 * Opens the farm once a minute for 45 simulated minutes and records the minutes in which the
 * native call is made.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { DAY, MINUTE } from '../../core/dates.ts';
import { GC } from '../../core/gc.ts';
import { theUser } from '../../vod/users.ts';
import { CONFIG } from '../config.ts';
import { showInterstitial } from './interstitial.ts';

/**
 * The next permitted time lives in the module and outlasts a test. Moving on a day puts it in the
 * past, so it can't hide a wrongly shown advertisement in the following case.
 */
let today = 1_700_000_000_000;

afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
  today += DAY;
});

// Minute 0 sets the limit to 5, and the time must exceed it, hence 6. Then 6 + 20 = 26 gives 27,
// and the next limit, 47, is out of reach.
test.each([
  { who: 'in the phone app', shown: [6, 27] },
  { who: 'on the web', ready: 0 as const, shown: [] },
  { who: 'who has paid', vc: 1, shown: [] },
  { who: 'who is new', days: 29, shown: [] },
])(
  'a player $who sees advertisements after $shown minutes',
  ({ ready = 1 as const, vc, days = 31, shown }) => {
    vi.useFakeTimers({ now: today });
    GC.native.ready = ready;
    CONFIG.ads = 1;
    const created = new Date(today - days * DAY).toISOString();
    vi.spyOn(theUser, 'get').mockReturnValue({ userId: 'fern', zelvId: 'z1', created, vc });
    const seen: number[] = [];
    for (let minute = 0; minute < 45; minute++) {
      window.nativeCall = (_ok, _fail, ...call) => {
        expect(call).toEqual(['Vod', 'ss', ['showInter', 'z1']]);
        seen.push(minute);
      };
      showInterstitial();
      vi.advanceTimersByTime(MINUTE);
    }
    expect(seen).toEqual(shown);
  },
);
