import { string } from '../../core/strings.ts';
import { type Cost, costsOf, type StoreItem } from '../models/store.ts';
import type { Choice } from '../ui/controls/itemGrid.ts';
import { offerMarks } from '../ui/money/offerMarks.ts';

/** An offer as the store shows it. */
export type Offered = StoreItem & Choice;

export const offered = (offer: StoreItem): Offered => ({
  ...offer,
  ...offerMarks(offer),
  costs: listed(offer),
  note: offer.soldOut ? string('labelSoldOut') : undefined,
  dimmed: offer.soldOut,
});

/** In the store, credits stand for both: its buy dialog has the price in crop coins, too. */
function listed(offer: StoreItem): Cost[] {
  const costs = costsOf(offer);
  const others = costs.filter(({ payType }) => payType !== 'fc');
  return offer.prices && others.length ? others : costs;
}

/** What ends first comes first, and what is sold out comes last. */
export const bySalesEnd = (a: StoreItem, b: StoreItem): number =>
  Number(a.soldOut) - Number(b.soldOut) ||
  (a.activeEnd ?? Number.MAX_VALUE) - (b.activeEnd ?? Number.MAX_VALUE) ||
  a.itemTypeName.localeCompare(b.itemTypeName);
