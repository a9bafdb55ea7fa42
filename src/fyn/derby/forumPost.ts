/*
 * Opens a dialog for a post to the forum thread with the given id and sends the text through the
 * shared API client. Submitting raises `posted`, which starts the request. Only its success closes
 * the dialog, shows a short confirmation and calls `done`; a failure goes to `showPostError`
 * instead.
 */
import { string, type TextKey } from '../../core/strings.ts';
import { isRude } from '../../kp/forum/forums.ts';
import { make } from '../../platform/dom.ts';
import { Alert } from '../../widgets/alert.ts';
import type { GameError } from '../api/records.ts';
import { CONFIG } from '../config.ts';
import { fyn } from '../fyn.ts';
import { draftOf } from '../ui/controls/drafts.ts';
import { PostDialog } from '../ui/dialogs/postDialog.ts';
import { smokeySimple } from '../ui/dialogs/toast.ts';
import { onError } from '../ui/screen/failures.ts';
import { sendChange } from '../ui/screen/sendChange.ts';

/** Maximum number of characters in a forum post. Moderators have no limit. */
const DERBY_FORUM_POST_LENGTH = 400;

/** Lets the player write about derbies in the public forum. */
export function postToForum(title: TextKey, threadId: string, done: () => void): void {
  // A `longest` of 0 stands for no limit, which is what moderators get.
  const dialog = PostDialog.on(make('div'), {
    title: string(title),
    submit: string('buttonPost'),
    draft: draftOf(threadId),
    longest: CONFIG.mod ? 0 : DERBY_FORUM_POST_LENGTH,
    context: 'Derby',
  });
  dialog.posted.addListener(({ text }) =>
    sendChange(dialog, (...callbacks) => fyn.api.forumCreatePost(threadId, text, ...callbacks), {
      ...dialog.sending(),
      context: 'Derby',
      explainError: showPostError,
      onSuccess: () => {
        dialog.close();
        smokeySimple(string('bodySuccess'));
        done();
      },
    }),
  );
}

/**
 * Rude wording is something the player can correct, so it gets its own alert instead of the
 * general error handling.
 */
function showPostError(error: GameError): void {
  if (isRude(error)) Alert.start('', string('errorProfanity'));
  else onError('Derby')(error);
}
