import { string } from '../../../core/strings.ts';
import { type Content, make } from '../../../platform/dom.ts';
import { Signal } from '../../../platform/signal.ts';
import { gc_text } from '../../../widgets/text.ts';
import { emoteButton } from '../controls/emotePicker.ts';
import { type DialogOptions, fyn_dialog } from './dialog.ts';

export interface UserInputOptions extends DialogOptions {
  /** Content above the field, such as the message that the player answers. */
  message: Content;
  /** Placeholder of the empty field. */
  defaultText: string;
  /** Label of the button that sends the text. */
  button?: string;
  /** Maximum number of characters. */
  longest?: number;
}

/** Asks for a short message to other players. The caller sends it, and closes the dialog after success. */
export class fyn_userInput<O extends UserInputOptions = UserInputOptions> extends fyn_dialog<O> {
  static override defaults = { ...fyn_dialog.defaults, message: '', defaultText: '' };
  /** Never an empty text. */
  readonly posted = new Signal<string>();
  private field: gc_text | undefined;

  protected override create(): void {
    super.create();
    const { message, defaultText, button, longest } = this.options;
    this.element.id = 'userInputDlg';
    this.field = gc_text.on(make('div', 'flex1'), { defaultText, inline: 0, target: 'post' });
    if (longest) this.field.textbox().maxLength = longest;
    const row = make('div', 'writing', emoteButton(this.field.textbox()), this.field.element);
    this.$body.append(make('div', 'message', message), row);
    this.addButton({ id: 'post', text: button ?? string('buttonPost') });
    this.field.keyboard();
  }

  protected text(): string {
    return this.field?.text().trim() ?? '';
  }

  protected override onAction(): void {
    const text = this.text();
    if (text) this.posted.publish(text);
  }
}
