/*
 * Shows the dialog for writing a poll and creates the poll in up to three requests: the thread,
 * the post that marks it as a poll, and the options. `onAction` checks the input, `send` handles
 * the outcome, and `make` does only the steps that are still missing. The fields `thread` and
 * `isMarked` keep the progress between tries, so pressing the button again continues with the same
 * thread. After the last step, the dialog closes and `created` passes the thread on.
 */
import { string } from '../../core/strings.ts';
import { FORUM_SUBJECT_LENGTH } from '../../kp/forum/forums.ts';
import { make } from '../../platform/dom.ts';
import { Signal } from '../../platform/signal.ts';
import { theForumSummary } from '../../vod/caches/forums.ts';
import type { Subject, Topic } from '../../vod/records.ts';
import { forumCreatePost, forumCreateThread } from '../../vod/user/forums.ts';
import { User } from '../../vod/user/user.ts';
import { Alert } from '../../widgets/alert.ts';
import { fyn } from '../fyn.ts';
import { fyn_btnGroup } from '../ui/controls/buttonGroup.ts';
import { emoteButton } from '../ui/controls/emotePicker.ts';
import { type DialogOptions, fyn_dialog } from '../ui/dialogs/dialog.ts';
import { type FailureCallback, onError } from '../ui/screen/failures.ts';
import { actInForum, POLL_MARK } from './shared.ts';

interface SurveyOptions extends DialogOptions {
  topic: Topic;
}

interface Question {
  question: string;
  options: string[];
  days: number;
}

const MIN_CHOICES = 2;
const MAX_CHOICES = 5;
const DAYS = [1, 7, 14];
const Days = fyn_btnGroup<number>;

/** Creates a poll with two to five options. */
export class SurveyDialog extends fyn_dialog<SurveyOptions> {
  static override defaults = { ...fyn_dialog.defaults, simpleClose: false };
  readonly created = new Signal<Subject>();
  private readonly $choices = make('div', 'choices');
  private readonly question = this.line(string('textEnterSurveyQuestion'));
  private readonly days = Days.on(make('div'), {
    btnList: DAYS.map((days) => ({ label: string('labelTimeD', days), btnData: days })),
    value: DAYS[0],
  });
  /** The field that emotes are inserted into. */
  private active = this.question;
  /** The thread of a poll that could not be completed. The next try continues with it. */
  private thread: Subject | undefined;
  /**
   * Whether the marking post exists, so that only the options are missing.
   */
  private isMarked = false;

  protected override create(): void {
    super.create();
    this.element.classList.add('surveyDialog');
    this.setTitle(string('titleSurvey'));
    this.days.element.ariaLabel = string('labelDuration');
    const emotes = emoteButton(() => this.active);
    this.$body.append(this.question, this.$choices, make('div', 'writing', this.days.element, emotes));
    for (let i = 0; i < MIN_CHOICES; i++) this.addChoice();
    this.addButton({ id: 'create', text: string('buttonCreate') });
    this.question.focus();
  }

  /**
   * Empty options are dropped before counting: "Yes", "" and "No" are sent as two options. The
   * first failed check shows its message and nothing is sent.
   */
  protected override onAction(): void {
    const question = this.question.value.trim();
    const options = this.choices()
      .map(({ value }) => value.trim())
      .filter(Boolean);
    if (options.length < MIN_CHOICES) Alert.start('', string('errorSurveyTooFewOptions'));
    else if (question.length > FORUM_SUBJECT_LENGTH) onError('Forum')(413, {});
    else if (!question) Alert.start(string('titleError'), string('errorSurveySubjectMissing'));
    else this.send({ question, options, days: this.days.selectedVal() ?? 1 });
  }

  private line(hint: string): HTMLInputElement {
    const field = make('input', 'searchField');
    // `maxLength` limits what the player types, but not a value set by code. The question's length
    // is therefore checked again in `onAction`.
    Object.assign(field, { maxLength: FORUM_SUBJECT_LENGTH, placeholder: hint, ariaLabel: hint });
    this.listenNative(field, 'focus', () => {
      this.active = field;
      // Keeps one spare field below the one in use: entering the second of two options adds a
      // third, and so on up to `MAX_CHOICES`. The question is not inside `$choices`, so it adds
      // nothing.
      if (field === this.choices().at(-1)) this.addChoice();
    });
    return field;
  }

  private choices(): HTMLInputElement[] {
    return [...this.$choices.querySelectorAll('input')];
  }

  private addChoice(): void {
    if (this.choices().length < MAX_CHOICES)
      this.$choices.append(this.line(string('placeholderSurveyOption')));
  }

  private send(question: Question): void {
    actInForum<Subject>(this, (...callbacks) => this.make(question, ...callbacks), {
      onSuccess: (thread) => {
        // The cached summary holds the number of threads per topic, which has just changed.
        theForumSummary.del();
        this.close();
        this.created.publish(thread);
      },
      // If the thread exists, the player can safely send the options again. Otherwise, another try might create a
      // second thread.
      onLostResponse: () => {
        if (!this.thread) this.close();
      },
    });
  }

  /** Creates the parts that are still missing: the thread, the post that marks it as a poll, and the options. */
  private make(
    { question, options, days }: Question,
    success: (thread: Subject) => void,
    fail: FailureCallback,
  ): void {
    const { _id: topicId, cId: categoryId } = this.options.topic;
    const offer = (thread: Subject): void => {
      // Set before the request, because the marking post exists as soon as this step is reached.
      // If the options are refused, the next try repeats only this request.
      this.isMarked = true;
      const poll = { categoryId, topicId, options, days };
      fyn.api.createForumPoll(thread._id, poll, () => success(thread), fail);
    };
    const continueWith = (thread: Subject): void => {
      this.thread = thread;
      // The thread already carries the question as its subject, so the question can no longer
      // change. Options and duration can.
      this.question.disabled = true;
    };
    if (!this.thread) {
      forumCreateThread(
        User.instance,
        topicId,
        question,
        POLL_MARK,
        (thread) => {
          // The thread has to be stored before the options are sent. Otherwise, a failure there
          // would make the next try create a second thread.
          continueWith(thread);
          offer(thread);
        },
        (status, { subject, ...error }) => {
          // A failure that brings a subject means that the thread exists without its first post.
          // `isMarked` stays false, so the next try begins with that post.
          if (subject) continueWith(subject);
          fail(status, error);
        },
      );
    } else if (this.isMarked) offer(this.thread);
    else {
      const { thread } = this;
      forumCreatePost(User.instance, thread._id, POLL_MARK, () => offer(thread), fail);
    }
  }
}
