import { theUser } from '../../../vod/users.ts';

/** A text that the player has not posted yet. */
export interface Draft {
  subject: string;
  text: string;
  /** The next draft, if a second one has its own subject. */
  next?: Draft;
}

const drafts = new Map<string, Draft>();
const lines = new Map<string, string[]>();

/** Returns the player's draft for a place, such as a thread. It contains the text while no field shows it. */
export function draftOf(place: string): Draft {
  const key = `${theUser.userId}/${place}`;
  const draft = drafts.get(key) ?? { subject: '', text: '' };
  drafts.set(key, draft);
  return draft;
}

/**
 * Returns the player's unsent lines for a place where they send one after another, such as a chat. Lines are never
 * merged.
 */
export function unsentLines(place: string): string[] {
  const key = `${theUser.userId}/${place}`;
  const waiting = lines.get(key) ?? [];
  lines.set(key, waiting);
  return waiting;
}

/** Removes a text from the draft, to show it in a field. */
export function extractDraft(draft: Draft): Draft {
  const { subject, text, next } = draft;
  Object.assign(draft, { subject: '', text: '', next: undefined }, next);
  return { subject, text };
}

/** Puts an unsent text back into the draft, before any newer text. */
export function restoreDraft(draft: Draft, { subject, text }: Draft): void {
  if (subject && draft.subject) {
    Object.assign(draft, { subject, text, next: { ...draft } });
    return;
  }
  draft.subject ||= subject;
  draft.text = `${text} ${draft.text}`.trim();
}
