/*
 * Fills the news rows that share an auction with its live state: price, number of bids, time left
 * and the item's picture. Rows and elements belong together by index. The listings are requested
 * first, then the items they name, and the rows are drawn once the items have been answered.
 */
import { string } from '../../core/strings.ts';
import { partsOf, setContent } from '../../platform/dom.ts';
import { html } from '../../platform/markup.ts';
import { auctionCurrency, type Listing, theListings } from '../models/auctions.ts';
import { theItem } from '../models/items.ts';
import { runAuctionClock } from '../ui/controls/auctionClock.ts';
import { itemImage } from '../ui/controls/itemImage.ts';
import { moneyMarkup } from '../ui/money/price.ts';
import type { FeedRow } from './feedRows.ts';
import './texts.ts';

/** Shows the current state of auctions that friends have shared. Auctions that no longer exist keep their text. */
export function showSharedAuctions(rows: FeedRow[], elements: HTMLElement[]): void {
  const shared = rows.flatMap(({ feed, goal }, i) => {
    // The index counts all rows, not just the shared ones, so the filter has to happen here, after
    // the element has been looked up.
    const element = elements[i];
    const isShared = feed.msg.feedType === 'shareAuction' && goal?.kind === 'auction';
    return isShared && element ? { id: goal.listingId, element } : [];
  });
  if (!shared.length) return;
  // If two friends share the same auction, it is requested once but drawn in both rows.
  const ids = new Set(shared.map(({ id }) => id));
  theListings.all(
    [...ids],
    (listings) => {
      const draw = (): void => {
        for (const { id, element } of shared) {
          const listing = listings[id];
          // The row may have left the page while the two requests ran.
          if (listing && element.isConnected) fill(element, listing);
        }
      };
      const items = Object.values(listings).flatMap((listing) => listing?.itemId ?? []);
      theItem.all([...new Set(items)], draw, () => {});
    },
    () => {},
  );
}

function fill(row: HTMLElement, listing: Listing): void {
  const { numBids, bidAmount, itemId } = listing;
  const { sharedAuction, thing } = partsOf(row, 'sharedAuction', 'thing');
  setContent(
    sharedAuction,
    html`${moneyMarkup(auctionCurrency(listing), bidAmount)}<span>${string('buttonViewBids', numBids)}</span><b class="timeLeft"></b>`,
  );
  // The element timeLeft exists only after setContent has added it above.
  runAuctionClock(partsOf(row, 'timeLeft').timeLeft, listing);
  const item = theItem.known(itemId);
  if (item) setContent(thing, itemImage(item));
}
