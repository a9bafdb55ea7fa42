import type { ItemRecord } from '../../src/fyn/api/records.ts';
import { stackOf, stacksWith, takeFromBarn } from '../barn/barn.ts';
import { itemById } from '../items/catalogue.ts';
import { currencyOf } from '../money/purse.ts';
import type { Player } from '../people/player.ts';
import { found, HttpError, text } from '../server/router.ts';
import { buy, findOffer } from './offers.ts';

/** An item that a player has picked for an action, from the barn or from the store. */
export interface Choice {
  item: ItemRecord;
  /** Uses up some of these items. If `apply` throws, the player keeps the items and the money. */
  use<T>(count: number, apply: () => T): T;
}

export function choice(player: Player, id: string, body: Record<string, unknown>): Choice {
  if (body.source !== 'store') {
    const item = found(itemById(id));
    const stacks = body.location ? [stackOf(player, text(body.location))] : stacksWith(player, item.itemId);
    const fits = stacks.filter(({ itemId }) => itemId === item.itemId);
    return { item, use: (count, apply) => takeFromBarn(player, fits, count, apply) };
  }
  const offer = findOffer(player.world, id);
  return {
    item: found(itemById(offer.itemId)),
    use: (count, apply) => buy(player, { offer, currency: currencyOf(body.payType), count }, apply),
  };
}

/** Returns the error for an item that cannot be used here. */
export const unusableItemError = (): HttpError =>
  new HttpError(406, 'This does not fit here.', { stringKey: 'bodyDoesNotFit' });
