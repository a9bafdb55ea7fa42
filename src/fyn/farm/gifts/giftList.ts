import { now } from '../../../core/clock.ts';
import { theCrons } from '../../../core/cron.ts';
import { dict, string, type TextKey } from '../../../core/strings.ts';
import { make, partsOf, remove, removeInPlace, setContent } from '../../../platform/dom.ts';
import { type Html, html } from '../../../platform/markup.ts';
import { Widget } from '../../../platform/widget.ts';
import { theUser } from '../../../vod/users.ts';
import { busy } from '../../../widgets/busy.ts';
import { topLayer } from '../../../widgets/layerStack.ts';
import { shieldBelow, shieldPlace } from '../../../widgets/shield.ts';
import { onClick } from '../../../widgets/taps.ts';
import type { GiftPage, GiftRecord } from '../../api/endpoints/gifts.ts';
import type { ActionReply, GameError, Seconds } from '../../api/records.ts';
import { fyn } from '../../fyn.ts';
import { LANDMARKS } from '../../landmarks.ts';
import { refreshPlot, theAccount } from '../../models/account.ts';
import { type Item, theItem } from '../../models/items.ts';
import type { Plot } from '../../models/plots.ts';
import { getAssetImage } from '../../pictures.ts';
import { fyn_endsIn } from '../../ui/controls/countdown.ts';
import { itemImage } from '../../ui/controls/itemImage.ts';
import { confirm } from '../../ui/dialogs/confirm.ts';
import { type DialogOptions, fyn_dialog } from '../../ui/dialogs/dialog.ts';
import { showModal } from '../../ui/dialogs/modal.ts';
import { fyn_pages, type PageEnded } from '../../ui/dialogs/pages.ts';
import { flyToBarn } from '../../ui/dialogs/receivedItem.ts';
import { smokeySimple } from '../../ui/dialogs/toast.ts';
import { drawNames } from '../../ui/players/names.ts';
import { portraitOf, showPortraits } from '../../ui/players/portrait.ts';
import { apiError, onError } from '../../ui/screen/failures.ts';
import { bump, puff } from '../../ui/screen/flights.ts';
import { isOccupied, opening, whenPlayerPauses, whileThere } from '../../ui/screen/opening.ts';
import { sendChange } from '../../ui/screen/sendChange.ts';
import { showRewards } from './rewards.ts';
import '../plots/texts.ts';

interface GiftListOptions extends DialogOptions {
  plot: Plot;
  first: GiftPage;
}

/** A gift in the list, with the details loaded so far. */
interface Cell {
  element: HTMLElement;
  gift: GiftRecord;
  item?: Item;
  /** Name of the player who gave it. */
  giver?: Html;
}

type Action = 'doPeekGift' | 'doUnwrapGift' | 'doMoveGift';

const PAGE = 50;
const LIST = 'farmGiftsList';

/** The gifts in a basket. The owner can peek at them, unwrap them, and move them to the barn. */
class GiftList extends fyn_dialog<GiftListOptions> {
  private pages: fyn_pages | undefined;
  /** True once the last page is loaded. */
  private isWhole = false;

  protected override create(): void {
    super.create();
    this.element.id = LIST;
    this.setTitle(string('titleGifts'));
    const list = make('ul', 'giftContainer');
    const timing = make('p', 'timing');
    this.$body.append(timing, list);
    this.showTime(timing, this.options.first.timeRemainingTillOpening);
    this.pages = fyn_pages.on(list, { size: PAGE, load: (...page) => this.load(...page) });
    this.listen('fyn.plot', () => this.loadNewGifts(), window);
  }

  /** Loads gifts that friends add while the list is open. */
  private loadNewGifts(): void {
    const { length } = this.element.querySelectorAll('.gift');
    const { showGifts } = theAccount.plot(this.options.plot)?.actions ?? {};
    if (this.isWhole && Number(showGifts) > length) this.pages?.readOn(length);
  }

  private load(offset: number, ended: PageEnded): void {
    const { plot, first } = this.options;
    const add = ({ gifts = [], totalGifts }: GiftPage): void =>
      this.add(gifts, offset + PAGE < totalGifts, ended);
    if (offset || this.isWhole) readPage(plot, offset, this.whileAlive(add), () => ended());
    else add(first);
  }

  private showTime(place: HTMLElement, left: Seconds = 0): void {
    setContent(place, left ? dict('bodyUnwrapIn', html`<b class="timer"></b>`) : string('bodyGiftsReady'));
    const timer = place.querySelector<HTMLElement>('.timer');
    if (!timer) return;
    fyn_endsIn.on(timer, { endsIn: now() + left * 1000 });
    reopenWhenReady(this.options.plot, left);
  }

  /** Adds all gifts at once. Their items and givers appear when they are loaded. */
  private add(gifts: GiftRecord[], more: boolean, ended: PageEnded): void {
    const cells = gifts.map((gift): Cell => ({ element: make('li', 'gift'), gift }));
    for (const cell of cells) this.draw(cell);
    const rows = cells.map(({ element }) => element);
    ended(more, rows);
    // Gifts that are added later enlarge the dialog and move its content.
    if (this.isWhole && this.pages) shieldPlace(this.pages.element);
    this.isWhole = !more;
    if (!more && this.pages) this.pages.end.textContent = string('bodyEndOfList');
    const opened = cells.filter(({ gift }) => gift.itemId);
    theItem.all(
      [...new Set(opened.flatMap(({ gift }) => gift.itemId ?? []))],
      this.whileAlive((items) => {
        for (const cell of opened) {
          cell.item = items.find(({ itemId }) => itemId === cell.gift.itemId);
          this.draw(cell);
        }
      }),
    );
    drawNames(
      gifts.map(({ gifter }) => gifter),
      this.whileAlive((names) => {
        for (const cell of cells) {
          cell.giver = names[cell.gift.gifter];
          setContent(partsOf(cell.element, 'giver').giver, cell.giver ?? '');
        }
      }),
    );
  }

  private draw(cell: Cell): void {
    const { element, gift, item, giver } = cell;
    const { giftId, gifter, count = 1 } = gift;
    element.id = giftId;
    const picture = itemImage(item ?? { itemImgUrl: getAssetImage('gift_unknown') ?? '' });
    setContent(
      element,
      html`
        ${item ? html`<button class="shown" aria-label="${item.itemDisplayName}">${picture}</button>` : picture}
        <span class="name">${item && `${item.itemDisplayName} ×${count}`}</span>
        ${portraitOf(gifter, html`<span class="giver">${giver}</span>`)}`,
    );
    showPortraits(element);
    const shown = element.querySelector('.shown');
    if (shown) onClick(shown, () => this.showDetail(cell));
    if (this.options.plot.gamesId !== theUser.userId) return;
    if (gift.canPeek) this.addAction(element, 'labelPeek', () => this.peek(cell));
    if (gift.canUnwrap) this.addAction(element, 'labelUnwrap', () => this.open(cell, 'doUnwrapGift'));
    if (gift.canMove) this.addAction(element, 'buttonMoveToZedo', () => this.move(cell));
  }

  private addAction(place: HTMLElement, key: TextKey, onTap: () => void): void {
    const button = make('button', 'button', string(key));
    // After unwrapping, the button to move the gift appears in the same place. The second of two quick taps must not
    // press it.
    if (key === 'labelUnwrap') shieldBelow(Widget.on(button));
    onClick(button, onTap);
    place.append(button);
  }

  private showDetail(cell: Cell): void {
    const { item, giver, gift } = cell;
    if (!item) return;
    const { count = 1, gifter, canMove } = gift;
    const markup = html`
      <div class="modalContainer notice">
        <h2 class="title">${item.itemDisplayName}</h2>
        ${itemImage(item)}
        <p><b>×${count}</b></p>
        <p>${string('labelFrom')}<br>${portraitOf(gifter, giver)}</p>
        ${Boolean(canMove) && html`<button class="button" id="moveBtn">${string('buttonMoveToZedo')}</button>`}
      </div>`;
    showModal(markup, { id: 'farmViewGift' }, (layer) => {
      showPortraits(layer.element);
      const button = layer.element.querySelector('#moveBtn');
      if (!button) return;
      onClick(button, () => {
        layer.close();
        this.move(cell);
      });
    });
  }

  private peek(cell: Cell): void {
    confirm({ body: string('bodyConfirmPeek') }, () => this.open(cell, 'doPeekGift'));
  }

  private open(cell: Cell, action: Action): void {
    this.send(cell, action, ({ Misc: { giftItem, giftsFromZelv } = {} }) => {
      if (giftsFromZelv) return this.unpack(cell, giftsFromZelv);
      if (!giftItem) return;
      const { itemId, count, canMove } = giftItem;
      const changes =
        action === 'doPeekGift'
          ? { canPeek: 0 as const, canMove }
          : ({ canPeek: 0, canUnwrap: 0, canMove: 1 } as const);
      Object.assign(cell.gift, { itemId, count, ...changes });
      const show = (): void => {
        // The gift looks unopened until its item is loaded, so it must ignore taps.
        const answered = busy(Widget.on(cell.element));
        theItem.all(
          [itemId],
          answered(([item]) => {
            cell.item = item;
            this.draw(cell);
            if (!item) return smokeySimple(string('bodyMissingItems'));
            if (action === 'doPeekGift') return this.showDetail(cell);
            const shown = cell.element.querySelector('.itemImage');
            if (!shown) return;
            puff(shown, 'spark', 2);
            bump(shown);
          }),
          answered((error) => apiError(error, show)),
        );
      };
      show();
    });
  }

  /** Replaces a gift from the game's makers with the several gifts that it contains. */
  private unpack(
    { element, gift: { gifter }, giver }: Cell,
    gifts: { _id: string; itemId: number; count: number }[],
  ): void {
    theItem.all(
      gifts.map(({ itemId }) => itemId),
      this.whileAlive((items) => {
        const cells = gifts.map(({ _id, itemId, count }) => {
          const cell = make('li', 'gift');
          const item = items.find((one) => one.itemId === itemId);
          this.draw({ element: cell, gift: { giftId: _id, gifter, itemId, count, canMove: 1 }, item, giver });
          return cell;
        });
        element.replaceWith(...cells);
        showRewards(gifts, string('titleGifts'), 'farmViewGift', { isInBarn: false });
      }),
    );
  }

  /** Moves a gift to the barn. A gift that the server no longer has is removed from the list, too. */
  private move(cell: Cell): void {
    const take = (): void => {
      removeInPlace(cell.element);
      this.pages?.onRowRemoved();
      const { element, end } = this.pages ?? {};
      if (!end || element?.querySelector('.gift')) return;
      if (this.isWhole) return this.close();
      // No other gift can move any more, so the placeholders are removed, too.
      element?.replaceChildren(end);
    };
    const moved = (): void => {
      smokeySimple(string('bodyGiftMovedToZedo'));
      if (cell.item) flyToBarn(cell.item, cell.element.querySelector('.itemImage'));
      take();
    };
    this.send(cell, 'doMoveGift', moved, ({ Notification: [notice] = [] }) => {
      if (notice?.stringKey?.value === 'errorInvalidGIft') take();
    });
  }

  /** Only this gift is busy, so the player can go on with the next one. */
  private send(
    { element, gift }: Cell,
    action: Action,
    done: (reply: ActionReply) => void,
    refused: (error: GameError) => void = () => {},
  ): void {
    const { gamesId, s_crd } = this.options.plot;
    sendChange(
      Widget.on(element),
      (...callbacks) => fyn.api[action](gamesId, s_crd, gift.giftId, ...callbacks),
      {
        context: 'Collector',
        onSuccess: this.whileAlive(done),
        onRefused: this.whileAlive(refused),
        onLostResponse: () => this.close(),
      },
    );
  }
}

/**
 * Reopens the list when its gifts can be unwrapped, even if the owner has closed it. Does not cover any dialog except
 * that of a plot, and does not interrupt a series of taps.
 */
function reopenWhenReady(plot: Plot, left: Seconds): void {
  const { userId } = theUser;
  const show = (): void => {
    const list = document.getElementById(LIST);
    // Waits until the dialogs over the list are closed.
    if (list && topLayer() !== list) return void theCrons.once(LIST, show, 1000);
    if (list) remove(list);
    else if (plot.gamesId !== userId) return;
    const isFree = !isOccupied() || topLayer()?.id === LANDMARKS.plotDialog;
    if (!isFree || theUser.userId !== userId) return;
    const reopen = (): void =>
      refreshPlot(
        plot,
        whileThere(() => showGifts(theAccount.plot(plot) ?? plot)),
      );
    if (list || topLayer()) reopen();
    else whenPlayerPauses(reopen);
  };
  theCrons.stop(LIST);
  theCrons.once(LIST, show, left * 1000);
}

function readPage(
  { gamesId, s_crd }: Plot,
  offset: number,
  success: (page: GiftPage) => void,
  fail?: () => void,
): void {
  fyn.api.getGifts(gamesId, s_crd, { size: PAGE, offset }, success, onError('Plot', fail));
}

export function showGifts(plot: Plot): void {
  const answered = opening();
  readPage(
    plot,
    0,
    answered((first) => void GiftList.on(make('div'), { plot, first })),
    answered(() => {}),
  );
}
