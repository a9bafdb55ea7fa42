import { GC } from '../../core/gc.ts';
import { string } from '../../core/strings.ts';
import { openOutside } from '../../platform/address.ts';
import { settings } from '../../platform/settings.ts';
import { theStaticVars } from '../../vod/staticVars.ts';
import { CONFIG } from '../config.ts';
import { ask } from '../ui/dialogs/ask.ts';
import { configs } from '../ui/screen/deviceSettings.ts';

/** Number of spins before the question. */
const SPINS = 2;
const NEVER = -1;

/** Asks once for a rating in the app store, after some spins. Works in the phone app only. */
export function checkRate(): void {
  if (!GC.native.ready) return;
  configs((app) => {
    if (!app) return;
    const { rate } = app;
    const remember = (value: number): void => void theStaticVars.set('fyn', { ...app, rate: value }).save();
    if (rate === undefined) remember(SPINS);
    else if (rate > 0) remember(rate - 1);
    else if (rate === 0) {
      // The question does not appear again, whatever the player answers.
      remember(NEVER);
      ask({ text: string('confirmRateUs'), ok: 'buttonOk', cancel: 'buttonNever' }, openStore);
    }
  });
}

function openStore(): void {
  const address = GC.android ? settings.androidStoreUrl : settings.appleReviewUrl;
  if (!CONFIG.mobi && address) openOutside(address, '_system');
}
