/*
 * Turns an element into a button whose text, icon and inline state come from its options, and
 * renders it again whenever an option changes.
 */
import { Widget } from '../platform/widget.ts';
import { pressable } from './pressable.ts';

export interface ButtonOptions {
  text: string;
  inline: boolean | 0 | 1;
  $icon?: Element;
}

/** A plain button with a text. */
export class gc_button<O extends ButtonOptions = ButtonOptions> extends Widget<O> {
  static override defaults: ButtonOptions = { text: '', inline: 1 };

  protected override create(): void {
    super.create();
    this.element.classList.add('gc_button', 'iebox');
    this.render(Boolean(this.options.text));
    this.addCleanup(pressable(this.element));
  }

  override _setOption<K extends keyof O>(key: K, value: O[K]): void {
    // Must come before the new value is stored, or a replaced icon could no longer be found and
    // would stay.
    this.options.$icon?.remove();
    super._setOption(key, value);
    this.render(key === 'text');
  }

  /** A button without a text keeps its existing content. */
  private render(withText: boolean): void {
    const { element, options } = this;
    element.classList.toggle('inline', Boolean(options.inline));
    // This removes all children, so the icon has to be added afterwards.
    if (withText) element.textContent = options.text;
    if (options.$icon) element.prepend(options.$icon);
  }
}
