import { now } from '../../core/clock.ts';
import { date } from '../../core/dates.ts';
import { GC } from '../../core/gc.ts';
import { isText, serverText, string } from '../../core/strings.ts';
import { make, setContent } from '../../platform/dom.ts';
import { type Html, html } from '../../platform/markup.ts';
import { busy, busyEvenIfClosed, isBusy } from '../../widgets/busy.ts';
import { onClick } from '../../widgets/taps.ts';
import type { SubscriptionPrice, SubscriptionRecord } from '../api/endpoints/store.ts';
import { subscribeInApp } from '../doors.ts';
import { fyn } from '../fyn.ts';
import { getUrlPrefix } from '../host.ts';
import { picture } from '../pictures.ts';
import { confirm } from '../ui/dialogs/confirm.ts';
import { type DialogOptions, fyn_dialog } from '../ui/dialogs/dialog.ts';
import { payElsewhere } from '../ui/money/payElsewhere.ts';
import { realPrice } from '../ui/money/realPrice.ts';
import { onError } from '../ui/screen/failures.ts';
import { localDay, readableSeconds } from '../ui/words/durations.ts';
import { subscribeOnWeb } from './subscribeOnWeb.ts';
import { canSubscribe, isCancellable, latest } from './subscriptions.ts';
import './texts.ts';

const BOXES = 3;

/** A subscription to a box of surprises every month, in up to three sizes. */
class fyn_monthlyMystery extends fyn_dialog<DialogOptions> {
  private readonly platform = GC.native.ready && GC.android ? 'google' : 'PayPal';
  private subscriptions: SubscriptionRecord[] = [];
  private prices: SubscriptionPrice[] = [];

  protected override create(): void {
    super.create();
    this.element.id = 'monthlyMystery';
    this.setTitle(string('titleMonthlyMystery'));
    onClick(this.$body, (target) => this.onTap(target));
    setContent(this.$body, make('p', 'emptyList', string('msgLoading')));
    const load = this.whileAlive(() => this.load());
    if (fyn.theGame) fyn.theGame.loadDefer('monthlyMystery', load);
    else load();
  }

  private load(): void {
    fyn.api.getSubscription(
      this.platform,
      'loot',
      undefined,
      this.whileAlive((offers) => {
        this.subscriptions = offers.subscriptions ?? [];
        this.prices = offers.pricelist ?? this.prices;
        this.render();
      }),
      this.whileAlive((error) => {
        this.close();
        onError()(error);
      }),
    );
  }

  private render(): void {
    const { prices } = this;
    const theme = themeOf(new Date(now()));
    setContent(
      this.$body,
      html`
        ${theme && html`<p>${string('themeMonthlyMystery', theme)}</p>`}
        <ul class="priceList">${prices.map((price, i) => this.row(price, BOXES - prices.length + i))}</ul>`,
    );
  }

  private row({ id, price }: SubscriptionPrice, box: number): Html {
    const mine = latest(this.subscriptions.filter(({ priceId }) => priceId === id));
    const pending = this.subscriptions.some(({ status }) => status === 'PENDING');
    return html`
      <li class="row">
        <span class="bundleImg">${box >= 0 && picture(`lootbox_${box}`)}</span>
        <b class="price">${realPrice(price)}</b>
        ${canSubscribe(mine) && !pending && html`<button class="button btnSetup" data-id="${id}">${string('buttonSubscribe')}</button>`}
        ${mine && isCancellable(mine) && html`<button class="button quiet btnCancel" data-id="${mine.id}">${string('buttonEndSubscription')}</button>`}
        ${mine && html`<small class="renewsOn">${stateOf(mine)}</small>`}
      </li>`;
  }

  private onTap(target: Element): void {
    const { id = '' } = target.closest<HTMLElement>('button')?.dataset ?? {};
    if (isBusy(this)) return;
    if (target.closest('.btnCancel')) this.cancel(id);
    else if (target.closest('.btnSetup')) this.subscribe(id);
  }

  /** Starts a subscription, or changes the size of the boxes. The phones' app stores cannot change a subscription. */
  private subscribe(priceId: string): void {
    if (this.platform === 'google') return this.subscribeInStore(priceId);
    const active = this.subscriptions.find(({ status }) => status === 'ACTIVE');
    if (!active) return this.start(priceId);
    confirm({ body: string('confirmChangeMonthlyMystery') }, () => {
      const answered = busyEvenIfClosed(this);
      const reload = this.whileAlive(() => this.load());
      fyn.api.changeSubscription(active.id, { priceId }, answered(reload), answered(onError('', reload)));
    });
  }

  /** Orders in the phone's app store, and then informs the game's server. */
  private subscribeInStore(priceId: string): void {
    const settled = busy(this)(() => this.close());
    const ordered = (): void => {
      settled();
      fyn.api.tellSubscription(priceId, () => {}, onError());
    };
    subscribeInApp(priceId, ordered, settled);
  }

  private start(priceId: string): void {
    const back = `${getUrlPrefix(true)}/paypal-redirect`;
    const answered = busy(this);
    subscribeOnWeb(
      priceId,
      {
        group: 'loot',
        description: 'Monthly Mystery Loot',
        return_url: `${back}?group=loot`,
        cancel_url: `${back}?cancel=1&group=loot`,
      },
      answered((address) => {
        this.close();
        payElsewhere(address);
      }),
      // The order may have succeeded, and must not be offered again in that case.
      answered(onError('', () => this.load())),
    );
  }

  private cancel(id: string): void {
    confirm({ body: string('confirmCancelMonthlyMystery') }, () => {
      const answered = busyEvenIfClosed(this);
      const reload = this.whileAlive(() => this.load());
      fyn.api.cancelSubscription(id, answered(reload), answered(onError('', reload)));
    });
  }
}

function stateOf({ status, nextBillAt }: SubscriptionRecord): string {
  if (status === 'PENDING') return string('labelPending');
  if (!nextBillAt) return '';
  const next = date(nextBillAt);
  if (status === 'CANCELED') return string('subscriptionExpiresOn', localDay(next.getTime()));
  return string('nextDeliveryDate', readableSeconds((next.getTime() - now()) / 1000));
}

/** Returns the theme of this month's boxes, if there is a text for it. The server counts months from 0. */
function themeOf(day: Date): string {
  const key = `mysteryLoot${day.getFullYear()}${String(day.getMonth()).padStart(2, '0')}`;
  return isText(key) ? serverText(key) : '';
}

export const showMonthlyMystery = (): void => void fyn_monthlyMystery.on(make('div'));
