import { addContent, make, remove } from '../../../platform/dom.ts';
import type { Html } from '../../../platform/markup.ts';
import { Signal } from '../../../platform/signal.ts';
import { type FullscreenOptions, gc_fullscreen } from '../../../widgets/layer.ts';
import { shield } from '../../../widgets/shield.ts';
import { onClick } from '../../../widgets/taps.ts';
import { showTutorial } from '../../doors.ts';
import { makeCross } from '../controls/buttons.ts';

interface ModalLayerOptions extends FullscreenOptions {
  content: Html | HTMLElement;
  /** A tap anywhere closes the dialog, after the handlers of the tapped element. */
  selfClose: boolean;
  /** A tap beside the content closes the dialog, and so does a close button. */
  backdropClose: boolean;
  /** Milliseconds before the content is seen. */
  delay: number;
  /** Name of the dialog for screen readers, if it has no `.title`. */
  label?: string;
}

export interface ModalOptions extends Partial<Omit<ModalLayerOptions, 'content'>> {
  id?: string;
}

type Shown = (modal: fyn_modal) => void;

const AFTER_CLOSE = 1000;
const AFTER_SHOW = 500;

/** A dialog over the game with any markup. Most dialogs of the game are opened by `showModal`. */
export class fyn_modal<O extends ModalLayerOptions = ModalLayerOptions> extends gc_fullscreen<O> {
  static override defaults = {
    ...gc_fullscreen.defaults,
    selfClose: false,
    backdropClose: true,
    delay: 0,
    scroll: true,
  };
  /** Fires however the dialog closes: by a tap, by code, or with its screen. */
  readonly closed = new Signal();
  readonly modal = make('div', 'fynModal');

  protected override create(): void {
    const { element, options, modal } = this;
    element.classList.add('modal-container');
    addContent(modal, make('div', 'backdrop'), options.content);
    modal.setAttribute('role', 'dialog');
    modal.ariaLabel = options.label ?? null;
    element.append(modal);
    const { selfClose, backdropClose } = options;
    if (backdropClose && !selfClose) modal.append(makeCross());
    super.create();
    this.addCleanup(() => this.closed.publish());
    onClick(this.element, (target) => this.onTap(target));
  }

  protected override dismiss(): void {
    this.close();
    setTimeout(showTutorial, AFTER_CLOSE);
  }

  close(): void {
    remove(this.element);
  }

  /** Shows the content. Until now it was invisible, so that it could be measured and filled first. */
  reveal(shown?: Shown): void {
    this.element.classList.add('revealed');
    // The protection against accidental taps from the opening may have ended during the delay.
    this.addCleanup(shield());
    shown?.(this);
    this.later(() => showTutorial(), AFTER_SHOW);
  }

  private onTap(target: EventTarget | null): void {
    if (!(target instanceof Element)) return;
    const { selfClose, backdropClose } = this.options;
    const beside = (selfClose || backdropClose) && target.matches('.fynModal, .backdrop');
    if (selfClose || beside || target.closest('.close')) this.dismiss();
  }
}

/**
 * Opens a dialog with the given markup, and returns it at once. `shown` runs when the content becomes visible: bind its
 * controls there.
 */
export function showModal(
  content: Html | HTMLElement,
  { id = '', ...options }: ModalOptions = {},
  shown?: Shown,
): fyn_modal {
  const layer = make('div');
  if (id) layer.id = id;
  const modal = fyn_modal.on(layer, { ...options, content });
  if (options.delay)
    setTimeout(
      modal.whileAlive(() => modal.reveal(shown)),
      options.delay,
    );
  else modal.reveal(shown);
  return modal;
}
