import { string } from '../../../core/strings.ts';
import { make } from '../../../platform/dom.ts';
import { Signal } from '../../../platform/signal.ts';
import { isBusy } from '../../../widgets/busy.ts';
import { onClick } from '../../../widgets/taps.ts';
import { draftOf } from '../controls/drafts.ts';
import { emoteButton } from '../controls/emotePicker.ts';
import { type DialogOptions, fyn_dialog } from './dialog.ts';

export interface NoteOptions extends DialogOptions {
  /** Where it stands: what the player has begun there waits for them. */
  place: string;
  /** What the note says by now. */
  text: string;
  /** What the empty field says. */
  hint: string;
  /** What the button says that hands the note over. */
  submit?: string;
}

/** Notes and shout-outs are not longer. */
const LONGEST = 200;

/** Lets the player write a few lines to many. Who opens it sends them, and closes it when that has worked. */
export class fyn_note extends fyn_dialog<NoteOptions> {
  static override defaults: Omit<NoteOptions, 'place'> = { ...fyn_dialog.defaults, text: '', hint: '' };
  readonly submitted = new Signal<string>();
  private readonly field = make('textarea', 'noteField');
  private draft = { text: '' };

  protected override create(): void {
    super.create();
    const { field } = this;
    const { text, hint, title, submit } = this.options;
    this.element.id = 'editNote';
    this.draft = draftOf(this.options.place);
    const value = this.draft.text || text;
    Object.assign(field, { maxLength: LONGEST, value, placeholder: hint, ariaLabel: hint || title });
    const keep = (): void => {
      this.draft.text = field.value === text ? '' : field.value;
    };
    // What is on its way is no draft any more.
    this.listenNative(field, 'input', () => isBusy(this) || keep());
    const clear = make('button', 'button quiet clear', string('buttonEmpty'));
    onClick(clear, () => {
      field.value = '';
      keep();
      field.focus();
    });
    this.$body.append(field, make('div', 'writing', emoteButton(field), clear));
    this.addButton({ id: 'submit', text: submit ?? string('buttonSave') });
    this.addButton({ id: 'cancel', text: string('buttonCancel'), quiet: true });
    field.focus();
  }

  protected override onAction(id: string): void {
    if (id === 'submit') this.submitted.tell(this.field.value.slice(0, LONGEST));
    else this.forget();
  }

  /** The player has sent it, or does not want it any more. */
  forget(): void {
    this.close();
    this.draft.text = '';
  }
}
