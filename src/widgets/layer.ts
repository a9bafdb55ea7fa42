import { gc_undraggable } from './draggable.ts';
import { Fullscreen } from './fullscreen.ts';
import { layOver } from './onTop.ts';
import { gc_resize, type ResizeOptions } from './resize.ts';

export interface FullscreenOptions extends ResizeOptions {
  /** Leaves gestures that nothing inside claims to the browser, so that the content can scroll. */
  scroll: boolean | 0 | 1;
  /** Where the layer begins, in pixels from the window's upper edge. */
  top?: number;
  $parent?: HTMLElement;
  /** What Escape and the phone's Back do. Without it, the player cannot close the layer. */
  dismiss?: () => void;
}

let names = 0;

/** A layer that covers the whole window, above all that were there before. The keyboard stays in the topmost one. */
export class gc_fullscreen<O extends FullscreenOptions = FullscreenOptions> extends gc_resize<O> {
  static override defaults: FullscreenOptions = { ...gc_resize.defaults, scroll: false };

  protected override create(): void {
    super.create();
    const { element, options } = this;
    element.classList.add('iebox', 'gc_fullscreen');
    Object.assign(element.style, { top: `${options.top ?? 0}px`, zIndex: String(Fullscreen.zIndex++) });
    (options.$parent ?? document.body).append(element);
    if (!options.scroll) gc_undraggable.on(element);
    // Once the derived widget has built what it lays out.
    queueMicrotask(this.whileHere(() => this.resize()));
    this.show();
    // Taps go through some layers to the game below, which stays in use.
    if (getComputedStyle(element).pointerEvents !== 'none') this.takeOver();
  }

  show(): HTMLElement {
    this.element.style.visibility = 'visible';
    return this.element;
  }

  hide(): HTMLElement {
    this.element.style.visibility = 'hidden';
    return this.element;
  }

  /** The player wants to close the layer, by a key or the phone's Back. */
  protected dismiss(): void {
    this.options.dismiss?.();
  }

  /** A layer that was made around a dialog is none itself. */
  private takeOver(): void {
    const dialog = this.element.querySelector<HTMLElement>('[role="dialog"]') ?? this.element;
    if (!dialog.hasAttribute('role')) dialog.setAttribute('role', 'dialog');
    dialog.setAttribute('aria-modal', 'true');
    queueMicrotask(this.whileHere(() => nameDialog(dialog)));
    layOver(this, { dialog, dismiss: () => this.dismiss() });
  }
}

/** A dialog is called by its title, or else by its question. */
function nameDialog(dialog: HTMLElement): void {
  if (dialog.ariaLabel || dialog.hasAttribute('aria-labelledby')) return;
  const words = ['.title', '.msg']
    .flatMap((place) => [...dialog.querySelectorAll(place)])
    .find(({ textContent }) => textContent?.trim());
  if (words) nameAfter(words, dialog);
  else dialog.ariaLabel = document.title;
}

/** Who cannot see a dialog is told what stands there, also when it changes. */
export function nameAfter(words: Element, dialog: Element): void {
  if (!words.id) names++;
  words.id ||= `dialogName${names}`;
  dialog.setAttribute('aria-labelledby', words.id);
}
