import { now } from '../../../core/clock.ts';
import { dict, string, type TextKey } from '../../../core/strings.ts';
import { make, remove, setContent } from '../../../platform/dom.ts';
import { html } from '../../../platform/markup.ts';
import { theUser } from '../../../vod/users.ts';
import { busy, isBusy } from '../../../widgets/busy.ts';
import type { GiftRecord } from '../../api/endpoints/gifts.ts';
import type { ActionReply } from '../../api/records.ts';
import { fyn } from '../../fyn.ts';
import { refreshPlot } from '../../models/account.ts';
import { type Item, theItem } from '../../models/items.ts';
import type { Plot } from '../../models/plots.ts';
import { confirm } from '../../ui/confirm.ts';
import { fyn_endsIn } from '../../ui/countdown.ts';
import { type DialogOptions, fyn_dialog } from '../../ui/dialog.ts';
import { onError } from '../../ui/failures.ts';
import { itemImage } from '../../ui/itemImage.ts';
import { onClick } from '../../ui/modal.ts';
import { getAssetImage } from '../../ui/pictures.ts';
import { portraitOf, showPortraits } from '../../ui/portrait.ts';
import { processNotification } from '../../ui/replies.ts';
import { showRewards } from '../../ui/rewards.ts';
import { smokeySimple } from '../../ui/toast.ts';
import '../plots/texts.ts';
import './gifts.css';

interface GiftListOptions extends DialogOptions {
  plot: Plot;
}

type Action = 'doPeekGift' | 'doUnwrapGift' | 'doMoveGift';

const PAGE = 50;

/** The gifts in a basket. Its owner peeks, unwraps, and takes them to the barn. */
class GiftList extends fyn_dialog<GiftListOptions> {
  private readonly list = make('ul', 'giftContainer');
  private readonly end = make('li', 'last');
  private offset = 0;
  private total = 1;
  private loading = false;

  protected override create(): void {
    super.create();
    this.element.id = 'farmGiftsList';
    this.say(string('titleGifts'));
    this.$body.append(make('p', 'timing'), this.list);
    this.list.append(this.end);
    const observer = new IntersectionObserver(
      (entries) => entries.some(({ isIntersecting }) => isIntersecting) && this.load(),
      { root: this.list, rootMargin: '200px' },
    );
    observer.observe(this.end);
    this.own(() => observer.disconnect());
  }

  /** The next page, until there are no more. One that fails can be asked for again by scrolling. */
  private load(): void {
    const { gamesId, s_crd } = this.options.plot;
    if (this.loading || this.offset >= this.total) return;
    this.loading = true;
    const ended = (): void => {
      this.loading = false;
    };
    fyn.api.getGifts(
      gamesId,
      s_crd,
      { size: PAGE, offset: this.offset },
      this.whileHere(({ gifts = [], totalGifts, timeRemainingTillOpening: left = 0 }) => {
        if (!this.offset) this.tellTime(left);
        this.total = totalGifts;
        this.offset += PAGE;
        this.describe(gifts, ended);
        if (this.offset >= totalGifts) this.end.textContent = string('bodyEndOfList');
      }),
      onError('Plot', ended),
    );
  }

  private tellTime(left: number): void {
    const place = this.$body.querySelector('.timing');
    if (!place) return;
    setContent(place, left ? dict('bodyUnwrapIn', html`<b class="timer"></b>`) : string('bodyGiftsReady'));
    const timer = place.querySelector<HTMLElement>('.timer');
    if (!timer) return;
    fyn_endsIn.on(timer, { endsIn: now() + left * 1000 }).done.hear(() => {
      const { plot } = this.options;
      this.close();
      refreshPlot(plot, () => showGifts(plot));
    });
  }

  private describe(gifts: GiftRecord[], done: () => void): void {
    const known = gifts.flatMap(({ itemId }) => itemId ?? []);
    theItem.all(
      [...new Set(known)],
      this.whileHere((items) => {
        for (const gift of gifts) {
          const cell = make('li', 'gift');
          this.fill(cell, gift, items);
          this.end.before(cell);
        }
        showPortraits(this.list);
        done();
      }),
    );
  }

  private fill(cell: HTMLElement, gift: GiftRecord, items: Item[]): void {
    const { gifter, count = 1, itemId } = gift;
    const item = items.find((one) => one.itemId === itemId);
    const picture = itemImage(item ?? { itemImgUrl: getAssetImage('gift_unknown') ?? '' });
    setContent(
      cell,
      html`
        ${picture}
        <span class="name">${item && `${item.itemDisplayName} ×${count}`}</span>
        ${portraitOf(gifter)}`,
    );
    if (this.options.plot.gamesId !== theUser.userId) return;
    const redraw = (changes: Partial<GiftRecord>, known: Item[]): void => {
      this.fill(cell, Object.assign(gift, changes), [...items, ...known]);
      showPortraits(cell);
    };
    if (gift.canPeek) this.addAction(cell, 'labelPeek', () => this.peek(gift, redraw));
    if (gift.canUnwrap) this.addAction(cell, 'labelUnwrap', () => this.open(gift, 'doUnwrapGift', redraw));
    if (gift.canMove) this.addAction(cell, 'buttonMoveToZedo', () => this.move(gift, cell));
  }

  private addAction(cell: HTMLElement, key: TextKey, act: () => void): void {
    const button = make('button', 'button', string(key));
    onClick(button, () => isBusy(this) || act());
    cell.append(button);
  }

  private peek(gift: GiftRecord, redraw: Redraw): void {
    confirm({ body: string('bodyConfirmPeek') }, () => this.open(gift, 'doPeekGift', redraw));
  }

  private open(gift: GiftRecord, action: Action, redraw: Redraw): void {
    this.send(gift, action, (reply) => {
      const { giftItem, giftsFromZelv = [] } = reply.Misc ?? {};
      if (giftsFromZelv.length) {
        showRewards(giftsFromZelv, string('titleGifts'), 'farmViewGift');
        return;
      }
      if (!giftItem) return;
      theItem.one(giftItem.itemId, (item) => {
        const { itemId, count, canMove } = giftItem;
        const unwrapped = action === 'doUnwrapGift';
        redraw(
          {
            itemId,
            count,
            canPeek: 0,
            canMove: unwrapped ? 1 : canMove,
            canUnwrap: unwrapped ? 0 : gift.canUnwrap,
          },
          [item],
        );
      });
    });
  }

  /** A gift that the service no longer has is in the barn already. */
  private move(gift: GiftRecord, cell: HTMLElement): void {
    this.send(gift, 'doMoveGift', ({ Notification: [notice] = [] }) => {
      const refused = notice?.type === 'error' && notice.stringKey?.value !== 'errorInvalidGIft';
      if (refused) return;
      smokeySimple(string('bodyGiftMovedToZedo'));
      remove(cell);
    });
  }

  private send({ giftId }: GiftRecord, action: Action, heard: (reply: ActionReply) => void): void {
    const { gamesId, s_crd } = this.options.plot;
    const answered = busy(this);
    fyn.api[action](
      gamesId,
      s_crd,
      giftId,
      answered((reply) => {
        processNotification(reply);
        heard(reply);
      }),
      answered(onError('Collector')),
    );
  }
}

type Redraw = (changes: Partial<GiftRecord>, known: Item[]) => void;

export const showGifts = (plot: Plot): void => void GiftList.on(make('div'), { plot });
