import { Signal } from '../../../platform/signal.ts';
import { Widget } from '../../../platform/widget.ts';
import { onClick } from '../../../widgets/taps.ts';
import { setBackground } from '../../pictures.ts';

export interface SwitchOptions {
  on: boolean;
}

/** A toggle button. A tap on the label around it counts, too. */
export class fyn_switch<O extends SwitchOptions = SwitchOptions> extends Widget<O> {
  static override defaults: SwitchOptions = { on: false };
  readonly changed = new Signal<boolean>();

  protected override create(): void {
    super.create();
    this.element.classList.add('switch');
    this.element.role = 'switch';
    setBackground(this.element, 'settingToggle');
    this.draw();
    onClick(this.element.closest('label') ?? this.element, () => {
      this._setOption('on', !this.options.on);
      this.changed.publish(this.options.on);
    });
  }

  override _setOption<K extends keyof O>(key: K, value: O[K]): void {
    super._setOption(key, value);
    this.draw();
  }

  private draw(): void {
    const { on } = this.options;
    this.element.classList.toggle('on', on);
    this.element.ariaChecked = String(on);
  }
}
