/*
 * Toggles between two states on each tap and shows the current one by a picture and
 * `aria-checked`. The state lives in the `selected` option, so taps and outside changes both go
 * through `_setOption`, which renders again.
 */
import { make, setContent } from '../platform/dom.ts';
import { Widget } from '../platform/widget.ts';
import { pressable } from './pressable.ts';

export interface CheckbuttonOptions {
  /** The pictures of the unchecked and of the checked button. */
  radio?: [string, string];
  selected: 0 | 1;
  text: string;
}

/** A check box or radio button made of two pictures. Read its state with `selected`. */
export class gc_checkbutton<O extends CheckbuttonOptions = CheckbuttonOptions> extends Widget<O> {
  static override defaults: CheckbuttonOptions = { selected: 0, text: '' };
  private readonly icon = make('span', 'icon');
  private readonly label = make('span', 'dotdotdot');

  protected override create(): void {
    super.create();
    this.element.classList.add('checkbutton');
    this.element.setAttribute('role', 'checkbox');
    this.addCleanup(pressable(this.element));
    this.element.append(this.icon, this.label);
    this.render();
    this.listen('gc.drag.click', (_, event) => {
      // The tap ends here: listeners added later to this element, or waiting for it to bubble to
      // an ancestor, do not receive it.
      event.stopImmediatePropagation();
      this._setOption('selected', (this.options.selected ? 0 : 1) as O['selected']);
    });
  }

  selected(): 0 | 1 {
    return this.options.selected;
  }

  value(): string {
    return this.options.text;
  }

  render(): void {
    const { radio, selected, text } = this.options;
    setContent(this.label, text);
    this.element.setAttribute('aria-checked', String(Boolean(selected)));
    // The state is also the index: 0 picks the unchecked picture, 1 the checked one.
    if (radio) this.icon.style.background = `url("${radio[selected]}") 0 0 / 100% no-repeat`;
  }

  override _setOption<K extends keyof O>(key: K, value: O[K]): void {
    // Stores the value first, because `render` reads the options.
    super._setOption(key, value);
    this.render();
  }
}
