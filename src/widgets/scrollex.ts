import { Core } from '../core/core.ts';
import { empty, make, remove } from '../platform/dom.ts';
import { imageAt } from '../platform/images.ts';
import { Signal } from '../platform/signal.ts';
import { offset } from './gcss.ts';
import { gc_scroll, type ScrollOptions, type ScrollPosition } from './scroll.ts';
import { Wait } from './wait.ts';

/** Loads the elements of a list, and renders them. */
export interface ListSource<T, D> {
  /**
   * Calls back with at most `count` elements from `index` on. If there are fewer, the list is complete. A failed page
   * is requested again when the player scrolls to the end, or taps there.
   */
  getter(index: number, count: number, callback: (page: T[]) => void, failed: () => void): void;
  /** Prepares a page. Every `render` of the page receives the data that this passes to the callback. */
  prerender(page: T[], callback: (data: D) => void): void;
  /** Fills the row of one element. `parity` alternates between 0 and 1. */
  render?(row: HTMLElement, element: T, data: D, parity: number): void;
  /** Runs after every page, with all elements loaded so far. */
  postrender(loaded: T[]): void;
}

export interface ScrollexOptions<T = unknown, D = unknown> extends ScrollOptions, ListSource<T, D> {
  /** Elements that count as loaded, but are not rendered. */
  list: T[];
  offset: number;
  /** Number of elements per page. */
  size: number;
  /** Fills the row at the end of the list, which is visible while there may be more elements. */
  more?: (row: HTMLElement) => void;
  ajax?: string | HTMLImageElement;
  strings: (key: string) => string;
}

const NEAR = 10;
/** With more rows than this, rendering them in advance takes too long. */
const LONG = 1000;

type ListDefaults = Omit<ScrollexOptions<never, never>, 'getter'>;

/**
 * A scroller that loads and renders a list page by page, as the player comes to its end. `gc_scrollex<Item, Data>` is
 * the class for one type of element, so that its callbacks are type-checked.
 */
export class gc_scrollex<T, D, O extends ScrollexOptions<T, D> = ScrollexOptions<T, D>> extends gc_scroll<O> {
  static override defaults: ListDefaults = {
    ...gc_scroll.defaults,
    capture: 1,
    list: [],
    offset: 0,
    size: 25,
    strings: (key) => key,
    // A list that needs data for rendering has its own `prerender`.
    prerender: (_page, callback) => callback(undefined as never),
    postrender: () => {},
  };
  /** A page has been requested. */
  readonly asked = new Signal();
  /** The page has been rendered, or has failed to load. */
  readonly drawn = new Signal();
  protected mList: T[] = [];
  protected mOffset = 0;
  private $more: HTMLElement | undefined;
  /** The pending request. Responses to all others are outdated. */
  private request: object | undefined;
  /** Callbacks that wait for the viewport to be full. */
  private waiting: (() => void)[] = [];
  private fitting = false;

  protected override create(): void {
    if (!this.element.firstElementChild) this.element.append(make('div', 'scroller'));
    super.create();
    this.mList = [...this.options.list];
    this.mOffset = this.options.offset;
    this.more();
    this.addCleanup(() => {
      this.request = undefined;
    });
    this.scrolled.addListener((position) => this.onScroll(position));
    // The keyboard focus can reach the last row without scrolling.
    this.listenNative(this.element, 'focusin', ({ target }) => {
      if (target instanceof Node && this.$more?.previousElementSibling?.contains(target)) this.next();
    });
  }

  /** Requests the next page. Calls back when the viewport is full or the list is complete. */
  next(callback?: () => void): void {
    if (!this.$more || this.request) return;
    const request = {};
    this.request = request;
    if (callback) this.waiting.push(callback);
    this.asked.publish();
    const { size } = this.options;
    const failed = (): void => {
      if (this.request !== request) return;
      this.request = undefined;
      this.waiting = [];
      this.drawn.publish();
    };
    const loaded = (page: T[]): void => {
      if (this.request !== request) return;
      attempt(() => this.append(page, () => this.onDrawn(page.length >= size)), failed);
    };
    attempt(() => this.options.getter(this.mOffset + this.mList.length, size, loaded, failed), failed);
  }

  /** Removes all elements and ignores the pending request, so that `next` can load the first page again. */
  clear(): this {
    this.request = undefined;
    this.waiting = [];
    empty(this._child);
    this.$more = undefined;
    this.mList = [];
    this.mOffset = 0;
    this.more();
    return this;
  }

  /** Renders a page of the pending request. */
  append(page: T[], callback: () => void): void {
    const { request } = this;
    this.options.prerender(page, (data) => {
      if (!request || this.request !== request) return;
      page.forEach((element, i) => {
        this.mList.push(element);
        // If an element cannot be rendered, its row stays empty and the others keep their places.
        attempt(() => this.options.render?.(this.row(), element, data, i % 2));
      });
      this._child.classList.toggle('long', this.mList.length > LONG);
      callback();
    });
  }

  more(): HTMLElement {
    if (this.$more) return this.element;
    this.$more = make('div', 'more');
    this._child.append(this.$more);
    this.listen('gc.drag.click', () => this.next(), this.$more);
    if (this.options.more) this.options.more(this.$more);
    else this.$more.append(this.loadingImage(), make('span', '', this.options.strings('more')));
    return this.element;
  }

  row(): HTMLElement {
    const row = make('div', 'row');
    this._child.append(row);
    return row;
  }

  /** Scrolls a row to the top of the viewport, and loads it if necessary. */
  scrollTo(index: number, stop = false): void {
    if (index < this.mList.length) {
      const row = this._child.children[index];
      if (row instanceof HTMLElement) this.scroll(0, -row.offsetTop);
      return;
    }
    if (index < this.mList.length + this.options.size && !stop)
      return this.next(() => this.scrollTo(index, true));
    this.clear().mOffset = Math.max(index - 3, 0);
    this.next();
  }

  onScroll({ y, maxY }: ScrollPosition): void {
    if (this.$more && !this.fitting && y - NEAR <= maxY) this.next();
  }

  /** A list that was created while hidden checks for room for another page once it is visible. */
  protected override fit(): void {
    super.fit();
    if (this.$more && this.mList.length && !this.request && this.showsMore(this.$more)) this.next();
  }

  private onDrawn(mayHaveMore: boolean): void {
    if (this.$more && mayHaveMore) this._child.append(this.$more);
    else if (this.$more) {
      remove(this.$more);
      this.$more = undefined;
    }
    this.request = undefined;
    this.drawn.publish();
    // Whether there is room for another page is checked below.
    this.fitting = true;
    this.resize(true);
    this.fitting = false;
    this.options.postrender(this.mList);
    const { $more } = this;
    if (!$more) return this.full();
    // In the meantime, the list may have been cleared, or another page requested, after which this runs again.
    this.later(() => {
      if (this.$more !== $more || this.request) return;
      if (this.showsMore($more)) this.next();
      else this.full();
    }, 1);
  }

  private full(): void {
    const { waiting } = this;
    this.waiting = [];
    for (const callback of waiting) callback();
  }

  /** Whether at least a third of the last row is visible, so that there is room for another page. */
  private showsMore(row: HTMLElement): boolean {
    const { top } = offset(row, this.element);
    return top >= 0 && top + row.offsetHeight / 3 < this.element.clientHeight;
  }

  private loadingImage(): Node {
    const { ajax = Core._normalize(Wait.Icon) } = this.options;
    return typeof ajax === 'string' ? imageAt(ajax) : ajax.cloneNode();
  }
}

function attempt(work: () => void, failed?: () => void): void {
  try {
    work();
  } catch (error) {
    reportError(error);
    failed?.();
  }
}
