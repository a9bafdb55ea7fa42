import type { ApiError } from '../../core/http.ts';
import { pluralOf } from '../../core/language.ts';
import { string, type TextKey } from '../../core/strings.ts';
import { isRecord } from '../../vod/merge.ts';
import type { Post, Subject, Topic } from '../../vod/records.ts';
import './texts.ts';

/** What the forums of every game of the family have in common. */

/** Threads or posts on a page. */
export const FORUM_COUNT = 10;
export const FORUM_SUBJECT_LENGTH = 256;
/** Moderators may write more than that. */
export const FORUM_POST_LENGTH = 400;

/** So many pages hold so many entries. */
export const pagesOf = (count: number): number => Math.ceil(count / FORUM_COUNT);

/** The last page of so many entries, by its offset. */
export const lastOffset = (count: number): number => Math.max(pagesOf(count) - 1, 0) * FORUM_COUNT;

/** What a text of a poll says, such as the name of a topic of polls; nothing for any other text. */
export function readPoll(text: string): Record<string, unknown> | undefined {
  try {
    const content: unknown = JSON.parse(text);
    return isRecord(content) && content.isVote ? content : undefined;
  } catch {
    return undefined;
  }
}

/** What players call a topic. */
export const nameOf = ({ name }: Topic): string => String(readPoll(name)?.tName ?? name);

/** How the service marks a post with words that it does not want. */
const RUDE = 501;

export const isRude = ({ status, code }: ApiError): boolean => status === 406 && code === RUDE;

/** A post that the player has just written is shown even where the service does not list it yet. */
export const withMine = (posts: Post[], mine?: Post): Post[] =>
  mine && !posts.some(({ userId, created }) => userId === mine.userId && created === mine.created)
    ? [...posts, mine]
    : posts;

/** Such as "1 reply" and "2 replies". */
export const counted = (count: number, one: TextKey, many: TextKey): string =>
  `${count} ${string(pluralOf(count, one, many))}`;

/** How many have answered what opens a thread. */
export const repliesTo = ({ count }: Pick<Subject, 'count'>): string =>
  counted(Math.max(count - 1, 0), 'labelReply', 'labelReplies');
