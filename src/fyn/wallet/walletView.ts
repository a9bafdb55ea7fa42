import { now } from '../../core/clock.ts';
import { retryWhenOnline } from '../../core/connection.ts';
import { GC } from '../../core/gc.ts';
import { string } from '../../core/strings.ts';
import { make, remove, setContent } from '../../platform/dom.ts';
import type { Html } from '../../platform/markup.ts';
import { settle } from '../../platform/promises.ts';
import { isBusy, showBusy } from '../../widgets/busy.ts';
import { shield } from '../../widgets/shield.ts';
import { onClick } from '../../widgets/taps.ts';
import type { PreApproval } from '../api/endpoints/store.ts';
import { CONFIG } from '../config.ts';
import { drawVip, drawVipPack, showItemInfo } from '../doors.ts';
import { fyn } from '../fyn.ts';
import { thePromos } from '../models/prices.ts';
import { withPictures } from '../pictures.ts';
import { fyn_endsIn } from '../ui/controls/countdown.ts';
import { fyn_tabs, type Tab } from '../ui/controls/tabs.ts';
import { type DialogOptions, fyn_dialog } from '../ui/dialogs/dialog.ts';
import { showNotification } from '../ui/dialogs/notification.ts';
import { smokeySimple } from '../ui/dialogs/toast.ts';
import { payInApp } from './inApp.ts';
import { listingMarkup, priceOf } from './listing.html.ts';
import { blocksOf, type Row, readListing, type WalletOffers } from './listing.ts';
import { otherWays, runAction } from './othersTab.ts';
import { enterPhone, hasPhone, payByPhone } from './payByPhone.ts';
import {
  cancelRefill,
  continueRefill,
  payForPack,
  refillChanged,
  refillNow,
  setUpRefill,
} from './payments.ts';
import { offerApp, readPhoneBill, readPhonePacks } from './phonePacks.ts';
import './texts.ts';

interface WalletOptions extends DialogOptions {
  tab: string;
  message: string | Html;
  /** Scrolls to the refill agreement after opening. */
  refill: boolean;
}

/** Where players buy credits: on the web, in the phone's app store, or with their phone bill. */
export class WalletView extends fyn_dialog<WalletOptions> {
  static override defaults = { ...fyn_dialog.defaults, tab: '', message: '', refill: false };
  private readonly area = make('div', 'walletArea');
  private readonly loading = make('p', 'emptyList', string('msgLoading'));
  /** A new object for each load. Late responses for another tab are ignored, because its packs have other prices. */
  private currentLoad = {};
  private rows: Row[] = [];
  private agreement: PreApproval | undefined;
  /** Limits how often missing offers are loaded again, because an ad blocker may prevent that forever. */
  private reloadsLeft = 3;

  protected override create(): void {
    super.create();
    this.element.id = 'walletView';
    this.setTitle(string('labelWallet'));
    this.loading.ariaBusy = 'true';
    const opened = now();
    // After a payment, the player may already have opened the dialog again. A late confirmation must not close it.
    this.listen('fyn.paid', (paid) => paid < opened || this.close(), window);
    this.addCleanup(refillChanged.addListener(() => this.load()));
    this.listenNative(document, 'visibilitychange', () => this.reloadAgreement());
    onClick(this.area, (target) => this.onTap(target));
    const strip = make('div', 'walletTabs');
    this.$body.append(make('p', 'hint msg', this.options.message), strip, this.area);
    if (!billsPhones()) return this.openTabs(strip);
    setContent(this.area, this.loading);
    readPhonePacks(
      this.whileAlive(() => {
        setContent(this.area);
        this.openTabs(strip);
      }),
      this.whileAlive(() => {
        this.close();
        offerApp();
      }),
    );
  }

  private openTabs(strip: HTMLElement): void {
    const tabs = tabList();
    const control = fyn_tabs.on(strip, { tabs });
    control.open.addListener(({ tab: { tabId } }) => {
      // Tapping the open tab again while it loads must not restart loading.
      if (tabId === this.options.tab && this.area.querySelector('[aria-busy]')) return;
      this.options.tab = tabId;
      this.load();
    });
    const wanted = tabs.findIndex(({ tabId }) => tabId === this.options.tab);
    control.select(Math.max(wanted, 0));
  }

  /** Loads the content of the open tab. */
  load(): void {
    const { tab } = this.options;
    this.currentLoad = {};
    this.$body.scrollTop = 0;
    if (tab === 'subscription') {
      const place = make('div', '', this.loading);
      setContent(this.area, place);
      drawVip(place, () => this.close());
    } else if (tab === 'others') setContent(this.area, otherWays());
    else {
      setContent(this.area, this.loading);
      this.loadListing();
    }
  }

  private loadListing(shown: () => void = () => {}): void {
    const { tab } = this.options;
    const load = {};
    this.currentLoad = load;
    const show = (listing: WalletOffers): void => {
      if (load !== this.currentLoad) return;
      this.showListing(listing);
      shown();
      if (tab !== 'phone' && !listing.promotions) smokeySimple(string('msgOffersFailed'));
    };
    const pictures = new Promise<void>((there) => withPictures('wallet', there));
    const read = (listing: WalletOffers): void =>
      settle(
        pictures,
        this.whileAlive(() => show(listing)),
        reportError,
      );
    if (tab === 'phone') readPhoneBill(read);
    else {
      // While the connection is down, a part of the offers is missing. They are loaded again when it is back.
      const again = this.whileAlive(() => {
        if (load !== this.currentLoad) return;
        this.reloadsLeft--;
        this.loadListing(shield);
      });
      const onOffline = (): void => {
        if (this.reloadsLeft) retryWhenOnline(again);
      };
      settle(readListing(tab === 'iab' ? 'iab' : 'paypal', onOffline), read, reportError);
    }
  }

  /** Reloads the offers, because the player may have approved the refill agreement in another browser tab. */
  private reloadAgreement(): void {
    const isOffered = this.area.querySelector('.preApproval') && this.agreement?.status !== 'ACTIVE';
    if (isOffered && !document.hidden && !isBusy(this)) this.loadListing(shield);
  }

  /**
   * Reloads the offers after one has ended. The shield blocks taps for a moment, because another offer may move under
   * the finger.
   */
  private reloadOffers(): void {
    for (const channel of ['iab', 'paypal'] as const) thePromos.invalidate(channel);
    this.loadListing(shield);
  }

  private showListing(listing: WalletOffers): void {
    const blocks = blocksOf(listing);
    this.rows = blocks.flatMap(({ rows }) => rows);
    this.agreement = listing.agreement;
    setContent(this.area, listingMarkup(listing, blocks));
    const packs = this.area.querySelector('.PP.default > .priceList');
    if (packs && listing.vip) {
      const vip = make('li', 'row');
      packs.prepend(vip);
      drawVipPack(vip, listing.vip, () => this.close());
    }
    for (const place of this.area.querySelectorAll<HTMLElement>('[data-ends]:not([data-ends=""])')) {
      const timer = place.querySelector<HTMLElement>('.endsIn');
      if (!timer) continue;
      fyn_endsIn
        .on(timer, { endsIn: Number(place.dataset.ends) })
        .done.addListener(() => this.reloadOffers());
    }
    if (this.options.refill) this.showAgreement();
    this.options.refill = false;
  }

  private showAgreement(): void {
    this.area.querySelector('.preApproval')?.scrollIntoView({ block: 'center' });
  }

  private onTap(target: Element): void {
    const button = target.closest<HTMLElement>('button');
    if (!button || isBusy(this)) return;
    const { key, kind, itemid, action } = button.dataset;
    const row = this.rows.find((one) => one.point.purchaseKey === key && one.kind === kind);
    if (itemid) showItemInfo(Number(itemid));
    else if (action) this.performAction(action);
    else if (row) this.choose(row);
  }

  private performAction(action: string): void {
    const { agreement } = this;
    if (action === 'setUp') setUpRefill(this);
    else if (action === 'continue' && agreement) continueRefill(this, agreement);
    else if (action === 'cancel' && agreement) cancelRefill(this, agreement);
    else runAction(this, action);
  }

  private choose(row: Row): void {
    const { tab } = this.options;
    const { point, kind, refill, closed, offer } = row;
    // The offer has ended since it was drawn.
    if (offer && offer.endTime <= now()) this.reloadOffers();
    else if (refill) this.refill(row);
    else if (tab === 'iab') this.buyInApp(point.purchaseKey);
    else if (tab === 'phone') payByPhone(this, point);
    else if (kind === 'dailyVipSpecial' && !fyn.user.isVIP) {
      smokeySimple(string('bodyVipOnly'));
      showWallet({ tab: 'subscription' });
    } else if (closed) {
      const today = this.rows.find((one) => one.kind === kind) ?? row;
      smokeySimple(string('bodyPurchasePreviousToUnlock', priceOf(today.point)));
    } else payForPack(this, row);
  }

  private buyInApp(purchaseKey: string): void {
    const settled = showBusy(this);
    payInApp(purchaseKey, settled, settled);
  }

  private refill(row: Row): void {
    if (!row.closed && this.agreement) return refillNow(this, row, this.agreement);
    smokeySimple(string('bodyPricePointNotApproved'));
    this.showAgreement();
  }
}

/** On the web, players may be able to pay by phone bill. Then they verify their number before they see any prices. */
const billsPhones = (): boolean => Boolean(!GC.native.ready && CONFIG.carrier && !CONFIG.me);

function tabList(): Tab[] {
  const inApp = Boolean(GC.native.ready);
  const tabs: Tab[] = [];
  if (inApp) tabs.push({ tabId: 'iab', tabName: string('titleInApp') });
  else if (CONFIG.paypal) tabs.push({ tabId: 'paypal', tabName: string('titlePayPal') });
  if (inApp ? GC.android : CONFIG.paypal)
    tabs.push({ tabId: 'subscription', tabName: string('titleFYNVIP') });
  if (billsPhones()) tabs.push({ tabId: 'phone', tabName: string('labelPhone') });
  if (CONFIG.bill !== 0) tabs.push({ tabId: 'others', tabName: string('labelOther') });
  return tabs;
}

/** Opens the wallet. `message` tells the player why it has opened. */
export function showWallet({
  tab,
  message = '',
  refill = false,
}: {
  tab?: 'subscription';
  message?: string;
  refill?: boolean;
} = {}): void {
  if (!CONFIG.wallet) {
    showNotification({ title: 'titleWallet502', msg: 'msgWallet502' });
    return;
  }
  const open = document.getElementById('walletView');
  if (open) remove(open);
  if (billsPhones() && !hasPhone()) return enterPhone();
  // If the tab does not exist here, nothing can be bought, but the message is still shown.
  if (tab && !tabList().some(({ tabId }) => tabId === tab))
    return smokeySimple(message || string('labelNotAvailable'));
  WalletView.on(make('div'), { tab, message, refill });
}
