import type { WorkshopInfo } from '../api/endpoints/events.ts';
import type { ItemId } from '../api/records.ts';

export interface Prize {
  itemId: ItemId;
  /** The least that a card gives of it. */
  quantity: number;
  /** Some cards give more. */
  orMore: boolean;
  isPremium: boolean;
}

/** What the cards of the workshop can give: each item once for the gold cards, and once for the others. */
export const prizesOf = ({ items, premiumItems }: WorkshopInfo['legend']): Prize[] =>
  // Sorting keeps the order of those with the same item.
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
