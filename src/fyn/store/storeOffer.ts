import { string } from '../../core/strings.ts';
import { type Cost, costsOf, type StoreItem } from '../models/store.ts';
import type { Choice } from '../ui/controls/itemGrid.ts';
import { offerMarks } from '../ui/money/offerMarks.ts';

/** An offer with the details that the store shows. */
export type Offered = StoreItem & Choice;

export const offered = (offer: StoreItem): Offered => ({
  ...offer,
  ...offerMarks(offer),
  costs: listed(offer),
  note: offer.soldOut ? string('labelSoldOut') : undefined,
  dimmed: offer.soldOut,
});

/** The store omits the price in crop coins if there is another one. The dialog for buying shows it. */
function listed(offer: StoreItem): Cost[] {
  const costs = costsOf(offer);
  const others = costs.filter(({ payType }) => payType !== 'fc');
  return offer.prices && others.length ? others : costs;
}

/** Sorts sales by their end. Sold-out offers come last. */
export const bySalesEnd = (a: StoreItem, b: StoreItem): number =>
  Number(a.soldOut) - Number(b.soldOut) ||
  (a.activeEnd ?? Number.MAX_VALUE) - (b.activeEnd ?? Number.MAX_VALUE) ||
  a.itemTypeName.localeCompare(b.itemTypeName);
