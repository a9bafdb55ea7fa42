import { now } from '../../core/clock.ts';
import { dict, string } from '../../core/strings.ts';
import { make, partsOf, setContent } from '../../platform/dom.ts';
import { type Html, html } from '../../platform/markup.ts';
import { Signal } from '../../platform/signal.ts';
import { theUser } from '../../vod/users.ts';
import { onClick } from '../../widgets/taps.ts';
import { showItemInfo } from '../doors.ts';
import { fyn } from '../fyn.ts';
import { theAccount } from '../models/account.ts';
import { announcePayment } from '../models/gameEvents.ts';
import { theItem } from '../models/items.ts';
import { pricesOf, type StoreItem, theStoreSummary } from '../models/store.ts';
import { sGiftProgress, theSuperGift } from '../models/superGifts.ts';
import { fyn_endsIn } from '../ui/controls/countdown.ts';
import { itemImage, rarityStars } from '../ui/controls/itemImage.ts';
import { chooseItem } from '../ui/dialogs/chooseItem.ts';
import { confirm } from '../ui/dialogs/confirm.ts';
import { type DialogOptions, fyn_dialog } from '../ui/dialogs/dialog.ts';
import { smokeyItem } from '../ui/dialogs/itemToast.ts';
import { flyToBarn } from '../ui/dialogs/receivedItem.ts';
import { closeWhenPaid } from '../ui/money/closeWhenPaid.ts';
import { price } from '../ui/money/price.ts';
import { opening } from '../ui/screen/opening.ts';
import { sendChange } from '../ui/screen/sendChange.ts';
import { wholeSpan } from '../ui/words/durations.ts';
import { type SaleQuantity, saleQuantities } from './quantities.ts';
import { offered } from './storeOffer.ts';
import './texts.ts';

interface BuyOptions extends DialogOptions {
  offer: StoreItem;
  /** The offer is a deal for this player only. */
  personal: boolean;
}

/** An offer in the store, with the quantities and currencies in which it can be bought. */
export class BuyDialog extends fyn_dialog<BuyOptions> {
  static override defaults = { ...fyn_dialog.defaults, personal: false };
  readonly bought = new Signal();
  /** Raised when the offer may have changed, for example its stock. */
  readonly changed = new Signal();

  protected override create(): void {
    super.create();
    const { offer, personal } = this.options;
    this.element.id = 'storeBuyItem';
    this.setTitle(offer.itemDisplayName);
    // Personal deals can only be bought one at a time.
    const choices = saleQuantities(offer).filter(({ quantity }) => !personal || quantity === 1);
    setContent(this.$body, this.describe(choices));
    onClick(this.$body, (target) => this.onTap(target, choices));
    onClick(this.$title, () => void showItemInfo(offer.itemId));
    if (offer.isSuperGift) this.showProgress();
    const timer = this.$body.querySelector<HTMLElement>('.timer b');
    if (!offer.activeEnd || !timer) return;
    fyn_endsIn.on(timer, { endsIn: offer.activeEnd * 1000 }).done.addListener(() => {
      setContent(this.$body, make('p', 'emptyList', string('bodyDealEnded')));
    });
  }

  private describe(choices: SaleQuantity[]): Html {
    const { offer } = this.options;
    const { soldOut, unlimitedQty, qtyAvailable, rateLimit, activeEnd } = offer;
    const ends = activeEnd && activeEnd * 1000 > now();
    const left = !soldOut && !unlimitedQty && qtyAvailable;
    return html`
      <button class="itemInfo" title="${string('labelItemInfo')}">${itemImage(offer)}${rarityStars(offer.rarity)}<i class="fi-info"></i></button>
      <p class="superGift" hidden></p>
      ${soldOut && html`<p class="emptyList">${string('labelSoldOut')}</p>`}
      ${!soldOut && !choices.length && this.unavailableReason()}
      ${left && html`<p>${string('labelAmountLeft', left)}</p>`}
      ${rateLimit && html`<p>${string('storeRateLimit', rateLimit.limit, wholeSpan(rateLimit.window))}</p>`}
      ${Boolean(ends) && html`<p class="timer">${dict('bodyEndingIn', html`<b></b>`)}</p>`}
      <div class="prices">${choices.map((choice, i) => this.button(choice, i))}</div>`;
  }

  /** Explains why an offer cannot be bought. Some offers cost only crop coins, and the player may have too few. */
  private unavailableReason(): Html {
    const { fc } = pricesOf(this.options.offer);
    const reason = fc
      ? dict('bodyCostsCoins', price({ payType: 'fc', amount: fc }))
      : dict('labelNotForSale');
    return html`<p class="emptyList">${reason}</p>`;
  }

  private button({ quantity, discount, cost }: SaleQuantity, index: number): Html {
    const { produces } = this.options.offer;
    const label = quantity === 1 ? string('labelGetOne') : string('labelGetBundle', quantity);
    return html`
      <button class="way" data-index="${index}">
        <span class="amount">${label}</span>
        ${discount > 0 && html`<small class="mark">${string('labelPercentageOff', discount)}</small>`}
        ${price(cost)}
        ${cost.payType === 'vc' && Boolean(produces) && html`<small class="gain">${string('bodyVCSellForXTimesMore', 2)}</small>`}
      </button>`;
  }

  private onTap(target: Element, choices: SaleQuantity[]): void {
    if (target.closest('.itemInfo')) return void showItemInfo(this.options.offer.itemId);
    const choice = choices[Number(target.closest<HTMLElement>('.way')?.dataset.index ?? -1)];
    if (!choice) return;
    const { cost, quantity, losesAuction } = choice;
    if (cost.payType === 'bb') return this.buy(choice);
    const body = html`
      ${dict('bodyCreditPurchaseConfirmQty', quantity, price(cost))}
      ${cost.payType === 'pp' && html`<br>${string('bodyPurchaseRealMoney')}`}
      ${losesAuction && html`<br>${string('bodyNoAuctionUnlessVIP')}`}`;
    const image = this.options.offer.itemImgUrl;
    const question = confirm(
      { body, image, showVipPrompt: losesAuction },
      () => this.buy(choice),
      () => this.close(),
    );
    if (cost.payType === 'pp') closeWhenPaid(question);
  }

  private buy({ quantity, cost }: SaleQuantity): void {
    const { offer, personal } = this.options;
    const { itemId, specialId = itemId } = offer;
    const closeAfterChange = (): void => {
      this.close();
      this.changed.publish();
    };
    sendChange(
      this,
      (...callbacks) =>
        personal
          ? fyn.api.doBuyPersonalSalesItem(itemId, ...callbacks)
          : fyn.api.doBuyItem(specialId, quantity, cost.payType, ...callbacks),
      {
        context: 'Store',
        onSuccess: () => {
          flyToBarn(offer, this.$body.querySelector('.itemImage'), quantity);
          closeAfterChange();
          // The item may change the actions of any plot.
          theAccount.expire(theUser.userId);
          smokeyItem(offer, string('bodyPurchaseSuccess', quantity, offer.itemDisplayName));
          this.bought.publish();
          if (cost.payType === 'pp') announcePayment();
        },
        // After a notice, for example about missing money, the player can choose another way to pay.
        onRefused: ({ status }) => status && closeAfterChange(),
        onLostResponse: closeAfterChange,
      },
    );
  }

  private showProgress(): void {
    const { itemId } = this.options.offer;
    const { superGift } = partsOf(this.$body, 'superGift');
    const nothing = (): void => {};
    theSuperGift.get(
      theUser.userId,
      (gifts) =>
        theItem.one(
          itemId,
          this.whileAlive(({ superGiftCycle }) => {
            const { count, cycle } = sGiftProgress(gifts[itemId]?.count ?? 0, superGiftCycle);
            superGift.textContent = string('labelSuperGift', count, cycle);
            superGift.hidden = false;
          }),
          nothing,
        ),
      nothing,
    );
  }
}

/** Sells an item on any screen. It is given by id or string key. */
export function buyFromStore(wanted: number | string, bought: () => void = () => {}): void {
  const open = (offer: StoreItem): void =>
    void BuyDialog.on(make('div'), { offer }).bought.addListener(bought);
  const show = opening()((offers: StoreItem[]) => {
    const [first, ...others] = offers;
    if (first && !others.length) return open(first);
    const options = {
      id: 'buyItem',
      title: string('titleChooseItem'),
      choices: offers.map(offered),
      empty: string('bodyEmptyList'),
    };
    chooseItem(options, open);
  });
  theStoreSummary.byItems([wanted], show);
}
