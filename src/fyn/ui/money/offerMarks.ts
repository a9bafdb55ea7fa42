/*
 * Turns the state of a store offer into at most one text badge and a flag for items that cannot be
 * auctioned. Both depend on the moment of the call: the badge on the clock, the flag for `isPromo`
 * 2 on whether the player is VIP.
 */
import { now } from '../../../core/clock.ts';
import { HOUR } from '../../../core/dates.ts';
import { string } from '../../../core/strings.ts';
import { fyn } from '../../fyn.ts';
import type { StoreItem } from '../../models/store.ts';
import type { Choice } from '../controls/itemGrid.ts';

/** Returns the badges of an offer. */
export const offerMarks = (offer: StoreItem): Pick<Choice, 'mark' | 'notForAuction'> => ({
  mark: markOf(offer),
  notForAuction: isKept(offer),
});

function markOf({ sale, soldOut, activeEnd, isSuperSpecial }: StoreItem): string | undefined {
  if (isSuperSpecial) return string('labelSuperSpecial');
  // `activeEnd` is in seconds, the clock in milliseconds. Sold-out offers and those without an end
  // can still get the sale label.
  if (!soldOut && activeEnd && activeEnd * 1000 - now() < HOUR) return string('labelEndSoon');
  return sale ? string('labelSale') : undefined;
}

/** Whether the buyer can never sell the item at the auction house. */
const isKept = ({ doNotListInAuctionHouse, isPromo }: StoreItem): boolean =>
  Boolean(doNotListInAuctionHouse) || isPromo === 1 || (isPromo === 2 && !fyn.user.isVIP);
