import { GC } from '../core/gc.ts';
import { make } from '../platform/dom.ts';
import { Signal } from '../platform/signal.ts';
import { Drag, type Sample } from './drag.ts';
import { type Axis, type Coast, coast, flickTo, land, nearestPage, within } from './fling.ts';
import {
  bindTransitionEnd,
  innerSize,
  offset,
  removeTransition,
  transition,
  translate,
  unbindTransitionEnd,
} from './gcss.ts';
import { pulldownRow } from './pulldown.ts';
import { gc_resize, type ResizeOptions } from './resize.ts';
import { keyStep, reveal } from './scrollKeys.ts';

export interface ScrollPosition {
  x: number;
  y: number;
  /** The offsets at the end of the content: 0 or less. */
  maxX: number;
  maxY: number;
}

export interface ScrollOptions extends ResizeOptions {
  /** Enables pull to refresh. */
  pulldown: boolean | 0 | 1;
  /** Keeps the scroll position when the size changes. Otherwise, scrolls back to the top. */
  preserve: boolean | 0 | 1;
  /** Keeps the end of the content visible, as in a chat. */
  bottom: boolean | 0 | 1;
  /** Has no effect on flings, whose deceleration is fixed. */
  decay: number;
  /** Snaps to whole pages. */
  dock?: 'horizontal' | 'vertical';
  /** Keeps outer scrollers from moving. */
  capture?: boolean | 0 | 1;
  scrollbar?: boolean | 0 | 1;
  scrollZ: number;
  /** If off, outer scrollers handle the mouse wheel. */
  wheel: boolean | 0 | 1;
}

/** Seconds per pixel. */
const PACE = 0.0005;
const SNAP = 0.1;
const SMALLEST_THUMB = 8;

/**
 * A viewport whose content, its first child, follows the finger and moves on after a fling. A fling is one CSS
 * transition, so that no script runs during it. Padding belongs to the content, not to the viewport.
 */
export class gc_scroll<O extends ScrollOptions = ScrollOptions> extends gc_resize<O> {
  static override defaults: ScrollOptions = {
    ...gc_resize.defaults,
    pulldown: 0,
    preserve: 0,
    bottom: 0,
    decay: 0.9,
    scrollZ: 100_000,
    wheel: 1,
  };

  readonly scrolled = new Signal<ScrollPosition>();
  /** A scroller with `dock` shows another page, counted from 0. */
  readonly turned = new Signal<number>();
  /** The player has pulled the content down beyond its top. */
  readonly pulled = new Signal();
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
  /** A transition moves the content to its offset. */
  private gliding = false;
  private readonly tabStop = !this.element.hasAttribute('tabindex');
  /** Pixels by which the content can be pulled down. */
  private pull = 0;
  private $pulldown: HTMLElement | undefined;
  private $scrollbar: HTMLElement | undefined;
  private readonly $thumb = make('div', 'thumb');
  /** Right-to-left content begins at its right end. */
  private mirrored = false;
  /** Sizes also change when pictures load late, or when a tab becomes visible. */
  private readonly observer = new ResizeObserver(() => this.later(() => this.fit(), 0));

  protected override create(): void {
    super.create();
    const { element, options } = this;
    if (options.decay < 0 || options.decay >= 1) options.decay = 0.9;
    element.classList.add('gc_scroll');
    element.style.overflow = 'hidden';
    this.takeChild();
    this.addCleanup(() => {
      unbindTransitionEnd(this._child);
      this.observer.disconnect();
    });
    if (options.pulldown) {
      this.$pulldown = pulldownRow();
      element.append(this.$pulldown);
    }
    if (options.scrollbar) this.$scrollbar = this.scrollbar();
    this.followGestures();
    this.followKeyboard();
    this.resize();
  }

  /** Measures viewport and content again, and scrolls to the top, unless the position has to stay. */
  override resize(preserve = false, bottom = false): void {
    const { _x: x, _y: y, options } = this;
    this.takeChild();
    this.measure();
    if (preserve || options.preserve) this.scroll(x, y);
    else if (bottom || options.bottom) this.scrollBottom();
    else this.scrollTop();
    if (options.dock) this.turned.publish(this.currentPage());
  }

  /**
   * Also runs when a screen has rendered again and calls `on` for the same element. The content may be new, so it is
   * measured.
   */
  override setOptions(options: Partial<O>): void {
    super.setOptions(options);
    this.fit();
  }

  /** Measures again, and keeps the scroll position as far as the content allows. */
  protected fit(): void {
    const { options, _y, _scrollY } = this;
    const x = this.fromStart(this._x);
    const page = this.currentPage();
    this.takeChild();
    this.measure();
    if (options.dock && !this._start) this.place(...this.placeOf(page));
    else if (options.bottom && _y === _scrollY) this.scrollBottom();
    else this.place(this.fromStart(within(x, this._scrollX, 0)), within(_y, this._scrollY, this.pull));
  }

  /** Scrolls the content to an offset within its bounds. */
  scroll(x: number, y: number, animate = false): void {
    const toX = within(x, this._scrollX, 0);
    const toY = within(y, this._scrollY, this.pull);
    const distance = Math.hypot(toX - this._x, toY - this._y);
    if (animate && distance > 1) this.glide(toX, toY, distance * PACE, 'linear');
    else this.place(toX, toY);
    if (this.$scrollbar && this._cheight) translate(this.$thumb, 0, this.scrollPos(this._y));
    if (this.$pulldown) {
      this.$pulldown.classList.remove('invisible');
      this.$pulldown.style.opacity = this._y > 0 ? '1' : '0';
    }
    this.scrolled.publish({ x: this._x, y: this._y, maxX: this._scrollX, maxY: this._scrollY });
  }

  scrollTop(): void {
    this.place(this.fromStart(0), 0);
  }

  scrollBottom(): void {
    this.place(this.fromStart(this._scrollX), this._scrollY);
  }

  position(): { left: number; top: number; maxX: number; maxY: number } {
    return { left: this._x, top: this._y, maxX: this._scrollX, maxY: this._scrollY };
  }

  pageX(): number {
    return Math.trunc(-this.fromStart(this._x) / this._width) || 0;
  }

  pageY(): number {
    return Math.trunc(-this._y / this._height) || 0;
  }

  /** Turns a number of pages forward, or back if it is negative. Returns the new page. */
  scrollPage(pages: number): number {
    const before = this.currentPage();
    this.scroll(...this.placeOf(before + pages));
    const reached = this.currentPage();
    if (reached !== before) this.turned.publish(reached);
    return reached;
  }

  /** Returns the position of the scrollbar's thumb for an offset of the content. */
  scrollPos(y: number): number {
    return Math.max(Math.trunc((-this._height * y) / this._cheight), 0);
  }

  /** Ends the current gesture. */
  cancel(): void {
    this._decay([]);
  }

  private followGestures(): void {
    const { options } = this;
    Drag.start();
    this.addCleanup(() => Drag.stop());
    this.listen('gc.drag.start', (press, event) => {
      if (options.capture) event.stopPropagation();
      Object.assign(press, { handled: true, bubble: false });
      // The press has stopped a moving list, so it is not a tap.
      if (this.gliding) {
        press.stops = true;
        this.settle();
      }
      this._start = true;
      this._page = this.currentPage();
    });
    this.listen('gc.drag.move', ({ dx, dy }) => {
      if (!this._start) return;
      this.scroll(this._x + dx, this._y + dy);
      this.$scrollbar?.classList.remove('invisible');
    });
    this.listen('gc.drag.end', ({ mxy }) => this._decay(mxy));
    this.listen('gc.drag.wheel', ({ dx, dy }, event) => {
      if (!options.wheel) return;
      event.stopImmediatePropagation();
      this.scroll(this._x - dx, Math.min(this._y - dy, 0));
    });
  }

  private followKeyboard(): void {
    const { element, options } = this;
    this.listenNative(element, 'focusin', ({ target }) => {
      if (target instanceof Element && target.matches(':focus-visible')) this.bringIntoView(target);
    });
    this.listenNative(element, 'keydown', (event) => {
      const step = event.defaultPrevented ? undefined : keyStep(event, this._height);
      if (!step) return;
      const { _x, _y } = this;
      const onward = this.mirrored ? -step.x : step.x;
      if (options.dock) this.scrollPage(Math.sign(options.dock === 'horizontal' ? onward : step.y));
      else this.scroll(_x - step.x, Math.min(_y - step.y, 0));
      // At the end of the content, leave the key to outer scrollers.
      if (this._x !== _x || this._y !== _y) event.preventDefault();
    });
    this.listenNative(element, 'scroll', () => this.takeNativeScroll());
  }

  /** Scrolls a part of the content into view. */
  private bringIntoView(piece: Element): void {
    if (!this._child.contains(piece)) return;
    // Undo the browser's own scrolling, which cannot reach anything above.
    this.element.scrollTo(0, 0);
    const { left, top } = offset(piece, this._child);
    const { width, height } = piece.getBoundingClientRect();
    const x = reveal(this.axis('x'), left, width);
    const y = reveal(this.axis('y'), top, height);
    if (x === this._x && y === this._y) return;
    this._page = this.currentPage();
    this.scroll(x, y);
    this._snap();
  }

  /** The browser's text search scrolls the viewport itself. Converts this to an offset of the content. */
  private takeNativeScroll(): void {
    const { element } = this;
    const { scrollLeft, scrollTop } = element;
    if (!scrollLeft && !scrollTop) return;
    element.scrollTo(0, 0);
    this.scroll(this._x - scrollLeft, this._y - scrollTop);
  }

  private axis(name: 'x' | 'y'): Axis {
    return name === 'x'
      ? { offset: this._x, view: this._width, content: this._cwidth }
      : { offset: this._y, view: this._height, content: this._cheight };
  }

  /** Converts an offset to the distance from the beginning of the content, and back. */
  private fromStart(x: number): number {
    return this.mirrored ? this._scrollX - x : x;
  }

  /** Returns the axis of the pages, with the distance from the first page as its offset. */
  private pages(): Axis {
    if (this.options.dock !== 'horizontal') return this.axis('y');
    return { ...this.axis('x'), offset: this.fromStart(this._x) };
  }

  private currentPage(): number {
    return this.options.dock === 'horizontal' ? this.pageX() : this.pageY();
  }

  /** Returns the offsets of a page. */
  private placeOf(page: number): [x: number, y: number] {
    return this.options.dock === 'horizontal'
      ? [this.fromStart(0 - page * this._width), this._y]
      : [this._x, 0 - page * this._height];
  }

  /** Uses the new content if the screen has replaced it. */
  private takeChild(): void {
    const { firstElementChild: child } = this.element;
    if (!(child instanceof HTMLElement) || child === this._child) return;
    unbindTransitionEnd(this._child);
    this._child = bindTransitionEnd(child, () => this.settle());
    this.observer.disconnect();
    for (const observed of [this.element, child]) this.observer.observe(observed);
    this.gliding = false;
    Object.assign(child.style, { position: 'absolute', left: '0', top: '0' });
  }

  private measure(): void {
    const { element, _child, options, $scrollbar } = this;
    if (options.bottom) _child.style.paddingTop = '0';
    const { width, height } = innerSize(element);
    this._width = width;
    this._height = height;
    this._cwidth = _child.offsetWidth;
    this._cheight = _child.offsetHeight;
    this.pull = this.$pulldown?.offsetHeight ?? 0;
    if (options.bottom && this._height > this._cheight) {
      _child.style.paddingTop = `${this._height - this._cheight}px`;
      this._cheight = this._height;
    }
    this._scrollX = Math.min(this._width - this._cwidth, 0);
    this.mirrored = getComputedStyle(element).direction === 'rtl';
    this._scrollY = Math.min(this._height - this._cheight, 0);
    // Rows without controls can be scrolled with the keyboard.
    if (this.tabStop) element.tabIndex = this._scrollX || this._scrollY ? 0 : -1;
    if (!$scrollbar) return;
    const fits = this._cheight <= this._height;
    const thumb = Math.max(this._height ** 2 / this._cheight, SMALLEST_THUMB);
    this.$thumb.style.height = fits ? '100%' : `${thumb}px`;
    if (fits) $scrollbar.classList.add('invisible');
  }

  private place(x: number, y: number): void {
    if (this.gliding && (x !== this._x || y !== this._y)) this.settle();
    this._x = x;
    this._y = y;
    translate(this._child, x, y);
  }

  private glide(x: number, y: number, seconds: number, timing: string): void {
    if (x === this._x && y === this._y) return;
    transition(this._child, 'transform', seconds, timing);
    this.gliding = true;
    this._x = x;
    this._y = y;
    translate(this._child, x, y);
  }

  /** Ends a movement immediately, at its final position. */
  private settle(): void {
    this.gliding = false;
    removeTransition(this._child);
    if (this.$scrollbar) removeTransition(this.$thumb);
    this._endDecay();
  }

  private _decay(moves: readonly Sample[]): void {
    if (!this._start) return;
    this._start = false;
    if (this.$pulldown && this._y > 0) {
      this.scroll(this._x, 0, true);
      this.pulled.publish();
      return this._snap();
    }
    const found = coast(moves);
    if (found) this.fling(found);
    else this._snap();
  }

  private fling({ dx, dy, time }: Coast): void {
    const { dock } = this.options;
    const landing = { x: land(this.axis('x'), dx), y: land(this.axis('y'), dy) };
    let seconds = time / 1000;
    if (dock) {
      const name = dock === 'horizontal' ? 'x' : 'y';
      const distance = { x: this.mirrored ? -dx : dx, y: dy }[name];
      const page = flickTo(this.pages(), this._page, distance);
      const [toX, toY] = this.placeOf(page);
      const to = { x: toX, y: toY }[name];
      const { offset } = this.axis(name);
      landing[name] = { to, share: to === offset ? 0 : 1 };
      if (to !== offset) {
        seconds = SNAP;
        this.turned.publish(page);
      }
    }
    const { x, y } = landing;
    if (x.to === this._x && y.to === this._y) return this._endDecay();
    seconds *= Math.max(x.share, y.share);
    this.glide(x.to, y.to, seconds, 'ease-out');
    if (!this.$scrollbar) return;
    transition(this.$thumb, 'transform', seconds);
    translate(this.$thumb, 0, this.scrollPos(y.to));
  }

  private _snap(): void {
    if (this.options.dock) {
      const page = nearestPage(this.pages());
      if (page !== this._page) this.turned.publish(page);
      this.glide(...this.placeOf(page), SNAP, 'ease-out');
    }
    this._endDecay();
  }

  private _endDecay(): void {
    if (GC.supportTouch || this._cheight <= this._height) this.$scrollbar?.classList.add('invisible');
  }

  private scrollbar(): HTMLElement {
    const track = make('div', 'scrollbar', this.$thumb);
    track.style.zIndex = String(this.options.scrollZ);
    if (GC.supportTouch) track.classList.add('invisible');
    this.element.append(track);
    return track;
  }
}
