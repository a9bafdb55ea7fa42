import { now } from '../../core/clock.ts';
import { both } from '../../core/flow.ts';
import { dict, string } from '../../core/strings.ts';
import { make, setContent } from '../../platform/dom.ts';
import { latest } from '../../platform/latest.ts';
import { type Html, html } from '../../platform/markup.ts';
import { Signal } from '../../platform/signal.ts';
import { gc_pulldown } from '../../widgets/pulldown.ts';
import { onClick } from '../../widgets/taps.ts';
import type { ItemCount, TradeOffer } from '../api/endpoints/events.ts';
import type { GameError } from '../api/records.ts';
import { showItemInfo } from '../doors.ts';
import { fyn } from '../fyn.ts';
import { type Stack, theInventory } from '../models/inventory.ts';
import { theItem } from '../models/items.ts';
import { resync } from '../models/resync.ts';
import { theTrades } from '../models/social.ts';
import { setBackground } from '../pictures.ts';
import { fyn_endsIn } from '../ui/controls/countdown.ts';
import { itemImage } from '../ui/controls/itemImage.ts';
import { type fyn_modal, showModal } from '../ui/dialogs/modal.ts';
import { flyToBarn } from '../ui/dialogs/receivedItem.ts';
import { smokeySimple } from '../ui/dialogs/toast.ts';
import { apiError, onError } from '../ui/screen/failures.ts';
import { mainArea, Screen } from '../ui/screen/screen.ts';
import { sendChange } from '../ui/screen/sendChange.ts';
import { numberWithCommas } from '../ui/words/formats.ts';
import { fyn_columns, type Order } from './columns.ts';
import { closedBy, completeTrade, forWhom, ownTrades, type Trade, type TradeItem } from './trades.ts';
import './texts.ts';

type Sorting = 'endsAt' | 'numTradesLeft' | 'lvlReqd';

/** The trading post, where players exchange items at fixed rates. */
class TradingPost extends Screen {
  private readonly list = make('ul', 'trades');
  private readonly latestRequest = latest();
  private readonly changed = new Signal();
  private trades: Trade[] = [];
  private isAwaited = false;
  private order: Order<Sorting> = { by: 'numTradesLeft', turned: false };

  protected override create(): void {
    super.create();
    this.element.classList.add('tradingPost');
    this.setTitle(string('titleTradingPost'));
    setBackground(this.element, 'dovBG');
    this.read();
    this.listen('fyn.barn', () => this.read(), window);
    // If trades are loading, they are going to be drawn with the new amount anyway.
    this.listen('fyn.money', () => this.isAwaited || this.read(), window);
  }

  private refresh(): void {
    theTrades.invalidate();
    this.read();
  }

  /** Loads the trades. The old ones stay visible until all data of the new ones has arrived. */
  private read(): void {
    const answered = this.latestRequest();
    const failed = this.whileAlive(
      answered((error: GameError) => {
        this.isAwaited = false;
        apiError(error, () => this.read());
      }),
    );
    this.isAwaited = true;
    const complete = (offers: TradeOffer[], stacks: Stack[]): void => {
      const ids = [...new Set(offers.flatMap(({ wanted, offer }) => [...wanted, ...offer].map(idOf)))];
      theItem.all(
        ids,
        this.whileAlive(
          answered((items) => this.show(offers.map((offer) => completeTrade(offer, items, stacks)))),
        ),
        failed,
      );
    };
    both(
      (found, fail) => theTrades.get(found, fail),
      (found, fail) => theInventory.search(() => true, found, fail),
      complete,
      failed,
    );
  }

  private show(trades: Trade[]): void {
    this.isAwaited = false;
    this.trades = trades;
    if (!this.list.isConnected) this.open();
    this.fill();
    this.changed.publish();
  }

  private open(): void {
    const Heads = fyn_columns<Sorting>;
    const columns = Heads.on(make('div'), {
      columns: [
        { label: string('tabTime'), key: 'endsAt' },
        { label: string('labelNumTradesLeft'), key: 'numTradesLeft' },
        { label: string('labelLevel'), key: 'lvlReqd' },
      ],
    });
    this.draw(columns.element, this.list);
    gc_pulldown.on(this.list).pulled.addListener(() => this.refresh());
    columns.sort(this.order.by);
    columns.sorted.addListener((order) => {
      this.order = order;
      this.fill();
      this.list.scrollTop = 0;
    });
  }

  /** Sorts from high to low. A second tap on the header reverses the order. */
  private fill(): void {
    const { by, turned } = this.order;
    const direction = turned ? 1 : -1;
    const sorted = this.trades.toSorted((a, b) => direction * ((a[by] ?? 0) - (b[by] ?? 0)));
    if (!sorted.length) return setContent(this.list, make('li', 'emptyList card', string('bodyNoTrades')));
    setContent(this.list, ...sorted.map((trade) => this.row(trade)));
  }

  private row(trade: Trade): HTMLElement {
    const closed = closedBy(trade);
    const button = make('button', 'card trade', tradeRow(trade, closed?.until));
    button.classList.toggle('closed', Boolean(closed));
    const clock = (place: string, endsIn?: number): void => {
      const element = button.querySelector<HTMLElement>(place);
      if (element && endsIn)
        fyn_endsIn.on(element, { endsIn, short: true }).done.addListener(() => this.refresh());
    };
    clock('.ends', trade.endsAt);
    clock('.again', closed?.until);
    onClick(button, () => {
      // Checked again, because the waiting time may be over by now.
      const reason = closedBy(trade)?.reason;
      if (reason) smokeySimple(reason);
      else this.confirm(trade);
    });
    const row = make('li', '', button);
    // The id lets a tap reach the trade even if its row is redrawn under the finger.
    for (const part of [row, button]) part.dataset.id = String(trade.id);
    return row;
  }

  /** Redraws the dialog when something changes, because the player may receive missing items while reading it. */
  private confirm(trade: Trade): void {
    const page = make('div', 'modalContainer');
    const find = (): Trade => this.trades.find(({ id }) => id === trade.id) ?? trade;
    const draw = (): void => setContent(page, tradeConfirm(find()));
    draw();
    showModal(page, { id: 'confirmTrade' }, (layer) => {
      layer.addCleanup(this.changed.addListener(draw));
      onClick(page, (target) => {
        const prize = target.closest<HTMLElement>('.prize');
        if (prize) void showItemInfo(Number(prize.dataset.itemid));
        else if (target.closest('.okay')) this.makeTrade(find(), layer);
      });
    });
  }

  private makeTrade({ id, cannotTrade, offer }: Trade, layer: fyn_modal): void {
    if (cannotTrade) return smokeySimple(string('bodyItemNotInInventory'));
    const refresh = this.whileAlive(() => this.refresh());
    sendChange(layer, (...callbacks) => fyn.api.tradingPostRequest(id, ...callbacks), {
      context: 'tradingPost',
      explainError: (error) => {
        // 404: the offer was removed. 405: it is sold out, or the player has used it up on another device.
        const isGone = error.status === 404 || error.status === 405;
        if (isGone && !error.stringKey) smokeySimple(string('bodyNoTradesLeft'));
        else onError('tradingPost')(error);
      },
      onSuccess: () => {
        const gained = layer.element.querySelectorAll('.gained .tile');
        for (const [i, { item, count, money }] of offer.entries())
          if (item && !money) flyToBarn(item, gained[i], count);
        layer.close();
        smokeySimple(string('bodySuccess'));
        theTrades.invalidate();
        refresh();
      },
      // The offer, the items or the money are gone, so the list is updated.
      onRefused: () => {
        layer.close();
        theTrades.invalidate();
        resync();
      },
      onLostResponse: () => {
        layer.close();
        theTrades.invalidate();
        refresh();
      },
    });
  }
}

const idOf = ({ itemId }: ItemCount): number => itemId;

export const tradeRow = (trade: Trade, until?: number): Html => {
  const { numTradesLeft = -1, endsAt = 0 } = trade;
  const place = (name: string): Html => html`<b class="${name}"></b>`;
  return html`
    <span class="forWhom">${forWhom(trade)}</span>
    <span class="exchange">
      <span class="side">${trade.wanted.map((goods) => tile(goods, true))}</span>
      <i class="arrow"></i>
      <span class="side">${trade.offer.map((goods) => tile(goods))}</span>
    </span>
    <small class="terms">
      <span>${ownTrades(trade)}</span>
      ${numTradesLeft >= 0 && html`<span>${string('bodyNumTradesLeft', numTradesLeft)}</span>`}
      ${endsAt > now() && html`<span>${dict('bodyEndingIn', place('ends'))}</span>`}
      ${until !== undefined && html`<span>${dict('labelAgainIn', place('again'))}</span>`}
    </small>`;
};

/** Shows an item. For items that the player gives, it also shows how many they have. */
const tile = ({ item, count, held }: TradeItem, given = false, name = item?.itemDisplayName): Html => html`
  <span class="tile ${given && held < count && 'lacking'}">
    ${item && itemImage(item, name)}
    <b>×${numberWithCommas(count)}</b>
    ${given && html`<small class="held">${string('labelYouHave', numberWithCommas(held))}</small>`}
  </span>`;

export const tradeConfirm = ({ wanted, offer, cannotTrade }: Trade): Html => {
  const prize = (goods: TradeItem, given = false): Html => html`
    <button class="prize" data-itemid="${goods.itemId}">
      ${tile(goods, given, '')}<span>${goods.item?.itemDisplayName}</span>
    </button>`;
  return html`
    <h2 class="title">${string('titleTrade')}</h2>
    <div class="exchange">
      <div class="side"><h3>${string('labelYouGive')}</h3>${wanted.map((goods) => prize(goods, true))}</div>
      <i class="arrow"></i>
      <div class="side gained"><h3>${string('labelYouGet')}</h3>${offer.map((goods) => prize(goods))}</div>
    </div>
    <div class="footer">
      <button class="button okay ${cannotTrade && 'disabled'}">${string('labelTrade')}</button>
    </div>`;
};

export const showTrade = (): void => void TradingPost.on(mainArea());
