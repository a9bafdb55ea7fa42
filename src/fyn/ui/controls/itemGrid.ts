import { make, remove, setContent } from '../../../platform/dom.ts';
import { latest } from '../../../platform/latest.ts';
import { type Html, html } from '../../../platform/markup.ts';
import { Signal } from '../../../platform/signal.ts';
import { Widget } from '../../../platform/widget.ts';
import { HOLD_KEY, onClick, onHold } from '../../../widgets/taps.ts';
import type { ItemId, ItemRecord } from '../../api/records.ts';
import { showItemInfo, showItemNA } from '../../doors.ts';
import { theQuestItems } from '../../models/questItems.ts';
import type { Cost } from '../../models/store.ts';
import { picture } from '../../pictures.ts';
import { price } from '../money/price.ts';
import { onError } from '../screen/failures.ts';
import { numberWithCommas } from '../words/formats.ts';
import { emptyList } from './emptyList.ts';
import { itemImage } from './itemImage.ts';

/** Something that the player can choose: a stack in the barn, an offer of the store, or an item as such. */
export interface Choice {
  itemId: ItemId;
  /** Distinguishes it from others of the same item, such as a stack by its slot. */
  id?: ItemId | string;
  itemDisplayName: string;
  itemImgUrl: string;
  isFriend?: ItemRecord['isFriend'];
  rarity?: string;
  /** Number of available items. */
  count?: number;
  cost?: Cost;
  /** All possible prices, if the player decides later how to pay. */
  costs?: readonly Cost[];
  /** How much food it provides. */
  foodAmount?: number;
  isPremium?: boolean | 0 | 1;
  /** It can never be sold at the auction house. */
  notForAuction?: boolean;
  /** The reason why it cannot be chosen now. */
  unavailable?: string;
  /** The store does not have it now. A tap shows where else to get it. */
  missing?: boolean;
  /** A badge, such as "Sale". */
  mark?: string;
  /** The player's current choice, which has a heart. */
  favorite?: boolean;
  /** Its position among the items that the player has selected together. */
  taken?: number;
  /** A line below the name, such as where the item comes from. */
  note?: string;
  /** Does not match what the player is looking for. */
  dimmed?: boolean;
}

export interface ItemGridOptions<C extends Choice> {
  choices: readonly C[];
  /** Text of an empty grid. */
  empty: string;
  /** Minimum number of places. Places without an item stay empty. */
  places: number;
  /** Handles a long press. By default, it shows the item's info; null turns it off. */
  onHold: ((choice: C) => void) | null;
}

/** With more places than this, the dialog is wider if the window has space. */
const WIDE_DIALOG_FROM = 6;
/**
 * Number of cells drawn at once in the beginning. Otherwise, a dialog on a slow device would keep growing, and items
 * would move away from the finger.
 */
const INITIAL_CELLS = 24;
/**
 * Minimum number of cells that are added or removed in one frame later on; a whole row if that is more. Small steps let
 * a slow phone keep up with scrolling.
 */
const MIN_BATCH = 4;
/** Up to this number, cells stay drawn even if they are far from the visible area. */
const MAX_CELLS = 72;
/** Pixels. Cells are drawn up to this distance from the visible area. */
const DRAW_DISTANCE = 800;

interface Cell {
  /** A button, or just a box if the place is empty. */
  button: HTMLElement;
  /** The current content, as markup. */
  shown: string;
}

/** A grid of items. However many there are, only those near the visible area are drawn. */
export class fyn_store<C extends Choice = Choice> extends Widget<ItemGridOptions<C>> {
  static override defaults = {
    places: 0,
    onHold: ({ itemId }: Choice) => void showItemInfo(itemId),
  };
  readonly open = new Signal<C>();
  private readonly cells: Cell[] = [];
  /** Index of the first drawn cell. */
  private first = 0;
  /** Pixels from the top of the grid to each place up to the first drawn cell. */
  private readonly tops = [0];
  private gap = 0;
  /** Takes the space of the places before the first drawn cell. */
  private readonly start = make('div', 'start');
  private readonly end = make('div', 'end');
  /** The element that scrolls: the grid itself, or one around it. */
  private scroller: Element | null = null;
  private observer: IntersectionObserver | undefined;
  /** The items that the player's quests require. */
  private wanted: ReadonlySet<ItemId> = new Set();
  /** The items for which `wanted` was requested last. */
  private asked = '';
  private readonly latestRequest = latest();
  /** The item under the finger when the press began. */
  private pressed: Choice['id'];

  protected override create(): void {
    super.create();
    this.element.classList.add('itemGrid');
    this.whenPlaced(() => {
      this.scroller = scrollerOf(this.element);
      if (this.places > WIDE_DIALOG_FROM) this.element.closest('.modalContainer')?.classList.add('roomy');
      this.observer = new IntersectionObserver((entries) => entries.forEach(this.onView), {
        root: this.scroller,
        rootMargin: `${DRAW_DISTANCE}px`,
      });
      this.watch();
    });
    this.addCleanup(() => this.observer?.disconnect());
    this.listen('gc.drag.start', (_, { target }) => {
      this.pressed = target instanceof Element ? idOf(this.at(target)) : undefined;
    });
    // Waits for the click event that may follow the press. A click by the keyboard has no press before it.
    this.listen('gc.drag.end', () =>
      queueMicrotask(() => {
        this.pressed = undefined;
      }),
    );
    onClick(this.element, (target) => {
      const choice = this.under(target);
      if (choice?.missing) void showItemNA(choice.itemId);
      else if (choice && !choice.unavailable) this.open.publish(choice);
    });
    const { onHold: held } = this.options;
    if (held) {
      onHold(
        this.element,
        (target) => {
          const choice = this.under(target);
          if (choice) held(choice);
        },
        (target) => target.closest('.storeButton')?.querySelector('.itemImage'),
      );
    }
    this.listen(
      'fyn.quests',
      () => {
        this.asked = '';
        this.markWanted();
      },
      window,
    );
    this.clear(0);
    this.update(this.options.choices);
  }

  /** Shows other items, and scrolls to the first one. */
  show(choices: readonly C[]): void {
    this.clear(0);
    this.element.scrollTop = 0;
    this.update(choices);
  }

  /** Updates the items, and keeps the scroll position. */
  update(choices: readonly C[]): void {
    this.options.choices = choices;
    // Badges have a line of their own above the pictures.
    this.element.classList.toggle(
      'marked',
      choices.some(({ mark, notForAuction }) => mark || notForAuction),
    );
    if (this.first >= this.places) this.clear(0);
    this.element.querySelector('.emptyList')?.remove();
    if (!choices.length && this.options.empty) this.start.after(emptyList(this.options.empty, 'div'));
    this.drop(this.cells.splice(Math.max(this.places - this.first, 0)));
    this.refill();
    if (!this.cells.length) this.drawNext();
    this.watch();
    this.markWanted();
  }

  private refill(): void {
    for (const [i, cell] of this.cells.entries()) this.fill(cell, this.first + i);
  }

  private markWanted(): void {
    const itemIds = this.options.choices.map(({ itemId }) => itemId);
    const asked = String(itemIds);
    // Many updates of a list do not change which items it contains.
    if (asked === this.asked) return;
    this.asked = asked;
    const answered = this.latestRequest();
    theQuestItems.among(
      itemIds,
      this.whileAlive(
        answered((wanted) => {
          if (!wanted.size && !this.wanted.size) return;
          this.wanted = wanted;
          this.refill();
        }),
      ),
      this.whileAlive(answered(onError())),
    );
  }

  /**
   * Runs the callback once the grid has a size. Many grids are created before they are added to the page, and some are
   * hidden at first.
   */
  private whenPlaced(callback: () => void): void {
    const stop = this.listenSize(() => {
      stop();
      callback();
    });
  }

  private get places(): number {
    return Math.max(this.options.choices.length, this.options.places);
  }

  /**
   * Observing the ends again reports whether they are in view. When the player scrolls fast, the end may still be
   * visible after new cells were added.
   */
  private watch(): void {
    for (const edge of [this.start, this.end]) {
      this.observer?.unobserve(edge);
      this.observer?.observe(edge);
    }
  }

  private readonly onView = (entry: IntersectionObserverEntry): void => {
    if (!entry.isIntersecting) return;
    if (entry.target === this.end) this.drawNext();
    else if (this.first) this.drawPrevious(entry);
  };

  /** Draws the next cells, and removes those that are far above the visible area. */
  private drawNext(): void {
    const next = this.first + this.cells.length;
    if (next >= this.places) return;
    // Measures before any change, so that the page is laid out only once.
    const some = next ? this.batchSize : INITIAL_CELLS;
    if (this.cells.length + some > MAX_CELLS && this.offsetOf(some) < -DRAW_DISTANCE)
      this.dropFirstRows(some);
    this.cells.push(...this.draw(next, next + some, this.end));
    this.watch();
  }

  private dropFirstRows(some: number): void {
    const { cells, tops, first } = this;
    const next = this.rowAt(first + some);
    // Keeps fractions of a pixel, as even the smallest movement makes the browser repaint the cells.
    const above = (tops[first] ?? 0) - this.offsetOf(0);
    for (let place = first + 1; place <= next; place++) tops[place] = above + this.offsetOf(place - first);
    this.gap = Number.parseFloat(getComputedStyle(this.element).rowGap) || 0;
    this.drop(cells.splice(0, next - first));
    this.beginAt(next);
  }

  /** Number of cells in a row; 1 if there is only one row. */
  private get columns(): number {
    return Math.max(
      this.cells.findIndex((_, index) => this.offsetOf(index) > this.offsetOf(0)),
      1,
    );
  }

  private get batchSize(): number {
    return Math.max(MIN_BATCH, this.columns);
  }

  /** Returns the first place in the same row. */
  private rowAt(place: number): number {
    return place - (place % this.columns);
  }

  /** Returns how far a cell is below the top of the visible area. 0 if nothing scrolls, so that all cells stay. */
  private offsetOf(index: number): number {
    const { scroller, cells } = this;
    const top = cells[index]?.button.getBoundingClientRect().top;
    return scroller && top !== undefined ? top - scroller.getBoundingClientRect().top : 0;
  }

  /** Draws the previous rows. If the player has jumped further up, starts again from the rows that are now visible. */
  private drawPrevious({
    boundingClientRect: { top, bottom },
    rootBounds: view,
  }: IntersectionObserverEntry): void {
    if (view && bottom > view.bottom) {
      this.clear(this.rowAt(this.tops.findLastIndex((offset) => offset <= Math.max(view.top - top, 0))));
      return this.drawNext();
    }
    const { batchSize: some } = this;
    const isLastFar = this.offsetOf(MAX_CELLS - some) > (this.scroller?.clientHeight ?? 0) + DRAW_DISTANCE;
    const first = this.rowAt(Math.max(this.first - some, 0));
    this.cells.unshift(...this.draw(first, this.first, this.cells[0]?.button ?? this.end));
    this.beginAt(first);
    if (isLastFar) this.drop(this.cells.splice(MAX_CELLS));
    this.watch();
  }

  /** Removes all cells. The next ones start at the given place, whose position is already known. */
  private clear(first: number): void {
    this.cells.length = 0;
    setContent(this.element, this.start, this.end);
    this.beginAt(first);
  }

  private beginAt(first: number): void {
    this.first = first;
    this.tops.length = first + 1;
    const room = this.tops[first] ?? 0;
    this.start.hidden = !room;
    this.start.style.height = `${room - this.gap}px`;
  }

  private draw(from: number, to: number, next: Element): Cell[] {
    const cells = Array.from({ length: Math.min(to, this.places) - from }, (_, i) => {
      const cell = { button: make(this.options.choices[from + i] ? 'button' : 'div'), shown: '' };
      this.fill(cell, from + i);
      return cell;
    });
    next.before(...cells.map(({ button }) => button));
    return cells;
  }

  private drop(cells: Cell[]): void {
    for (const { button } of cells) {
      const next = button.nextElementSibling;
      // An ad belongs to the item before it.
      if (next?.matches('.adRow')) remove(next);
      remove(button);
    }
  }

  /** Updates a cell if its content has changed. The button itself stays, as a finger may be on it. */
  private fill(cell: Cell, index: number): void {
    const choice = this.options.choices[index];
    if (Boolean(choice) !== cell.button.matches('button')) {
      const old = cell.button;
      cell.button = make(choice ? 'button' : 'div');
      cell.shown = '';
      old.before(cell.button);
      remove(old);
    }
    const { button } = cell;
    const { itemId = 0, dimmed, isPremium, taken, favorite } = choice ?? {};
    const classes = [
      choice ? 'item storeButton' : 'item vacant',
      dimmed && 'fade',
      isPremium && 'premium',
      this.wanted.has(itemId) && 'rbq',
      (taken || favorite) && 'taken',
    ];
    button.className = classes.filter(Boolean).join(' ');
    button.dataset.index = String(index);
    button.dataset.itemid = String(itemId || '');
    button.ariaKeyShortcuts = choice && this.options.onHold ? HOLD_KEY : null;
    button.ariaDisabled = choice?.unavailable ? 'true' : null;
    const shown = choice ? content(choice) : html``;
    if (cell.shown === String(shown)) return;
    cell.shown = String(shown);
    setContent(button, shown);
  }

  private at(target: Element): C | undefined {
    const button = target.closest<HTMLElement>('.storeButton');
    return button ? this.options.choices[Number(button.dataset.index)] : undefined;
  }

  /**
   * Returns the item that the player has tapped. If the list has changed during the press, returns nothing, rather than
   * a wrong item.
   */
  private under(target: Element): C | undefined {
    const choice = this.at(target);
    return this.pressed === undefined || this.pressed === idOf(choice) ? choice : undefined;
  }
}

const idOf = (choice?: Choice): Choice['id'] => choice?.id ?? choice?.itemId;

function scrollerOf(element: Element): Element | null {
  if (/auto|scroll/.test(getComputedStyle(element).overflowY)) return element;
  return element.parentElement && scrollerOf(element.parentElement);
}

function content(choice: Choice): Html {
  const { mark, count, foodAmount, unavailable, note, cost, taken } = choice;
  const costs = choice.costs ?? (cost ? [cost] : []);
  return html`
    ${itemImage(choice)}
    ${mark && html`<span class="mark">${mark}</span>`}
    ${choice.notForAuction && picture('hammer_nonauctionable_50', 'nonAuctionable')}
    ${choice.favorite && html`<i class="fi-heart favLabel"></i>`}
    ${Boolean(taken) && html`<span class="selectLabel">${taken}</span>`}
    ${Boolean(foodAmount) && html`<span class="foodAmount">${picture('status_food')}${numberWithCommas(foodAmount, true)}</span>`}
    ${count !== undefined && html`<span class="count">×${count}</span>`}
    <span class="name">${choice.itemDisplayName}</span>
    ${unavailable && html`<span class="why">${unavailable}</span>`}
    ${!unavailable && costs.length > 0 && html`<span class="price">${costs.map(price)}</span>`}
    ${note && html`<span class="why">${note}</span>`}`;
}
