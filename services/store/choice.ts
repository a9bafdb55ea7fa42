import type { ItemRecord } from '../../src/fyn/api/records.ts';
import { spend, stackOf, stacksWith } from '../barn/barn.ts';
import { found, Refusal, text } from '../ground/router.ts';
import { itemById } from '../items/catalogue.ts';
import { currencyOf } from '../money/purse.ts';
import type { Player } from '../people/player.ts';
import { buy, findOffer } from './offers.ts';

/** What a player has picked for an action: something from the barn, or an offer of the store. */
export interface Choice {
  item: ItemRecord;
  /** Uses so many of it up. Where that cannot be done, the player keeps them, and the money. */
  use<T>(count: number, apply: () => T): T;
}

export function choice(player: Player, id: string, body: Record<string, unknown>): Choice {
  if (body.source !== 'store') {
    const item = found(itemById(id));
    const stacks = body.location ? [stackOf(player, text(body.location))] : stacksWith(player, item.itemId);
    const fits = stacks.filter(({ itemId }) => itemId === item.itemId);
    return { item, use: (count, apply) => spend(player, fits, count, apply) };
  }
  const offer = findOffer(player.world, id);
  return {
    item: found(itemById(offer.itemId)),
    use: (count, apply) => buy(player, { offer, currency: currencyOf(body.payType), count }, apply),
  };
}

/** Refuses what a player has picked. */
export const unfit = (): Refusal =>
  new Refusal(406, 'This does not fit here.', { stringKey: 'bodyDoesNotFit' });
