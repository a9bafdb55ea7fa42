import { isUnanswered } from '../../../core/http.ts';
import { string } from '../../../core/strings.ts';
import type { Wrap } from '../../../platform/latest.ts';
import type { Widget } from '../../../platform/widget.ts';
import { same } from '../../../vod/merge.ts';
import { forThisPlayer, theUser } from '../../../vod/users.ts';
import { busyInAnyCase, busyMeanwhile } from '../../../widgets/busy.ts';
import { ANSWER, Purchases } from '../../api/purchases.ts';
import type { ActionReply, GameError } from '../../api/records.ts';
import { alone } from '../../api/shared.ts';
import type { Cost } from '../../models/store.ts';
import { smokeySimple } from '../dialogs/toast.ts';
import type { Request } from '../screen/act.ts';
import { onError } from '../screen/failures.ts';
import { opening } from '../screen/opening.ts';
import { confirmPrice, type Purchase } from './confirmPrice.ts';

/** In milliseconds: who waits for the purchase before theirs looks so often whether it has been carried out. */
const PAUSE = 1000;
/** In milliseconds: so long after its answer was lost, the service may still carry out a purchase. */
const LATE = 5000;

/** Notes that a request is under way, until its answer. */
export type Noted = <R extends ActionReply>(request: Request<R>) => Request<R>;

export type Look<C extends Cost = Cost> = (
  success: (now?: C, turn?: number) => void,
  fail: (error: GameError) => void,
) => void;

/** Something of which the next one costs more than the last, wherever the player has bought that. */
export interface Rising<C extends Cost = Cost> extends Purchase {
  /** All of one name are bought one after the other, in all tabs. */
  name: 'plot' | 'land' | 'barn' | 'day' | 'name';
  context: string;
  /** The price counts in all to which the player has said yes by now. */
  isForeseen?: boolean;
  /** The one in which the player has said yes, where it stays open. */
  dialog?: Widget;
  /**
   * Asks what it costs by now. Without a price, it is no longer to be had. The turn is a number that is another one as soon
   * as the service has sold something of the same name.
   */
  look: Look<C>;
  /** Sends the request that buys it, wrapped in `noted`. */
  buy(noted: Noted, cost: C): void;
}

/** What the player has said yes to, and has no answer to yet. */
const agreed = new Set<{ name: Rising['name']; userId: string }>();

/** How many of one name are on their way. Each may make the next one dearer, but not for the next player. */
export const countAgreed = (name: Rising['name']): number =>
  [...agreed].filter((one) => one.name === name && one.userId === theUser.userId).length;

function agree(name: Rising['name']): () => void {
  const mine = { name, userId: theUser.userId };
  agreed.add(mine);
  const settle = (): void => void agreed.delete(mine);
  // Some are never sent, such as a second one for the same plot.
  setTimeout(settle, ANSWER);
  return settle;
}

/** Asks before the player buys, and again where the price has changed meanwhile. */
export function askToBuy<C extends Cost>(cost: C, offer: Rising<C>): void {
  // Nobody is asked about a price that will not hold.
  if (countAgreed(offer.name) && !offer.isForeseen) buyAsAsked(undefined, offer);
  else confirmPrice(cost, () => buyAsAsked(cost, offer), offer);
}

/**
 * Buys for the price to which the player has said yes. Where it is another one by now, they are asked anew. Who says yes
 * and leaves has bought. Without a price, they are only asked, once those before are over.
 */
export function buyAsAsked<C extends Cost>(cost: C | undefined, offer: Rising<C>): void {
  const { name, context, dialog, look, buy } = offer;
  const purchases = new Purchases();
  const settle = cost ? agree(name) : () => {};
  const asBought = (): Wrap => (dialog ? busyInAnyCase(dialog) : busyMeanwhile());
  const answered = cost ? asBought() : opening();
  const decide = answered(
    forThisPlayer((now: C | undefined, purchase: string) => {
      if (now && same(now, cost)) return buy(noting(purchases, purchase, settle), now);
      settle();
      const terms = cost && string('bodyPriceChanged');
      if (now) confirmPrice(now, () => buyAsAsked(now, offer), { ...offer, terms });
      else smokeySimple(string('bodyNothingToDo'));
    }),
  );
  const failed = answered(onError(context, settle));
  const find = forThisPlayer((over: () => void) => {
    const before = purchases.open();
    look(
      (now, turn) => {
        const purchase = `${name}/${turn}`;
        // It is on its way, perhaps from a page that is gone. Once it is carried out, this one may cost more.
        if (now && purchase in before) return void setTimeout(find, PAUSE, over);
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
      // Who signs out hears no answer.
      setTimeout(over, ANSWER);
      find(over);
    });
  void alone(step, name);
}

const noting =
  (purchases: Purchases, purchase: string, settle: () => void): Noted =>
  (request) =>
  (success, fail) => {
    const over = purchases.add(purchase);
    request(
      (reply) => {
        over();
        success(reply);
        settle();
      },
      (error) => {
        setTimeout(over, isUnanswered(error) ? LATE : 0, error);
        settle();
        fail(error);
      },
    );
  };
