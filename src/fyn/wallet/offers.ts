import { now } from '../../core/clock.ts';
import type { Promotion, Promotions } from '../api/endpoints/store.ts';
import type { ItemId, Milliseconds } from '../api/records.ts';

/** Id of the item that represents credits. */
export const CREDITS = 760;

/** Extras that come with a credit pack, and the promotion that the order must name. */
export interface Offer {
  promoId: string;
  endTime: Milliseconds;
  bonusCredits: number;
  gifts: Gift[];
}

export interface Gift {
  itemId: ItemId;
  count: number;
  /** Only included from the second refill on. */
  afterRefill: boolean;
}

/**
 * Kinds of offers: for a limited time, for VIP players, and for everyone. A promotion of several kinds adds its gifts
 * to the last of them.
 */
const KINDS = ['exclusive', 'dailyVipSpecial', 'default'] as const;
export type Offers = Partial<Record<(typeof KINDS)[number], Offer>>;

/** Returns the current offers for a pack. Promotions of the same kind are merged into one offer. */
export function offersOf(promotions: Promotions, purchaseKey: string): Offers {
  const offers: Offers = {};
  for (const promotion of promotionsOf(promotions, purchaseKey)) {
    const { _id, id = _id, endTime = Infinity, properties = {} } = promotion;
    if (properties.isStartupPackage || endTime <= now()) continue;
    const special = properties.exclusive || properties.dailyVipSpecial;
    const kinds = KINDS.filter((kind) => properties[kind] || (kind === 'default' && !special));
    for (const kind of kinds) offers[kind] ??= { promoId: id, endTime, bonusCredits: 0, gifts: [] };
    const offer = offers[kinds.at(-1) ?? 'default'];
    if (offer) addGifts(offer, promotion, purchaseKey);
  }
  return offers;
}

export const promotionsOf = (promotions: Promotions, purchaseKey: string): Promotion[] =>
  Object.hasOwn(promotions, purchaseKey) ? [promotions[purchaseKey] ?? []].flat() : [];

/** Adds the gifts of a promotion. Credits from special offers are added to the pack itself. */
function addGifts(offer: Offer, { items = [], properties = {} }: Promotion, purchaseKey: string): void {
  const special = properties.exclusive || properties.dailyVipSpecial;
  const afterRefill = isRefill(purchaseKey) && !properties.ignoreAutoLoad;
  for (const { itemId, count } of items) {
    if (special && itemId === CREDITS) offer.bonusCredits = count;
    else offer.gifts.push({ itemId, count, afterRefill });
  }
}

/** Whether a pack is a refill. Refills are charged through an agreement that the player has approved once. */
export const isRefill = (purchaseKey: string): boolean => purchaseKey.startsWith('PPAP_');
