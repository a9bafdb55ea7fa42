/*
 * Cuts the excess off a field's value on each input event, and once at creation for text already
 * there.
 */
import { Widget } from '../../../platform/widget.ts';

export interface TextareaOptions {
  length: number;
  /** Shows the current and the maximum length. */
  $text?: HTMLElement;
}

/** Limits the length of the text in a field. */
export class kp_textarea extends Widget<TextareaOptions> {
  static override defaults: TextareaOptions = { length: 256 };

  protected override create(): void {
    super.create();
    const { element } = this;
    if (!(element instanceof HTMLTextAreaElement)) throw new Error('kp_textarea needs a textarea.');
    this.listenNative(element, 'input', () => this.keep(element));
    this.keep(element);
  }

  private keep(field: HTMLTextAreaElement): void {
    const { length, $text } = this.options;
    // Length counts UTF-16 units, so many emoji use up two. Assigning the value fires no input
    // event, so this does not call itself again.
    if (field.value.length > length) field.value = field.value.slice(0, length);
    if ($text) $text.textContent = `${field.value.length}/${length}`;
  }
}
