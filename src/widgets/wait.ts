import { Core } from '../core/core.ts';
import { make, remove, setContent } from '../platform/dom.ts';
import { imageAt } from '../platform/images.ts';
import { Signal } from '../platform/signal.ts';
import { type FullscreenOptions, gc_fullscreen } from './layer.ts';

export interface WaitOptions extends FullscreenOptions {
  text: string;
  icon: string;
}

/** A box in the middle of the window that shows what the game is busy with. */
export class gc_wait<O extends WaitOptions = WaitOptions> extends gc_fullscreen<O> {
  static override defaults: WaitOptions = { ...gc_fullscreen.defaults, text: '', icon: '' };
  readonly closed = new Signal();
  private readonly $text = make('span');
  private readonly $body = make('div', 'body', this.$text);

  protected override create(): void {
    const { element, options } = this;
    element.classList.add('flexBox', 'gc_wait');
    // The player can continue to use the game below.
    element.style.pointerEvents = 'none';
    super.create();
    this.$body.setAttribute('role', 'status');
    setContent(this.$text, options.text);
    this.$body.append(imageAt(options.icon || Core._normalize(Wait.Icon)));
    element.append(make('div', 'flex1'), this.$body, make('div', 'flex1'));
    this.addCleanup(() => this.closed.publish());
  }

  body(): HTMLElement {
    return this.$body;
  }

  text(): HTMLElement {
    return this.$text;
  }
}

/**
 * The only busy indicator of the game. The game replaces its methods when it starts, so always call them on this object.
 */
export const Wait = {
  Icon: '/gc/kp/static/images/ajax-loader.gif',
  $div: undefined as HTMLElement | undefined,

  /** Shows the box, or changes the text if it is open already. With a timeout, it closes by itself. */
  start(text: string, icon?: string, timeout?: number): HTMLElement | undefined {
    const present = Wait.$div && gc_wait.of(Wait.$div);
    if (present) setContent(present.text(), text);
    else open(text, icon);
    const shown = Wait.$div;
    if (timeout) setTimeout(() => Wait.$div === shown && Wait.stop(), timeout);
    return shown;
  },

  stop(): void {
    if (Wait.$div) remove(Wait.$div);
  },

  dlg: (): HTMLElement | undefined => Wait.$div,
  busy: (): boolean => Boolean(Wait.$div),
};

function open(text: string, icon: string | undefined): void {
  const element = make('div');
  gc_wait.on(element, { text, icon }).closed.addListener(() => {
    Wait.$div = undefined;
  });
  Wait.$div = element;
}
