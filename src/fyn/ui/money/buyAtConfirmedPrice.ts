import { isResponseLost } from '../../../core/http.ts';
import { string } from '../../../core/strings.ts';
import type { Wrap } from '../../../platform/latest.ts';
import type { Widget } from '../../../platform/widget.ts';
import { same } from '../../../vod/merge.ts';
import { forThisPlayer, theUser } from '../../../vod/users.ts';
import { busyEvenIfClosed, busyInBackground } from '../../../widgets/busy.ts';
import { PendingPurchases, RESPONSE_TIMEOUT } from '../../api/pendingPurchases.ts';
import type { ActionReply, GameError } from '../../api/records.ts';
import { withTabLock } from '../../api/sharedRecord.ts';
import type { Cost } from '../../models/store.ts';
import { smokeySimple } from '../dialogs/toast.ts';
import { onError } from '../screen/failures.ts';
import { opening } from '../screen/opening.ts';
import type { SendRequest } from '../screen/sendChange.ts';
import { confirmPrice, type Purchase } from './confirmPrice.ts';

/** Milliseconds between two checks whether the previous purchase is complete. */
const PAUSE = 1000;
/** Milliseconds. After a lost response, the server may still carry out the purchase within this time. */
const LOST_RESPONSE_WAIT = 5000;

/** Wraps a request so that its purchase is recorded as pending until the response. */
export type TrackPurchase = <R extends ActionReply>(send: SendRequest<R>) => SendRequest<R>;

export type FetchPrice<C extends Cost = Cost> = (
  success: (now?: C, turn?: number) => void,
  fail: (error: GameError) => void,
) => void;

/** An offer whose price rises with every purchase, including purchases on other devices. */
export interface RisingPriceOffer<C extends Cost = Cost> extends Purchase {
  /** Purchases with the same name run one after another, across all tabs. */
  name: 'plot' | 'land' | 'barn' | 'day' | 'name';
  context: string;
  /** The displayed price already includes the player's pending purchases. */
  includesPending?: boolean;
  /** The dialog in which the player has confirmed, if it stays open. */
  dialog?: Widget;
  /**
   * Fetches the current price; without one, the offer is no longer available. `turn` is a number that changes as soon
   * as the server has sold something of the same name.
   */
  fetchPrice: FetchPrice<C>;
  /** Sends the purchase request, wrapped in `track`. */
  buy(track: TrackPurchase, cost: C): void;
}

/** Purchases that the player has confirmed and the server has not answered yet. */
const pendingPurchases = new Set<{ name: RisingPriceOffer['name']; userId: string }>();

/** Returns the current player's number of pending purchases of one name. Each may raise the price of the next. */
export const countPendingPurchases = (name: RisingPriceOffer['name']): number =>
  [...pendingPurchases].filter((one) => one.name === name && one.userId === theUser.userId).length;

function addPendingPurchase(name: RisingPriceOffer['name']): () => void {
  const mine = { name, userId: theUser.userId };
  pendingPurchases.add(mine);
  const settle = (): void => void pendingPurchases.delete(mine);
  // Some requests are never sent, such as a second one for the same plot.
  setTimeout(settle, RESPONSE_TIMEOUT);
  return settle;
}

/** Asks for confirmation before a purchase, and again if the price has changed since. */
export function askToBuy<C extends Cost>(cost: C, offer: RisingPriceOffer<C>): void {
  // A pending purchase is about to change the price, so the new price is fetched before the player is asked.
  if (countPendingPurchases(offer.name) && !offer.includesPending)
    buyAtConfirmedPrice(undefined, offer, cost);
  else confirmPrice(cost, () => buyAtConfirmedPrice(cost, offer), offer);
}

/**
 * Buys at the price that the player has confirmed, or asks again if the price has changed. The purchase goes through
 * even if the player leaves the screen. Without `cost`, it waits for pending purchases and then only asks.
 * `displayed` is the price that the player has seen.
 */
export function buyAtConfirmedPrice<C extends Cost>(
  cost: C | undefined,
  offer: RisingPriceOffer<C>,
  displayed = cost,
): void {
  const { name, context, dialog, fetchPrice, buy } = offer;
  const purchases = new PendingPurchases();
  const settle = cost ? addPendingPurchase(name) : () => {};
  const asBought = (): Wrap => (dialog ? busyEvenIfClosed(dialog) : busyInBackground());
  const answered = cost ? asBought() : opening();
  const decide = answered(
    forThisPlayer((now: C | undefined, purchase: string) => {
      if (now && same(now, cost)) return buy(trackPurchase(purchases, purchase, settle), now);
      settle();
      const terms = same(now, displayed) ? undefined : string('bodyPriceChanged');
      if (now) confirmPrice(now, () => buyAtConfirmedPrice(now, offer), { ...offer, terms });
      else smokeySimple(string('bodyNothingToDo'));
    }),
  );
  const failed = answered(onError(context, settle));
  const findPrice = forThisPlayer((over: () => void) => {
    const before = purchases.list();
    fetchPrice(
      (now, turn) => {
        const purchase = `${name}/${turn}`;
        // The previous purchase is still pending, perhaps from a closed page. It may raise the price of this one.
        if (now && purchase in before) return void setTimeout(findPrice, PAUSE, over);
        over();
        decide(now, purchase);
      },
      (error) => {
        over();
        failed(error);
      },
    );
  });
  const step = (): Promise<void> =>
    new Promise((over) => {
      // After a sign-out the callbacks never run, so the lock is released by a timeout.
      setTimeout(over, RESPONSE_TIMEOUT);
      findPrice(over);
    });
  void withTabLock(step, name);
}

/**
 * Whether the server itself has reported an error, so that it no longer works on the purchase. Errors without a text come
 * from the connection, those with code -1 from a proxy.
 */
const isServerError = ({ status = 0, code, stringKey }: GameError): boolean =>
  status >= 500 && code !== -1 && Boolean(stringKey);

const trackPurchase =
  (purchases: PendingPurchases, purchase: string, settle: () => void): TrackPurchase =>
  (send) =>
  (success, fail) => {
    const over = purchases.add(purchase);
    send(
      (reply) => {
        over();
        success(reply);
        settle();
      },
      (error) => {
        setTimeout(over, isResponseLost(error) && !isServerError(error) ? LOST_RESPONSE_WAIT : 0, error);
        settle();
        fail(error);
      },
    );
  };
