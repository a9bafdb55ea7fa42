import { dict, string, type TextKey } from '../../core/strings.ts';
import { make, partOf, partsOf, setContent } from '../../platform/dom.ts';
import { html } from '../../platform/markup.ts';
import type { ActionReply, StoreCategory } from '../api/records.ts';
import { fyn } from '../fyn.ts';
import { costsOf, readyToShow, type StoreItem, theStoreSummary } from '../models/store.ts';
import { confirm } from '../ui/confirm.ts';
import { fyn_endsIn } from '../ui/countdown.ts';
import { onError, showError } from '../ui/failures.ts';
import { type Choice, fyn_store } from '../ui/itemGrid.ts';
import { picture } from '../ui/pictures.ts';
import { price } from '../ui/price.ts';
import { processNotification } from '../ui/replies.ts';
import { mainArea, Screen } from '../ui/screen.ts';
import { fyn_tabs } from '../ui/tabs.ts';
import { BuyDialog } from './buyDialog.ts';
import './store.css';
import './texts.ts';

const SALES = 5;

const CATEGORIES: [id: StoreCategory, image: string, label: TextKey][] = [
  [SALES, 'sales_40', 'labelSales'],
  [1, 'crops_40', 'labelCrops'],
  [2, 'trees_40', 'labelTrees'],
  [3, 'livestock_40', 'labelLivestock'],
  [4, 'items_40', 'labelItems'],
  [13, 'customs_40', 'labelCustoms'],
];

interface Offered extends Choice {
  offer: StoreItem;
  personal: boolean;
}

const Grid = fyn_store<Offered>;

/** Everything that farmers can buy for the money of the game, by its kind. */
class StoreView extends Screen {
  private category: StoreCategory = SALES;

  protected override create(): void {
    super.create();
    this.say(string('labelStore'));
    this.withPictures('store', () => this.open());
  }

  private open(): void {
    this.draw(
      html`<div class="store" id="store"><div class="storeTabs"></div><div class="content"></div></div>`,
    );
    const { storeTabs } = partsOf(this.element, 'storeTabs');
    const tabs = CATEGORIES.map(([id, image, label]) => ({
      tabId: String(id),
      tabName: html`${picture(image)}<span>${string(label)}</span>`,
    }));
    const control = fyn_tabs.on(storeTabs, { tabs });
    control.open.hear(({ index }) => {
      this.category = CATEGORIES[index]?.[0] ?? SALES;
      this.load();
    });
    control.select(0);
  }

  /** A tab that the player has left meanwhile is not shown. */
  private load(): void {
    const { category } = this;
    const place = partOf(this.element, 'content', HTMLElement);
    setContent(place, make('p', 'emptyList', string('msgLoading')));
    theStoreSummary.get(
      category,
      this.whileHere(({ offers, nextSaleTime }) => {
        if (this.category !== category) return;
        const grid = make('div', 'offers');
        setContent(place, grid);
        const choices = offers.map((offer) => choiceOf(offer, false));
        Grid.on(grid, { choices, empty: string('bodyNothingToBuy') }).open.hear((choice) => this.buy(choice));
        if (category === SALES) this.showDeals(place, nextSaleTime);
      }),
      this.whileHere((error) => showError('Store', error, () => this.load())),
    );
  }

  private buy({ offer, personal }: Offered): void {
    // Prices and stock are those of the last look.
    BuyDialog.on(make('div'), { offer, personal }).bought.hear(() => {
      if (!offer.unlimitedQty || personal) theStoreSummary.del(String(this.category));
      if (!offer.unlimitedQty || personal) this.load();
    });
  }

  private showDeals(place: HTMLElement, nextSaleTime?: number): void {
    const section = make('section', 'personalSales');
    place.prepend(section);
    if (nextSaleTime) {
      const timer = make('b');
      const line = make('p', 'hint', `${string('labelNextSales')} `, timer);
      place.append(line);
      fyn_endsIn.on(timer, { endsIn: nextSaleTime }).done.hear(() => {
        theStoreSummary.del(String(SALES));
        this.load();
      });
    }
    this.readDeals(section, false);
  }

  /** Deals for this player alone. Others can be had at once, for a price. */
  private readDeals(section: HTMLElement, swap: boolean): void {
    fyn.api.getPersonalSales(
      swap,
      this.whileHere((reply: ActionReply) => {
        if (processNotification(reply)) return;
        const { items = {}, refreshPrice } = reply.Misc?.personalizedStoreItems ?? {};
        const choices = Object.values(items).map((offer) => choiceOf(readyToShow(offer, true), true));
        if (!choices.length) return;
        const grid = make('div');
        const other = make('button', 'button quiet');
        const [fee] = costsOf(refreshPrice ?? {});
        setContent(section, make('h2', '', string('labelJustForYou')), grid, other);
        Grid.on(grid, { choices, empty: '' }).open.hear((choice) => this.buy(choice));
        other.hidden = !fee;
        if (!fee) return;
        setContent(other, html`${string('buttonOtherDeals')} ${price(fee)}`);
        this.listen(
          'gc.drag.click',
          () =>
            confirm({ body: dict('bodyConfirmSwapDeals', price(fee)) }, () => this.readDeals(section, true)),
          other,
        );
      }),
      this.whileHere(onError('Store')),
    );
  }
}

function choiceOf(offer: StoreItem, personal: boolean): Offered {
  const [cost] = costsOf(offer);
  return {
    offer,
    personal,
    itemId: offer.itemId,
    itemDisplayName: offer.itemDisplayName,
    itemImgUrl: offer.itemImgUrl,
    isFriend: offer.isFriend,
    rarity: offer.rarity,
    cost,
    mark: markOf(offer),
    note: offer.soldOut ? string('labelSoldOut') : undefined,
    dimmed: offer.soldOut,
  };
}

function markOf({ sale, endSoon, isSuperSpecial }: StoreItem): string | undefined {
  if (endSoon) return string('labelEndSoon');
  if (isSuperSpecial) return string('labelSuperSpecial');
  return sale ? string('labelSale') : undefined;
}

export const showStore = (): void => void StoreView.on(mainArea());
