/*
 * Opens a note dialog and broadcasts its text to the player's friends. On success the dialog
 * closes and a toast confirms it; an error goes to the caller's `explainError`, and nothing here
 * closes the dialog then.
 */
import { string } from '../../../core/strings.ts';
import { make } from '../../../platform/dom.ts';
import type { GameError } from '../../api/records.ts';
import { fyn } from '../../fyn.ts';
import { draftOf } from '../controls/drafts.ts';
import { fyn_note } from '../dialogs/note.ts';
import { smokeySimple } from '../dialogs/toast.ts';
import { sendChange } from '../screen/sendChange.ts';

/** Lets the player send a short message to all friends. The callback reports an error from the server. */
export function shoutOut(explainError: (error: GameError) => void): void {
  const dialog = fyn_note.on(make('div'), {
    title: string('labelShoutOut'),
    draft: draftOf('shoutOut'),
    hint: string('bodyShoutOutFriends'),
    submit: string('buttonPost'),
  });
  dialog.submitted.addListener((text) => {
    // Blank text is ignored and the dialog stays open. Other text is sent as typed, including
    // spaces around it.
    if (!text.trim()) return;
    sendChange(dialog, (...heard) => fyn.api.broadcast(text, ...heard), {
      ...dialog.sending(),
      explainError,
      onSuccess: () => {
        dialog.close();
        smokeySimple(string('bodyShoutOutSent'));
      },
    });
  });
}
