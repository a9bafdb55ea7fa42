/*
 * Opens a dialog with one text field and posts its content as a reply to a given forum thread. The
 * caller of post() supplies the thread and a callback. A press on the button trims and checks the
 * text first, and only then sends it through act(). Success closes the dialog and fires the
 * callback, while a failure goes to tell() and leaves the dialog open with its text.
 */
import { string, type TextKey } from '../../core/strings.ts';
import { isRude } from '../../kp/forum/forums.ts';
import { make } from '../../platform/dom.ts';
import { Signal } from '../../platform/signal.ts';
import { Alert } from '../../widgets/alert.ts';
import type { GameError } from '../api/records.ts';
import { CONFIG } from '../config.ts';
import { fyn } from '../fyn.ts';
import { writingRow } from '../ui/controls/writing.ts';
import { type DialogOptions, fyn_dialog } from '../ui/dialogs/dialog.ts';
import { act } from '../ui/screen/act.ts';
import { onError } from '../ui/screen/failures.ts';

/** A post in the forum is not longer, but for those who look after it. */
export const DERBY_FORUM_POST_LENGTH = 400;
/**
 * Handed to the same onError('Derby') reporter as a failed request, so local checks and server
 * errors take one route.
 */
const TOO_LONG = 413;
const EMPTY = 400;

interface PostOptions extends DialogOptions {
  threadId: string;
}

class DerbyPost extends fyn_dialog<PostOptions> {
  readonly posted = new Signal();
  private readonly field = make('textarea', 'noteField');

  protected override create(): void {
    super.create();
    const { field } = this;
    field.id = 'textReply';
    field.dir = 'auto';
    field.ariaLabel = this.options.title ?? null;
    this.$body.append(field, writingRow(field, DERBY_FORUM_POST_LENGTH));
    this.addButton({ id: 'post', text: string('buttonPost') });
    field.focus();
  }

  /** A text that could not be sent stays, for another try. */
  protected override onAction(): void {
    // Whitespace alone counts as empty. The length is checked after trimming, so 400 characters
    // plus trailing spaces still pass. With CONFIG.mod set, the limit does not apply.
    const text = this.field.value.trim();
    if (!text) return onError('Derby')(EMPTY);
    if (!CONFIG.mod && text.length > DERBY_FORUM_POST_LENGTH) return onError('Derby')(TOO_LONG);
    act(this, (...answer) => fyn.api.forumCreatePost(this.options.threadId, text, ...answer), {
      context: 'Derby',
      tell,
      done: () => {
        this.close();
        this.posted.tell();
      },
    });
  }
}

function tell(error: GameError): void {
  if (isRude(error)) Alert.start('', string('errorProfanity'));
  else onError('Derby')(error);
}

/** Lets the player say something about derbies, where everybody can read it. */
export function post(title: TextKey, threadId: string, done: () => void): void {
  DerbyPost.on(make('div'), { title: string(title), threadId }).posted.hear(done);
}
