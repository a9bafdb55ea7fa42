import { string, type TextKey } from '../../../core/strings.ts';
import { make, remove } from '../../../platform/dom.ts';
import { Signal } from '../../../platform/signal.ts';
import { Widget } from '../../../platform/widget.ts';
import { gc_center } from '../../../widgets/center.ts';
import { gc_fullscreen } from '../../../widgets/layer.ts';
import { onClick } from '../../../widgets/taps.ts';
import { setBackground } from '../../pictures.ts';
import { fyn_button, makeCross } from '../controls/buttons.ts';

export interface FynPopupOptions {
  /** With either option, there is no close button, and a tap beside the pop-up does not close it. */
  nocancel?: boolean | 0 | 1;
  noclose?: boolean | 0 | 1;
  center?: boolean | 0 | 1;
}

const CONTROLS = 'button, a, input, select, textarea, label, [role="button"]';

/** A pop-up above everything else. A tap outside its controls closes it. */
class fyn_popup<O extends FynPopupOptions = FynPopupOptions> extends Widget<O> {
  /** Fires when the player closes the pop-up, or when code closes it without `silent`. */
  readonly closed = new Signal();
  protected readonly $shade = make('div', 'shade popup');

  protected override create(): void {
    super.create();
    const { element, options, $shade } = this;
    element.setAttribute('role', 'dialog');
    $shade.append(element);
    const closable = !options.nocancel && !options.noclose;
    gc_fullscreen.on($shade, { dismiss: () => closable && this.close() });
    if (closable) this.closable();
    if (options.center) this.center();
  }

  close(silent = false): void {
    if (!silent) this.closed.publish();
    remove(this.$shade);
  }

  protected center(): void {
    gc_center.on(this.element, { horizontal: true });
  }

  private closable(): void {
    onClick(this.$shade, (target) => {
      if (!target.closest(CONTROLS)) this.close();
    });
    const cross = makeCross();
    onClick(cross, () => this.close());
    this.element.append(cross);
  }
}

export interface FynConfirmOptions extends FynPopupOptions {
  title?: string;
  /** A text, or a function that fills the body. */
  text?: string | ((body: HTMLElement) => void);
  /** Text keys of the buttons. */
  ok: TextKey;
  cancel: TextKey;
}

/** Asks for a confirmation. Either `agreed` or `closed` fires, never both. */
export class fyn_confirm<O extends FynConfirmOptions = FynConfirmOptions> extends fyn_popup<O> {
  static override defaults: FynConfirmOptions = { ok: 'buttonOk', cancel: 'buttonCancel' };
  readonly agreed = new Signal();

  protected override create(): void {
    this.element.id = 'confirm';
    super.create();
    const { title, text, ok, cancel, nocancel } = this.options;
    const body = make('div', 'body');
    if (title) {
      this.element.setAttribute('aria-label', title);
      body.append(make('p', 'label', title));
    }
    if (typeof text === 'function') text(body);
    else body.append(make('p', 'msg', text ?? ''));
    const footer = make('div', 'footer');
    footer.append(this.button(ok, () => this.agree()));
    if (!nocancel) footer.append(this.button(cancel, () => this.close()));
    this.element.append(body, footer, waveStrip());
    this.center();
  }

  private agree(): void {
    this.agreed.publish();
    this.close(true);
  }

  private button(key: TextKey, action: () => void): HTMLElement {
    const button = make('button');
    fyn_button.on(button, { text: string(key) });
    onClick(button, action);
    return button;
  }
}

/** Creates the strip of grass along the lower edge of dialogs. */
export const waveStrip = (): HTMLElement => setBackground(make('div', 'modalwave'), 'tileModal');
