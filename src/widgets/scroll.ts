import { GC } from '../core/gc.ts';
import { make } from '../platform/dom.ts';
import { image } from '../platform/images.ts';
import { Drag, type Sample } from './drag.ts';
import { type Coast, coast } from './fling.ts';
import { bindTransitionEnd, removeTransition, transition, translate, unbindTransitionEnd } from './gcss.ts';
import { gc_resize, type ResizeOptions } from './resize.ts';

export interface ScrollPosition {
  x: number;
  y: number;
  /** The offsets at which the content's end shows: 0 or less. */
  maxX: number;
  maxY: number;
}

declare module '../platform/events.ts' {
  interface GcEvents {
    scroll: ScrollPosition;
    /** The page that a docked scroller shows, from 0 on. */
    page: number;
    pulldown: undefined;
  }
}

export interface ScrollOptions extends ResizeOptions {
  /** The content can be pulled down past its top, which asks for a refresh. */
  pulldown: boolean | 0 | 1;
  /** Stays where it is when the size changes; else goes back to the top. */
  preserve: boolean | 0 | 1;
  /** Keeps the content's end in view, as in a chat. */
  bottom: boolean | 0 | 1;
  /** Not read by the fling, whose deceleration is fixed. */
  decay: number;
  /** Snaps to whole pages. */
  dock?: 'horizontal' | 'vertical';
  /** Keeps outer scrollers still. */
  capture?: boolean | 0 | 1;
  scrollbar?: boolean | 0 | 1;
  scrollZ: number;
}

/** Seconds for each pixel. */
const PACE = 0.0005;
const SNAP = 0.1;
const FLICK = 20;
const SMALLEST_THUMB = 8;

/**
 * A viewport whose content, its first child, follows the finger and coasts on. One style transition does the coasting:
 * no script runs in between.
 */
export class gc_scroll<O extends ScrollOptions = ScrollOptions> extends gc_resize<O> {
  static override defaults: ScrollOptions = {
    ...gc_resize.defaults,
    pulldown: 0,
    preserve: 0,
    bottom: 0,
    decay: 0.9,
    scrollZ: 100_000,
  };

  protected _child: HTMLElement = make('div');
  protected _x = 0;
  protected _y = 0;
  private _width = 0;
  private _height = 0;
  private _cwidth = 0;
  private _cheight = 0;
  private _scrollX = 0;
  private _scrollY = 0;
  private _start = false;
  private _page = 0;
  private $pulldown: HTMLElement | undefined;
  private $scrollbar: HTMLElement | undefined;
  private readonly $thumb = make('div', 'thumb');

  protected override create(): void {
    super.create();
    const { element, options } = this;
    if (options.decay < 0 || options.decay >= 1) options.decay = 0.9;
    element.classList.add('gc_scroll');
    if (!['absolute', 'relative'].includes(getComputedStyle(element).position))
      element.style.position = 'relative';
    this.takeChild();
    bindTransitionEnd(this._child, () => removeTransition(this._child));
    this.own(() => unbindTransitionEnd(this._child));
    if (options.pulldown) this.$pulldown = this.pulldownRow();
    if (options.scrollbar) this.$scrollbar = this.scrollbar();

    Drag.start();
    this.own(() => Drag.stop());
    this.listen('gc.drag.start', (press, event) => {
      if (options.capture) event.stopPropagation();
      Object.assign(press, { handled: true, bubble: false });
      removeTransition(this._child);
      this._start = true;
      this._page = this.currentPage();
    });
    this.listen('gc.drag.move', ({ dx, dy }) => {
      if (!this._start) return;
      this.scroll(this._x + dx, this._y + dy);
      this.$scrollbar?.classList.remove('invisible');
    });
    this.listen('gc.drag.end', ({ mxy }) => this.release(mxy));
    this.listen('gc.drag.wheel', ({ dx, dy }, event) => {
      event.stopImmediatePropagation();
      this.scroll(this._x - dx, Math.min(this._y - dy, 0));
    });
    this.listenNative(element, 'scroll', () => this.takeNativeScroll());
    this.resize();
  }

  /** Measures viewport and content anew, and places the content. */
  override resize(preserve = Boolean(this.options.preserve), bottom = Boolean(this.options.bottom)): void {
    const { _x: x, _y: y } = this;
    this.takeChild();
    this.measure();
    if (preserve) this.scroll(x, y);
    else if (bottom) this.scrollBottom();
    else this.place(0, 0);
    if (this.options.dock) this.raise('page', this.currentPage());
  }

  /** Moves the content to an offset, within its bounds. */
  scroll(x: number, y: number, animate = false): void {
    const to = { x: this.withinX(x), y: this.withinY(y) };
    const way = Math.hypot(to.x - this._x, to.y - this._y);
    if (animate && way > 1) this.glide(to.x, to.y, way * PACE, 'linear');
    else this.place(to.x, to.y);
    if (this._cheight) translate(this.$thumb, 0, this.scrollPos(this._y));
    if (this.$pulldown) {
      this.$pulldown.classList.remove('invisible');
      this.$pulldown.style.opacity = this._y > 0 ? '1' : '0';
    }
    this.raise('scroll', { x: this._x, y: this._y, maxX: this._scrollX, maxY: this._scrollY });
  }

  scrollTop(): void {
    this.place(0, 0);
  }

  scrollBottom(): void {
    this.place(this._scrollX, this._scrollY);
  }

  position(): { left: number; top: number; maxX: number; maxY: number } {
    return { left: this._x, top: this._y, maxX: this._scrollX, maxY: this._scrollY };
  }

  pageX(): number {
    return Math.trunc(-this._x / this._width) || 0;
  }

  pageY(): number {
    return Math.trunc(-this._y / this._height) || 0;
  }

  /** Turns a number of pages forward, or back, and gives the page reached. */
  scrollPage(pages: number): number {
    const before = this.currentPage();
    if (this.options.dock === 'horizontal') this.scroll(-(before + pages) * this._width, this._y);
    else this.scroll(this._x, -(before + pages) * this._height);
    const reached = this.currentPage();
    if (reached !== before) this.raise('page', reached);
    return reached;
  }

  /** Where the scrollbar's thumb stands for an offset of the content. */
  scrollPos(y: number): number {
    return Math.max(Math.trunc((-this._height * y) / this._cheight), 0);
  }

  /** Lets go of the gesture under way. */
  cancel(): void {
    this.release([]);
  }

  private currentPage(): number {
    return this.options.dock === 'horizontal' ? this.pageX() : this.pageY();
  }

  private takeChild(): void {
    const { firstElementChild } = this.element;
    if (!(firstElementChild instanceof HTMLElement)) return;
    this._child = firstElementChild;
    Object.assign(this._child.style, { position: 'absolute', left: '0', top: '0' });
  }

  private measure(): void {
    const { element, _child, options, $scrollbar } = this;
    const { paddingLeft, paddingRight, paddingTop, paddingBottom } = getComputedStyle(element);
    if (options.bottom) _child.style.paddingTop = '';
    this._width = element.clientWidth - Number.parseFloat(paddingLeft) - Number.parseFloat(paddingRight);
    this._height = element.clientHeight - Number.parseFloat(paddingTop) - Number.parseFloat(paddingBottom);
    this._cwidth = _child.offsetWidth;
    this._cheight = _child.offsetHeight;
    if (options.bottom && this._height > this._cheight) {
      _child.style.paddingTop = `${this._height - this._cheight}px`;
      this._cheight = this._height;
    }
    this._scrollX = Math.min(this._width - this._cwidth, 0);
    this._scrollY = Math.min(this._height - this._cheight, 0);
    if (!$scrollbar) return;
    const fits = this._cheight <= this._height;
    const thumb = Math.max(this._height ** 2 / this._cheight, SMALLEST_THUMB);
    this.$thumb.style.height = fits ? '100%' : `${thumb}px`;
    if (fits) $scrollbar.classList.add('invisible');
  }

  private withinX(x: number): number {
    return Math.max(Math.min(x, 0), this._scrollX);
  }

  private withinY(y: number): number {
    const highest = this.$pulldown?.offsetHeight ?? 0;
    return Math.max(Math.min(y, highest), this._scrollY);
  }

  private place(x: number, y: number): void {
    this._x = x;
    this._y = y;
    translate(this._child, x, y);
  }

  private glide(x: number, y: number, seconds: number, timing: string): void {
    transition(this._child, 'transform', seconds, timing);
    this.place(x, y);
  }

  private release(moves: readonly Sample[]): void {
    if (!this._start) return;
    this._start = false;
    if (this.$pulldown && this._y > 0) {
      this.scroll(this._x, 0, true);
      this.raise('pulldown');
      return this.snap();
    }
    const fling = coast(moves);
    if (fling) this.fling(fling);
    else this.snap();
  }

  private fling({ dx, dy, time }: Coast): void {
    const { dock } = this.options;
    const way = {
      x: Math.max(Math.min(dx, this._width), -this._width),
      y: Math.max(Math.min(dy, this._height), -this._height),
    };
    const free = { x: this._x + way.x, y: this._y + way.y };
    const to = { x: this.withinX(free.x), y: Math.min(this.withinY(free.y), 0) };
    let duration = time;
    if (dock) {
      const axis = dock === 'horizontal' ? 'x' : 'y';
      const target = -this.flickTo(way[axis]) * this.viewport(axis);
      const from = axis === 'x' ? this._x : this._y;
      to[axis] = target;
      free[axis] = target;
      way[axis] = target - from;
      if (way[axis]) {
        duration = SNAP * 1000;
        this.raise('page', -target / this.viewport(axis) || 0);
      }
    }
    if (to.x === this._x && to.y === this._y) return this.rest();
    // What a bound cuts off the way, it cuts off the time.
    const share = (axis: 'x' | 'y'): number =>
      way[axis] ? 1 - Math.abs((free[axis] - to[axis]) / way[axis]) : 0;
    const seconds = (duration * Math.max(share('x'), share('y'))) / 1000;
    this.glide(to.x, to.y, seconds, 'ease-out');
    if (!this.$scrollbar) return;
    transition(this.$thumb, 'transform', seconds);
    translate(this.$thumb, 0, this.scrollPos(to.y));
    this.later(() => {
      this.rest();
      removeTransition(this.$thumb);
    }, seconds * 1000);
  }

  /** The page to which a flick leads: the next one, the one before, or the nearest. */
  private flickTo(way: number): number {
    const axis = this.options.dock === 'horizontal' ? 'x' : 'y';
    const content = axis === 'x' ? this._cwidth : this._cheight;
    const pages = Math.trunc(content / this.viewport(axis));
    if (way < -FLICK && this._page + 1 < pages) return this._page + 1;
    if (way > FLICK && this._page > 0) return this._page - 1;
    return this.nearestPage();
  }

  private nearestPage(): number {
    const [offset, size] =
      this.options.dock === 'horizontal' ? [this._x, this._width] : [this._y, this._height];
    return Math.floor((-offset + Math.floor(size / 2)) / size) || 0;
  }

  private viewport(axis: 'x' | 'y'): number {
    return axis === 'x' ? this._width : this._height;
  }

  private snap(): void {
    const { dock } = this.options;
    if (!dock) return this.rest();
    const page = this.nearestPage();
    if (page !== this._page) this.raise('page', page);
    const to = dock === 'horizontal' ? [-page * this._width, this._y] : [this._x, -page * this._height];
    this.glide(to[0] ?? 0, to[1] ?? 0, SNAP, 'ease-out');
    this.rest();
  }

  private rest(): void {
    if (GC.supportTouch || this._cheight <= this._height) this.$scrollbar?.classList.add('invisible');
  }

  /** The browser brings a focused element into view by scrolling itself: that becomes an offset like any other. */
  private takeNativeScroll(): void {
    const { element } = this;
    const { scrollLeft, scrollTop } = element;
    if (!scrollLeft && !scrollTop) return;
    element.scrollTo(0, 0);
    this.scroll(this._x - scrollLeft, this._y - scrollTop);
  }

  private pulldownRow(): HTMLElement {
    const loader = image('ajaxLoader')?.cloneNode();
    const row = make('div', 'pulldown flexBoxH vcenter invisible', ...(loader ? [loader] : []));
    this.element.append(row);
    return row;
  }

  private scrollbar(): HTMLElement {
    const track = make('div', 'scrollbar', this.$thumb);
    track.style.zIndex = String(this.options.scrollZ);
    if (GC.supportTouch) track.classList.add('invisible');
    this.element.append(track);
    return track;
  }
}
