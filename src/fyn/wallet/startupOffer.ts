import { GC } from '../../core/gc.ts';
import { string, type TextKey } from '../../core/strings.ts';
import { readUrl } from '../../platform/address.ts';
import { make, setContent } from '../../platform/dom.ts';
import { type Html, html } from '../../platform/markup.ts';
import { theUser } from '../../vod/users.ts';
import { busyEvenIfClosed, isBusy } from '../../widgets/busy.ts';
import { onClick } from '../../widgets/taps.ts';
import type { ItemCount } from '../api/endpoints/events.ts';
import type { PricePoint, Promotions } from '../api/endpoints/store.ts';
import { showItemInfo } from '../doors.ts';
import { fyn } from '../fyn.ts';
import { type Item, theItem } from '../models/items.ts';
import { thePricePoint, thePromos } from '../models/prices.ts';
import { getAssetImage, withPictures } from '../pictures.ts';
import { itemImage } from '../ui/controls/itemImage.ts';
import { type DialogOptions, fyn_dialog } from '../ui/dialogs/dialog.ts';
import { isOccupied, whenPlayerPauses, whileThere } from '../ui/screen/opening.ts';
import { kilo } from '../ui/words/formats.ts';
import { payInApp } from './inApp.ts';
import { creditsMarkup } from './listing.html.ts';
import { CREDITS, promotionsOf } from './offers.ts';
import { showPaymentError, showPaymentPending } from './payments.ts';
import './texts.ts';

/** A credit pack with bonus items for new players. */
interface Pack {
  point: PricePoint;
  credits: number;
  gifts: ItemCount[];
  bonus: ItemCount[];
}

const channel = (): 'iab' | 'paypal' => (GC.native.ready ? 'iab' : 'paypal');
let shown = false;

interface PromoOptions extends DialogOptions {
  packs: Pack[];
  items: Item[];
}

class fyn_promo extends fyn_dialog<PromoOptions> {
  static override defaults = { ...fyn_dialog.defaults, simpleClose: false, packs: [], items: [] };
  private index = 0;

  protected override create(): void {
    super.create();
    this.element.id = 'startup';
    this.setTitle(string('titleStartup'));
    this.addButton({ id: 'buttonBuy', text: string('buttonBuy') });
    onClick(this.$body, (target) => this.onTap(target));
    this.drawPack();
  }

  protected override onAction(): void {
    const { purchaseKey } = this.pack.point;
    if (channel() === 'paypal') return this.payOnWeb(purchaseKey);
    payInApp(purchaseKey);
    this.close();
  }

  private payOnWeb(purchaseKey: string): void {
    const answered = busyEvenIfClosed(this);
    const onOrdered = (): void => {
      this.close();
      showPaymentPending();
    };
    const order = { itemRef: purchaseKey, redirect: readUrl('/ejs/close')?.href };
    fyn.api.payForStart(theUser.userId, order, answered(onOrdered), answered(showPaymentError));
  }

  private get pack(): Pack {
    const pack = this.options.packs[this.index];
    if (!pack) throw new Error('An offer needs packs.');
    return pack;
  }

  private onTap(target: Element): void {
    const { step, itemid } = target.closest('button')?.dataset ?? {};
    const { length } = this.options.packs;
    if (itemid) showItemInfo(Number(itemid));
    if (!step || isBusy(this)) return;
    this.index = (this.index + Number(step) + length) % length;
    this.drawPack();
  }

  private drawPack(): void {
    const { packs } = this.options;
    const { point, credits, gifts, bonus } = this.pack;
    const arrow = (
      step: number,
      sign: string,
      label: 'labelPreviousOffer' | 'labelNextOffer',
    ): Html | false =>
      packs.length > 1 &&
      html`<button class="arrow" data-step="${step}" aria-label="${string(label)}">${sign}</button>`;
    setContent(
      this.$body,
      html`
        ${tape('tape', 'rewardTitle')}
        <div class="offer">
          ${arrow(-1, '‹', 'labelPreviousOffer')}
          <div>
            ${tape('st', 'msgYouGet')}
            <p class="gifts"><button data-itemid="${CREDITS}">${creditsMarkup(credits)}</button>${this.gifts(gifts)}</p>
            ${tape('sty', 'msgYouAlsoGet')}
            <p class="gifts">${this.gifts(bonus)}</p>
          </div>
          ${arrow(1, '›', 'labelNextOffer')}
        </div>
        <div class="badges">
          ${badge(point.exactPrice ?? '', point.currency ?? '')}${badge(string('labelNo'), string('labelAd'))}
        </div>`,
    );
  }

  private gifts(gifts: ItemCount[]): Html[] {
    return gifts.flatMap(({ itemId, count }) => {
      const item = this.options.items.find((one) => one.itemId === itemId);
      if (!item) return [];
      return [
        html`<button class="imageWrap" data-itemid="${itemId}">${itemImage(item, item.itemDisplayName)}×${kilo(count)}</button>`,
      ];
    });
  }
}

/** Heading on a ribbon with two ends. */
function tape(kind: 'tape' | 'st' | 'sty', text: TextKey): Html {
  const end = (side: string): string => `url("${getAssetImage(`dialog_${kind}_${side}`) ?? ''}")`;
  const images = `background-image: ${end('l')}, ${end('r')}, ${end('m')}`;
  return html`<h3 class="tape" style="${images}">${string(text)}</h3>`;
}

const badge = (large: string, small: string): Html => html`
  <p class="badge" style="--badge: url('${getAssetImage('dialog_badge') ?? ''}')">
    <b class="price">${large}</b><span class="currency">${small}</span>
  </p>`;

/**
 * Shows the offer for new players, at most once per page load and never over another dialog. Calls `otherwise` if it is
 * not shown, unless the player has gone elsewhere before a pause.
 */
export function greetPlayer(otherwise: () => void): void {
  thePricePoint.get(
    channel(),
    (points) => {
      if (points.length) findPacks(points, otherwise);
      else otherwise();
    },
    otherwise,
  );
}

function findPacks(points: PricePoint[], otherwise: () => void): void {
  const read = (special?: string): void =>
    thePromos.get(
      channel(),
      (promos) => {
        if (shown || isOccupied()) return otherwise();
        shown = true;
        offer(
          points
            .toSorted((a, b) => (a.net ?? 0) - (b.net ?? 0))
            .map((point) => packOf(point, promos, special)),
          otherwise,
        );
      },
      otherwise,
    );
  if (!fyn.user.isVIP) return read();
  fyn.api.getDailySpecial(({ vip }) => read(vip[channel()]?.cur), otherwise);
}

export function packOf(point: PricePoint, promos: Promotions, special?: string): Pack {
  const { purchaseKey, points } = point;
  const open = promotionsOf(promos, purchaseKey).filter(
    ({ properties = {} }) =>
      !properties.exclusive && (!properties.dailyVipSpecial || purchaseKey === special),
  );
  const items = open.flatMap(({ items = [], properties }) =>
    items.map((item) => ({ ...item, atStart: Boolean(properties?.isStartupPackage) })),
  );
  const gifts = (atStart: boolean): ItemCount[] => {
    // If several promotions contain the same item, the last one counts.
    const counts = new Map(
      items.filter((one) => one.atStart === atStart).map((one) => [one.itemId, one.count]),
    );
    counts.delete(CREDITS);
    return [...counts].toSorted(([a], [b]) => a - b).map(([itemId, count]) => ({ itemId, count }));
  };
  return {
    point,
    credits: items.reduce((sum, { itemId, count }) => (itemId === CREDITS ? sum + count : sum), points),
    gifts: gifts(false),
    bonus: gifts(true),
  };
}

function offer(packs: Pack[], otherwise: () => void): void {
  const ids = packs.flatMap(({ gifts, bonus }) => [...gifts, ...bonus].map(({ itemId }) => itemId));
  theItem.all(
    [...new Set(ids)],
    (items) => {
      const known = (gift: ItemCount): boolean => items.some(({ itemId }) => itemId === gift.itemId);
      const open = packs.filter(({ bonus }) => bonus.some(known));
      if (!open.length) return otherwise();
      const show = whileThere(() => fyn_promo.on(make('div'), { packs: open, items }));
      withPictures('wallet', () => (isOccupied() ? otherwise() : whenPlayerPauses(show)));
    },
    otherwise,
  );
}
