import { safeUrl } from '../../platform/address.ts';
import type { SubscriptionGroup, SubscriptionOffers } from '../api/endpoints/store.ts';
import type { GameError, GamesId } from '../api/records.ts';
import { fyn } from '../fyn.ts';
import { canSubscribe, latest } from './subscriptions.ts';

interface Order {
  group: SubscriptionGroup;
  description: string;
  return_url: string;
  cancel_url: string;
  /** The player who gets the subscription. By default, this is the current player. */
  targetId?: GamesId;
}

/** Orders a subscription on the web. `success` gets the address of the page where the player pays. */
export function subscribeOnWeb(
  priceId: string,
  { group, targetId, ...order }: Order,
  success: (address: string) => void,
  fail: (error: GameError) => void,
): void {
  const redirected = ({ redirect }: { redirect?: string }): void => {
    const address = safeUrl(redirect);
    if (address) success(address);
    else fail({ status: 502 });
  };
  const subscribe = (): void =>
    fyn.api.startSubscription(
      priceId,
      order,
      targetId,
      redirected,
      // The server may send the address in an error response.
      (error: GameError & { redirect?: string }) => {
        if (error.status === 202 && error.redirect) redirected(error);
        else fail(error);
      },
    );
  // Checked again, because the player may have subscribed in another tab.
  const subscribeIfPossible = ({ subscriptions }: SubscriptionOffers): void => {
    if (canSubscribe(latest(subscriptions))) subscribe();
    else fail({ stringKey: 'errorIab409' });
  };
  fyn.api.getSubscription('PayPal', group, targetId, subscribeIfPossible, fail);
}
