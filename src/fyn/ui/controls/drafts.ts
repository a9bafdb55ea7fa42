import { theUser } from '../../../vod/users.ts';

/** What somebody is about to post. */
export interface Draft {
  subject: string;
  text: string;
}

const drafts = new Map<string, Draft>();

/**
 * What the player has begun to write somewhere. It waits there when they have looked at something else, and when an
 * answer was lost.
 */
export function draftOf(place: string): Draft {
  const key = `${theUser.userId}/${place}`;
  const draft = drafts.get(key) ?? { subject: '', text: '' };
  drafts.set(key, draft);
  return draft;
}

/**
 * Takes out what a dialog is about to send: whoever leaves and comes back meanwhile would send it twice. Gives the endings
 * for `act` that put it back for another try.
 */
export function takeOut(draft: Draft, dialog: { close(): void }): Record<'refused' | 'doubted', () => void> {
  const sent = { ...draft };
  Object.assign(draft, { subject: '', text: '' });
  const refused = (): void => {
    if (!draft.subject && !draft.text) Object.assign(draft, sent);
  };
  const doubted = (): void => {
    refused();
    dialog.close();
  };
  return { refused, doubted };
}
