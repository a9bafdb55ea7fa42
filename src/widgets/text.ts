import { make, remove } from '../platform/dom.ts';
import { imageAt } from '../platform/images.ts';
import { Signal } from '../platform/signal.ts';
import { Widget } from '../platform/widget.ts';
import { isEnter } from './enterKey.ts';
import { press } from './pressable.ts';

export const Text = { XIcon: '/gc/kp/static/images/icon-close.png' };

/** The address of a picture, or a function that creates one. */
type Icon = string | (() => HTMLElement);

export interface TextOptions {
  inline: boolean | 0 | 1;
  defaultText: string;
  text: string;
  type: string;
  leftIcon?: Icon;
  /** If undefined, a cross that clears the field. False, 0 or '' shows no icon. */
  rightIcon?: string | false | 0;
  /** Enter closes the phone's keyboard. */
  autoClose: boolean;
  onLeftClick?: () => void;
  onRightClick?: () => void;
  /** What Enter does next: taps the element with this id, or runs a function. */
  target?: string | (() => void);
}

/** Milliseconds between Enter and the target. In this time, the phone's keyboard starts to close. */
const TARGET_DELAY = 10;
const ICONS = ['leftIcon', 'rightIcon', 'onLeftClick', 'onRightClick'];

/** A single-line text field, with an icon to tap at either end. */
export class gc_text<O extends TextOptions = TextOptions> extends Widget<O> {
  static override defaults: TextOptions = {
    inline: 1,
    defaultText: '',
    text: '',
    type: 'text',
    autoClose: true,
  };
  /** The player has pressed Enter in a field that has a target. */
  readonly entered = new Signal<string>();
  /** The player has changed the text. */
  readonly typed = new Signal<string>();
  readonly iconTapped = new Signal<'left' | 'right'>();
  private readonly field = make('input');

  protected override create(): void {
    super.create();
    const { element, field } = this;
    element.classList.add('gc_text', 'flexCenter');
    field.value = this.options.text;
    this.dress();
    const around = make('div', 'flex1', field);
    element.append(around);
    this.addCleanup(() => around.remove());
    this.createButtons();
    this.listenNative(field, 'keydown', (event) => this.onKey(event));
    this.listenNative(field, 'input', () => this.typed.publish(this.text()));
    this.listenNative(element, 'click', () => field.focus());
  }

  override _setOption<K extends keyof O>(key: K, value: O[K]): void {
    super._setOption(key, value);
    if (key === 'text') this.field.value = this.options.text;
    this.dress();
    if (!ICONS.some((name) => name === key)) return;
    for (const icon of this.element.querySelectorAll(':scope > .icon')) remove(icon);
    this.createButtons();
  }

  private dress(): void {
    const { element, field, options } = this;
    element.classList.toggle('inlineFlexBoxH', Boolean(options.inline));
    element.classList.toggle('flexBoxH', !options.inline);
    Object.assign(field, { type: options.type, placeholder: options.defaultText });
    field.setAttribute('aria-label', options.defaultText);
  }

  clear(): this {
    this.field.value = '';
    return this;
  }

  /** Focuses the field, which opens a phone's keyboard. */
  keyboard(): this {
    this.field.focus();
    this.field.click();
    return this;
  }

  textbox(): HTMLInputElement {
    return this.field;
  }

  text(text?: string): string {
    if (text !== undefined) this.field.value = text;
    return this.field.value;
  }

  /** Returns one of the icons. The left one comes first. */
  button(index: number): Element | undefined {
    return this.element.querySelectorAll(':scope > .icon')[index];
  }

  /** Icons take their size from the field. If that has no layout yet, they are created a moment later. */
  createButtons(): void {
    if (this.element.offsetHeight) this._createButtons();
    else this.later(() => this._createButtons(), 1);
  }

  private _createButtons(): void {
    if (!this.element.offsetHeight || this.button(0)) return;
    const { leftIcon, rightIcon = Text.XIcon, onLeftClick, onRightClick } = this.options;
    if (leftIcon) this.element.prepend(this.icon(leftIcon, 'left', onLeftClick));
    if (!rightIcon) return;
    const empty = (): void => {
      this.clear().keyboard();
      this.typed.publish('');
    };
    const right = this.icon(rightIcon, 'right', onRightClick ?? empty);
    this.element.append(right);
    if (onRightClick) return;
    right.classList.add('empties');
    // The field keeps the focus, so that the phone's keyboard does not close and open again.
    right.onpointerdown = () => this.field.classList.remove('gc_focus');
    right.onmousedown = (event) => event.preventDefault();
    // With the keyboard, a field can be cleared without this button.
    right.tabIndex = -1;
    right.ariaHidden = 'true';
  }

  private icon(icon: Icon, side: 'left' | 'right', action?: () => void): HTMLElement {
    const length = `${this.element.offsetHeight - 6}px`;
    const size = { width: length, height: length };
    const picture = typeof icon === 'string' ? imageAt(icon) : icon();
    if (typeof icon === 'function') Object.assign(picture.style, size);
    const button = make('button', 'icon', picture);
    button.type = 'button';
    Object.assign(button.style, size);
    this.addCleanup(() => button.remove());
    this.listenNative(button, 'click', (event) => {
      event.preventDefault();
      action?.();
      this.iconTapped.publish(side);
    });
    return button;
  }

  private onKey(event: KeyboardEvent): void {
    if (!isEnter(event)) return;
    const { autoClose, target } = this.options;
    if (autoClose || target) this.field.blur();
    if (!target) return;
    event.preventDefault();
    event.stopPropagation();
    this.entered.publish(this.text());
    this.later(() => follow(target), TARGET_DELAY);
  }
}

function follow(target: string | (() => void)): void {
  if (typeof target === 'function') return target();
  const element = document.getElementById(target);
  element?.focus();
  if (element) press(element);
}
