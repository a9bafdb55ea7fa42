import { string } from '../../../core/strings.ts';
import { FORUM_POST_LENGTH, FORUM_SUBJECT_LENGTH } from '../../../kp/forum/forums.ts';
import { make } from '../../../platform/dom.ts';
import { Signal } from '../../../platform/signal.ts';
import { isBusy } from '../../../widgets/busy.ts';
import type { Draft } from '../controls/drafts.ts';
import { writingRow } from '../controls/writing.ts';
import { onError } from '../screen/failures.ts';
import { type DialogOptions, fyn_dialog } from './dialog.ts';
import '../../../kp/forum/texts.ts';

export interface PostOptions extends DialogOptions {
  /** What stands there at first. It follows what the player types. */
  draft: Draft;
  /** What the button says that posts it. */
  submit: string;
  /** For a new thread. */
  asksSubject: boolean;
  /** How long the text may be; 0 for any length. */
  longest: number;
  /** Whose words tell what is missing. */
  context: 'Forum' | 'Derby';
}

/** Asks for a post. Who opens it sends what was written, and closes it when that has worked. */
export class PostDialog extends fyn_dialog<PostOptions> {
  static override defaults: Omit<PostOptions, 'draft' | 'submit'> = {
    ...fyn_dialog.defaults,
    asksSubject: false,
    longest: FORUM_POST_LENGTH,
    context: 'Forum',
  };
  /** Never an empty text. */
  readonly posted = new Signal<Draft>();
  private readonly subject = make('input', 'searchField');
  private readonly field = make('textarea', 'noteField');

  protected override create(): void {
    super.create();
    const { draft, asksSubject, longest, submit } = this.options;
    this.element.classList.add('postDialog');
    const { field } = this;
    field.dir = 'auto';
    Object.assign(field, {
      value: draft.text,
      placeholder: string('hintPost'),
      ariaLabel: string('hintPost'),
    });
    // What is on its way is no draft any more.
    this.listenNative(this.element, 'input', () => isBusy(this) || this.keep());
    if (asksSubject) this.$body.append(this.subjectField());
    this.$body.append(field, writingRow(field, longest));
    this.addButton({ id: 'post', text: submit });
    (this.$body.querySelector('input') ?? field).focus();
  }

  protected override onAction(): void {
    const { draft, asksSubject, longest, context } = this.options;
    this.keep();
    const [subject, text] = [draft.subject.trim(), draft.text.trim()];
    const tooLong = subject.length > FORUM_SUBJECT_LENGTH || (longest && text.length > longest);
    if (tooLong) onError(context)(413, {});
    else if (asksSubject && !subject) onError('Subject')(400, {});
    else if (!text) onError(context)(400, {});
    else this.posted.tell({ subject, text });
  }

  private keep(): void {
    Object.assign(this.options.draft, { subject: this.subject.value, text: this.field.value });
  }

  private subjectField(): HTMLElement {
    const { draft } = this.options;
    const hint = string('textSubject');
    const look = {
      value: draft.subject,
      maxLength: FORUM_SUBJECT_LENGTH,
      placeholder: hint,
      ariaLabel: hint,
    };
    return Object.assign(this.subject, look);
  }
}
