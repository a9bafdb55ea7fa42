import { string, type TextKey } from '../../../core/strings.ts';
import { make } from '../../../platform/dom.ts';
import { Signal } from '../../../platform/signal.ts';
import { Widget } from '../../../platform/widget.ts';
import { onClick } from '../../../widgets/taps.ts';

export interface IncrementerOptions {
  /** Text key of the field's name, for screen readers. */
  label: TextKey;
  value: number;
  minimum: number;
  maximum: number;
}

type Direction = 1 | -1;

const WHOLE = /^\d+$/;
/** Milliseconds until a held button starts to repeat, and between two repetitions. */
const REPEAT_DELAY = 200;
const REPEAT_INTERVAL = 100;

/** A number field between a minus and a plus button, which keep counting while they are held. */
export class fyn_incrementer<O extends IncrementerOptions = IncrementerOptions> extends Widget<O> {
  static override defaults: IncrementerOptions = {
    label: 'labelHowMany',
    value: 0,
    minimum: 0,
    maximum: Number.POSITIVE_INFINITY,
  };
  /** Fires with the number after each change, also while the player types; undefined if it is invalid. */
  readonly updated = new Signal<number | undefined>();
  private readonly input = make('input');
  private readonly steps = new Map<Direction, HTMLButtonElement>();
  private repeated = false;
  private stop = (): void => {};

  protected override create(): void {
    super.create();
    const { element, input, options } = this;
    element.classList.add('incrementer');
    Object.assign(input, {
      type: 'number',
      inputMode: 'numeric',
      autocomplete: 'off',
      value: options.value,
      ariaLabel: string(options.label),
    });
    element.append(this.button(-1, '−'), input, this.button(1, '+'));
    // An invalid number stays as it was typed. Code that reads the number reports the error.
    this.listenNative(input, 'change', () => this.value !== undefined && this.step(0));
    this.listenNative(input, 'input', () => {
      this.showLimits(this.value ?? 0);
      this.updated.publish(this.value);
    });
    // Selects the number, so that typing replaces it. A "5" added before or after it would make it much larger.
    this.listenNative(input, 'focus', () => input.select());
    this.step(0);
  }

  /** The number in the field, limited to the maximum; undefined if it is invalid or below the minimum. */
  get value(): number | undefined {
    const { value } = this.input;
    return WHOLE.test(value) && Number(value) >= this.options.minimum
      ? this.within(Number(value))
      : undefined;
  }

  /** Whether the field is empty. If the number is optional, this is not an error. */
  get isEmpty(): boolean {
    return !this.input.value && !this.input.validity.badInput;
  }

  override _setOption<K extends keyof O>(key: K, value: O[K]): void {
    super._setOption(key, value);
    if (key === 'maximum' && this.value !== undefined) this.step(0);
  }

  private button(direction: Direction, sign: string): HTMLButtonElement {
    const button = make('button', 'inc', sign);
    this.steps.set(direction, button);
    this.listen(
      'gc.drag.start',
      (press, event) => {
        event.stopPropagation();
        press.bubble = false;
        this.repeated = false;
        this.repeat(direction, REPEAT_DELAY);
      },
      button,
    );
    this.listen(
      'gc.drag.move',
      ({ dx, dy }) => Math.max(Math.abs(dx), Math.abs(dy)) > 2 && this.stop(),
      button,
    );
    this.listen(
      'gc.drag.end',
      () => {
        this.stop();
        // Waits for the click event that may follow this press. A later click by the keyboard has no press before it,
        // and must count.
        queueMicrotask(() => {
          this.repeated = false;
        });
      },
      button,
    );
    onClick(button, (_, event) => {
      event.stopPropagation();
      this.stop();
      if (!this.repeated) this.step(direction);
    });
    return button;
  }

  private repeat(direction: Direction, delay: number): void {
    this.stop();
    this.stop = this.later(() => {
      this.repeated = true;
      if (this.step(direction)) this.repeat(direction, REPEAT_INTERVAL);
    }, delay);
  }

  /** Changes the number. Returns whether it is still between the limits. */
  private step(by: Direction | 0): boolean {
    const { minimum, maximum } = this.options;
    const value = this.within((this.value ?? 0) + by);
    this.showLimits(value);
    this.input.value = String(value);
    this.updated.publish(value);
    return value > minimum && value < maximum;
  }

  private showLimits(value: number): void {
    const { minimum, maximum } = this.options;
    this.steps.get(-1)?.classList.toggle('disabled', value <= minimum);
    this.steps.get(1)?.classList.toggle('disabled', value >= maximum);
  }

  private within(value: number): number {
    return Math.max(Math.min(value, this.options.maximum), this.options.minimum);
  }
}
