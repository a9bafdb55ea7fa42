import { string, type TextKey } from '../../../core/strings.ts';
import { make } from '../../../platform/dom.ts';
import { Signal } from '../../../platform/signal.ts';
import { Widget } from '../../../platform/widget.ts';
import { onClick } from '../../../widgets/taps.ts';

export interface IncrementerOptions {
  /** What the number is, for who cannot see what stands beside it. */
  label: TextKey;
  value: number;
  minimum: number;
  maximum: number;
}

type Direction = 1 | -1;

const WHOLE = /^\d+$/;
const HELD = 200;
const REPEAT = 100;

/** A number between a minus and a plus, which go on counting while they are held. */
export class fyn_incrementer<O extends IncrementerOptions = IncrementerOptions> extends Widget<O> {
  static override defaults: IncrementerOptions = {
    label: 'labelHowMany',
    value: 0,
    minimum: 0,
    maximum: Number.POSITIVE_INFINITY,
  };
  /** Tells the number as it is typed; nothing where it is none. */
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
    // What is no number stays as it was typed: whoever asks for the number then says so.
    this.listenNative(input, 'change', () => this.value !== undefined && this.step(0));
    this.listenNative(input, 'input', () => {
      this.showLimits(this.value ?? 0);
      this.updated.tell(this.value);
    });
    // What is typed takes the place of the number: a "5" before or behind it would be far more.
    this.listenNative(input, 'focus', () => input.select());
    this.step(0);
  }

  /** The number as it stands, and no more than there is; nothing where too little is typed, or no number. */
  get value(): number | undefined {
    const { value } = this.input;
    return WHOLE.test(value) && Number(value) >= this.options.minimum
      ? this.within(Number(value))
      : undefined;
  }

  /** Whether nothing is typed: where a number is optional, that is no mistake. */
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
        this.repeat(direction, HELD);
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
        // Once the tap that may come of this press has been heard: a key, which presses nothing before, counts anew.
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
      if (this.step(direction)) this.repeat(direction, REPEAT);
    }, delay);
  }

  /** Tells whether the number can go further. */
  private step(by: Direction | 0): boolean {
    const { minimum, maximum } = this.options;
    const value = this.within((this.value ?? 0) + by);
    this.showLimits(value);
    this.input.value = String(value);
    this.updated.tell(value);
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
