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
 * Takes out what is being sent: whoever leaves and comes back meanwhile would send it twice. What it gives puts the text
 * back for another try.
 */
export function takeOut(draft: Draft): () => void {
  const sent = { ...draft };
  Object.assign(draft, { subject: '', text: '' });
  return () => {
    if (!draft.subject && !draft.text) Object.assign(draft, sent);
  };
}
