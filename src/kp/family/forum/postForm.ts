/*
 * Shows a dialog with a text field and, for a new thread, a field for the subject. When the player
 * chooses OK, submit() trims and checks the input, then either shows an error or publishes it
 * through `written`. Nothing is sent or closed here, so after an error the player's text is still
 * in the dialog.
 */
import { error, string } from '../../../core/strings.ts';
import { make } from '../../../platform/dom.ts';
import { Signal } from '../../../platform/signal.ts';
import { Alert } from '../../../widgets/alert.ts';
import { gc_popup, type PopupOptions } from '../../../widgets/popup.ts';
import { gc_text } from '../../../widgets/text.ts';
import { FORUM_POST_LENGTH, FORUM_SUBJECT_LENGTH } from '../../forum/forums.ts';
import { kp_textarea } from '../words/textarea.ts';
import './texts.ts';

interface PostOptions extends PopupOptions {
  /** The text to which the player replies. */
  quote: string;
  /** Set for a new thread. */
  asksSubject: boolean;
}

/** Dialog for writing a post. Its creator sends the text, and closes the dialog after a success. */
export class PostForm extends gc_popup<PostOptions> {
  static override defaults: PostOptions = {
    ...gc_popup.defaults,
    shade: true,
    quote: '',
    asksSubject: false,
  };
  /** The text is never empty. */
  readonly written = new Signal<{ subject: string; text: string }>();
  private readonly field = make('textarea');

  protected override create(): void {
    super.create();
    const { field, options } = this;
    this.element.classList.add('forumPopup');
    // Created before the quote and the text field are appended, because it adds itself to the body
    // and has to come first.
    const subject = options.asksSubject ? this.subjectField() : undefined;
    if (options.quote)
      this.body().append(Object.assign(make('blockquote', '', options.quote), { dir: 'auto' }));
    const $text = make('small', 'length');
    Object.assign(field, { placeholder: string('hintPost'), ariaLabel: string('hintPost'), dir: 'auto' });
    kp_textarea.on(field, { length: FORUM_POST_LENGTH, $text });
    this.body().append(field, $text);
    // The subject is undefined if none is asked for, but '' if it was left empty; submit() relies
    // on this difference.
    this.chosen.addListener(() => this.submit(subject?.text().trim()));
    (subject?.textbox() ?? field).focus();
  }

  private subjectField(): gc_text {
    const place = make('div');
    this.body().append(place);
    return gc_text.on(place, { inline: 0, defaultText: string('textSubject') });
  }

  /**
   * The subject is checked before the text, and one error is shown at a time. A subject of 256
   * characters passes, one of 257 is refused.
   */
  private submit(subject?: string): void {
    const text = this.field.value.trim();
    if (subject === '') refuse('Subject', 400);
    else if (subject && subject.length > FORUM_SUBJECT_LENGTH) refuse('Forum', 413);
    else if (!text) refuse('Forum', 400);
    else this.written.publish({ subject: subject ?? '', text });
  }
}

const refuse = (context: string, status: number): void =>
  void Alert.start(string('titleError'), error(context, status));
