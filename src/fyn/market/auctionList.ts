import { retryOnFailure } from '../../core/connection.ts';
import { string } from '../../core/strings.ts';
import { make, partsOf, setContent } from '../../platform/dom.ts';
import { latest } from '../../platform/latest.ts';
import { type Html, html } from '../../platform/markup.ts';
import { Widget } from '../../platform/widget.ts';
import { gc_pulldown } from '../../widgets/pulldown.ts';
import { onClick } from '../../widgets/taps.ts';
import type { AuctionSearch } from '../api/endpoints/auctions.ts';
import { showWallet } from '../doors.ts';
import { auctionCurrency, isClosed, type Listing, theListings, theWatchList } from '../models/auctions.ts';
import { type Item, theItem } from '../models/items.ts';
import { picture } from '../pictures.ts';
import { runAuctionClock } from '../ui/controls/auctionClock.ts';
import { emptyList } from '../ui/controls/emptyList.ts';
import { itemImage } from '../ui/controls/itemImage.ts';
import { fyn_pages, type PageEnded } from '../ui/dialogs/pages.ts';
import { smokeySimple } from '../ui/dialogs/toast.ts';
import { moneyMarkup } from '../ui/money/price.ts';
import { portraitOf, showPortraits } from '../ui/players/portrait.ts';
import { insertScrollerTag } from '../ui/screen/ads.ts';
import { smokeyError } from '../ui/screen/failures.ts';
import { kilo } from '../ui/words/formats.ts';
import { showAuction } from './auctionDetail.ts';
import { fyn_columns } from './columns.ts';

type Sorting = AuctionSearch['sortBy'];

export interface AuctionListOptions extends Omit<AuctionSearch, 'offset' | 'limit'> {
  /** Searches for more of the same item. */
  more: (name: string) => void;
}

const PAGE = 25;
/** Milliseconds. The toast with the number of results covers the filters, so it disappears quickly. */
const COUNT_SHOWN = 1500;

/** A list of auctions that loads page by page. */
export class fyn_auctionList extends Widget<AuctionListOptions> {
  static override defaults = {
    filter: 'all',
    state: 'active',
    type: 'all',
    sortBy: 'endingAt',
    sortDir: 'asc',
  } as const;
  private readonly rows = make('ul', 'auctions rows');
  private readonly latestRequest = latest();
  /** Whether a toast shows the number of results. */
  private tellsCount = true;
  private readonly pages = fyn_pages.on(this.rows, { size: PAGE, load: (...page) => this.load(...page) });

  protected override create(): void {
    super.create();
    this.element.classList.add('auctionList');
    const Heads = fyn_columns<Sorting>;
    const columns = Heads.on(make('div'), {
      columns: [
        { label: string('tabItem') },
        { label: string('tabTime'), key: 'endingAt' },
        { label: string('tabBids'), key: 'numBids' },
        { label: string('labelAmount'), key: 'bidAmount' },
      ],
      by: this.options.sortBy,
    });
    columns.sorted.addListener(({ by, turned }) =>
      this.show({ sortBy: by, sortDir: turned ? 'desc' : 'asc' }),
    );
    this.element.append(columns.element, this.rows);
    gc_pulldown.on(this.rows).pulled.addListener(() => this.pages.restart());
    // Loads the watch list in advance, so that opening an auction does not wait for it.
    theWatchList.get(
      () => {},
      () => {},
    );
    this.listen('fyn.listing', (id) => this.redraw(id), window);
    this.listen('fyn.watchList', () => this.options.filter === 'watchlist' && this.pages.restart(), window);
    this.listen('fyn.ownListings', () => this.options.filter !== 'watchlist' && this.followOwn(), window);
  }

  /**
   * Updates the list after the player has created an auction. The number of results is not shown, because its toast
   * would replace the confirmation.
   */
  private followOwn(): void {
    this.tellsCount = false;
    this.pages.restart();
    this.tellsCount = true;
  }

  /** Shows other auctions, or the same in another order. */
  show(wanted: Partial<AuctionListOptions>): void {
    this.setOptions(wanted);
    this.pages.restart();
  }

  private load(offset: number, ended: PageEnded): void {
    const { more: _, search, ...wanted } = this.options;
    const { tellsCount } = this;
    const answered = this.latestRequest();
    theListings.search(
      // Only the first tab has a search field.
      { offset, limit: PAGE, ...wanted, search: wanted.filter === 'all' ? search : undefined },
      this.whileAlive(
        answered((listings, total) => {
          if (tellsCount) smokeySimple(string('auctionResult', total), COUNT_SHOWN);
          const rows = listings.map((listing) => this.row(listing));
          const none = wanted.filter === 'user' ? 'bodyNoOwnAuctions' : 'bodyNoAuctions';
          if (!offset && !rows.length) rows.push(emptyList(string(none)));
          ended(offset + PAGE < total, rows);
          if (!offset) insertScrollerTag('auctions', this.rows, 'auction');
          showPortraits(this.rows);
        }),
      ),
      this.whileAlive(
        answered((error) => {
          smokeyError('Auction', error);
          if (error.name === 'AuctionHouseOffLimits') {
            showWallet({ tab: 'subscription', message: string('bodyVipAuctionAccess') });
          }
          ended();
        }),
      ),
    );
  }

  private row(listing: Listing): HTMLElement {
    const row = make('li', 'auction');
    row.id = String(listing.id);
    onClick(row, () => showAuction(listing.id, this.options.more));
    drawRow(row, listing);
    return row;
  }

  private redraw(id: number): void {
    const row = document.getElementById(String(id));
    if (!row || !this.rows.contains(row)) return;
    const draw = this.whileAlive((listing: Listing) => {
      drawRow(row, listing);
      showPortraits(row);
    });
    theListings.get(id, draw, retryOnFailure(this.whileAlive(() => this.redraw(id))));
  }
}

function drawRow(row: HTMLElement, listing: Listing): void {
  const isRaised = Number(row.querySelector('.bids')?.textContent) < listing.numBids;
  setContent(row, auctionRow(listing, theItem.known(listing.itemId)));
  row.classList.toggle('expired', isClosed(listing));
  const { timeLeft, bid } = partsOf(row, 'timeLeft', 'bid');
  bid.classList.toggle('raised', isRaised);
  runAuctionClock(timeLeft, listing);
}

export const auctionRow = (
  { quantity, rbq, numBids, bidderId, ...listing }: Listing,
  item?: Item,
): Html => html`
  <button class="goods ${rbq !== undefined && 'rbq'}">
    ${item && itemImage(item)}
    <span class="said">${item?.itemDisplayName} <small>${string('labelMultiplyBy', quantity)}</small></span>
  </button>
  <span class="terms">
    <span class="timeLeft"></span>
    <span class="bids" role="img" aria-label="${string('buttonViewBids', numBids)}">${picture('auction_50')}${numBids}</span>
  </span>
  <span class="bid">
    ${bidderId && portraitOf(bidderId)}${moneyMarkup(auctionCurrency(listing), kilo(listing.bidAmount))}
  </span>`;
