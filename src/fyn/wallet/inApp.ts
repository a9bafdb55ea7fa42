import { GC } from '../../core/gc.ts';
import { error as errorText, string } from '../../core/strings.ts';
import { nativeRuntime } from '../../platform/outside/native.ts';
import { theUser } from '../../vod/users.ts';
import { Alert } from '../../widgets/alert.ts';

/** The stores of the phones' makers. */
const STORES = ['ios', 'android'] as const;

/**
 * Orders something in the phone's own store. The store goes on by itself: the player's messages tell when it has been
 * paid.
 */
export function buyInApp(purchaseKey: string): void {
  const platform = STORES.find((one) => one === nativeRuntime()?.platform);
  if (!platform) return void Alert.start(string('titleError'), errorText('Iab', 400));
  GC.InAppStore?.order(purchaseKey, platform, { userId: theUser.userId });
}
