import { now } from '../../core/clock.ts';
import { dict, string } from '../../core/strings.ts';
import { make, setContent } from '../../platform/dom.ts';
import { type Html, html } from '../../platform/markup.ts';
import { Signal } from '../../platform/signal.ts';
import { theUser } from '../../vod/users.ts';
import { busy, isBusy } from '../../widgets/busy.ts';
import type { ActionReply } from '../api/records.ts';
import { showItemInfo } from '../doors.ts';
import { fyn } from '../fyn.ts';
import { type StoreItem, theStoreSummary } from '../models/store.ts';
import { sGiftProgress, theSuperGift } from '../models/superGifts.ts';
import { chooseItem } from '../ui/chooseItem.ts';
import { confirm } from '../ui/confirm.ts';
import { fyn_endsIn } from '../ui/countdown.ts';
import { type DialogOptions, fyn_dialog } from '../ui/dialog.ts';
import { readableSeconds } from '../ui/durations.ts';
import { onError } from '../ui/failures.ts';
import { itemImage, rarityStars } from '../ui/itemImage.ts';
import { price } from '../ui/price.ts';
import { processNotification } from '../ui/replies.ts';
import { smokey } from '../ui/toast.ts';
import { type SaleQuantity, saleQuantities } from './quantities.ts';
import './store.css';
import './texts.ts';

interface BuyOptions extends DialogOptions {
  offer: StoreItem;
  /** One of the deals that are for this player alone. */
  personal: boolean;
}

/** One offer of the store: in which quantities, and for which money, it can be had. */
export class BuyDialog extends fyn_dialog<BuyOptions> {
  static override defaults = { ...fyn_dialog.defaults, personal: false };
  readonly bought = new Signal();

  protected override create(): void {
    super.create();
    const { offer } = this.options;
    this.element.id = 'storeBuyItem';
    this.say(offer.itemDisplayName);
    const ways = saleQuantities(offer);
    setContent(this.$body, this.describe(ways));
    this.listen(
      'gc.drag.click',
      (_, { target }) => target instanceof Element && this.onTap(target, ways),
      this.$body,
    );
    if (offer.isSuperGift) this.showProgress();
    const timer = this.$body.querySelector<HTMLElement>('.timer b');
    if (!offer.activeEnd || !timer) return;
    fyn_endsIn.on(timer, { endsIn: offer.activeEnd * 1000 }).done.hear(() => {
      setContent(this.$body, make('p', 'emptyList', string('bodyDealEnded')));
    });
  }

  private describe(ways: SaleQuantity[]): Html {
    const { offer } = this.options;
    const { soldOut, unlimitedQty, qtyAvailable = 0, rateLimit, activeEnd } = offer;
    const ends = activeEnd && activeEnd * 1000 > now();
    return html`
      <button class="itemInfo" title="${string('labelItemInfo')}">${itemImage(offer)}${rarityStars(offer.rarity)}</button>
      <p class="superGift" hidden></p>
      ${soldOut && html`<p class="emptyList">${string('labelSoldOut')}</p>`}
      ${!soldOut && !unlimitedQty && html`<p>${string('labelAmountLeft', qtyAvailable)}</p>`}
      ${rateLimit && html`<p>${string('storeRateLimit', rateLimit.limit, readableSeconds(rateLimit.window))}</p>`}
      ${Boolean(ends) && html`<p class="timer">${dict('bodyEndingIn', html`<b></b>`)}</p>`}
      <div class="prices">${ways.map((way, i) => this.button(way, i))}</div>`;
  }

  private button({ quantity, discount, cost }: SaleQuantity, index: number): Html {
    const { produces } = this.options.offer;
    const label = quantity === 1 ? string('labelGetOne') : string('labelGetBundle', quantity);
    return html`
      <button class="way" data-index="${index}">
        <span>${label}</span>
        ${discount > 0 && html`<small class="mark">${string('labelPercentageOff', discount)}</small>`}
        ${cost.payType === 'vc' && Boolean(produces) && html`<small>${string('bodyVCSellForXTimesMore', 2)}</small>`}
        ${price(cost)}
      </button>`;
  }

  private onTap(target: Element, ways: SaleQuantity[]): void {
    if (target.closest('.itemInfo')) return void showItemInfo(this.options.offer.itemId);
    const way = ways[Number(target.closest<HTMLElement>('.way')?.dataset.index ?? -1)];
    if (!way || isBusy(this)) return;
    const { cost, quantity, losesAuction } = way;
    if (cost.payType === 'bb') return this.buy(way);
    const body = html`
      ${dict('bodyCreditPurchaseConfirmQty', quantity, price(cost))}
      ${cost.payType === 'pp' && html`<br>${string('bodyPurchaseRealMoney')}`}
      ${losesAuction && html`<br>${string('bodyNoAuctionUnlessVIP')}`}`;
    const image = this.options.offer.itemImgUrl;
    confirm({ body, image, showVipPrompt: losesAuction }, () => this.buy(way));
  }

  private buy({ quantity, cost }: SaleQuantity): void {
    if (isBusy(this)) return;
    const { offer, personal } = this.options;
    const answered = busy(this);
    const finish = answered((reply: ActionReply) => {
      if (processNotification(reply)) return;
      this.close();
      tellPurchase(offer, quantity);
      this.bought.tell();
    });
    const failed = answered(onError('Store', () => this.close()));
    if (personal) fyn.api.doBuyPersonalSalesItem(offer.itemId, finish, failed);
    else fyn.api.doBuyItem(offer.specialId ?? offer.itemId, quantity, cost.payType, finish, failed);
  }

  private showProgress(): void {
    const place = this.$body.querySelector<HTMLElement>('.superGift');
    theSuperGift.get(
      theUser.userId,
      this.whileHere((gifts) => {
        const { count, cycle } = sGiftProgress(gifts[this.options.offer.itemId]?.count ?? 0);
        if (!place) return;
        place.textContent = string('labelSuperGift', count, cycle);
        place.hidden = false;
      }),
      () => {},
    );
  }
}

function tellPurchase(offer: StoreItem, quantity: number): void {
  const said = string('bodyPurchaseSuccess', quantity, offer.itemDisplayName);
  smokey(html`<span class="toastPlayer">${itemImage(offer)}<span>${said}</span></span>`);
}

/** Sells an item by its id or its string key, wherever the player needs it. */
export function buyFromStore(wanted: number | string, bought: () => void = () => {}): void {
  const open = (offer: StoreItem): void => void BuyDialog.on(make('div'), { offer }).bought.hear(bought);
  const fits = ({ itemId, itemStringKey }: StoreItem): boolean => [itemId, itemStringKey].includes(wanted);
  theStoreSummary.search(fits, (offers) => {
    const [first, ...others] = offers;
    if (first && !others.length) return open(first);
    const options = {
      id: 'buyItem',
      title: string('titleChooseItem'),
      choices: offers,
      empty: string('bodyNothingToBuy'),
    };
    chooseItem(options, open);
  });
}
