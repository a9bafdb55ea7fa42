import { runWhenOnline } from '../../core/connection.ts';
import { GC } from '../../core/gc.ts';
import { dict, serverText, string } from '../../core/strings.ts';
import { page } from '../../platform/address.ts';
import { make, removeInPlace, setContent } from '../../platform/dom.ts';
import { html } from '../../platform/markup.ts';
import { settle } from '../../platform/promises.ts';
import { Signal } from '../../platform/signal.ts';
import { Widget } from '../../platform/widget.ts';
import { busy, busyEvenIfClosed, isBusy, showBusy } from '../../widgets/busy.ts';
import { onClick } from '../../widgets/taps.ts';
import type { ActionReply, GameError, GamesId } from '../api/records.ts';
import { showItemInfo, subscribeInApp } from '../doors.ts';
import { fyn } from '../fyn.ts';
import { getUrlPrefix } from '../host.ts';
import { readOwnFarm } from '../models/account.ts';
import { announcePayment } from '../models/gameEvents.ts';
import { theInventory } from '../models/inventory.ts';
import { theWallet } from '../models/wallet.ts';
import { retryButton } from '../ui/controls/buttons.ts';
import { confirm } from '../ui/dialogs/confirm.ts';
import { showModal } from '../ui/dialogs/modal.ts';
import { smokeySimple } from '../ui/dialogs/toast.ts';
import { closeWhenPaid } from '../ui/money/closeWhenPaid.ts';
import { realPrice } from '../ui/money/realPrice.ts';
import { onError } from '../ui/screen/failures.ts';
import { leaveGame } from '../ui/screen/leaving.ts';
import { type SendRequest, sendChange } from '../ui/screen/sendChange.ts';
import { subscribeOnWeb } from './subscribeOnWeb.ts';
import { benefits, vipPack, vipPanel } from './vip.html.ts';
import { completeOffers, type Months, platform, readVipOffers, type VipOffers } from './vipOffers.ts';
import './texts.ts';

interface VipOptions {
  /** The player who gets the VIP time. Empty for the current player. */
  targetId: GamesId;
  /** Also lists the subscriptions that the player pays for others. */
  showGifts: boolean;
  /** Offers that have already loaded. Without them, the widget loads them itself. */
  offers?: VipOffers;
}

type VipReply = ActionReply & { stringKey?: string };

const REDIRECT = 3000;

/** Shows the VIP benefits, and offers subscriptions and single months. */
export class fyn_vipSubscription extends Widget<VipOptions> {
  static override defaults: VipOptions = { targetId: '', showGifts: false };
  /** Raised before the player leaves for the payment page. */
  readonly redirected = new Signal();
  protected offers: VipOffers | undefined;
  private readonly platform = platform();

  protected override create(): void {
    super.create();
    onClick(this.element, (_, event) => {
      // The surrounding wallet has buttons with the same classes.
      event.stopPropagation();
      if (event.target instanceof Element) this.onTap(event.target);
    });
    this.showLoading();
    const { offers } = this.options;
    if (offers) this.show(offers);
    else this.load();
  }

  protected showLoading(): void {
    this.element.id = 'vipSubscription';
    const loading = make('p', 'emptyList', string('msgLoading'));
    loading.ariaBusy = 'true';
    setContent(this.element, loading);
  }

  private get target(): GamesId | undefined {
    return this.options.targetId || undefined;
  }

  private load(): void {
    const again = (): void => {
      this.showLoading();
      this.load();
    };
    fyn.api.getSubscription(
      this.platform,
      'vip',
      this.target,
      this.whileAlive((offers) => {
        const gifts = this.options.showGifts ? offers.gifts : [];
        settle(
          completeOffers({ ...offers, gifts }),
          this.whileAlive((complete) => this.show(complete)),
          reportError,
        );
      }),
      this.whileAlive((error) => {
        setContent(this.element, retryButton(again));
        onError('VIP')(error);
      }),
    );
  }

  /**
   * Hides all buttons until the offers have loaded again, because a failed request may have succeeded on the server.
   */
  private reloadOffers(): void {
    for (const button of this.element.querySelectorAll('.button')) button.classList.add('awaited');
    runWhenOnline(this.whileAlive(() => this.load()));
  }

  protected show(offers: VipOffers): void {
    this.offers = offers;
    // The phones' app stores do not offer subscriptions for other players.
    const subscribes = !(GC.native.ready && this.target);
    const isVip = !this.target && Boolean(fyn.user.isVIP);
    setContent(this.element, vipPanel(offers, subscribes, isVip));
    if (!this.element.querySelector('.row')) smokeySimple(string('bodyNothingToDo'));
  }

  private onTap(target: Element): void {
    const button = target.closest<HTMLElement>('button');
    if (!button || isBusy(this)) return;
    const { id = '', itemid, slot = '' } = button.dataset;
    const months = this.offers?.months.find(({ item }) => item.itemId === Number(itemid));
    if (button.matches('.btnSetup')) this.askToSubscribe(id);
    else if (button.matches('.btnCancel')) this.cancel(id);
    else if (months && button.matches('.btnUseFromZedo')) this.useFromBarn(slot, months);
    else if (months && button.matches('.btnBuy')) this.buyMonths(months);
    else if (button.closest('.benefits')) this.showBenefits();
    else if (itemid) showItemInfo(Number(itemid));
  }

  private showBenefits(): void {
    showModal(benefits(this.offers?.perks ?? []), { id: 'benefits' }, ({ modal }) =>
      onClick(modal, (target) => {
        const { itemid } = target.closest<HTMLElement>('button')?.dataset ?? {};
        if (itemid) showItemInfo(Number(itemid));
      }),
    );
  }

  private askToSubscribe(key: string): void {
    const subscribe = (): void =>
      this.platform === 'google' ? this.subscribeInStore(key) : this.subscribe(key);
    const { current } = this.offers ?? {};
    if (!current) return subscribe();
    const changesProvider = this.platform === 'google' && current.platform?.includes('PayPal');
    confirm({ body: string(changesProvider ? 'confirmChargeSubscribe' : 'confirmReSubscribe') }, subscribe);
  }

  private subscribeInStore(key: string): void {
    const settled = showBusy(this);
    subscribeInApp(key, settled, settled);
  }

  private subscribe(key: string): void {
    const back = `${getUrlPrefix(true)}/?group=vip`;
    const answered = busy(this);
    subscribeOnWeb(
      key,
      {
        group: 'vip',
        description: 'FYN VIP',
        return_url: back,
        cancel_url: `${back}&cancel=1`,
        targetId: this.target,
      },
      answered((address) => this.leaveFor(address)),
      answered(onError('VIP', () => this.reloadOffers())),
    );
  }

  private leaveFor(address: string): void {
    smokeySimple(string('msgPaypalRedirect'));
    this.redirected.publish();
    setTimeout(() => leaveGame(() => page.go(address)), REDIRECT);
  }

  private cancel(id: string): void {
    confirm({ body: string('confirmCancelSubscription') }, () => {
      const answered = busyEvenIfClosed(this);
      const reload = this.whileAlive(() => this.reloadOffers());
      const failed = (error: GameError): void => {
        // On another screen, a general message would not say what has failed.
        const stringKey = this.element.isConnected ? undefined : 'msgMayStillSubscribe';
        onError('VIP', reload)({ stringKey, ...error });
      };
      fyn.api.cancelSubscription(id, answered(this.whileAlive(() => this.load())), answered(failed));
    });
  }

  private useFromBarn(slot: string, { item }: Months): void {
    const { itemDisplayName, itemImgUrl: image } = item;
    confirm({ body: string('bodyFertilizeMultiConfirm', itemDisplayName, 1), image }, () =>
      this.startVip((...callbacks) => fyn.api.useVIPGift(slot, this.target, ...callbacks)),
    );
  }

  /** Charges the player immediately, through an agreement that they have made before. */
  private buyMonths({ item, length, price }: Months): void {
    const { itemId, itemDisplayName, itemImgUrl: image } = item;
    const title = string('titleConfirmPurchase');
    const body = html`${itemDisplayName} (${length})<br><b>${realPrice(price)}</b><br>${dict('bodyPurchaseRealMoney')}`;
    const question = confirm({ title, body, image }, () =>
      this.startVip(
        (...callbacks) => fyn.api.giftSubscription(this.target, itemId, ...callbacks),
        announcePayment,
      ),
    );
    closeWhenPaid(question);
  }

  /** Starts VIP time. The farm, the barn and the wallet are updated even if the player has left this panel. */
  private startVip(send: SendRequest<VipReply>, paid: () => void = () => {}): void {
    const reload = this.whileAlive(() => this.reloadOffers());
    sendChange(this, send, {
      context: 'VIP',
      onSuccess: ({ stringKey = 'bodyVIPGiftSuccess' }) => {
        smokeySimple(this.target ? serverText(stringKey) : string('bodyWelcomeVip'));
        theInventory.expireAll();
        theWallet.refresh();
        readOwnFarm();
        reload();
        paid();
      },
      onRefused: reload,
      onLostResponse: reload,
    });
  }
}

/** Shows a subscription among the credit packs. */
class VipPack extends fyn_vipSubscription {
  protected override showLoading(): void {}

  protected override show(offers: VipOffers): void {
    this.offers = offers;
    const pack = vipPack(offers);
    if (pack) setContent(this.element, pack);
    else removeInPlace(this.element);
  }
}

/** Loads the offer for `drawVipPack`. Undefined if the player already has a subscription. */
export async function readVipPack(): Promise<VipOffers | undefined> {
  const offers = await readVipOffers();
  return offers && vipPack(offers) ? offers : undefined;
}

export function drawVipPack(place: HTMLElement, offers: VipOffers, redirected: () => void): void {
  VipPack.on(place, { offers }).redirected.addListener(redirected);
}

/** Draws the offers for `targetId`. By default, draws those for the current player, and their gifts to others. */
export function drawVip(place: HTMLElement, redirected: () => void, targetId?: GamesId): void {
  fyn_vipSubscription.on(place, { targetId, showGifts: !targetId }).redirected.addListener(redirected);
}
