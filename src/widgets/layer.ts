import { gc_undraggable } from './draggable.ts';
import { Fullscreen } from './fullscreen.ts';
import { gc_resize, type ResizeOptions } from './resize.ts';

export interface FullscreenOptions extends ResizeOptions {
  /** Leaves gestures that nothing inside claims to the browser, so that the content can scroll. */
  scroll: boolean | 0 | 1;
  /** Where the layer begins, in pixels from the window's upper edge. */
  top?: number;
  $parent?: HTMLElement;
}

const layers: HTMLElement[] = [];

/** A layer that covers the whole window, above all that were there before. The keyboard stays in the topmost one. */
export class gc_fullscreen<O extends FullscreenOptions = FullscreenOptions> extends gc_resize<O> {
  static override defaults: FullscreenOptions = { ...gc_resize.defaults, scroll: false };

  protected override create(): void {
    super.create();
    const { element, options } = this;
    const before = document.activeElement;
    element.classList.add('iebox', 'gc_fullscreen');
    Object.assign(element.style, { top: `${options.top ?? 0}px`, zIndex: String(Fullscreen.zIndex++) });
    (options.$parent ?? document.body).append(element);
    if (!options.scroll) gc_undraggable.on(element);

    if (!layers.length) document.addEventListener('focusin', keepFocus);
    layers.push(element);
    element.tabIndex = -1;
    element.focus({ preventScroll: true });
    this.own(() => {
      layers.splice(layers.indexOf(element), 1);
      if (!layers.length) document.removeEventListener('focusin', keepFocus);
      if (before instanceof HTMLElement && element.contains(document.activeElement))
        before.focus({ preventScroll: true });
    });
    this.resize();
  }

  show(): HTMLElement {
    this.element.style.visibility = 'visible';
    return this.element;
  }

  hide(): HTMLElement {
    this.element.style.visibility = 'hidden';
    return this.element;
  }
}

function keepFocus(event: FocusEvent): void {
  const top = layers.findLast((layer) => layer.style.visibility !== 'hidden');
  if (top && event.target instanceof Node && !top.contains(event.target)) top.focus({ preventScroll: true });
}
