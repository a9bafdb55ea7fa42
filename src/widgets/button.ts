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
    const { element, options } = this;
    element.classList.add('gc_button', 'iebox');
    if (options.inline) element.classList.add('inline');
    if (options.text) element.textContent = options.text;
    if (options.$icon) element.prepend(options.$icon);
    this.own(pressable(element));
  }
}
