import type { ItemId } from '../../src/fyn/api/records.ts';
import { newId } from '../server/values.ts';
import { stateOf } from '../server/world.ts';
import type { Plant } from './growth.ts';

export interface Gift {
  giftId: string;
  gifter: string;
  itemId: ItemId;
  count: number;
  peeked: boolean;
  unwrapped: boolean;
}

export const gifts = stateOf((_: Plant) => ({ list: [] as Gift[] }));
export const giftsIn = (basket: Plant): number => gifts(basket).list.length;

/** Adds a gift to a basket without charging anyone. Used for the initial state of a farm. */
export function seedGift(basket: Plant, gifter: string, itemId: ItemId, count: number): void {
  gifts(basket).list.push({ giftId: newId(), gifter, itemId, count, peeked: false, unwrapped: false });
}
