import type { WorkshopInfo } from '../api/endpoints/events.ts';
import type { ItemId } from '../api/records.ts';

export interface Prize {
  itemId: ItemId;
  /** The smallest quantity that a card contains. */
  quantity: number;
  /** True if some cards contain more. */
  orMore: boolean;
  isPremium: boolean;
}

/** Returns what the cards of the workshop can contain: each item once for gold cards, and once for the others. */
export const prizesOf = ({ items, premiumItems }: WorkshopInfo['legend']): Prize[] =>
  // Sorting is stable, so prizes of the same item keep their order.
  [...merged(items, false), ...merged(premiumItems, true)].toSorted((a, b) => b.itemId - a.itemId);

function merged(list: { itemId: ItemId; quantity: number }[], isPremium: boolean): Prize[] {
  const prizes = new Map<ItemId, Prize>();
  for (const { itemId, quantity } of list) {
    const known = prizes.get(itemId);
    prizes.set(itemId, {
      itemId,
      quantity: Math.min(quantity, known?.quantity ?? quantity),
      orMore: Boolean(known && (known.orMore || known.quantity !== quantity)),
      isPremium,
    });
  }
  return [...prizes.values()];
}
