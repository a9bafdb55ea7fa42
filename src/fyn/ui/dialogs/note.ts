import { string } from '../../../core/strings.ts';
import { make } from '../../../platform/dom.ts';
import { Signal } from '../../../platform/signal.ts';
import { onClick } from '../../../widgets/taps.ts';
import type { Draft } from '../controls/drafts.ts';
import { emoteButton } from '../controls/emotePicker.ts';
import { fyn_dialog } from './dialog.ts';
import { WritingDialog, type WritingOptions } from './writingDialog.ts';

export interface NoteOptions extends WritingOptions {
  /** The current text of the note. */
  text: string;
  /** Placeholder of the empty field. */
  hint: string;
  /** Label of the button that submits the note. */
  submit?: string;
}

/** Maximum number of characters in notes and in messages to all friends. */
const LONGEST = 200;

/** Lets the player write a few lines for several others, such as the note on their farm's sign. */
export class fyn_note extends WritingDialog<NoteOptions> {
  static override defaults: Omit<NoteOptions, 'draft'> = { ...fyn_dialog.defaults, text: '', hint: '' };
  readonly submitted = new Signal<string>();
  private readonly field = make('textarea', 'noteField');

  protected override create(): void {
    super.create();
    const { field } = this;
    const { text, hint, title, submit } = this.options;
    this.element.id = 'editNote';
    const value = this.begun.text || text;
    Object.assign(field, { maxLength: LONGEST, value, placeholder: hint, ariaLabel: hint || title });
    const clear = make('button', 'button quiet clear', string('buttonEmpty'));
    onClick(clear, () => {
      field.value = '';
      field.focus();
    });
    this.$body.append(field, make('div', 'writing', emoteButton(field), clear));
    this.addButton({ id: 'submit', text: submit ?? string('buttonSave') });
    this.addButton({ id: 'cancel', text: string('buttonCancel'), quiet: true });
    field.focus();
  }

  protected override written(): Draft {
    const { value } = this.field;
    return { subject: '', text: value === this.options.text ? '' : value };
  }

  protected override onAction(id: string): void {
    if (id === 'submit') this.submitted.publish(this.field.value.slice(0, LONGEST));
    else this.discardText();
  }
}
