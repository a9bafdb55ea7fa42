import { Core } from '../core/core.ts';
import { empty, make, remove } from '../platform/dom.ts';
import { imageAt } from '../platform/images.ts';
import { Signal } from '../platform/signal.ts';
import { offset } from './gcss.ts';
import { gc_scroll, type ScrollOptions, type ScrollPosition } from './scroll.ts';
import { Wait } from './wait.ts';

/** Where a list gets its elements, and how it draws them. */
export interface ListSource<T, D> {
  /**
   * Answers with at most `count` elements from `index` on; with fewer, the list is complete. A page that could not be
   * had is asked for again when the player comes to the end, or taps there.
   */
  getter(index: number, count: number, callback: (page: T[]) => void, failed: () => void): void;
  /** Gets a page ready. What it hands over, every `render` of the page receives. */
  prerender(page: T[], callback: (data: D) => void): void;
  /** Fills the row of one element. `parity` is 0 and 1 in turn. */
  render?(row: HTMLElement, element: T, data: D, parity: number): void;
  /** Comes after every page, with all elements so far. */
  postrender(loaded: T[]): void;
}

export interface ScrollexOptions<T = unknown, D = unknown> extends ScrollOptions, ListSource<T, D> {
  /** Elements that count as loaded; they are not drawn. */
  list: T[];
  offset: number;
  /** Elements of a page. */
  size: number;
  /** Fills the row that stands at the end while there may be more. */
  more?: (row: HTMLElement) => void;
  ajax?: string | HTMLImageElement;
  strings: (key: string) => string;
}

const NEAR = 10;
/** So many rows take longer to draw beforehand than the first coast is worth. */
const LONG = 1000;

type ListDefaults = Omit<ScrollexOptions<never, never>, 'getter'>;

/**
 * A scroller that fetches and draws a list page by page, as the player comes to its end. `gc_scrollex<Item, Data>` is
 * the class for one kind of element: its callbacks are checked.
 */
export class gc_scrollex<T, D, O extends ScrollexOptions<T, D> = ScrollexOptions<T, D>> extends gc_scroll<O> {
  static override defaults: ListDefaults = {
    ...gc_scroll.defaults,
    capture: 1,
    list: [],
    offset: 0,
    size: 25,
    strings: (key) => key,
    // Who needs data for drawing gives a `prerender` that has them.
    prerender: (_page, callback) => callback(undefined as never),
    postrender: () => {},
  };
  /** The source was asked for a page. */
  readonly asked = new Signal();
  /** The page was drawn, or could not be had. */
  readonly drawn = new Signal();
  protected mList: T[] = [];
  protected mOffset = 0;
  private $more: HTMLElement | undefined;
  /** The request under way. A reply to any other is out of date. */
  private request: object | undefined;
  /** Who waits for the view to be full. */
  private waiting: (() => void)[] = [];
  private fitting = false;

  protected override create(): void {
    if (!this.element.firstElementChild) this.element.append(make('div', 'scroller'));
    super.create();
    this.mList = [...this.options.list];
    this.mOffset = this.options.offset;
    this.more();
    this.own(() => {
      this.request = undefined;
    });
    this.scrolled.hear((position) => this.onScroll(position));
    // The keyboard comes to the last row without any scrolling.
    this.listenNative(this.element, 'focusin', ({ target }) => {
      if (target instanceof Node && this.$more?.previousElementSibling?.contains(target)) this.next();
    });
  }

  /** Asks for the next page. Calls back when the view is full, or the list complete. */
  next(callback?: () => void): void {
    if (!this.$more || this.request) return;
    const request = {};
    this.request = request;
    if (callback) this.waiting.push(callback);
    this.asked.tell();
    const { size } = this.options;
    const failed = (): void => {
      if (this.request !== request) return;
      this.request = undefined;
      this.waiting = [];
      this.drawn.tell();
    };
    const answered = (page: T[]): void => {
      if (this.request !== request) return;
      attempt(() => this.append(page, () => this.onDrawn(page.length >= size)), failed);
    };
    attempt(() => this.options.getter(this.mOffset + this.mList.length, size, answered, failed), failed);
  }

  /** Forgets all elements and begins anew; `next` may follow at once. */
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

  /** Draws a page that was asked for. */
  append(page: T[], callback: () => void): void {
    const { request } = this;
    this.options.prerender(page, (data) => {
      if (!request || this.request !== request) return;
      page.forEach((element, i) => {
        this.mList.push(element);
        // One that cannot be drawn leaves its row empty, and the others in their places.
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

  /** Brings a row to the top of the view, fetching it where need be. */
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

  /** A list that was made out of sight looks whether there is room for more once it is seen. */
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
    this.drawn.tell();
    // Whether the view has room for another page is seen below.
    this.fitting = true;
    this.resize(true);
    this.fitting = false;
    this.options.postrender(this.mList);
    const { $more } = this;
    if (!$more) return this.full();
    // By then the list may have been emptied, or another page have been asked for, which looks again.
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

  /** Whether a good part of the last row is in view: then there is room for another page. */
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
