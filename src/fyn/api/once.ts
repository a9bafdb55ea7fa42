import { settle } from '../../platform/promises.ts';
import { Orders, type Over } from './orders.ts';
import type { GameError } from './records.ts';
import type { Request } from './request.ts';
import { alone } from './shared.ts';

/**
 * Lets a purchase with the game's own money leave, unless the same is on its way: nobody buys twice because an answer is
 * slow, neither who tries again, nor who loads the page anew or takes another tab.
 */
export function once(
  { method, url, body }: Request<unknown>,
  leave: (over: Over) => void,
  refuse: (error: GameError) => void,
): void {
  const purchase = JSON.stringify([method, url, body]);
  const orders = new Orders();
  const begin = (): Over | undefined => (purchase in orders.open() ? undefined : orders.add(purchase));
  const begun = (over: Over | undefined): void =>
    over ? leave(over) : refuse({ stringKey: 'bodyUnderWay' });
  settle(alone(begin), begun, reportError);
}
