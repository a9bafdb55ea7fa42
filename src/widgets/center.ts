import { Widget } from '../platform/widget.ts';
import { innerSize } from './gcss.ts';
import { Window } from './window.ts';

/** How a centred element fills its parent. */
export const Center = {
  None: 0,
  /** As large as possible without being cut off. */
  Single: 1,
  /** Covers the whole parent. The rest is cut off. */
  Double: 2,
  /** Scaled down if it is too wide, otherwise unchanged. */
  DownHorizontal: 3,
} as const;

export interface CenterOptions {
  hide: boolean | 0 | 1;
  vertical: boolean | 0 | 1;
  horizontal: boolean | 0 | 1;
  fill: (typeof Center)[keyof typeof Center];
  onCentered?: () => void;
}

interface Size {
  width: number;
  height: number;
}

/** Keeps an element, usually a picture, centred in its parent when either of them changes its size. */
export class gc_center<O extends CenterOptions = CenterOptions> extends Widget<O> {
  static override defaults: CenterOptions = {
    hide: true,
    vertical: true,
    horizontal: false,
    fill: Center.None,
  };
  /** The element's own size, before it is scaled. */
  private natural: Size | undefined;
  private readonly observer = new ResizeObserver(() => this.resize());

  protected override create(): void {
    super.create();
    const { element } = this;
    if (this.options.hide) element.style.visibility = 'hidden';
    if (!['absolute', 'relative'].includes(getComputedStyle(element).position))
      element.style.position = 'relative';
    Window.register(element);
    this.addCleanup(() => Window.unregister(element));
    this.listen('resized', () => this.reload());
    if (element instanceof HTMLImageElement) this.listenNative(element, 'load', () => this.reload());
    this.addCleanup(() => this.observer.disconnect());
    this.reload();
    // Some elements are added to the page right after this widget has been created.
    if (!element.parentElement) this.later(() => this.reload(), 0);
  }

  /** Measures the element's own size again. */
  reload(): void {
    const { element, observer } = this;
    if (this.options.fill) Object.assign(element.style, { width: 'auto', height: 'auto', maxWidth: 'none' });
    this.natural = undefined;
    observer.disconnect();
    observer.observe(element);
    if (element.parentElement) observer.observe(element.parentElement);
    this.resize();
  }

  resize(): HTMLElement {
    const { element, options } = this;
    const room = roomAround(element);
    const size = this.natural ?? outerSize(element);
    if (!room.width || !room.height || !size.width || !size.height) return element;
    if (options.fill) {
      this.natural = size;
      // From now on, this widget sets the size itself.
      this.observer.unobserve(element);
    }
    const filled = fill(options.fill, size, room);
    if (filled) Object.assign(element.style, { width: `${filled.width}px`, height: `${filled.height}px` });
    return this.center();
  }

  /** With `resize`, measures the sizes first. */
  center(resize = false): HTMLElement {
    if (resize) return this.resize();
    const { element, options } = this;
    const room = roomAround(element);
    const size = outerSize(element);
    if (options.vertical) element.style.top = `${Math.floor((room.height - size.height) / 2)}px`;
    if (options.horizontal)
      element.style[startOf(element)] = `${Math.floor((room.width - size.width) / 2)}px`;
    if (options.hide) element.style.visibility = 'inherit';
    options.onCentered?.();
    return element;
  }
}

/** Returns the size with which an element fills its parent, or undefined if it keeps its own size. */
export function fill(mode: CenterOptions['fill'], size: Size, room: Size): Size | undefined {
  const asWide = { width: room.width, height: Math.trunc((size.height * room.width) / size.width) };
  const asHigh = { width: Math.trunc((size.width * room.height) / size.height), height: room.height };
  const tooHigh = asWide.height > room.height;
  if (mode === Center.None) return undefined;
  if (mode === Center.DownHorizontal) return size.width > room.width ? asWide : undefined;
  return tooHigh === (mode === Center.Double) ? asWide : asHigh;
}

/** The side from which the position of an element is measured. */
const startOf = ({ parentElement }: HTMLElement): 'left' | 'right' =>
  parentElement && getComputedStyle(parentElement).direction === 'rtl' ? 'right' : 'left';

const roomAround = ({ parentElement }: HTMLElement): Size =>
  parentElement ? innerSize(parentElement) : { width: 0, height: 0 };

function outerSize(element: HTMLElement): Size {
  const { marginLeft, marginRight, marginTop, marginBottom } = getComputedStyle(element);
  const pixels = (a: string, b: string): number => (Number.parseFloat(a) || 0) + (Number.parseFloat(b) || 0);
  return {
    width: element.offsetWidth + pixels(marginLeft, marginRight),
    height: element.offsetHeight + pixels(marginTop, marginBottom),
  };
}
