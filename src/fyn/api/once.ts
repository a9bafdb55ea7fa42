import { MINUTE } from '../../core/dates.ts';
import { type ApiError, isUnanswered } from '../../core/http.ts';
import { parseUrl } from '../../core/url.ts';
import { settle } from '../../platform/promises.ts';
import { isRecord } from '../../vod/merge.ts';
import { Orders } from './orders.ts';
import type { GameError } from './records.ts';
import type { Request } from './request.ts';

/**
 * Nobody pays twice because an answer is slow: neither who closes the wallet and tries again, nor who loads the page anew
 * or takes another tab. What costs something is noted on the device before it leaves, and its answer ends the note.
 */

/** Hears how an order has ended. Without a failure, it is done. */
export type Over = (failure?: ApiError) => void;
type Refuse = (error: GameError) => void;
type End = () => void;
/** What ends the note, or why there is none. */
type Begun = End | GameError;

/** All ways to pay with it wait for one another. */
const REAL_MONEY = 'real money';
/** The page to pay at may come later than the answer. Until it has opened, in milliseconds, nothing else is ordered. */
const PAGE = 'page';
const OPENING = 5000;
/**
 * In milliseconds. A page that is loaded anew hears its own requests fail while it goes: a failure counts where the page is
 * still there after so long.
 */
const STAYS = 1000;

/** In milliseconds: no request waits longer. Who has loaded the page anew meanwhile can buy the same again then. */
const ANSWER = 30_000;

/** Lets a request leave, unless it would pay once more for what is being paid for. */
export function once(request: Request<unknown>, leave: (over: Over) => void, refuse: Refuse): void {
  const { method, url, body, takes } = request;
  const payType = isRecord(body) ? body.payType : parseUrl(url).query.payType;
  const orders = new Orders();
  if (takes === 'money' || takes === 'page' || payType === 'pp') {
    const order = (over: Over): void =>
      leave((failure) => {
        over(failure);
        if (takes === 'page' && !failure) orders.add(PAGE);
      });
    return payOnce(order, refuse);
  }
  if (takes !== 'goods') return leave(() => {});
  const purchase = JSON.stringify([method, url, body]);
  const begin = (): Begun => {
    if (orders.isUnderWay(purchase, ANSWER)) return { stringKey: 'bodyUnderWay' };
    return orders.add(purchase);
  };
  const go = (end: End): void =>
    leave((failure) => {
      if (isLost(failure)) setTimeout(end, STAYS);
      else end();
    });
  alone(begin, go, refuse);
}

/** Orders something for real money, unless another payment is under way. */
export function payOnce(order: (over: Over) => void, refuse: Refuse): void {
  const orders = new Orders();
  const begin = (): Begun => {
    const waits = orders.isUnderWay(REAL_MONEY) || orders.isUnderWay(PAGE, OPENING);
    if (waits) return { stringKey: 'paypalStatus202' };
    if (!orders.has(REAL_MONEY)) return orders.add(REAL_MONEY);
    // Nobody has told the player what has become of the last one. Now they hear of that, and can pay once they have looked.
    orders.drop(REAL_MONEY);
    return { unreachable: true };
  };
  const go = (end: End): void => {
    let isTold = false;
    setTimeout(() => isTold && end(), MINUTE);
    order((failure) => {
      if (isLost(failure)) isTold = true;
      else end();
    });
  };
  alone(begin, go, refuse);
}

/** Begins while no other tab does the same, where the browser can see to that. */
function alone(begin: () => Begun, go: (end: End) => void, refuse: Refuse): void {
  const begun = async (): Promise<Begun> => {
    try {
      return await navigator.locks.request('payment', begin);
    } catch {
      return begin();
    }
  };
  settle(begun(), (first) => (typeof first === 'function' ? go(first) : refuse(first)), reportError);
}

const isLost = (failure: ApiError | undefined): boolean => Boolean(failure && isUnanswered(failure));
