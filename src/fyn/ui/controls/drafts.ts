import { theUser } from '../../../vod/users.ts';

/** What somebody is about to post. */
export interface Draft {
  subject: string;
  text: string;
  /** Another one, with a subject of its own, which waits for its turn. */
  next?: Draft;
}

const drafts = new Map<string, Draft>();
const lines = new Map<string, string[]>();

/** What the player has begun to write somewhere. It waits there while no field shows it. */
export function draftOf(place: string): Draft {
  const key = `${theUser.userId}/${place}`;
  const draft = drafts.get(key) ?? { subject: '', text: '' };
  drafts.set(key, draft);
  return draft;
}

/** The same where one line is sent after the other, such as in a chat. Each stays as it is. */
export function linesOf(place: string): string[] {
  const key = `${theUser.userId}/${place}`;
  const waiting = lines.get(key) ?? [];
  lines.set(key, waiting);
  return waiting;
}

/** Takes out what a field shows from now on. */
export function takeOut(draft: Draft): Draft {
  const { subject, text, next } = draft;
  Object.assign(draft, { subject: '', text: '', next: undefined }, next);
  return { subject, text };
}

/** Leaves there what has not been sent, before what has been written since. */
export function putBack(draft: Draft, { subject, text }: Draft): void {
  if (subject && draft.subject) {
    Object.assign(draft, { subject, text, next: { ...draft } });
    return;
  }
  draft.subject ||= subject;
  draft.text = `${text} ${draft.text}`.trim();
}
