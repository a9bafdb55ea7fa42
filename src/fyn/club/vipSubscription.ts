import { date, formatDate } from '../../core/dates.ts';
import { GC } from '../../core/gc.ts';
import { numeral } from '../../core/language.ts';
import { serverText, string } from '../../core/strings.ts';
import { page, safeUrl } from '../../platform/address.ts';
import { setContent } from '../../platform/dom.ts';
import { type Html, html } from '../../platform/markup.ts';
import { Signal } from '../../platform/signal.ts';
import { Widget } from '../../platform/widget.ts';
import { theUser } from '../../vod/users.ts';
import { busy, isBusy } from '../../widgets/busy.ts';
import type { SubscriptionOffers, SubscriptionPrice, SubscriptionRecord } from '../api/endpoints/store.ts';
import type { GameError, GamesId } from '../api/records.ts';
import { showItemInfo } from '../doors.ts';
import { fyn } from '../fyn.ts';
import { getUrlPrefix } from '../host.ts';
import { type Stack, theInventory } from '../models/inventory.ts';
import { type Item, theItem } from '../models/items.ts';
import { theWallet } from '../models/wallet.ts';
import { confirm } from '../ui/confirm.ts';
import { onError } from '../ui/failures.ts';
import { itemImage } from '../ui/itemImage.ts';
import { getAssetImage } from '../ui/pictures.ts';
import { smokeySimple } from '../ui/toast.ts';
import { latest } from './subscriptions.ts';
import '../ui/priceList.css';
import './club.css';
import './texts.ts';

export interface VipOptions {
  /** For whom it is. Without one, for the player. */
  targetId: GamesId;
  /** Lists the subscriptions that the player pays for others, too. */
  showGifts: boolean;
}

const REDIRECT = 3000;

/** What VIP players get, and the ways to become one: for as long as is paid, or for a month at a time. */
export class fyn_vipSubscription extends Widget<VipOptions> {
  static override defaults: VipOptions = { targetId: '', showGifts: false };
  /** Comes before the player leaves for the page where they pay. */
  readonly redirected = new Signal();
  private current: SubscriptionRecord | undefined;
  private readonly platform = GC.native.ready && GC.android ? 'google' : 'PayPal';

  protected override create(): void {
    super.create();
    this.element.id = 'vipSubscription';
    this.listen('gc.drag.click', (_, { target }) => target instanceof Element && this.onTap(target));
    this.load();
  }

  private get target(): GamesId | undefined {
    return this.options.targetId || undefined;
  }

  private load(): void {
    fyn.api.getSubscription(
      this.platform,
      'vip',
      this.target,
      this.whileHere((offers) => {
        this.current = latest(offers.subscriptions);
        const { giftItems = [], benefits = [] } = offers;
        const ids = [...giftItems, ...benefits].flatMap(({ itemId }) => itemId ?? []);
        theItem.all(
          [...new Set(ids)],
          this.whileHere((items) =>
            theInventory.search(
              ({ itemId }) => giftItems.some((gift) => gift.itemId === itemId),
              this.whileHere((stacks) => this.show(offers, items, stacks)),
            ),
          ),
        );
      }),
      this.whileHere(onError('VIP')),
    );
  }

  private show(offers: SubscriptionOffers, items: Item[], stacks: Stack[]): void {
    const { pricelist, giftItems = [], benefits = [], gifts = [] } = offers;
    const { current } = this;
    const since = current?.status === 'ACTIVE' && current.createdAt;
    const itemOf = (id?: number): Item | undefined => items.find(({ itemId }) => itemId === id);
    const perks = benefits.map(({ itemId, count = 1, stringKey, imageKey }) => {
      const item = itemOf(itemId);
      const said = stringKey
        ? serverText(stringKey)
        : `${item?.itemDisplayName ?? ''}${count > 1 ? ` ×${count}` : ''}`;
      const picture = item ?? { itemImgUrl: getAssetImage(imageKey ?? '') ?? '' };
      return html`<button class="imageWrap" data-itemid="${itemId}">${itemImage(picture)}<span>${said}</span></button>`;
    });
    const months = giftItems.map(({ itemId, subscriptionDuration }) => {
      const slot = stacks.find((stack) => stack.itemId === itemId);
      const use = html`<button class="button btnUseFromZedo" data-slot="${slot?.id}">${string('buttonUse')}</button>`;
      const buy = html`<button class="button quiet btnBuy" data-itemid="${itemId}">${string('buttonBuy')}</button>`;
      return html`
        <li class="row"><b class="price">${itemOf(itemId)?.itemDisplayName}</b>
          <span class="packageDetail">${numeral(subscriptionDuration, 'labelMonths')}</span>${slot ? use : buy}</li>`;
    });
    setContent(
      this.element,
      html`
        <h3>${string('labelVip')}</h3>
        ${since && html`<p>${string('subscribedSince', local(since))}</p>`}
        <div class="benefits">${perks}</div>
        <ul class="priceList">${pricelist.map((price) => this.row(price))}${months}</ul>
        ${this.options.showGifts && gifts.length > 0 && html`<ul class="giftsList">${gifts.map((gift) => this.gift(gift))}</ul>`}`,
    );
  }

  private row({ id, price, billPeriod }: SubscriptionPrice): Html {
    const { current } = this;
    const mine = current?.price === price ? current : undefined;
    const open = !current || !['PENDING', 'ACTIVE'].includes(current.status ?? '');
    return html`
      <li class="row" id="${id}">
        <b class="price">$${price}</b><span class="packageDetail">${serverText(`labelPer_${billPeriod}`)}</span>
        ${mine && html`<small class="renewsOn">${statusOf(mine)}</small>`}
        ${open && html`<button class="button btnSetup" data-id="${id}">${string('buttonSubscribe')}</button>`}
        ${mine && this.cancelButton(mine)}
      </li>`;
  }

  private gift(subscription: SubscriptionRecord): Html {
    return html`<li class="row"><b class="price">$${subscription.price}</b>
      <small class="renewsOn">${statusOf(subscription)}</small>${this.cancelButton(subscription)}</li>`;
  }

  /** Who pays may end it, unless it has ended. */
  private cancelButton({ id, status = '', payerId, billingAgreementId }: SubscriptionRecord): Html | false {
    const mayEnd =
      payerId === theUser.userId && ['PENDING', 'ACTIVE'].includes(status) && !billingAgreementId;
    return (
      mayEnd &&
      html`<button class="button quiet btnCancel" data-id="${id}">${string('buttonEndSubscription')}</button>`
    );
  }

  private onTap(target: Element): void {
    const button = target.closest<HTMLElement>('button');
    if (!button || isBusy(this)) return;
    const { id = '', itemid, slot = '' } = button.dataset;
    if (button.matches('.btnSetup')) this.askToSubscribe(id);
    else if (button.matches('.btnCancel')) this.cancel(id);
    else if (button.matches('.btnUseFromZedo')) this.useFromBarn(slot);
    else if (button.matches('.btnBuy')) this.buy(Number(itemid));
    else if (itemid) showItemInfo(Number(itemid));
  }

  private askToSubscribe(key: string): void {
    const go = (): void => this.subscribe(key);
    if (!this.current) return go();
    const moves = this.platform === 'google' && this.current.platform?.includes('PayPal');
    confirm({ body: string(moves ? 'confirmChargeSubscribe' : 'confirmReSubscribe') }, go);
  }

  private subscribe(key: string): void {
    const back = `${getUrlPrefix(true)}/?group=vip`;
    const order = { description: 'FYN VIP', return_url: back, cancel_url: `${back}&cancel=1` };
    const answered = busy(this);
    const refused = (error: GameError & { redirect?: string }): void => {
      if (error.status === 202 && error.redirect) return this.leaveFor(error.redirect);
      onError('VIP')(error);
      this.load();
    };
    fyn.api.startSubscription(
      key,
      order,
      this.target,
      answered(({ redirect }) => this.leaveFor(redirect)),
      answered(refused),
    );
  }

  private leaveFor(redirect: string | undefined): void {
    const address = safeUrl(redirect);
    if (!address) return onError('VIP')({ status: 502 });
    smokeySimple(string('msgPaypalRedirect'));
    this.redirected.tell();
    setTimeout(() => page.go(address), REDIRECT);
  }

  private cancel(id: string): void {
    confirm({ body: string('confirmCancelSubscription') }, () => {
      const answered = busy(this);
      fyn.api.cancelSubscription(
        id,
        answered(() => this.load()),
        answered(onError('VIP')),
      );
    });
  }

  private useFromBarn(slot: string): void {
    confirm({ body: string('bodyConfirmGeneric') }, () => {
      const answered = busy(this);
      const used = ({ stringKey }: { stringKey: string }): void => {
        smokeySimple(serverText(stringKey));
        theInventory.forget();
        this.load();
      };
      fyn.api.useVIPGift(slot, this.target ?? theUser.userId, answered(used), answered(onError('VIP')));
    });
  }

  /** Charged by the agreement that the player has made before. */
  private buy(itemId: number): void {
    confirm({ body: string('titleConfirmPurchase') }, () => {
      const answered = busy(this);
      const bought = (): void => {
        smokeySimple(string(this.target ? 'bodyVIPGiftSuccess' : 'bodyWelcomeVip'));
        theWallet.refresh();
        this.load();
      };
      fyn.api.giftSubscription(this.target, itemId, answered(bought), answered(onError('VIP')));
    });
  }
}

/** Also lists what the player pays for others. */
export function drawVip(place: HTMLElement, redirected: () => void): void {
  fyn_vipSubscription.on(place, { showGifts: true }).redirected.hear(redirected);
}

const local = (time: string): string => String(formatDate('yyyy-MM-dd HH:mm', date(time)));

function statusOf({
  status,
  numRetries = 0,
  nextBillAt,
  platform,
  billingAgreementId,
}: SubscriptionRecord): string {
  if (numRetries > 0 || status === 'FAILED') {
    return string('failedToChargePlatform', string(platform?.includes('PayPal') ? 'PAYPAL' : 'ANDROID'));
  }
  if (status === 'PENDING') return string(billingAgreementId ? 'pendingWithAgreementId' : 'labelPending');
  if (!nextBillAt) return '';
  return string(status === 'CANCELED' ? 'subscriptionExpiresOn' : 'renewsOn', local(nextBillAt));
}
