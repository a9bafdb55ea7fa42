import { string } from '../../../core/strings.ts';
import { same } from '../../../vod/merge.ts';
import { busyMeanwhile } from '../../../widgets/busy.ts';
import { Orders } from '../../api/orders.ts';
import type { ActionReply, GameError } from '../../api/records.ts';
import type { Cost } from '../../models/store.ts';
import { confirmPrice } from '../dialogs/confirm.ts';
import { smokeySimple } from '../dialogs/toast.ts';
import type { Request } from '../screen/act.ts';
import { onError } from '../screen/failures.ts';

/** Notes that a request is under way, until its answer. */
export type Noted = <R extends ActionReply>(request: Request<R>) => Request<R>;

export type Look<C extends Cost = Cost> = (
  success: (now?: C) => void,
  fail: (error: GameError) => void,
) => void;

/** Something of which the next one costs more than the last, wherever the player has bought that. */
export interface Rising<C extends Cost> {
  /** All of one name are bought one after the other, in all tabs. */
  name: 'plot' | 'land' | 'barn' | 'day' | 'name';
  context: string;
  /** The address of its picture. */
  image?: string;
  /** Asks what it costs by now. Without a price, it is no longer to be had. */
  look: Look<C>;
  /** Sends the request that pays, wrapped in `noted`. */
  buy(noted: Noted, cost: C): void;
}

/**
 * Buys for the price to which the player has said yes. Where it is another one by now, they are asked anew. Who says yes
 * and leaves has bought.
 */
export function payAsAsked<C extends Cost>(cost: C, offer: Rising<C>): void {
  const { name, context, image, look, buy } = offer;
  const orders = new Orders();
  if (orders.isUnderWay(name)) return smokeySimple(string('bodyUnderWay'));
  const seen = orders.add(name);
  const answered = busyMeanwhile();
  const noted: Noted = (request) => (success, fail) => {
    const over = orders.add(name);
    request(
      (reply) => {
        over();
        success(reply);
      },
      (error) => {
        over(error);
        fail(error);
      },
    );
  };
  look(
    answered((now) => {
      seen();
      if (now && same(now, cost)) buy(noted, now);
      else if (now)
        confirmPrice(now, () => payAsAsked(now, offer), { image, terms: string('bodyPriceChanged') });
      else smokeySimple(string('bodyNothingToDo'));
    }),
    answered((error) => {
      seen();
      onError(context)(error);
    }),
  );
}
