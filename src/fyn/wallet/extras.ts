import { now } from '../../core/clock.ts';
import type { Promotion } from '../api/endpoints/store.ts';
import type { ItemId } from '../api/records.ts';

/** The item that stands for credits. */
export const CREDITS = 760;

/** What a pack of credits brings besides, and the promotion that the purchase has to name. */
export interface Extras {
  promoId?: string;
  bonusCredits: number;
  items: { itemId: ItemId; count: number }[];
}

type Promos = Record<string, Promotion | Promotion[]>;

/** What comes with a pack. The daily special is for those who buy it as such. */
export function extrasOf(promos: Promos, purchaseKey: string, special = false): Extras {
  const known = Object.hasOwn(promos, purchaseKey) ? [promos[purchaseKey] ?? []].flat() : [];
  const fits = known.filter(({ properties = {}, endTime = Infinity }) => {
    if (properties.isStartupPackage || properties.exclusive || endTime < now()) return false;
    return Boolean(properties.dailyVipSpecial) === special;
  });
  const items = fits.flatMap((promo) => promo.items ?? []);
  const bonus = items.filter(({ itemId }) => itemId === CREDITS);
  return {
    promoId: fits[0]?._id,
    bonusCredits: bonus.reduce((sum, { count }) => sum + count, 0),
    items: items.filter(({ itemId }) => itemId !== CREDITS),
  };
}
