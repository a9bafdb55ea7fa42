import { make, remove, setContent } from '../../platform/dom.ts';
import { type Html, html } from '../../platform/markup.ts';
import { Signal } from '../../platform/signal.ts';
import { Widget } from '../../platform/widget.ts';
import type { ItemId, ItemRecord } from '../api/records.ts';
import { showItemInfo } from '../doors.ts';
import type { Cost } from '../models/store.ts';
import { numberWithCommas } from './formats.ts';
import { itemImage } from './itemImage.ts';
import { picture } from './pictures.ts';
import { price } from './price.ts';
import { untilShown } from './untilShown.ts';

/** Something that the player can take: a stack of the barn, an offer of the store, or an item as such. */
export interface Choice {
  itemId: ItemId;
  itemDisplayName: string;
  itemImgUrl: string;
  isFriend?: ItemRecord['isFriend'];
  rarity?: string;
  /** How many there are. */
  count?: number;
  cost?: Cost;
  /** What it costs where the player decides later how to pay. */
  costs?: readonly Cost[];
  /** How much of a meal it is. */
  foodAmount?: number;
  isPremium?: boolean | 0 | 1;
  /** It can never be sold at the auction house. */
  notForAuction?: boolean;
  /** A quest of the player asks for it. */
  wanted?: boolean;
  /** Why it cannot be taken now. */
  unavailable?: string;
  /** Such as "Sale". */
  mark?: string;
  /** A line under its name, such as where it comes from. */
  note?: string;
  /** It is not what the player looks for. */
  dimmed?: boolean;
}

export interface ItemGridOptions<C extends Choice> {
  choices: readonly C[];
  /** What a grid without anything says. */
  empty: string;
  /** The least number of places. Those without an item stay empty. */
  places: number;
  /** What scrolls, where the grid itself does not. */
  scroller?: HTMLElement;
  /** Tells about an item, unless a hold does something else there. */
  onHold: (choice: C) => void;
}

/** So many fill the largest window twice. */
const PAGE = 60;

/** Items in rows. However many there are, only those near the view are drawn. */
export class fyn_store<C extends Choice = Choice> extends Widget<ItemGridOptions<C>> {
  static override defaults = {
    places: 0,
    onHold: ({ itemId }: Choice) => untilShown(() => void showItemInfo(itemId)),
  };
  readonly open = new Signal<C>();
  private readonly end = make('div', 'end');
  /** What each cell shows. */
  private readonly drawn: string[] = [];
  private readonly observer = new IntersectionObserver(
    (entries) => entries.some(({ isIntersecting }) => isIntersecting) && this.more(),
    { root: this.options.scroller ?? this.element, rootMargin: '400px' },
  );

  protected override create(): void {
    super.create();
    this.element.classList.add('itemGrid');
    this.own(() => this.observer.disconnect());
    this.listen('gc.drag.click', (_, { target }) => {
      const choice = this.under(target);
      if (choice && !choice.unavailable) this.open.tell(choice);
    });
    this.listen('gc.drag.hold', (press, { target }) => {
      const choice = this.under(target);
      if (!choice) return;
      press.handled = true;
      this.options.onHold(choice);
    });
    this.show(this.options.choices);
  }

  /** Shows other items, from the first one on. */
  show(choices: readonly C[]): void {
    this.drawn.length = 0;
    setContent(this.element, this.end);
    this.element.scrollTop = 0;
    this.update(choices);
  }

  /** Takes up what has changed, and leaves the player where they are. */
  update(choices: readonly C[]): void {
    this.options.choices = choices;
    this.element.querySelector('.emptyList')?.remove();
    if (!this.places) this.end.before(make('p', 'emptyList', this.options.empty));
    const cells = [...this.element.querySelectorAll<HTMLButtonElement>('.item')];
    for (const cell of cells.slice(this.places)) remove(cell);
    this.drawn.length = Math.min(this.drawn.length, this.places);
    for (const [i, cell] of cells.slice(0, this.places).entries()) this.fill(cell, i);
    this.watchEnd();
  }

  /** Tells anew whether the end is in view: it may still be there after a page, when the player scrolls fast. */
  private watchEnd(): void {
    this.observer.unobserve(this.end);
    this.observer.observe(this.end);
  }

  private get places(): number {
    return Math.max(this.options.choices.length, this.options.places);
  }

  private more(): void {
    const next = Math.min(this.drawn.length + PAGE, this.places);
    for (let i = this.drawn.length; i < next; i++) {
      const cell = make('button', 'item');
      cell.dataset.index = String(i);
      this.fill(cell, i);
      this.end.before(cell);
    }
    if (next < this.places) this.watchEnd();
  }

  /** Draws a cell where it shows something else by now. It stays under the finger that may be on it. */
  private fill(cell: HTMLButtonElement, index: number): void {
    const choice = this.options.choices[index];
    const { dimmed, isPremium, wanted } = choice ?? {};
    cell.className = `item ${choice ? 'storeButton' : 'vacant'}`;
    cell.classList.toggle('fade', Boolean(dimmed));
    cell.classList.toggle('premium', Boolean(isPremium));
    cell.classList.toggle('rbq', Boolean(wanted));
    cell.dataset.itemid = String(choice?.itemId ?? '');
    // The keyboard goes past empty places, and nobody is told of them one by one.
    cell.disabled = !choice;
    cell.ariaHidden = choice ? null : 'true';
    cell.ariaDisabled = choice?.unavailable ? 'true' : null;
    const shown = choice ? content(choice) : html``;
    if (this.drawn[index] === String(shown)) return;
    this.drawn[index] = String(shown);
    setContent(cell, shown);
  }

  private under(target: EventTarget | null): C | undefined {
    const button = target instanceof Element && target.closest<HTMLElement>('.storeButton');
    return button ? this.options.choices[Number(button.dataset.index)] : undefined;
  }
}

function content(choice: Choice): Html {
  const { mark, count, foodAmount, unavailable, note, cost } = choice;
  const costs = choice.costs ?? (cost ? [cost] : []);
  return html`
    ${itemImage(choice)}
    ${mark && html`<span class="mark">${mark}</span>`}
    ${choice.notForAuction && picture('hammer_nonauctionable_50', 'nonAuctionable')}
    ${Boolean(foodAmount) && html`<span class="foodAmount">${picture('status_food')}${numberWithCommas(foodAmount, true)}</span>`}
    ${count !== undefined && html`<span class="count">×${count}</span>`}
    <span class="name">${choice.itemDisplayName}</span>
    ${unavailable && html`<span class="why">${unavailable}</span>`}
    ${!unavailable && costs.length > 0 && html`<span class="price">${costs.map(price)}</span>`}
    ${note && html`<span class="why">${note}</span>`}`;
}
