/*
 * Reads and changes the forums on the server in the name of the player `me`. Lists of topics and
 * posts are checked against their shapes before the caller gets them, while answers to changes are
 * passed on as they come. Topics are the only records stored here, in `theTopics`. Creating a
 * thread takes two requests in a row, because the first post needs the id of the new thread.
 */
import type { ApiError, ChangeFail, ChangeOk, Fail, Ok } from '../../core/http.ts';
import { below, type Path } from '../../core/path.ts';
import { theTopics } from '../caches/forums.ts';
import { api } from '../http.ts';
import { postShape, topicShape } from '../recordShapes.ts';
import type { Post, Subject, Topic } from '../records.ts';
import { listOf, reading } from '../shapes.ts';
import type { User } from './user.ts';

/** The forums: topics hold threads ("subjects"), threads hold posts. */

const forums = below(api`/forums`);
/**
 * Base path for deleting a thread and for its `/sticky` and `/lock` settings. It needs the topic's
 * id as well as the thread's, whereas posts are addressed by thread id alone.
 */
const thread = (tId: string, sId: string): Path => forums`/subjects/${tId}/${sId}`;

export function forumTopics(me: User, categoryId: string, success: Ok<Topic[]>, fail: Fail): void {
  // Stores the topics before the caller is told, so that its callback already finds them in
  // `theTopics`.
  const read = (topics: Topic[]): void => {
    for (const topic of topics) theTopics.set(topic._id, topic);
    success(topics);
  };
  // `fail` is passed twice: to `reading` for an answer that does not fit the shape, and to `get`
  // for a failed request.
  me.get(forums`/topics/${categoryId}`, reading(listOf(topicShape), read, fail), fail);
}

export const forumGetPosts = (
  me: User,
  sId: string,
  offset: number,
  size: number,
  success: Ok<Post[]>,
  fail: Fail,
): void =>
  void me.get(
    forums`/posts/${sId}?offset=${offset}&size=${size}`,
    reading(listOf(postShape), success, fail),
    fail,
  );

export const forumCreatePost = (
  me: User,
  sId: string,
  text: string,
  success: ChangeOk<Post>,
  fail: ChangeFail,
): void => void me.post(forums`/posts/${sId}`, { text }, success, fail);

/** Creates a thread with its first post. If only the post fails, the error contains the thread. */
export function forumCreateThread(
  me: User,
  tId: string,
  subject: string,
  text: string,
  success: (thread: Subject, post: Post) => void,
  fail: (status: number, error: ApiError & { subject?: Subject }) => void,
): void {
  // Runs once the thread exists. If the post then fails, the thread is not removed, so a caller
  // can retry with `forumCreatePost` and the id in `error.subject` instead of creating a second
  // thread.
  const write = (made: Subject): void =>
    forumCreatePost(
      me,
      made._id,
      text,
      (post) => success(made, post),
      (status, error) => fail(status, { ...error, subject: made }),
    );
  // A failure of this first request reaches `fail` without the `subject` that `write` adds, which
  // tells the two cases apart.
  me.post<Subject>(forums`/subjects/${tId}`, { subject }, write, fail);
}

/**
 * The body is the bare boolean, so the same call sets the state with true and clears it with
 * false.
 */
export const forumSticky = (
  me: User,
  tId: string,
  sId: string,
  sticky: boolean,
  success: ChangeOk<Subject>,
  fail: ChangeFail,
): void => void me.put(below(thread(tId, sId))`/sticky`, sticky, success, fail);
export const forumLock = (
  me: User,
  tId: string,
  sId: string,
  lock: boolean,
  success: ChangeOk<Subject>,
  fail: ChangeFail,
): void => void me.put(below(thread(tId, sId))`/lock`, lock, success, fail);
export const forumDelThread = (
  me: User,
  tId: string,
  sId: string,
  success: ChangeOk<unknown>,
  fail: ChangeFail,
): void => void me.del(thread(tId, sId), success, fail);
export const forumDelPost = (
  me: User,
  sId: string,
  mId: string,
  success: ChangeOk<unknown>,
  fail: ChangeFail,
): void => void me.del(forums`/posts/${sId}/${mId}`, success, fail);
export const forumEditPost = (
  me: User,
  sId: string,
  mId: string,
  text: string,
  success: ChangeOk<Post>,
  fail: ChangeFail,
): void => void me.put(forums`/posts/${sId}/${mId}/msg`, { text }, success, fail);
/**
 * `userId` is the player to be banned, not the one who sends the request. A `duration` of null is
 * sent unchanged and is not turned into 0.
 */
export const forumBan = (
  me: User,
  userId: string,
  /** Minutes; 0 means forever. */
  duration: number | null,
  reason: string,
  success: ChangeOk<unknown>,
  fail: ChangeFail,
): void => void me.post(forums`/bans`, { userId, duration, reason }, success, fail);
export const forumReportPost = (
  me: User,
  sId: string,
  mId: string,
  success: ChangeOk<unknown>,
  fail: ChangeFail,
): void => void me.post(forums`/reports/${sId}/${mId}`, {}, success, fail);
