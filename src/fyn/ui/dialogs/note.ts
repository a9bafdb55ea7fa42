import { string } from '../../../core/strings.ts';
import { make } from '../../../platform/dom.ts';
import { Signal } from '../../../platform/signal.ts';
import { onClick } from '../../../widgets/taps.ts';
import type { Draft } from '../controls/drafts.ts';
import { emoteButton } from '../controls/emotePicker.ts';
import { fyn_dialog } from './dialog.ts';
import { WritingDialog, type WritingOptions } from './writingDialog.ts';

export interface NoteOptions extends WritingOptions {
  /** What the note says by now. */
  text: string;
  /** What the empty field says. */
  hint: string;
  /** What the button says that hands the note over. */
  submit?: string;
}

/** Notes and shout-outs are not longer. */
const LONGEST = 200;

/** Lets the player write a few lines to many. */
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
    if (id === 'submit') this.submitted.tell(this.field.value.slice(0, LONGEST));
    else this.forget();
  }
}
