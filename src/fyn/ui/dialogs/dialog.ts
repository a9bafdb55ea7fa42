import { type Content, make, remove } from '../../../platform/dom.ts';
import { Signal } from '../../../platform/signal.ts';
import { isBusy } from '../../../widgets/busy.ts';
import { type FullscreenOptions, gc_fullscreen } from '../../../widgets/layer.ts';
import { onClick } from '../../../widgets/taps.ts';
import { makeCross } from '../controls/buttons.ts';
import { isWriting } from '../screen/opening.ts';

export interface DialogButton {
  id: string;
  text: string;
  quiet?: boolean;
}

export interface DialogOptions extends FullscreenOptions {
  title?: string;
  content?: Content;
  buttons: DialogButton[];
  /** A tap beside the box closes the dialog. On a phone, the first one after typing only closes the keyboard. */
  simpleClose: boolean;
  hideCloseButton: boolean;
}

/**
 * A dialog with a title, a close button and other buttons. A subclass fills `$body` after `super.create()`, and handles
 * the buttons in `onAction`.
 */
export class fyn_dialog<O extends DialogOptions = DialogOptions> extends gc_fullscreen<O> {
  static override defaults: DialogOptions = {
    ...gc_fullscreen.defaults,
    scroll: true,
    buttons: [],
    simpleClose: true,
    hideCloseButton: false,
  };
  readonly closed = new Signal();
  protected readonly $title = make('h2', 'title');
  protected readonly $body = make('div', 'body');
  protected readonly $footer = make('div', 'footer');

  protected override create(): void {
    const { element, options } = this;
    const box = make('div', 'dialog modalContainer', this.$title, this.$body, this.$footer);
    box.setAttribute('role', 'dialog');
    element.classList.add('dialogContainer', 'revealed');
    element.append(box);
    this.setTitle(options.title ?? '');
    if (options.content) this.$body.append(...make('div', '', options.content).childNodes);
    for (const button of options.buttons) this.addButton(button);
    if (!options.hideCloseButton) this.addCross(box);
    super.create();
    this.addCleanup(() => this.closed.publish());
    let closesKeyboard = false;
    this.listenNative(element, 'pointerdown', ({ pointerType }) => {
      closesKeyboard = pointerType === 'touch' && isWriting();
    });
    onClick(element, (target) => {
      if (!options.simpleClose || target !== element) return;
      // Players tap beside the dialog to close the phone's keyboard. The text must not be lost.
      if (closesKeyboard && document.activeElement instanceof HTMLElement) document.activeElement.blur();
      else this.close();
    });
    if (matchMedia('(pointer: coarse)').matches) this.listenNative(element, 'focusin', keepInView);
  }

  protected override dismiss(): void {
    this.close();
  }

  close(): void {
    remove(this.element);
  }

  /** Handles a button of the footer. By default, closes the dialog. */
  protected onAction(_id: string): void {
    this.close();
  }

  protected setTitle(title: string): void {
    this.$title.textContent = title;
    this.$title.hidden = !title;
  }

  protected addButton({ id, text, quiet }: DialogButton): HTMLButtonElement {
    const button = make('button', `button${quiet ? ' quiet' : ''}`, text);
    button.id = id;
    // Ignores further taps while a request is pending.
    onClick(button, () => isBusy(this) || this.onAction(id));
    this.$footer.append(button);
    return button;
  }

  private addCross(box: HTMLElement): void {
    const cross = makeCross();
    onClick(cross, () => this.close());
    box.append(cross);
  }
}

/** On iPhones, a long dialog gets shorter when the player taps a field, which could then be outside the visible part. */
function keepInView({ target }: FocusEvent): void {
  if (target instanceof Element && target.matches('input, textarea'))
    target.scrollIntoView({ block: 'nearest' });
}
