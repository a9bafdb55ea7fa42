import { GC } from '../../core/gc.ts';
import { error as errorText, string } from '../../core/strings.ts';
import { nativeRuntime } from '../../platform/outside/native.ts';
import { theUser } from '../../vod/users.ts';
import { Alert } from '../../widgets/alert.ts';
import { fyn } from '../fyn.ts';

/** The stores of the phones' makers. */
const STORES = ['ios', 'android'] as const;

/** How long the store's own dialog may take to come. A second tap until then is no second order. */
const OPENING = 2000;
let lastOrder = -Infinity;

/**
 * Orders something in the phone's own store, and tells whether that has worked. The store goes on by itself: the player's
 * messages tell when it has been paid.
 */
export function buyInApp(purchaseKey: string): boolean {
  const platform = STORES.find((one) => one === nativeRuntime()?.platform);
  if (!platform || !GC.InAppStore) {
    tell(errorText('Iab', 400));
    return false;
  }
  if (performance.now() - lastOrder < OPENING) return true;
  lastOrder = performance.now();
  GC.InAppStore.order(purchaseKey, platform, { userId: theUser.userId });
  return true;
}

/** Orders a subscription in the phone's own store. Nobody is charged for two. */
export function subscribeInApp(purchaseKey: string, ordered: () => void, refused: () => void): void {
  const fail = (reason: string): void => {
    tell(reason);
    refused();
  };
  fyn.api.checkForSubscription(
    theUser.userId,
    (running) => {
      if (running.length) fail(errorText('Iab', 409));
      else if (buyInApp(purchaseKey)) ordered();
      else refused();
    },
    () => fail(string('errorServerTrouble')),
  );
}

const tell = (reason: string): void => void Alert.start(string('titleError'), reason);
