import { make } from '../platform/dom.ts';
import { Widget } from '../platform/widget.ts';

declare module '../platform/events.ts' {
  interface GcEvents {
    /** The text of a field in which Enter was pressed, when Enter leads on. */
    text: string;
    left: undefined;
    right: undefined;
  }
}

export const Text = { XIcon: '/gc/kp/static/images/icon-close.png' };

export interface TextOptions {
  inline: boolean | 0 | 1;
  defaultText: string;
  text: string;
  type: string;
  leftIcon?: string | (() => HTMLElement);
  /** Left out: a cross that empties the field. False, 0 or '': none. */
  rightIcon?: string | false | 0;
  /** Enter puts the keyboard away. */
  autoClose: boolean;
  onLeftClick?: () => void;
  onRightClick?: () => void;
  /** Where Enter leads: the id of an element to tap, or an operation. */
  target?: string | (() => void);
}

const KEYBOARD_CLOSED = 10;

/** A field of one line, with an icon to tap at either end. */
export class gc_text<O extends TextOptions = TextOptions> extends Widget<O> {
  static override defaults: TextOptions = {
    inline: 1,
    defaultText: '',
    text: '',
    type: 'text',
    autoClose: true,
  };
  private readonly field = make('input');

  protected override create(): void {
    super.create();
    const { element, field, options } = this;
    if (!['absolute', 'relative'].includes(getComputedStyle(element).position))
      element.style.position = 'relative';
    element.classList.add('gc_text', 'flexCenter', options.inline ? 'inlineFlexBoxH' : 'flexBoxH');
    Object.assign(field, { type: options.type, placeholder: options.defaultText, value: options.text });
    field.setAttribute('aria-label', options.defaultText);
    const around = make('div', 'flex1', field);
    element.append(around);
    this.own(() => around.remove());
    this.createButtons();
    this.listenNative(field, 'keydown', (event) => this.onKey(event));
    this.listenNative(element, 'click', () => field.focus());
  }

  clear(): this {
    this.field.value = '';
    return this;
  }

  /** Puts the cursor into the field, which brings up the keyboard of a phone. */
  keyboard(): this {
    this.field.focus();
    return this;
  }

  textbox(): HTMLInputElement {
    return this.field;
  }

  text(text?: string): string {
    if (text !== undefined) this.field.value = text;
    return this.field.value;
  }

  /** One of the icons, the left one first. */
  button(index: number): Element | undefined {
    return this.element.querySelectorAll(':scope > .icon')[index];
  }

  /** Icons take their size from the box: one that is not laid out yet gets them a moment later. */
  createButtons(): void {
    if (this.element.offsetHeight) this._createButtons();
    else this.later(() => this.element.offsetHeight && this._createButtons(), 1);
  }

  private _createButtons(): void {
    const { leftIcon, rightIcon = Text.XIcon, onLeftClick, onRightClick } = this.options;
    if (leftIcon) this.element.prepend(this.icon(leftIcon, 'left', onLeftClick));
    const empty = (): void => void this.clear().keyboard();
    if (!rightIcon) return;
    const right = this.icon(rightIcon, 'right', onRightClick ?? empty);
    if (!onRightClick) right.classList.add('empties');
    this.element.append(right);
  }

  private icon(icon: string | (() => HTMLElement), side: 'left' | 'right', action?: () => void): HTMLElement {
    const size = `${this.element.offsetHeight - 6}px`;
    const picture = typeof icon === 'string' ? make('img') : icon();
    if (picture instanceof HTMLImageElement && typeof icon === 'string')
      Object.assign(picture, { src: icon, alt: '' });
    const button = make('button', 'icon', picture);
    button.type = 'button';
    button.tabIndex = -1;
    Object.assign(button.style, { width: size, height: size });
    this.own(() => button.remove());
    this.listenNative(button, 'click', (event) => {
      event.preventDefault();
      action?.();
      this.raise(side);
    });
    return button;
  }

  private onKey(event: KeyboardEvent): void {
    if (event.key !== 'Enter' || event.isComposing) return;
    const { autoClose, target } = this.options;
    if (autoClose || target) this.field.blur();
    if (!target) return;
    event.preventDefault();
    this.raise('text', this.text());
    this.later(() => follow(target), KEYBOARD_CLOSED);
  }
}

function follow(target: string | (() => void)): void {
  if (typeof target === 'function') return target();
  const element = document.getElementById(target);
  element?.focus();
  element?.click();
}
