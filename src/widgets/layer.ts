import { gc_undraggable } from './draggable.ts';
import { Fullscreen } from './fullscreen.ts';
import { registerLayer } from './layerStack.ts';
import { gc_resize, type ResizeOptions } from './resize.ts';

export interface FullscreenOptions extends ResizeOptions {
  /** Leaves gestures that nothing inside handles to the browser, so that the content can scroll. */
  scroll: boolean | 0 | 1;
  /** Pixels between the top of the window and the layer. */
  top?: number;
  $parent?: HTMLElement;
  /** Runs on Escape and the phone's Back button. Without it, the player cannot close the layer. */
  dismiss?: () => void;
}

let names = 0;

/** A layer that covers the whole window, above all earlier ones. The keyboard focus stays in the topmost layer. */
export class gc_fullscreen<O extends FullscreenOptions = FullscreenOptions> extends gc_resize<O> {
  static override defaults: FullscreenOptions = { ...gc_resize.defaults, scroll: false };

  protected override create(): void {
    super.create();
    const { element, options } = this;
    element.classList.add('iebox', 'gc_fullscreen');
    Object.assign(element.style, { top: `${options.top ?? 0}px`, zIndex: String(Fullscreen.zIndex++) });
    (options.$parent ?? document.body).append(element);
    if (!options.scroll) gc_undraggable.on(element);
    // Wait until the subclass has built its content.
    queueMicrotask(this.whileAlive(() => this.resize()));
    this.show();
    // Some layers let taps through to the game below, which remains in use.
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

  /** Called when the player wants to close the layer with a key or the phone's Back button. */
  protected dismiss(): void {
    this.options.dismiss?.();
  }

  /** Makes the layer a modal dialog or, if it contains a dialog, makes that one modal. */
  private takeOver(): void {
    const dialog = this.element.querySelector<HTMLElement>('[role="dialog"]') ?? this.element;
    if (!dialog.hasAttribute('role')) dialog.setAttribute('role', 'dialog');
    dialog.setAttribute('aria-modal', 'true');
    queueMicrotask(this.whileAlive(() => nameDialog(dialog)));
    registerLayer(this, { dialog, dismiss: () => this.dismiss() });
  }
}

/** Names a dialog for screen readers: by its title, or else by its question. */
function nameDialog(dialog: HTMLElement): void {
  if (dialog.ariaLabel || dialog.hasAttribute('aria-labelledby')) return;
  const words = ['.title', '.msg']
    .flatMap((place) => [...dialog.querySelectorAll(place)])
    .find(({ textContent }) => textContent?.trim());
  if (words) nameAfter(words, dialog);
  else dialog.ariaLabel = document.title;
}

/** Names a dialog by an element, so that screen readers read its current text. */
export function nameAfter(words: Element, dialog: Element): void {
  if (!words.id) names++;
  words.id ||= `dialogName${names}`;
  dialog.setAttribute('aria-labelledby', words.id);
}
