import { now } from '../../core/clock.ts';
import { string } from '../../core/strings.ts';
import { make, partsOf, setContent } from '../../platform/dom.ts';
import { type Html, html } from '../../platform/markup.ts';
import { Widget } from '../../platform/widget.ts';
import { UpdateOrder } from '../../vod/responseOrder.ts';
import { shield } from '../../widgets/shield.ts';
import { onClick } from '../../widgets/taps.ts';
import type { WorkshopInfo } from '../api/endpoints/events.ts';
import type { ActionResults } from '../api/records.ts';
import { showItemInfo, showOnlineUsers, showTutorial } from '../doors.ts';
import { fyn } from '../fyn.ts';
import { theItem } from '../models/items.ts';
import { refreshWallet } from '../models/resync.ts';
import { picture, setPictureVariables } from '../pictures.ts';
import { fyn_endsIn } from '../ui/controls/countdown.ts';
import { type Choice, fyn_store } from '../ui/controls/itemGrid.ts';
import { itemImage } from '../ui/controls/itemImage.ts';
import { confirm } from '../ui/dialogs/confirm.ts';
import { flyToBarn } from '../ui/dialogs/receivedItem.ts';
import { smokeySimple } from '../ui/dialogs/toast.ts';
import { moneyMarkup } from '../ui/money/price.ts';
import { apiError, onError } from '../ui/screen/failures.ts';
import { stepBack } from '../ui/screen/pageHead.ts';
import { mainArea, Screen, waitPanel } from '../ui/screen/screen.ts';
import { sendChange } from '../ui/screen/sendChange.ts';
import { prizesOf } from './prizes.ts';
import './texts.ts';

type Card = WorkshopInfo['spinTypes'][number];
type Won = NonNullable<ActionResults['workshopPrize']>;

/** Milliseconds until a hint may appear. */
const AFTER_SHOW = 500;
/** Milliseconds for which a card shows its prize. */
const SHOWN = 8000;
/** Milliseconds until the card has turned, and the player has seen the prize. */
const SEEN = 1300;
/** Milliseconds until the card has turned. The message does not reveal the prize earlier. */
const TURNED = 700;
/** Milliseconds. A second tap within this time is a double tap, and does not cover the prize again. */
const DOUBLE_TAP = 600;

/** Cards that hide prizes. Some cost elves (the player's helpers), others cost coins. */
class workshopView extends Screen {
  private readonly open = new Map<HTMLElement, { since: number; end: () => void }>();
  private readonly cards = new Map<HTMLElement, Card>();
  /**
   * If two cards are turned at the same time, the responses may arrive in the wrong order, with an outdated number of
   * elves.
   */
  private readonly elfUpdates = new UpdateOrder(() => this.countElves());
  private elves = 0;

  protected override create(): void {
    super.create();
    this.setTitle(string('labelWorkshop'));
    refreshWallet();
    this.listen('fyn.money', () => this.showPrices(), window);
    this.read();
  }

  private read(failed = string('bodyActionFailed'), drawn: () => void = () => {}): void {
    const leave = this.whileAlive(() => {
      stepBack();
      smokeySimple(failed);
    });
    fyn.api.getWorkshopInfo(
      this.whileAlive((info) => {
        if (isEmpty(info)) return leave();
        this.render(info);
        drawn();
      }),
      this.whileAlive((error) => {
        if (error.unreachable) apiError(error, () => this.read(failed, drawn));
        else leave();
      }),
    );
  }

  private render(info: WorkshopInfo): void {
    const { element } = this;
    element.id = 'workshop';
    element.classList.add('paper', 'wide');
    setPictureVariables(element, 'workshop_timer_bg', 'burstTrans');
    this.open.clear();
    this.cards.clear();
    const cards = info.spinTypes.map((card) => this.card(card));
    const row = make('div', 'cards', ...cards);
    row.inert = !info.isOpen;
    const prizes = make('div');
    const closed = info.isOpen ? [] : [make('b', 'closed', string('labelClosed'))];
    this.draw(
      make('section', 'bench', status(info), make('div', 'cardRow', row, ...closed)),
      make('section', '', make('h2', '', string('bodyWhatsInStock')), prizes),
    );
    this.showElves(info.numGremlins);
    const { time, more } = partsOf(element, 'time', 'more');
    const left = (info.isOpen ? info.closingIn : info.openingIn) || 1;
    fyn_endsIn.on(time, { endsIn: now() + left * 1000 }).done.addListener(() => this.read());
    onClick(more, () => askForFriends());
    this.showPrizes(prizes, info);
    showTutorial(AFTER_SHOW);
  }

  private card(card: Card): HTMLElement {
    const button = make('button', 'card', face(card));
    button.classList.toggle('premium', isGold(card));
    this.cards.set(button, card);
    onClick(button, () => {
      const shown = this.open.get(button);
      if (shown) {
        if (performance.now() - shown.since > DOUBLE_TAP) this.cover(button);
      } else if (isGold(card)) {
        confirm({ title: string('titleConfirmPurchase'), body: costOf(card) }, () => this.turn(button, card));
      } else this.turn(button, card);
    });
    return button;
  }

  /** Updates the prices. They are in crop coins while the player has enough of them, otherwise in credits. */
  private showPrices(): void {
    for (const [button, card] of this.cards) setContent(partsOf(button, 'cost').cost, costOf(card));
  }

  private turn(button: HTMLElement, { type, payType, cost }: Card): void {
    const settled = (): void => button.classList.remove('drawing');
    // The response was lost. The cards are removed, so that no tap can pay again by mistake.
    const reload = this.whileAlive(() => {
      this.draw(waitPanel());
      // Without a text, a failure to load does not replace the message about the lost response.
      this.read('', shield);
    });
    button.classList.add('drawing');
    sendChange(
      Widget.on(button),
      (...callbacks) => fyn.api.doWorkshopSpin({ type, payType, bet: cost }, ...callbacks),
      {
        context: 'workshop',
        onSuccess: ({ Misc: results }) => {
          settled();
          if (results?.workshopPrize) return this.showPrize(button, results.workshopPrize);
          onError('workshop')({ stringKey: 'bodyMayHaveWorked' });
          reload();
        },
        onRefused: settled,
        onLostResponse: reload,
      },
    );
  }

  private showPrize(button: HTMLElement, { itemId, quantity, isRare, numGremlins }: Won): void {
    const { workshopReward } = partsOf(button, 'workshopReward');
    const show = this.whileAlive(() => {
      this.showElves(numGremlins);
      // A lost response about another card has caused all cards to be redrawn.
      if (!button.isConnected) return;
      setContent(workshopReward);
      button.classList.add('hover');
      button.classList.toggle('rare', isRare);
      const end = this.later(() => this.cover(button), SHOWN);
      this.open.set(button, { since: performance.now(), end });
    });
    show();
    // The message about the prize also appears if the player has left the workshop.
    theItem.one(itemId, (item) => {
      setContent(workshopReward, html`${itemImage(item)}<b>×${quantity}</b>`);
      // If the player leaves before the card has turned, the message appears at once.
      const announce = this.addCleanup(() =>
        smokeySimple(string('bodyAddedToZedo', item.itemDisplayName, quantity)),
      );
      this.later(announce, TURNED);
      this.later(() => flyToBarn(item, workshopReward), SEEN);
    });
  }

  private showElves(count: number): void {
    if (this.elfUpdates.acceptsUpdate('elves', () => this.elves !== count)) this.elves = count;
    const place = this.element.querySelector('.numGremlins');
    if (place) place.textContent = String(this.elves);
  }

  private countElves(): void {
    fyn.api.getWorkshopInfo(
      this.whileAlive(({ numGremlins }) => this.showElves(numGremlins)),
      () => {},
    );
  }

  private cover(button: HTMLElement): void {
    this.open.get(button)?.end();
    this.open.delete(button);
    button.classList.remove('hover', 'rare');
  }

  private showPrizes(place: HTMLElement, { legend }: WorkshopInfo): void {
    theItem.complete(
      prizesOf(legend),
      this.whileAlive((prizes) => {
        const choices = prizes.map(({ item, quantity, orMore, isPremium }): Choice => {
          const { itemId, itemDisplayName, itemImgUrl, isFriend } = item;
          const note = `×${quantity}${orMore ? ' +' : ''}`;
          const mark = isPremium ? string('labelGold') : undefined;
          return { itemId, itemDisplayName, itemImgUrl, isFriend, isPremium, note, mark };
        });
        fyn_store
          .on(place, { choices, empty: string('bodyEmptyList') })
          .open.addListener(({ itemId }) => showItemInfo(itemId));
      }),
    );
  }
}

const isEmpty = ({ spinTypes, openingIn, closingIn }: WorkshopInfo): boolean =>
  !spinTypes.length && openingIn === undefined && closingIn === undefined;

const isGold = ({ legend }: Card): boolean => legend === 'premiumItems';
const isPaidByElves = ({ type }: Card): boolean => type === 'helper';

const elves = (classes = ''): Html => picture('icon_elves', classes, string('labelElves'));

const costOf = (card: Card): Html =>
  isPaidByElves(card)
    ? html`<span class="money inline">${elves('icon')}${card.cost}</span>`
    : moneyMarkup(card.payType === 'fc' ? 'credits' : card.payType, card.cost);

/**
 * True if the prize cannot be sold at the auction house. That applies to prizes for crop coins, unless the player is a
 * VIP.
 */
const isForKeeps = (card: Card): boolean => !isPaidByElves(card) && card.payType === 'fc' && !fyn.user.isVIP;

const face = (card: Card): Html => html`
  <span class="turning">
    <span class="front">
      ${isGold(card) ? picture('workshop_cards_gold', '', string('labelGold')) : picture('workshop_cards_bronze')}
      ${isForKeeps(card) && picture('hammer_nonauctionable_50', 'nonAuctionable')}
      <span class="cost">${costOf(card)}</span>
    </span>
    <span class="back"><span class="workshopReward"></span></span>
  </span>`;

const status = ({ isOpen }: WorkshopInfo): Html => html`
  <div class="status">
    <button class="more" title="${string('titleNeedMoreHelpers')}">
      ${elves()}<b class="numGremlins"></b><i class="inc" aria-hidden="true">+</i>
    </button>
    <p class="timer"><small>${string(isOpen ? 'labelClosingIn' : 'labelOpeningIn')}</small><b class="time"></b></p>
  </div>`;

const askForFriends = (): void =>
  void confirm({ title: string('titleNeedMoreHelpers'), yesString: 'labelFindNewFrd' }, () =>
    showOnlineUsers(),
  );

export const showWorkshop = (): void => void workshopView.on(mainArea());
