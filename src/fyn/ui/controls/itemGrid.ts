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

/** Something that the player can take: a stack of the barn, an offer of the store, or an item as such. */
export interface Choice {
  itemId: ItemId;
  /** Tells it from others of the same item, such as a stack by its slot. */
  id?: ItemId | string;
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
  /** Why it cannot be taken now. */
  unavailable?: string;
  /** The store does not have it now: a tap says where else it may be had. */
  missing?: boolean;
  /** Such as "Sale". */
  mark?: string;
  /** It is what the player has now. */
  favorite?: boolean;
  /** Its place among those that the player takes together. */
  taken?: number;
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
  /** Tells about an item, unless a hold does something else there, or nothing. */
  onHold: ((choice: C) => void) | null;
}

/** More of them make their dialog wider, where the window has room. */
const FEW = 6;
/** They come at once: on a busy device, a dialog would else grow for seconds, and what the player wants move away. */
const FIRST = 24;
/** At least so many come or go in one frame later, else a row: a slow phone has to keep up with the finger. */
const FEWEST = 4;
/** So many stay drawn, and all that lie near the view. */
const MOST = 72;
/** In pixels: so far beyond the view they are drawn. */
const NEAR = 800;

interface Cell {
  /** An empty place is none, and only a box. */
  button: HTMLElement;
  /** What it shows, as markup. */
  shown: string;
}

/** Items in rows. However many there are, only those near the view are drawn. */
export class fyn_store<C extends Choice = Choice> extends Widget<ItemGridOptions<C>> {
  static override defaults = {
    places: 0,
    onHold: ({ itemId }: Choice) => void showItemInfo(itemId),
  };
  readonly open = new Signal<C>();
  private readonly cells: Cell[] = [];
  /** The place of the first cell. */
  private first = 0;
  /** How far each place up to that cell lies below the first of all. */
  private readonly tops = [0];
  private gap = 0;
  /** Takes the room of the places before the first cell. */
  private readonly start = make('div', 'start');
  private readonly end = make('div', 'end');
  /** What scrolls: the grid itself, or what lies around it. */
  private scroller: Element | null = null;
  private observer: IntersectionObserver | undefined;
  /** What the player's quests ask for. */
  private wanted: ReadonlySet<ItemId> = new Set();
  /** For which items that has been asked. */
  private asked = '';
  private readonly question = latest();
  /** What lay under the finger when it came down. */
  private pressed: Choice['id'];

  protected override create(): void {
    super.create();
    this.element.classList.add('itemGrid');
    this.whenPlaced(() => {
      this.scroller = scrollerOf(this.element);
      if (this.places > FEW) this.element.closest('.modalContainer')?.classList.add('roomy');
      this.observer = new IntersectionObserver((entries) => entries.forEach(this.onView), {
        root: this.scroller,
        rootMargin: `${NEAR}px`,
      });
      this.watch();
    });
    this.own(() => this.observer?.disconnect());
    this.listen('gc.drag.start', (_, { target }) => {
      this.pressed = target instanceof Element ? idOf(this.at(target)) : undefined;
    });
    // Once the tap that may come of the press has been heard: a key presses nothing before.
    this.listen('gc.drag.end', () =>
      queueMicrotask(() => {
        this.pressed = undefined;
      }),
    );
    onClick(this.element, (target) => {
      const choice = this.under(target);
      if (choice?.missing) void showItemNA(choice.itemId);
      else if (choice && !choice.unavailable) this.open.tell(choice);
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

  /** Shows other items, from the first one on. */
  show(choices: readonly C[]): void {
    this.clear(0);
    this.element.scrollTop = 0;
    this.update(choices);
  }

  /** Takes up what has changed, and leaves the player where they are. */
  update(choices: readonly C[]): void {
    this.options.choices = choices;
    // Marks have a line of their own above the pictures.
    this.element.classList.toggle(
      'marked',
      choices.some(({ mark, notForAuction }) => mark || notForAuction),
    );
    if (this.first >= this.places) this.clear(0);
    this.element.querySelector('.emptyList')?.remove();
    if (!choices.length && this.options.empty) this.start.after(emptyList(this.options.empty, 'div'));
    this.drop(this.cells.splice(Math.max(this.places - this.first, 0)));
    this.refill();
    if (!this.cells.length) this.more();
    this.watch();
    this.markWanted();
  }

  private refill(): void {
    for (const [i, cell] of this.cells.entries()) this.fill(cell, this.first + i);
  }

  private markWanted(): void {
    const itemIds = this.options.choices.map(({ itemId }) => itemId);
    const asked = String(itemIds);
    // Many changes of a list leave its items as they are.
    if (asked === this.asked) return;
    this.asked = asked;
    const answered = this.question();
    theQuestItems.among(
      itemIds,
      this.whileHere(
        answered((wanted) => {
          if (!wanted.size && !this.wanted.size) return;
          this.wanted = wanted;
          this.refill();
        }),
      ),
      this.whileHere(answered(onError())),
    );
  }

  /** Many grids are made before they come into the page, and some are hidden at first. */
  private whenPlaced(callback: () => void): void {
    const stop = this.listenSize(() => {
      stop();
      callback();
    });
  }

  private get places(): number {
    return Math.max(this.options.choices.length, this.options.places);
  }

  /** Tells anew what is in view: the end may still be there after a page, when the player scrolls fast. */
  private watch(): void {
    for (const edge of [this.start, this.end]) {
      this.observer?.unobserve(edge);
      this.observer?.observe(edge);
    }
  }

  private readonly onView = (entry: IntersectionObserverEntry): void => {
    if (!entry.isIntersecting) return;
    if (entry.target === this.end) this.more();
    else if (this.first) this.back(entry);
  };

  /** Draws the next cells. What lies far above the view by then is drawn no longer. */
  private more(): void {
    const next = this.first + this.cells.length;
    if (next >= this.places) return;
    // Measured before anything changes, the page is laid out only once.
    const some = next ? this.some : FIRST;
    if (this.cells.length + some > MOST && this.wayTo(some) < -NEAR) this.leaveFirst(some);
    this.cells.push(...this.draw(next, next + some, this.end));
    this.watch();
  }

  private leaveFirst(some: number): void {
    const { cells, tops, first } = this;
    const next = this.rowAt(first + some);
    // To the fraction of a pixel: whatever moves by that much is painted anew.
    const above = (tops[first] ?? 0) - this.wayTo(0);
    for (let place = first + 1; place <= next; place++) tops[place] = above + this.wayTo(place - first);
    this.gap = Number.parseFloat(getComputedStyle(this.element).rowGap) || 0;
    this.drop(cells.splice(0, next - first));
    this.beginAt(next);
  }

  /** How many places a row has; one where there is only one row. */
  private get columns(): number {
    return Math.max(
      this.cells.findIndex((_, index) => this.wayTo(index) > this.wayTo(0)),
      1,
    );
  }

  private get some(): number {
    return Math.max(FEWEST, this.columns);
  }

  /** The first place in the row of another. */
  private rowAt(place: number): number {
    return place - (place % this.columns);
  }

  /** How far a cell lies below the top of the view. Where nothing scrolls, none is far, and all of them stay. */
  private wayTo(index: number): number {
    const { scroller, cells } = this;
    const top = cells[index]?.button.getBoundingClientRect().top;
    return scroller && top !== undefined ? top - scroller.getBoundingClientRect().top : 0;
  }

  /** Draws the rows before, or those to which the player has jumped over all between. */
  private back({ boundingClientRect: { top, bottom }, rootBounds: view }: IntersectionObserverEntry): void {
    if (view && bottom > view.bottom) {
      this.clear(this.rowAt(this.tops.findLastIndex((way) => way <= Math.max(view.top - top, 0))));
      return this.more();
    }
    const { some } = this;
    const isLastFar = this.wayTo(MOST - some) > (this.scroller?.clientHeight ?? 0) + NEAR;
    const first = this.rowAt(Math.max(this.first - some, 0));
    this.cells.unshift(...this.draw(first, this.first, this.cells[0]?.button ?? this.end));
    this.beginAt(first);
    if (isLastFar) this.drop(this.cells.splice(MOST));
    this.watch();
  }

  /** Begins anew at a place, of which those before have been seen. */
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
      // An ad goes with what it stands behind.
      if (next?.matches('.adRow')) remove(next);
      remove(button);
    }
  }

  /** Draws a cell where it shows something else by now. It stays under the finger that may be on it. */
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

  /** What the player means. The list may have moved on under the finger: no item is better than a wrong one. */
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
