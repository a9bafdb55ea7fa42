import { make } from '../../../platform/dom.ts';
import type { Html } from '../../../platform/markup.ts';
import { Signal } from '../../../platform/signal.ts';
import { Widget } from '../../../platform/widget.ts';
import { onClick } from '../../../widgets/taps.ts';

export interface ButtonGroupOptions<T> {
  btnList: readonly { label: string | Html; btnData: T }[];
  value?: T;
}

/** A group of buttons, of which one is selected. */
export class fyn_btnGroup<T = unknown> extends Widget<ButtonGroupOptions<T>> {
  /** Also fires when the selected button is tapped again. */
  readonly changed = new Signal<T>();

  protected override create(): void {
    super.create();
    const { element, options } = this;
    element.classList.add('btnGroup');
    element.role = 'radiogroup';
    for (const { label, btnData } of options.btnList) {
      const button = make('button', '', label);
      button.role = 'radio';
      onClick(button, () => {
        options.value = btnData;
        this.mark();
        this.changed.publish(btnData);
      });
      element.append(button);
    }
    this.mark();
  }

  selectedVal(): T | undefined {
    return this.options.value;
  }

  private mark(): void {
    const { btnList, value } = this.options;
    for (const [i, button] of [...this.element.children].entries()) {
      const active = value !== undefined && btnList[i]?.btnData === value;
      button.classList.toggle('active', active);
      button.ariaChecked = String(active);
    }
  }
}
