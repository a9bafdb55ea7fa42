/*
 * Builds a dialog on a layer of its own and reports what the player does with it through signals.
 * `create` puts title bar, body and footer together, and a later change of an option refills just
 * the part concerned. Buttons only publish `chosen` and leave the popup open, so closing it is up
 * to the listener. The close button, a tap on the shade and the layer's `dismiss` all lead through
 * `cancel` to `close`, which publishes `closed` and removes the layer. The flag `over` makes sure
 * that this happens once.
 */
import { Core } from '../core/core.ts';
import { string } from '../core/strings.ts';
import { empty, make, remove, setContent } from '../platform/dom.ts';
import { imageAt } from '../platform/images.ts';
import type { Html } from '../platform/markup.ts';
import { Signal } from '../platform/signal.ts';
import { gc_button } from './button.ts';
import { type CenterOptions, gc_center } from './center.ts';
import { gc_fullscreen, nameAfter } from './layer.ts';
import { pressable } from './pressable.ts';
import { gc_resize, type ResizeOptions } from './resize.ts';

export interface ButtonRecord {
  text?: string;
  /** The address of a picture, or the picture itself. */
  icon?: string | Element;
  /**
   * Reported by `chosen`. Without one, the button's position is used: the first gets
   * `gc_popup_b0`.
   */
  id?: string;
}

/**
 * Paints a button in place of `gc_button`. It is called before the button is in the footer, so its
 * size cannot be measured yet.
 */
export type PaintButton = (
  button: HTMLElement,
  icon: Element | undefined,
  text: string,
  index: number,
  count: number,
) => void;

export interface PopupOptions extends ResizeOptions {
  /** Only one popup with this id can be open. */
  uniqueId?: string;
  /**
   * Called with the finished dialog, but before it is centred. It may close the popup.
   */
  onCreate?: (popup: HTMLElement) => void;
  onPaintButton?: PaintButton;
  /** Shows a close button. */
  close: boolean | 0 | 1;
  /**
   * True centres with the defaults. An object does so too, and its entries take precedence.
   */
  center: boolean | Partial<CenterOptions>;
  /** Dims the background. A tap on it cancels the popup. */
  shade?: boolean | 0 | 1;
  title: string;
  /**
   * Plain text, or a function that fills the body itself. Ignored while `html` is set.
   */
  text: string | ((body: HTMLElement) => void);
  html?: Html;
  ok?: string | ButtonRecord | (string | ButtonRecord)[];
}

export const Popup = {
  /** Template for the close button of every popup. */
  $exit: undefined as HTMLElement | undefined,

  /** Loads the default style sheet, for pages that have none of their own. */
  init(loadDefaultStyle: boolean): void {
    if (loadDefaultStyle) Core.style('/gc/kp/static/css/popup.css');
  },
};

/** A dialog with a title, a body and a row of buttons, on its own layer. */
export class gc_popup<O extends PopupOptions = PopupOptions> extends gc_resize<O> {
  static override defaults: PopupOptions = {
    ...gc_resize.defaults,
    close: true,
    center: true,
    title: '',
    text: '',
  };
  /** A button was tapped. */
  readonly chosen = new Signal<{ index: number; id: string }>();
  /** The popup was left without a choice. `closed` follows. */
  readonly cancelled = new Signal();
  /**
   * Published while the popup is still on the page. A silent `close` leaves it out.
   */
  readonly closed = new Signal();
  private readonly $layer = make('div');
  private readonly $title = make('span', 'titletext');
  private readonly $body = make('div', 'body');
  private readonly $footer = make('div', 'footer');
  /**
   * True from the start of closing, and not reset: a popup cannot be opened again.
   */
  private over = false;

  protected override create(): void {
    const { element, options, $layer } = this;
    // The attribute on the page is the record of open ids, so an id is free again once its popup
    // is removed. A second popup stays without layer and content. The escaping allows quotes and
    // the like in an id.
    if (options.uniqueId && document.querySelector(`[uniqueId="${CSS.escape(options.uniqueId)}"]`)) return;
    super.create();
    if (options.uniqueId) element.setAttribute('uniqueId', options.uniqueId);
    element.classList.add('gc_popup');
    element.setAttribute('role', 'dialog');
    element.setAttribute('aria-modal', 'true');
    $layer.append(element);
    // With neither a close button nor a shade, the player cannot dismiss the popup, and the
    // listeners have to close it.
    gc_fullscreen.on($layer, { dismiss: () => (options.close || options.shade) && this.cancel() });
    if (options.shade) this.cancelOutside();
    if (options.title || options.close) element.append(this.titleBar());
    this.fillBody();
    element.append(this.$body, this.$footer);
    this.fillFooter();
    options.onCreate?.(element);
    // `onCreate` or a `text` function may have closed the popup already, and then there is nothing
    // left to centre.
    if (options.center && !this.over)
      gc_center.on(element, { hide: 1, ...(options.center === true ? {} : options.center) });
    // Comes last, as the body's height is known only with its content in place.
    this.resize();
  }

  override _setOption<K extends keyof O>(key: K, value: O[K]): void {
    super._setOption(key, value);
    if (key === 'title') this.setTitle();
    if (key === 'text' || key === 'html') this.fillBody();
    if (key === 'ok') this.fillFooter();
    this.resize();
  }

  /** Makes long text focusable, so that the keyboard can scroll it. */
  override resize(): void {
    // Content that fits has equal heights and gets -1, which keeps the body out of the Tab order.
    const { scrollHeight, clientHeight } = this.$body;
    this.$body.tabIndex = scrollHeight > clientHeight ? 0 : -1;
  }

  body(): HTMLElement {
    return this.$body;
  }

  footer(): HTMLElement {
    return this.$footer;
  }

  /** Adds a button. `count` is the number of all buttons. */
  addButton(button: string | ButtonRecord, count: number): HTMLElement {
    // Taken before the button is appended, so it counts the buttons already there.
    const index = this.$footer.childElementCount;
    const {
      text = '',
      icon,
      id = `gc_popup_b${index}`,
    } = typeof button === 'string' ? { text: button } : button;
    const made = make('button');
    made.type = 'button';
    this.listen('gc.drag.click', () => this.chosen.publish({ index, id }), made);
    const picture = pictureOf(icon);
    if (this.options.onPaintButton) this.options.onPaintButton(made, picture, text, index, count);
    else gc_button.on(made, { text, $icon: picture });
    this.$footer.append(made);
    return made;
  }

  cancel(): void {
    // After closing, a further call reports nothing, and `close` returns at once.
    if (!this.over) this.cancelled.publish();
    this.close();
  }

  /** Closes the popup only once: a listener of `closed` may call this again. */
  close(silent = false): void {
    if (this.over) return;
    // Set before anything is published, since a listener may call `close` or `cancel` again.
    this.over = true;
    if (!silent) this.closed.publish();
    // The dialog lies inside the layer and goes with it.
    remove(this.$layer);
  }

  private titleBar(): HTMLElement {
    const bar = make('div', 'title', this.$title);
    this.setTitle();
    if (!this.options.close) return bar;
    // A clone has no listeners from `addEventListener`, so each popup attaches its own below.
    // Without a template, a plain button serves.
    const exit = Popup.$exit?.cloneNode(true);
    const control = exit instanceof HTMLElement ? exit : make('button');
    control.classList.add('exit');
    // The control may hold only a picture or nothing, so it needs a name that can be read out.
    control.setAttribute('aria-label', string('buttonCancel'));
    this.addCleanup(pressable(control));
    this.listen('gc.drag.click', () => this.cancel(), control);
    bar.append(control);
    return bar;
  }

  private setTitle(): void {
    const { $title, options } = this;
    $title.textContent = options.title;
    if (options.title) nameAfter($title, this.element);
  }

  private fillBody(): void {
    const { html, text } = this.options;
    if (html) setContent(this.$body, html);
    else if (typeof text === 'function') text(this.$body);
    else setContent(this.$body, text);
  }

  private fillFooter(): void {
    const { ok } = this.options;
    // Brings the forms of `ok` into one list: 'Yes' becomes ['Yes'], and ['Yes', 'No'] stays as it
    // is. An empty string gives no buttons.
    const buttons = ok ? [ok].flat() : [];
    // Must come first: `addButton` counts the children, so the indexes start from 0 again.
    empty(this.$footer);
    for (const button of buttons) this.addButton(button, buttons.length);
    this.$footer.style.display = buttons.length ? '' : 'none';
  }

  private cancelOutside(): void {
    this.$layer.classList.add('shade');
    // A tap within the dialog reaches the layer too, but with another target.
    this.listen('gc.drag.click', (_, event) => event.target === this.$layer && this.cancel(), this.$layer);
  }
}

function pictureOf(icon: string | Element | undefined): Element | undefined {
  if (typeof icon !== 'string') return icon;
  // An empty address means no picture, so none is requested.
  return icon ? imageAt(icon) : undefined;
}
