import { GC } from '../../core/gc.ts';
import { error as errorText, string } from '../../core/strings.ts';
import { safely } from '../../platform/errors.ts';
import { nativeRuntime } from '../../platform/outside/native.ts';
import { theUser } from '../../vod/users.ts';
import { Alert } from '../../widgets/alert.ts';
import { startPayment } from '../api/payment.ts';
import { fyn } from '../fyn.ts';
import { showPaymentError } from './payments.ts';

/** Platforms with an app store. */
const STORES = ['ios', 'android'] as const;

/** Orders a product in the phone's app store. The store runs the payment on its own; a push message confirms it. */
export function payInApp(purchaseKey: string, ordered = (): void => {}, refused = (): void => {}): void {
  const { InAppStore } = GC;
  const platform = STORES.find((one) => one === nativeRuntime()?.platform);
  const fail = orderErrorHandler(refused);
  if (!platform || !InAppStore) return fail(errorText('Iab', 400));
  startPayment(
    'store',
    (payment) => {
      const { userId } = theUser;
      const isOrdered = safely(() => InAppStore.order(purchaseKey, platform, { userId }) !== false);
      if (!isOrdered) {
        payment.end();
        return fail(string('labelNotForSale'));
      }
      // Depending on the phone, only one of these events occurs.
      const onReturn = (): void => {
        removeEventListener('focus', onReturn);
        document.removeEventListener('resume', onReturn);
        payment.markReturned();
      };
      addEventListener('focus', onReturn);
      document.addEventListener('resume', onReturn);
      ordered();
    },
    (failure) => {
      showPaymentError(failure);
      refused();
    },
  );
}

/** Orders a subscription in the phone's app store, unless the player already has one. */
export function subscribeInApp(purchaseKey: string, ordered: () => void, refused: () => void): void {
  const fail = orderErrorHandler(refused);
  fyn.api.checkForSubscription(
    theUser.userId,
    (running) => {
      if (running.length) fail(errorText('Iab', 409));
      else payInApp(purchaseKey, ordered, refused);
    },
    () => fail(string('errorServerTrouble')),
  );
}

/** Shows why nothing was ordered, then calls `refused`. */
const orderErrorHandler =
  (refused: () => void) =>
  (reason: string): void => {
    Alert.start(string('titleError'), reason);
    refused();
  };
