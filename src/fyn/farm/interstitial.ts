import { now } from '../../core/clock.ts';
import { DAY, date, MINUTE } from '../../core/dates.ts';
import { GC } from '../../core/gc.ts';
import { callExternal } from '../../platform/outside/callExternal.ts';
import { nativeCall } from '../../platform/outside/native.ts';
import { theUser } from '../../vod/users.ts';
import { CONFIG } from '../config.ts';

const FIRST = 5 * MINUTE;
const PAUSE = 20 * MINUTE;
const SETTLED = 30 * DAY;
const ignore = (): void => {};

let next: number | undefined;

/**
 * Lets the phone app show an advertisement now and then when a farm opens. New players and players who have paid see
 * none.
 */
export function showInterstitial(): void {
  const { vc, created, zelvId } = theUser.get();
  const time = now();
  if (!GC.native.ready || !CONFIG.ads || vc || time - date(created).getTime() <= SETTLED) return;
  next ??= time + FIRST;
  if (time <= next) return;
  next = time + PAUSE;
  callExternal(() => nativeCall()?.(ignore, ignore, 'Vod', 'ss', ['showInter', zelvId]), ignore);
}
