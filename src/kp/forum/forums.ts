import type { ApiError } from '../../core/http.ts';
import { pluralOf } from '../../core/language.ts';
import { string, type TextKey } from '../../core/strings.ts';
import { isRecord } from '../../vod/merge.ts';
import type { Post, Subject, Topic } from '../../vod/records.ts';
import './texts.ts';

/** Shared by the forums of all games. */

/** Threads or posts per page. */
export const FORUM_COUNT = 10;
export const FORUM_SUBJECT_LENGTH = 256;
/** Characters. Moderators may write more. */
export const FORUM_POST_LENGTH = 400;

/** Returns the number of pages for a number of entries. */
export const pagesOf = (count: number): number => Math.ceil(count / FORUM_COUNT);

/** Returns the offset of the last page for a number of entries. */
export const lastOffset = (count: number): number => Math.max(pagesOf(count) - 1, 0) * FORUM_COUNT;

/** Returns the content of a poll, such as the name of a topic of polls, or undefined if the text is no poll. */
export function readPoll(text: string): Record<string, unknown> | undefined {
  try {
    const content: unknown = JSON.parse(text);
    return isRecord(content) && content.isVote ? content : undefined;
  } catch {
    return undefined;
  }
}

/** Returns the name of a topic as shown to players. */
export const nameOf = ({ name }: Topic): string => String(readPoll(name)?.tName ?? name);

/** The server's error code for a post with forbidden words. */
const PROFANITY_CODE = 501;

export const isRude = ({ status, code }: ApiError): boolean => status === 406 && code === PROFANITY_CODE;

/** Adds the player's new post if the server does not list it yet. */
export const withMine = (posts: Post[], mine?: Post): Post[] =>
  mine && !posts.some(({ userId, created }) => userId === mine.userId && created === mine.created)
    ? [...posts, mine]
    : posts;

/** Returns a text such as "1 reply" or "2 replies". */
export const counted = (count: number, one: TextKey, many: TextKey): string =>
  `${count} ${string(pluralOf(count, one, many))}`;

/** Returns the number of replies: all posts except the first one. */
export const repliesTo = ({ count }: Pick<Subject, 'count'>): string =>
  counted(Math.max(count - 1, 0), 'labelReply', 'labelReplies');
