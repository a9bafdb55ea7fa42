import { make } from '../../../platform/dom.ts';
import { html } from '../../../platform/markup.ts';
import { Signal } from '../../../platform/signal.ts';
import { Widget } from '../../../platform/widget.ts';
import { onEnter } from '../../../widgets/enterKey.ts';

interface InputOptions {
  label: string;
  /** Name of the icon before the label. */
  icon: string;
}

/** A form field with its label, on a `label` element. */
abstract class fyn_input<
  F extends HTMLInputElement | HTMLSelectElement,
  O extends InputOptions,
> extends Widget<O> {
  /** Fires when the player leaves the field after a change. */
  readonly changed = new Signal<string>();
  abstract readonly input: F;

  protected override create(): void {
    super.create();
    const { element, input } = this;
    const { label, icon } = this.options;
    element.classList.add('field');
    const caption = make('span', 'caption', html`${icon && html`<i class="fi-${icon}"></i>`} ${label}`);
    element.append(caption, input);
    this.listenNative(input, 'change', () => this.changed.publish(this.text()));
  }

  text(): string {
    return this.input.value;
  }

  /** Disables the field, so that it only shows its value. */
  lock(): void {
    this.input.disabled = true;
    this.element.classList.add('locked');
  }
}

export interface TextboxOptions extends InputOptions {
  text: string;
  /** Type of the input: "text", "email", "password" or "date"; "search" adds a button that clears it. */
  type: string;
  /** What the browser may fill in, such as "email". */
  autocomplete: AutoFill;
  /** Runs when the player presses Enter. */
  target?: () => void;
}

/** A field for a line of text or a date. */
export class fyn_textbox<O extends TextboxOptions = TextboxOptions> extends fyn_input<HTMLInputElement, O> {
  static override defaults = { label: '', icon: '', text: '', type: 'text', autocomplete: 'off' as AutoFill };
  readonly input = make('input');

  protected override create(): void {
    const { type, text, autocomplete, target } = this.options;
    Object.assign(this.input, { type, autocomplete, value: text });
    super.create();
    if (target) this.listenNative(this.input, 'keydown', onEnter(target));
  }

  set(text: string): void {
    this.input.value = text;
  }
}

export interface ListOptions extends InputOptions {
  list: readonly { text: string; val: string | number }[];
  val: string | number;
}

/** A field with a list of options. */
export class fyn_list<O extends ListOptions = ListOptions> extends fyn_input<HTMLSelectElement, O> {
  static override defaults = { label: '', icon: '', val: '' };
  readonly input = make('select');

  protected override create(): void {
    const { list, val } = this.options;
    for (const { text, val: value } of list) this.addOption(text, value);
    // Without a matching option, the first one stays selected.
    if (list.some((entry) => entry.val === val)) this.input.value = String(val);
    super.create();
  }

  addOption(text: string, value: string | number): void {
    this.input.add(new Option(text, String(value)));
  }
}
