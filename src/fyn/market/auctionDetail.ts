import { now } from '../../core/clock.ts';
import { retryOnFailure } from '../../core/connection.ts';
import { DAY } from '../../core/dates.ts';
import { string, type TextKey } from '../../core/strings.ts';
import { make, partsOf, setContent } from '../../platform/dom.ts';
import type { Wrap } from '../../platform/latest.ts';
import { type Html, html } from '../../platform/markup.ts';
import { reportUser } from '../../vod/user/profile.ts';
import { User } from '../../vod/user/user.ts';
import { forThisPlayer, theUser } from '../../vod/users.ts';
import { Alert } from '../../widgets/alert.ts';
import { busyEvenIfClosed, isBusy } from '../../widgets/busy.ts';
import { onClick } from '../../widgets/taps.ts';
import type { ActionReply, GameError } from '../api/records.ts';
import { share } from '../doors.ts';
import { fyn } from '../fyn.ts';
import { canBid, isClosed, type Listing, theListings, theWatchList } from '../models/auctions.ts';
import { type Item, theItem } from '../models/items.ts';
import { picture } from '../pictures.ts';
import { runAuctionClock } from '../ui/controls/auctionClock.ts';
import { fyn_incrementer } from '../ui/controls/incrementer.ts';
import { fyn_report } from '../ui/dialogs/report.ts';
import { smokeySimple } from '../ui/dialogs/toast.ts';
import { moneyMarkup } from '../ui/money/price.ts';
import { onError, smokeyError } from '../ui/screen/failures.ts';
import { opening } from '../ui/screen/opening.ts';
import { sendChange } from '../ui/screen/sendChange.ts';
import { quickBid } from '../ui/words/helpers.ts';
import {
  type AuctionOptions,
  amountOf,
  fact,
  fyn_auctionDialog,
  goods,
  playerFact,
} from './auctionDialog.ts';
import { showBids } from './bidHistory.ts';

/** Milliseconds before the end of an auction. From then on, new bids are loaded regularly. */
const FINAL_PHASE = 10_000;
const REFRESH_INTERVAL = 2000;

/**
 * Milliseconds. A tap within this time after the amount has changed is ignored, because it was meant for the old
 * amount.
 */
const READING_TIME = 500;

interface DetailOptions extends AuctionOptions {
  watched: boolean;
  /** Searches for more of the same item. */
  more: (name: string) => void;
}

/** Details of an auction, with all actions for it. They are updated when others bid. */
class fyn_auctionDetail extends fyn_auctionDialog<DetailOptions> {
  private readonly facts = make('dl', 'auctionFacts');
  private readonly bidding = make('div', 'bidding');
  private readonly actions = make('div', 'buttons');
  private entry: fyn_incrementer | undefined;
  /** The suggested amount. If the field contains another one, the player has typed it. */
  private suggested = 0;
  private amountChangedAt = -READING_TIME;
  private seenBids = this.options.listing.numBids;
  private readonly again = this.whileAlive(() => this.reload());
  private readonly refreshListing: () => void = this.whileAlive(() =>
    theListings.checkForBids(this.options.listing.id, retryOnFailure(this.refreshListing)),
  );

  protected override create(): void {
    super.create();
    const { listing, item } = this.options;
    this.element.id = 'auctionDetail';
    this.setTitle(string('titleAuctionId', listing.id));
    this.$body.append(make('div', '', goods(listing, item)), this.facts, this.actions);
    // The footer is always visible, so that a player in a hurry finds these controls immediately.
    this.$footer.append(this.bidding);
    this.draw(listing);
    if (theListings.expired(listing)) this.reload();
    this.listen('fyn.listing', (id) => id === listing.id && this.reload(), window);
    this.every(() => this.watchEnd(), REFRESH_INTERVAL);
  }

  /**
   * Loads new bids shortly before the end. Not while a request is pending, because the response to a bid contains the
   * current state, too.
   */
  private watchEnd(): void {
    const { id, endingAt } = this.options.listing;
    const left = endingAt - now();
    if (left > 0 && left < FINAL_PHASE && !isBusy(this)) theListings.checkForBids(id);
  }

  private reload(): void {
    const draw = this.whileAlive((listing: Listing) => this.draw(listing));
    theListings.get(this.options.listing.id, draw, retryOnFailure(this.again));
  }

  private draw(listing: Listing): void {
    this.options.listing = listing;
    this.drawFacts(listing);
    this.drawBidding(listing);
    this.drawActions(listing);
  }

  private drawFacts(listing: Listing): void {
    const { options, names } = this;
    const { item } = options;
    const { quantity, sellerId, bidderId, numBids, maxBidAmount } = listing;
    const isRaised = numBids > this.seenBids;
    this.seenBids = numBids;
    const vipOnly = listing.isPromo === 2 || item.doNotListInAuctionHouse === 2;
    const each = quantity > 1 && string('labelEach');
    const sellPrice = html`<span>${moneyMarkup('bb', item.sellPrice ?? 0)} ${each}</span>`;
    const bidder = string(isClosed(listing) ? 'labelAuctionWinner' : 'labelBidder');
    const resale = vipOnly
      ? html`<button class="vipOnly link">${string('labelVipOnly')}</button>`
      : string('labelYes');
    setContent(
      this.facts,
      html`
        ${fact(
          string(numBids ? 'labelCurrentBid' : 'labelStartBid'),
          html`<span class="price ${isRaised && 'raised'}">${amountOf(listing)}</span>${canBid(listing) && refreshButton()}`,
        )}
        ${maxBidAmount !== undefined && fact(string('labelMaxBid'), amountOf(listing, maxBidAmount))}
        ${fact(string('labelTimeLeft'), html`<span class="clock"></span>`)}
        ${bidderId ? playerFact(bidder, bidderId, names[bidderId]) : fact(bidder, '–')}
        ${sellerId && playerFact(string('labelSeller'), sellerId, names[sellerId])}
        ${Boolean(item.sellPrice) && fact(string('labelSellPrice'), sellPrice)}
        ${fact(string('labelReAuctionable'), resale)}`,
    );
    this.nameUsers(this.facts);
    runAuctionClock(partsOf(this.facts, 'clock').clock, listing);
    const refresh = this.facts.querySelector('.refresh');
    if (refresh) onClick(refresh, this.refreshListing);
  }

  private drawBidding(listing: Listing): void {
    const { maxBidAmount, bidAmount, numBids } = listing;
    const next = maxBidAmount === undefined ? quickBid(bidAmount, numBids) : quickBid(maxBidAmount);
    if (!canBid(listing)) {
      this.entry = undefined;
      return setContent(this.bidding);
    }
    const typed = this.entry && this.entry.value !== this.suggested;
    if (typed || (this.entry && next === this.suggested)) return;
    if (this.entry) this.amountChangedAt = performance.now();
    this.suggested = next;
    this.entry = fyn_incrementer.on(make('div'), { value: next, label: 'buttonBid' });
    const bid = make('button', 'button', string('buttonBid'));
    onClick(bid, () => isBusy(this) || performance.now() - this.amountChangedAt < READING_TIME || this.bid());
    setContent(this.bidding, this.entry.element, bid);
  }

  private drawActions(listing: Listing): void {
    const { watched, item, more } = this.options;
    const { id, numBids } = listing;
    const button = (key: TextKey, press: () => void, ...fills: number[]): HTMLElement => {
      const element = make('button', 'button quiet', string(key, ...fills));
      onClick(element, () => isBusy(this) || press());
      return element;
    };
    const about = { type: 'auction', auctionId: id, image: item.itemImgUrl } as const;
    const forOthers = canBid(listing)
      ? [
          button(watched ? 'buttonUnwatch' : 'buttonWatchAuction', () => this.watch()),
          button('labelShare', () => void share({ ...about, description: item.itemDisplayName })),
        ]
      : [];
    setContent(
      this.actions,
      button('buttonViewBids', () => showBids(this.options), numBids),
      button('buttonMore', () => {
        this.close();
        more(item.itemDisplayName);
      }),
      ...forOthers,
      button('buttonReport', () => this.report()),
    );
  }

  private bid(): void {
    const { id, bidAmount } = this.options.listing;
    const amount = this.entry?.value ?? 0;
    if (amount <= bidAmount) return smokeyError('Auction', { status: 400 });
    // A sent amount no longer counts as typed. A player who is outbid finds the next amount in the field.
    this.suggested = amount;
    sendChange(this, (...callbacks) => fyn.api.bidOn(id, amount, ...callbacks), {
      context: 'Auction',
      explainError: (error) => smokeyError('Auction', error),
      onSuccess: forThisPlayer(({ Misc }) => this.handleBidResult(Misc)),
      onRefused: ({ listing }: GameError) => listing && theListings.take(listing),
      onLostResponse: () => this.handleLostResponse(),
    });
  }

  private handleBidResult({ listing, outbid }: NonNullable<ActionReply['Misc']> = {}): void {
    const finish = busyEvenIfClosed(this)((changed?: Listing) => {
      if (!changed) {
        onError('Auction')({ stringKey: 'bodyMayHaveWorked' });
        return this.handleLostResponse();
      }
      const isOutbid = isBeaten(changed, Boolean(outbid));
      if (this.element.isConnected) this.showResult(changed, isOutbid);
      // The player sees the result even if they have left the auction.
      else smokeySimple(verdictOf(isOutbid));
    });
    if (!listing) return finish();
    if (!this.options.watched) theWatchList.change(this.options.listing.id, true);
    theListings.take(listing, finish);
  }

  private showResult(listing: Listing, outbid: boolean): void {
    this.options.watched = true;
    const { item } = this.options;
    const buttons = [{ id: 'okay', text: string('buttonOk') }];
    const card = fyn_bidDetail.on(make('div'), { listing, item, outbid, buttons });
    // The highest bidder has nothing else to do here.
    card.closed.addListener(() => card.options.outbid || this.close());
  }

  /** Handles a lost response. The auction is loaded again to find out who leads. */
  private handleLostResponse(): void {
    theListings.follow(this.options.listing.id);
    this.close();
  }

  private watch(): void {
    const { listing, watched } = this.options;
    const answered = busyEvenIfClosed(this);
    const done = answered(() => this.close());
    theWatchList.change(
      listing.id,
      !watched,
      done,
      answered((error) => smokeyError('Auction', error)),
    );
  }

  private report(): void {
    const { listing, item } = this.options;
    const dialog = fyn_report.on(make('div'), {
      title: string('buttonReport'),
      image: item.itemImgUrl,
      description: item.itemDisplayName,
      message: string('qAHR', listing.id),
      options: [
        { id: 'item', label: string('labelAR0') },
        { id: 'money', label: string('labelAR1') },
      ],
    });
    dialog.reported.addListener((lost) => {
      if (now() < listing.endingAt + DAY) {
        dialog.close();
        Alert.start('', string('msgAHREarly'));
        return;
      }
      const answered = busyEvenIfClosed(dialog);
      reportUser(
        User.instance,
        theUser.userId,
        JSON.stringify({ type: 'auction', lost, listingId: listing.id }),
        answered(() => {
          dialog.close();
          smokeySimple(string('msgReportSuccess'));
        }),
        answered(() => smokeySimple(string('bodyActionFailed'))),
      );
    });
  }
}

const refreshButton = (): Html =>
  html`<button class="refresh" aria-label="${string('buttonRefresh')}">${picture('cycle_brown')}</button>`;

const verdictOf = (outbid: boolean): string => string(outbid ? 'msgOutbid' : 'msgTopBid');

/** Returns whether the player was outbid. If the highest bidder is unknown, the response to the bid decides. */
const isBeaten = ({ bidderId }: Listing, outbid: boolean): boolean =>
  bidderId ? bidderId !== theUser.userId : outbid;

/** Shows the result of a bid. It is updated when others bid while the player reads it. */
class fyn_bidDetail extends fyn_auctionDialog<AuctionOptions & { outbid: boolean }> {
  private readonly verdict = make('p', 'verdict');
  private readonly facts = make('dl', 'auctionFacts');
  private readonly again = this.whileAlive(() => this.reload());

  protected override create(): void {
    super.create();
    const { listing, item } = this.options;
    this.$body.append(this.verdict, make('div', '', goods(listing, item)), this.facts);
    this.draw(listing);
    this.listen('fyn.listing', (id) => id === listing.id && this.reload(), window);
  }

  private reload(): void {
    const draw = this.whileAlive((listing: Listing) => {
      this.options.outbid = isBeaten(listing, this.options.outbid);
      this.draw(listing);
    });
    theListings.get(this.options.listing.id, draw, retryOnFailure(this.again));
  }

  private draw(listing: Listing): void {
    const { names, options } = this;
    const { outbid } = options;
    const { sellerId, bidderId, maxBidAmount } = listing;
    this.setTitle(string(outbid ? 'titleOutbid' : 'titleSuccess'));
    setContent(this.verdict, verdictOf(outbid));
    setContent(
      this.facts,
      html`
        ${fact(string('labelCurrentBid'), amountOf(listing))}
        ${maxBidAmount !== undefined && fact(string('labelMaxBid'), amountOf(listing, maxBidAmount))}
        ${fact(string('labelTimeLeft'), html`<span class="clock"></span>`)}
        ${sellerId && playerFact(string('labelSeller'), sellerId, names[sellerId])}
        ${bidderId && playerFact(string('labelBidder'), bidderId, names[bidderId])}`,
    );
    this.nameUsers(this.facts);
    runAuctionClock(partsOf(this.facts, 'clock').clock, listing);
  }
}

/**
 * Opens an auction with the cached data, and updates it later. `answered` drops the callbacks if the player has left.
 */
export function showAuction(
  id: number | string,
  more: DetailOptions['more'],
  answered: Wrap = opening(),
): void {
  const failed = answered((error: GameError) => smokeyError('Auction', error));
  const show = answered((listing: Listing, item: Item, watching: number[]) => {
    const watched = watching.includes(listing.id);
    fyn_auctionDetail.on(make('div'), { listing, item, more, watched });
  });
  const open = (listing: Listing): void =>
    theWatchList.get(
      (watching) => theItem.one(listing.itemId, (item) => show(listing, item, watching), failed),
      failed,
    );
  const known = theListings.getFromCache(String(id), true);
  if (known) open(known);
  else theListings.get(id, open, failed);
}
