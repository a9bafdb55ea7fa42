import { dict, string } from '../../core/strings.ts';
import { make, setContent } from '../../platform/dom.ts';
import { raise } from '../../platform/events.ts';
import { type Html, html } from '../../platform/markup.ts';
import { sendToTabs } from '../../vod/browserTabs.ts';
import { isBusy } from '../../widgets/busy.ts';
import { onClick } from '../../widgets/taps.ts';
import type { NewListing } from '../api/endpoints/auctions.ts';
import type { GameError, ItemId } from '../api/records.ts';
import { fyn } from '../fyn.ts';
import { access } from '../models/auctions.ts';
import { type Item, theItem } from '../models/items.ts';
import { resync } from '../models/resync.ts';
import { fyn_btnGroup } from '../ui/controls/buttonGroup.ts';
import { fyn_incrementer } from '../ui/controls/incrementer.ts';
import { itemImage } from '../ui/controls/itemImage.ts';
import { confirm } from '../ui/dialogs/confirm.ts';
import { type DialogOptions, fyn_dialog } from '../ui/dialogs/dialog.ts';
import { Info } from '../ui/dialogs/info.ts';
import { smokeySimple } from '../ui/dialogs/toast.ts';
import { coin, moneyMarkup } from '../ui/money/price.ts';
import { ErrorCodes, smokeyError } from '../ui/screen/failures.ts';
import { opening } from '../ui/screen/opening.ts';
import { sendChange } from '../ui/screen/sendChange.ts';
import { numberWithCommas } from '../ui/words/formats.ts';
import { showNoAccess } from './noAccess.ts';
import './texts.ts';

type ListingType = NewListing['listingType'];

/** A stack in the barn that the player wants to sell. */
export interface Goods {
  itemId: ItemId;
  slotId: string;
  /** Number of items in the stack. */
  maximum: number;
  created?: () => void;
}

interface FormOptions extends DialogOptions, Goods {
  item: Item;
  /** The minimum fee for each currency. */
  fees: Record<ListingType, number>;
}

/** Items whose prices are the minimum fees. */
const STANDARD = 797;
const PREMIUM = 798;
const MONEY = { standard: 'bb', premium: 'vc' } as const;
/** The highest possible starting bids. */
const CAPS = { standard: 1e9, premium: 2500 };
const PERCENT = 15;

/** Returns the fee for an auction: a percentage of the starting bid, but at least the minimum fee. */
export const listingFee = (usual: number, firstBid = 0): number =>
  Math.max(Math.ceil((firstBid * PERCENT) / 100), usual);

/** The form for a new auction: number of items, currency and starting bid. */
class fyn_createAuction extends fyn_dialog<FormOptions> {
  private readonly quantity = fyn_incrementer.on(make('div'), {
    value: this.options.maximum,
    minimum: 1,
    maximum: this.options.maximum,
  });
  private readonly firstBid = fyn_incrementer.on(make('div'), { label: 'labelMinBid' });
  private readonly fee = make('button', 'fee');
  private type: ListingType = 'standard';
  /** Limit of the starting bid. Only checked here if the player has chosen a currency. */
  private cap = Number.POSITIVE_INFINITY;

  protected override create(): void {
    super.create();
    const { $body, options, quantity, firstBid, fee } = this;
    const { item, maximum } = options;
    this.element.id = 'createAuction';
    this.setTitle(item.itemDisplayName);
    const field = (label: string, control: HTMLElement): HTMLElement =>
      make('div', 'field', make('b', '', label), control);
    $body.append(
      make('div', 'picture', itemImage(item)),
      field(string('labelQty', maximum), quantity.element),
      field(string('labelListType'), this.types()),
      field(string('labelMinBid'), firstBid.element),
      fee,
    );
    firstBid.updated.addListener(() => this.updateFee());
    onClick(fee, () => void Info.start('', string('msgListingFeeInfo', PERCENT)));
    this.addButton({ id: 'list', text: string('buttonList') });
    this.updateFee();
  }

  private types(): HTMLElement {
    const Types = fyn_btnGroup<ListingType>;
    const types = Types.on(make('div'), {
      value: this.type,
      btnList: [
        { btnData: 'standard', label: coin('icon_barnbucks') },
        { btnData: 'premium', label: coin('icon_credits') },
      ],
    });
    types.changed.addListener((type) => {
      this.type = type;
      this.cap = CAPS[type];
      this.firstBid.setOptions({ maximum: Number.POSITIVE_INFINITY });
      this.updateFee();
    });
    return types.element;
  }

  private due(): number {
    return listingFee(this.options.fees[this.type], this.firstBid.value);
  }

  private feeText(): Html {
    return moneyMarkup(MONEY[this.type], this.due());
  }

  private updateFee(): void {
    setContent(this.fee, html`${string('labelListFee')} ${this.feeText()} <i class="fi-info"></i>`);
  }

  protected override onAction(): void {
    const { value, isEmpty } = this.firstBid;
    // If invalid text such as "1.000" were ignored, the auction would start without a starting bid.
    if (value === undefined && !isEmpty) return smokeySimple(string('bodyIncorrectSellAmount'));
    if (!value) return this.list();
    confirm(
      { title: dict('msgConfirmStartingBid', this.feeText()) },
      this.whileAlive(() => this.list()),
    );
  }

  private list(): void {
    if (isBusy(this)) return;
    const { options, type, cap } = this;
    const quantity = this.quantity.value;
    const startAmount = this.firstBid.value ?? null;
    const due = this.due();
    // If the balance has not loaded yet, the server checks it.
    const { bb = due, credits = due } = fyn.user;
    if (type === 'standard' && bb < due) return this.showListingError({ stringKey: ErrorCodes.needsBBs });
    if (type === 'premium' && credits < due) return this.showListingError({ stringKey: ErrorCodes.needsVCs });
    if (startAmount && startAmount > cap) {
      this.firstBid.setOptions({ maximum: cap });
      return showBidLimit(cap);
    }
    if (!quantity) return this.showListingError({ status: 400 });
    const listing = { quantity, listingType: type, startAmount };
    const over = (): void => {
      this.close();
      // Closes the dialog below, which would offer the same items again.
      options.created?.();
      raise(window, 'fyn.ownListings');
      sendToTabs('changed', 'auctions');
    };
    sendChange(this, (...callbacks) => fyn.api.createListing(options.slotId, listing, ...callbacks), {
      context: 'NewList',
      explainError: (error) => this.showListingError(error),
      onSuccess: (reply) => {
        if (!reply.Misc?.inventory) resync();
        over();
        smokeySimple(string('msgNewListSuccess'));
      },
      onLostResponse: over,
    });
  }

  private showListingError(error: GameError): void {
    if (error.name === 'AuctionHouseExceededBidCap') showBidLimit(error.data?.cap ?? CAPS[this.type]);
    else smokeyError('NewList', error);
  }
}

const showBidLimit = (cap: number): void => smokeySimple(string('msgExceedBidCap', numberWithCommas(cap)));

/** Opens the form for a stack in the barn. */
export function createAuction(goods: Goods): void {
  const answered = opening();
  const refuse = answered(showNoAccess);
  const failed = answered((error: GameError) => smokeyError('Item', error));
  const open = answered((items: Item[]) => {
    const find = (id: ItemId): Item | undefined => items.find(({ itemId }) => itemId === id);
    const item = find(goods.itemId);
    if (!item) return smokeyError('Item', { status: 404 });
    const fees = { standard: find(STANDARD)?.buyPrice ?? 1000, premium: find(PREMIUM)?.vcPrice ?? 1 };
    fyn_createAuction.on(make('div'), { ...goods, item, fees });
  });
  access((requiredTrophies) => {
    if (requiredTrophies) refuse(requiredTrophies);
    else theItem.all([goods.itemId, STANDARD, PREMIUM], open, failed);
  });
}
