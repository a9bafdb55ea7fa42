import { now } from '../../core/clock.ts';
import { HOUR } from '../../core/dates.ts';
import { string } from '../../core/strings.ts';
import { fyn } from '../fyn.ts';
import { type Cost, costsOf, type StoreItem } from '../models/store.ts';
import type { Choice } from '../ui/controls/itemGrid.ts';
import './texts.ts';

/** An offer as the store shows it. */
export type Offered = StoreItem & Choice;

export const offered = (offer: StoreItem): Offered => ({
  ...offer,
  costs: listed(offer),
  mark: markOf(offer),
  note: offer.soldOut ? string('labelSoldOut') : undefined,
  dimmed: offer.soldOut,
  notForAuction: isKept(offer),
});

/** In the store, credits stand for both: its buy dialog has the price in crop coins, too. */
function listed(offer: StoreItem): Cost[] {
  const costs = costsOf(offer);
  const others = costs.filter(({ payType }) => payType !== 'fc');
  return offer.prices && others.length ? others : costs;
}

function markOf({ sale, soldOut, activeEnd, isSuperSpecial }: StoreItem): string | undefined {
  if (isSuperSpecial) return string('labelSuperSpecial');
  if (!soldOut && activeEnd && activeEnd * 1000 - now() < HOUR) return string('labelEndSoon');
  return sale ? string('labelSale') : undefined;
}

/** Whoever buys it can never sell it at the auction house. */
const isKept = ({ doNotListInAuctionHouse, isPromo }: StoreItem): boolean =>
  Boolean(doNotListInAuctionHouse) || isPromo === 1 || (isPromo === 2 && !fyn.user.isVIP);

/** What ends first comes first, and what is sold out comes last. */
export const bySalesEnd = (a: StoreItem, b: StoreItem): number =>
  Number(a.soldOut) - Number(b.soldOut) ||
  (a.activeEnd ?? Number.MAX_VALUE) - (b.activeEnd ?? Number.MAX_VALUE) ||
  a.itemTypeName.localeCompare(b.itemTypeName);
