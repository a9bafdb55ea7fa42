import { retryWhenOnline } from '../../core/connection.ts';
import { endOfDay } from '../../core/dates.ts';
import { dict, string } from '../../core/strings.ts';
import { partsOf, setContent } from '../../platform/dom.ts';
import { latest } from '../../platform/latest.ts';
import { html } from '../../platform/markup.ts';
import { Signal } from '../../platform/signal.ts';
import { Widget } from '../../platform/widget.ts';
import { onClick } from '../../widgets/taps.ts';
import type { ActionReply } from '../api/records.ts';
import { fyn } from '../fyn.ts';
import { type Cost, costsOf, readyToShow } from '../models/store.ts';
import { fyn_endsIn } from '../ui/controls/countdown.ts';
import { fyn_store } from '../ui/controls/itemGrid.ts';
import { confirm } from '../ui/dialogs/confirm.ts';
import { price } from '../ui/money/price.ts';
import { onError } from '../ui/screen/failures.ts';
import { processNotification } from '../ui/screen/replies.ts';
import { sendChange } from '../ui/screen/sendChange.ts';
import { type Offered, offered } from './storeOffer.ts';

const Grid = fyn_store<Offered>;

/** The placeholders fill a row on a phone until the deals have loaded. */
const PLACEHOLDER_COUNT = 4;

/**
 * Deals for this player only. They change daily, or immediately for a price. If there are none, the section is hidden.
 */
export class PersonalSales extends Widget {
  /** Raised when the player taps on a deal. */
  readonly open = new Signal<Offered>();
  private readonly latestRequest = latest();

  protected override create(): void {
    super.create();
    this.element.classList.add('personalSales');
    this.draw([]);
    this.read();
  }

  read(): void {
    const answered = this.latestRequest();
    fyn.api.getPersonalSales(
      false,
      this.whileAlive(
        answered((reply) => {
          if (processNotification(reply)) this.hideIfEmpty();
          else this.show(reply);
        }),
      ),
      this.whileAlive(
        answered((error) => {
          if (error.unreachable) return retryWhenOnline(this.whileAlive(() => this.read()));
          this.hideIfEmpty();
          onError('Store')(error);
        }),
      ),
    );
  }

  /** Hides the section, unless it already shows deals. */
  private hideIfEmpty(): void {
    this.element.hidden = !this.element.querySelector('.storeButton');
  }

  private show({ Misc }: ActionReply): void {
    const { items = {}, refreshPrice = {} } = Misc?.personalizedStoreItems ?? {};
    const deals = Object.entries(items).map(([id, deal]) =>
      offered(readyToShow({ ...deal, itemId: Number(id), unlimitedQty: 1 }, true)),
    );
    this.element.hidden = !deals.length;
    if (deals.length) this.draw(deals, costsOf(refreshPrice)[0]);
  }

  private draw(deals: Offered[], fee?: Cost): void {
    const awaited = !deals.length;
    setContent(
      this.element,
      html`
        <h2>${string('labelJustForYou')}</h2>
        <div class="deals"></div>
        <footer>
          <span>${dict('bodyDealsEnding', html`<b class="timer"></b>`)}</span>
          ${(fee || awaited) && html`<button class="button quiet btnSwapPersonalSales ${awaited && 'awaited'}">${string('buttonOtherDeals')} ${fee && price(fee)}</button>`}
        </footer>`,
    );
    const { deals: place, timer } = partsOf(this.element, 'deals', 'timer');
    const places = awaited ? PLACEHOLDER_COUNT : 0;
    Grid.on(place, { choices: deals, empty: '', places }).open.addListener((deal) => this.open.publish(deal));
    fyn_endsIn.on(timer, { endsIn: endOfDay() }).done.addListener(() => this.read());
    if (fee) this.offerSwap(partsOf(this.element, 'btnSwapPersonalSales').btnSwapPersonalSales, fee);
  }

  private offerSwap(button: HTMLElement, fee: Cost): void {
    const swap = (): void =>
      sendChange(this, (...callbacks) => fyn.api.getPersonalSales(true, ...callbacks), {
        context: 'Store',
        onSuccess: this.whileAlive((reply: ActionReply) => {
          if (!reply.Misc?.personalizedStoreItems) return this.read();
          // Ignores pending responses, which may still contain the old deals.
          this.latestRequest();
          this.show(reply);
        }),
        onLostResponse: this.whileAlive(() => this.read()),
      });
    const ask = (): void => void confirm({ body: dict('bodyConfirmSwapDeals', price(fee)) }, swap);
    onClick(button, ask);
  }
}
