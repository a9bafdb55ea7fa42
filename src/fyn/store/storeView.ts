import { now } from '../../core/clock.ts';
import { string, type TextKey } from '../../core/strings.ts';
import { addContent, make, partOf, partsOf, setContent } from '../../platform/dom.ts';
import { html } from '../../platform/markup.ts';
import { gc_pulldown } from '../../widgets/pulldown.ts';
import type { Milliseconds, StoreCategory } from '../api/records.ts';
import { SALES, type Shelf, type StoreItem, theStoreSummary } from '../models/store.ts';
import { picture, setBackground } from '../pictures.ts';
import { fyn_endsIn } from '../ui/controls/countdown.ts';
import { fyn_store } from '../ui/controls/itemGrid.ts';
import { fyn_tabs } from '../ui/controls/tabs.ts';
import { showError } from '../ui/screen/failures.ts';
import { mainArea, Screen, waitPanel } from '../ui/screen/screen.ts';
import { BuyDialog } from './buyDialog.ts';
import { PersonalSales } from './personalSales.ts';
import { bySalesEnd, type Offered, offered } from './storeOffer.ts';
import './texts.ts';

const CATEGORIES: [id: StoreCategory, image: string, label: TextKey][] = [
  [SALES, 'sales_40', 'labelSales'],
  [1, 'crops_40', 'labelCrops'],
  [2, 'trees_40', 'labelTrees'],
  [3, 'livestock_40', 'labelLivestock'],
  [4, 'items_40', 'labelItems'],
  [13, 'customs_40', 'labelCustoms'],
];

const Grid = fyn_store<Offered>;

/** The grids of the open tab. */
interface Shown {
  offers: fyn_store<Offered>;
  /** Only on the sales tab. Shows one of the super specials. */
  special?: fyn_store<Offered>;
}

/** The store's offers, by category. */
class StoreView extends Screen {
  private category: StoreCategory | undefined;
  private shown: Shown | undefined;
  private offers: StoreItem[] = [];
  /** Random number from 0 to 1 that selects the super special for this visit. */
  private readonly specialSelector = Math.random();

  protected override create(): void {
    super.create();
    this.setTitle(string('labelStore'));
    // Prices in credits are shown in crop coins as long as the player has enough of them.
    this.listen('fyn.money', () => this.refresh(), window);
    this.open();
  }

  private open(): void {
    this.draw(
      html`<div class="store wide" id="store"><div class="storeTabs"></div><div class="awning"></div><div class="content"></div></div>`,
    );
    const { storeTabs, awning, content } = partsOf(this.element, 'storeTabs', 'awning', 'content');
    setBackground(awning, 'store_stripe');
    const tabs = CATEGORIES.map(([id, image, label]) => ({
      tabId: String(id),
      tabName: html`${picture(image)}<span>${string(label)}</span>`,
    }));
    const control = fyn_tabs.on(storeTabs, { tabs });
    control.open.addListener(({ index }) => {
      const category = CATEGORIES[index]?.[0] ?? SALES;
      // A tap on the open tab loads it again.
      if (category === this.category) return this.reload();
      this.category = category;
      this.load();
    });
    gc_pulldown.on(content).pulled.addListener(() => this.reload());
    control.select(0);
  }

  /**
   * Loads the offers again. While a request is pending, its response is recent enough. With a new request for every
   * tap, the player would never see one.
   */
  private reload(): void {
    if (this.shown) theStoreSummary.del(String(this.category));
    this.load();
  }

  private load(): void {
    const place = this.place();
    // Before anything was shown, this would only cause an unnecessary layout.
    if (this.shown) place.scrollTop = 0;
    this.shown = undefined;
    setContent(place, waitPanel());
    this.read();
  }

  private place(): HTMLElement {
    return partOf(this.element, 'content', HTMLElement);
  }

  /** Ignores a response for a tab that the player has left. */
  private read(): void {
    const { category } = this;
    if (!category) return;
    theStoreSummary.get(
      category,
      this.whileAlive((shelf) => {
        if (this.category === category) this.show(shelf);
      }),
      this.whileAlive((error) => {
        if (this.category === category) showError('Store', error, () => this.load());
      }),
    );
  }

  private show({ offers, nextSaleTime }: Shelf): void {
    const isSales = this.category === SALES;
    // Sales change and sell out, so they are not kept in the cache.
    if (isSales) theStoreSummary.del(String(SALES));
    this.offers = isSales ? offers.toSorted(bySalesEnd) : offers;
    this.shown ??= isSales ? this.drawSales() : this.drawOffers();
    this.refresh();
    if (isSales) this.countDown(nextSaleTime);
  }

  private drawOffers(): Shown {
    const grid = make('div', 'offers');
    setContent(this.place(), grid);
    return { offers: this.grid(grid) };
  }

  private drawSales(): Shown {
    const place = this.place();
    setContent(
      place,
      html`
        <section class="personal"></section>
        <section class="sales">
          <h2>${string('labelSales')}</h2>
          <div class="superSpecial"></div>
          <div class="offers"></div>
          <footer class="nextSale"></footer>
        </section>`,
    );
    const { personal, superSpecial, offers } = partsOf(place, 'personal', 'superSpecial', 'offers');
    const deals = PersonalSales.on(personal);
    deals.open.addListener((offer) => this.buy(offer, true, () => deals.read()));
    return { offers: this.grid(offers), special: this.grid(superSpecial) };
  }

  private countDown(nextSaleTime: Milliseconds = 0): void {
    const { nextSale } = partsOf(this.place(), 'nextSale');
    setContent(nextSale);
    if (nextSaleTime <= now()) return;
    const timer = make('b');
    addContent(nextSale, make('span', '', `${string('labelNextSales')} `, timer));
    fyn_endsIn.on(timer, { endsIn: nextSaleTime }).done.addListener(() => this.read());
  }

  private grid(element: HTMLElement): fyn_store<Offered> {
    const grid = Grid.on(element, {
      choices: [],
      empty: string('bodyEmptyList'),
    });
    grid.open.addListener((offer) =>
      // Offers with a limited stock are loaded again after a purchase.
      this.buy(offer, false, () => {
        if (offer.unlimitedQty) return;
        theStoreSummary.del(String(this.category));
        this.read();
      }),
    );
    return grid;
  }

  private buy(offer: StoreItem, personal: boolean, changed: () => void): void {
    BuyDialog.on(make('div'), { offer, personal }).changed.addListener(this.whileAlive(changed));
  }

  /** Redraws what has changed, and keeps the scroll position. */
  private refresh(): void {
    if (!this.shown) return;
    const { offers, special } = this.shown;
    const choices = this.offers.map(offered);
    offers.update(choices.filter(({ isSuperSpecial }) => !isSuperSpecial));
    if (!special) return;
    const specials = choices.filter(({ isSuperSpecial }) => isSuperSpecial);
    special.element.hidden = !specials.length;
    special.update(specials.slice(Math.floor(this.specialSelector * specials.length)).slice(0, 1));
  }
}

export const showStore = (): void => void StoreView.on(mainArea());
