import { now } from '../../core/clock.ts';
import { DAY } from '../../core/dates.ts';
import { GC } from '../../core/gc.ts';
import { string } from '../../core/strings.ts';
import { make, setContent } from '../../platform/dom.ts';
import { type Html, html } from '../../platform/markup.ts';
import { theUser } from '../../vod/users.ts';
import { isBusy } from '../../widgets/busy.ts';
import type { DailySpecial, PreApproval, PricePoint, Promotion } from '../api/endpoints/store.ts';
import type { GameError } from '../api/records.ts';
import { CONFIG } from '../config.ts';
import { drawVip, showItemInfo } from '../doors.ts';
import { fyn } from '../fyn.ts';
import { type Item, theItem } from '../models/items.ts';
import { thePricePoint, thePromos } from '../models/prices.ts';
import { fyn_endsIn } from '../ui/countdown.ts';
import { type DialogOptions, fyn_dialog } from '../ui/dialog.ts';
import { numberWithCommas } from '../ui/formats.ts';
import { itemImage } from '../ui/itemImage.ts';
import { showNotification } from '../ui/notification.ts';
import { picture } from '../ui/pictures.ts';
import { fyn_tabs, type Tab } from '../ui/tabs.ts';
import { smokeySimple } from '../ui/toast.ts';
import { enterPhone, hasPhone, payByPhone } from './carrier.ts';
import { type Extras, extrasOf } from './extras.ts';
import { buyInApp } from './inApp.ts';
import { cancelRefill, continueRefill, payOnce, refillNow, setUpRefill } from './payments.ts';
import '../ui/priceList.css';
import './texts.ts';
import './wallet.css';

interface WalletOptions extends DialogOptions {
  tab: string;
  message: string | Html;
}

interface Pack {
  point: PricePoint;
  extras: Extras;
  button: Html;
}

const isRefill = ({ purchaseKey }: PricePoint): boolean => purchaseKey.startsWith('PPAP_');

/** Where players buy credits: on the web, in the phone's own store, or with their phone bill. */
export class WalletView extends fyn_dialog<WalletOptions> {
  static override defaults = { ...fyn_dialog.defaults, tab: '', message: '' };
  private readonly area = make('div', 'walletArea');
  /** A new one with each tab that is opened. */
  private visit = {};
  private points: PricePoint[] = [];
  private agreement: PreApproval | undefined;
  private special: DailySpecial | undefined;
  private promos: Record<string, Promotion | Promotion[]> = {};
  private items: Item[] = [];

  protected override create(): void {
    super.create();
    const { tab, message } = this.options;
    this.element.id = 'walletView';
    this.say(string('labelWallet'));
    const tabs = tabList();
    const strip = make('div', 'walletTabs');
    this.$body.append(make('p', 'hint msg', message), strip, this.area);
    const control = fyn_tabs.on(strip, { tabs });
    control.open.hear(({ tab: chosen }) => {
      this.options.tab = chosen.tabId;
      this.load();
    });
    this.listen(
      'gc.drag.click',
      (_, { target }) => target instanceof Element && this.onTap(target),
      this.area,
    );
    control.select(
      Math.max(
        tabs.findIndex(({ tabId }) => tabId === tab),
        0,
      ),
    );
  }

  /** Reads what the open tab offers. What cannot be read is left out. */
  load(): void {
    const { tab } = this.options;
    this.visit = {};
    this.points = [];
    this.promos = {};
    this.special = undefined;
    this.agreement = undefined;
    if (tab === 'subscription') {
      const place = make('div');
      setContent(this.area, place);
      drawVip(place, () => this.close());
    } else if (tab === 'others') setContent(this.area, others());
    else if (tab === 'phone' && !hasPhone()) {
      this.close();
      enterPhone();
    } else this.loadPacks(tab);
  }

  /** An answer that comes after the player has opened another tab belongs to the one before: its packs cost otherwise. */
  private whileOpen<A extends unknown[]>(callback: (...args: A) => void): (...args: A) => void {
    const { visit } = this;
    return this.whileHere((...args: A) => {
      if (visit === this.visit) callback(...args);
    });
  }

  private loadPacks(tab: string): void {
    setContent(this.area, make('p', 'emptyList', string('msgLoading')));
    const channel = tab === 'phone' ? theUser.userId : tab;
    const none = (): void => setContent(this.area, make('p', 'emptyList', string('msgPrices404')));
    thePricePoint.get(
      channel,
      this.whileOpen((points) => {
        this.points = points.filter(fitsDevice).toSorted((a, b) => a.points - b.points);
        this.readRest(tab, () => this.showPacks());
      }),
      this.whileOpen(none),
    );
  }

  /** The special of the day, the refill that the player has agreed on, and what comes with each pack. */
  private readRest(tab: string, done: () => void): void {
    const ready = this.whileOpen(done);
    const readPromos = this.whileOpen((): void => {
      if (tab === 'phone') return ready();
      thePromos.get(
        tab,
        this.whileOpen((promos) => {
          this.promos = promos;
          const ids = Object.keys(promos).flatMap((key) =>
            extrasOf(promos, key).items.map(({ itemId }) => itemId),
          );
          theItem.all(
            [...new Set(ids)],
            this.whileOpen((items) => {
              this.items = items;
              ready();
            }),
            ready,
          );
        }),
        ready,
      );
    });
    const readAgreement = this.whileOpen((): void =>
      fyn.api.getUserPreApproval(
        theUser.userId,
        this.whileOpen(([agreement]) => {
          this.agreement = agreement;
          readPromos();
        }),
        readPromos,
      ),
    );
    fyn.api.getDailySpecial(
      this.whileOpen(({ vip }) => {
        this.special = tab === 'iab' ? vip.iab : vip.paypal;
        readAgreement();
      }),
      (_: GameError) => readAgreement(),
    );
  }

  private showPacks(): void {
    const once = this.points.filter((point) => !isRefill(point));
    const refills = this.points.filter(isRefill);
    const special = once.find(({ purchaseKey }) => purchaseKey === this.special?.cur);
    setContent(
      this.area,
      html`
        ${special && this.options.tab !== 'phone' && this.block('titleToday', [this.pack(special, true)], 'PPdailySpecial')}
        ${this.block(
          'titleCreditPurchase',
          once.map((point) => this.pack(point, false)),
          'PP',
        )}
        ${refills.length > 0 && this.refills(refills)}
        ${!once.length && html`<p class="emptyList">${string('msgPrices404')}</p>`}
        <p class="terms">${string('msgWalletTerms')}</p>`,
    );
    const timer = this.area.querySelector<HTMLElement>('.PPdailySpecial .endsIn');
    if (timer)
      fyn_endsIn.on(timer, { endsIn: (Math.floor(now() / DAY) + 1) * DAY }).done.hear(() => this.load());
  }

  private pack(point: PricePoint, special: boolean): Pack {
    const { purchaseKey, exactPrice, finalPrice, currency = '' } = point;
    const extras = extrasOf(this.promos, purchaseKey, special);
    const label = `${exactPrice ?? finalPrice ?? ''} ${currency}`;
    const button = html`<button class="button btnBuy" data-key="${purchaseKey}" data-special="${special && 1}">${label}</button>`;
    return { point, extras, button };
  }

  private block(
    title: 'titleToday' | 'titleCreditPurchase' | 'labelAutoLoad',
    packs: Pack[],
    kind: string,
  ): Html {
    const timer = kind === 'PPdailySpecial' && html`<small class="endsIn"></small>`;
    const rows = packs.map(({ point, extras, button }) => {
      const gifts = extras.items.flatMap(({ itemId, count }) => {
        const item = this.items.find((one) => one.itemId === itemId);
        return item
          ? [html`<button class="imageWrap" data-itemid="${itemId}">${itemImage(item)}×${count}</button>`]
          : [];
      });
      return html`
        <li class="row">
          <b class="creditCount">${picture('icon_credits')}${numberWithCommas(point.points + extras.bonusCredits)}</b>
          <span class="packageOffer">${gifts}</span>${button}
        </li>`;
    });
    return html`<section class="${kind}"><h3>${string(title)} ${timer}</h3><ul class="priceList">${rows}</ul></section>`;
  }

  /** A refill takes one tap, once the player has agreed to it at the payment service. */
  private refills(points: PricePoint[]): Html {
    const { agreement } = this;
    const pending = agreement?.status === 'PENDING';
    const most = agreement && !pending ? agreement.max_amount_per_payment : 0;
    const controls = agreement
      ? html`${pending && html`<button class="button btnContinue">${string('buttonContinue')}</button>`}
          <button class="button quiet btnCancel">${string('buttonCancel')}</button>`
      : html`<button class="button btnSetup">${string('buttonSetup')}</button>`;
    const packs = points.map((point): Pack => {
      const { purchaseKey, exactPrice = '', currency = '', net = 0 } = point;
      const open = net <= most;
      const button = html`
        <button class="button quiet btnRefillNow" data-key="${purchaseKey}" ${!open && 'disabled'}>${exactPrice} ${currency}</button>`;
      return { point, extras: extrasOf(this.promos, purchaseKey), button };
    });
    const hint = string(most ? 'msgAutoLoadAfterSetup' : 'msgAutoLoadBeforeSetup');
    return html`${this.block('labelAutoLoad', packs, 'PPAP')}<div class="preApproval"><span>${hint}</span>${controls}</div>`;
  }

  private onTap(target: Element): void {
    const button = target.closest<HTMLElement>('button');
    if (!button || isBusy(this)) return;
    const { key, special, itemid, action } = button.dataset;
    const point = this.points.find(({ purchaseKey }) => purchaseKey === key);
    if (itemid) showItemInfo(Number(itemid));
    else if (action === 'history') {
      this.close();
      location.hash = '#/trans';
    } else if (button.matches('.btnSetup')) setUpRefill(this);
    else if (this.agreement && button.matches('.btnContinue')) continueRefill(this, this.agreement);
    else if (this.agreement && button.matches('.btnCancel')) cancelRefill(this, this.agreement);
    else if (point && this.agreement && button.matches('.btnRefillNow'))
      refillNow(this, point, this.agreement, extrasOf(this.promos, point.purchaseKey).promoId);
    else if (point && button.matches('.btnBuy')) this.buy(point, Boolean(special));
  }

  private buy(point: PricePoint, special: boolean): void {
    if (special && !fyn.user.isVIP) {
      smokeySimple(string('bodyVipOnly'));
      this.options.tab = 'subscription';
      return this.load();
    }
    const { tab } = this.options;
    if (tab === 'iab') buyInApp(point.purchaseKey);
    else if (tab === 'phone') payByPhone(this, point);
    else payOnce(this, point, extrasOf(this.promos, point.purchaseKey, special).promoId);
  }
}

const fitsDevice = ({ platform }: PricePoint): boolean =>
  !platform || platform === (GC.apple ? 'ios' : 'android');

function tabList(): Tab[] {
  const inApp = Boolean(GC.native.ready);
  const vip = { tabId: 'subscription', tabName: string('titleFYNVIP') };
  const tabs: Tab[] = [];
  if (inApp) tabs.push({ tabId: 'iab', tabName: string('titleInApp') });
  else if (CONFIG.paypal) tabs.push({ tabId: 'paypal', tabName: string('titlePayPal') });
  if (inApp ? GC.android : CONFIG.paypal) tabs.push(vip);
  if (!inApp && CONFIG.carrier && !CONFIG.me) tabs.push({ tabId: 'phone', tabName: string('labelPhone') });
  if (CONFIG.bill !== 0) tabs.push({ tabId: 'others', tabName: string('labelOther') });
  return tabs;
}

const others = (): Html => html`
  <div class="others">
    <button class="button quiet" data-action="history">${string('titleTrans')}</button>
  </div>`;

/** Opens the wallet, with what the player should know about why. */
export function showWallet({ tab, message }: { tab?: 'subscription'; message?: string } = {}): void {
  if (!CONFIG.wallet) {
    showNotification({ title: 'titleWallet502', msg: 'msgWallet502' });
    return;
  }
  document.querySelector<HTMLElement>('#walletView .close')?.click();
  WalletView.on(make('div'), { tab, message });
}
