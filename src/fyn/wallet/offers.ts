import { now } from '../../core/clock.ts';
import type { Promotion, Promotions } from '../api/endpoints/store.ts';
import type { ItemId, Milliseconds } from '../api/records.ts';

/** The item that stands for credits. */
export const CREDITS = 760;

/** What comes with a pack of credits, and the promotion that the purchase has to name. */
export interface Offer {
  promoId: string;
  endTime: Milliseconds;
  bonusCredits: number;
  gifts: Gift[];
}

export interface Gift {
  itemId: ItemId;
  count: number;
  /** The first refill does not bring it yet. */
  afterRefill: boolean;
}

/** What is open to few, for a while or for VIP players, comes before what everybody gets. */
const KINDS = ['exclusive', 'dailyVipSpecial', 'default'] as const;
export type Offers = Partial<Record<(typeof KINDS)[number], Offer>>;

/** What comes with a pack now. Several promotions of one kind are one offer. */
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

/** The credits of a special count as part of the pack. */
function addGifts(offer: Offer, { items = [], properties = {} }: Promotion, purchaseKey: string): void {
  const special = properties.exclusive || properties.dailyVipSpecial;
  const afterRefill = isRefill(purchaseKey) && !properties.ignoreAutoLoad;
  for (const { itemId, count } of items) {
    if (special && itemId === CREDITS) offer.bonusCredits = count;
    else offer.gifts.push({ itemId, count, afterRefill });
  }
}

/** Packs that are charged by an agreement, which the player has made once. */
export const isRefill = (purchaseKey: string): boolean => purchaseKey.startsWith('PPAP_');
