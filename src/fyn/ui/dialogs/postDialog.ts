import { string } from '../../../core/strings.ts';
import { FORUM_POST_LENGTH, FORUM_SUBJECT_LENGTH } from '../../../kp/forum/forums.ts';
import { make } from '../../../platform/dom.ts';
import { Signal } from '../../../platform/signal.ts';
import type { Draft } from '../controls/drafts.ts';
import { writingRow } from '../controls/writingRow.ts';
import { onError } from '../screen/failures.ts';
import { fyn_dialog } from './dialog.ts';
import { WritingDialog, type WritingOptions } from './writingDialog.ts';
import '../../../kp/forum/texts.ts';

export interface PostOptions extends WritingOptions {
  /** Label of the button that posts. */
  submit: string;
  /** Also asks for a subject, for a new thread. */
  asksSubject: boolean;
  /** Maximum number of characters; 0 for no limit. */
  longest: number;
  /** Selects the error messages. */
  context: 'Forum' | 'Derby';
}

/** A dialog in which the player writes a post. */
export class PostDialog extends WritingDialog<PostOptions> {
  static override defaults: Omit<PostOptions, 'draft' | 'submit'> = {
    ...fyn_dialog.defaults,
    asksSubject: false,
    longest: FORUM_POST_LENGTH,
    context: 'Forum',
  };
  /** The text is never empty. */
  readonly posted = new Signal<Draft>();
  private readonly subject = make('input', 'searchField');
  private readonly field = make('textarea', 'noteField');

  protected override create(): void {
    super.create();
    const { subject, field, begun } = this;
    const { asksSubject, longest, submit } = this.options;
    const [about, hint] = [string('textSubject'), string('hintPost')];
    this.element.classList.add('postDialog');
    Object.assign(subject, {
      value: begun.subject,
      maxLength: FORUM_SUBJECT_LENGTH,
      placeholder: about,
      ariaLabel: about,
    });
    Object.assign(field, { value: begun.text, dir: 'auto', placeholder: hint, ariaLabel: hint });
    if (asksSubject) this.$body.append(subject);
    this.$body.append(field, writingRow(field, longest));
    this.addButton({ id: 'post', text: submit });
    (asksSubject ? subject : field).focus();
  }

  protected override written(): Draft {
    return { subject: this.subject.value, text: this.field.value };
  }

  protected override onAction(): void {
    const { asksSubject, longest, context } = this.options;
    const [subject, text] = [this.subject.value.trim(), this.field.value.trim()];
    const tooLong = subject.length > FORUM_SUBJECT_LENGTH || (longest && text.length > longest);
    if (tooLong) onError(context)(413, {});
    else if (asksSubject && !subject) onError('Subject')(400, {});
    else if (!text) onError(context)(400, {});
    else this.posted.publish({ subject, text });
  }
}
