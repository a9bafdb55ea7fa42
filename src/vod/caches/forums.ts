import { now } from '../../core/clock.ts';
import { HOUR, MINUTE } from '../../core/dates.ts';
import type { Fail, Ok } from '../../core/http.ts';
import { raise } from '../../platform/events.ts';
import { BaseCache, Cache } from '../cache.ts';
import { api, http } from '../http.ts';
import { categoryShape, subjectShape, summaryShape, topicShape } from '../recordShapes.ts';
import type { Category, ForumSummaryRecord, Subject, Topic } from '../records.ts';
import { listOf, reading } from '../shapes.ts';

declare module '../../platform/events.ts' {
  interface GcEvents {
    /** The player has created or deleted a thread. */
    'vod.threads': undefined;
  }
}

const ALL = '_';
/** Replaces the topic id if only the thread is known. */
export const ANY_TOPIC = 'auto';

interface Listed<T> {
  _expire: number;
  list: T;
}

/** Number of threads in each category and topic. */
export class ForumSummary extends BaseCache<Listed<ForumSummaryRecord>> {
  constructor() {
    super('fsummary', 'page');
  }

  get(success: Ok<ForumSummaryRecord>, fail: Fail): void {
    this.find(ALL, ({ list }) => success(list), fail);
  }

  /** Must be called when the number of threads has changed. */
  override del(): this {
    super.del(ALL);
    raise(window, 'vod.threads');
    return this;
  }

  protected override fetch(_: string, success: Ok<Listed<ForumSummaryRecord>>, fail: Fail): void {
    const keep = (list: ForumSummaryRecord): void => success({ _expire: now() + MINUTE, list });
    http.get(api`/forums/summaries`, reading(summaryShape, keep, fail), fail);
  }
}
export const theForumSummary = new ForumSummary();

export class Categories extends BaseCache<Listed<Category[]>> {
  constructor() {
    super('categories');
  }

  /** Saves the list at every access, so that it is stored again if the storage was cleared meanwhile. */
  get(success: Ok<Category[]>, fail: Fail): void {
    this.find(
      ALL,
      ({ list }) => {
        this.save();
        success(list);
      },
      fail,
    );
  }

  one(id: string, success: Ok<Category>, fail: Fail): void {
    this.get((list) => {
      const category = list.find(({ _id }) => _id === id);
      if (category) success(category);
      else fail(404, {});
    }, fail);
  }

  protected override fetch(_: string, success: Ok<Listed<Category[]>>, fail: Fail): void {
    const keep = (list: Category[]): void => success({ _expire: now() + HOUR, list });
    http.get(api`/forums/categories`, reading(listOf(categoryShape), keep, fail), fail);
  }
}
export const theCategories = new Categories().init();

export class Topics extends Cache<Topic> {
  constructor() {
    super('topics', 'page');
  }

  override set(topicId: string, topic: Topic | null): this {
    return super.set(topicId, topic && Object.assign(topic, { _expire: now() + MINUTE }));
  }

  protected override fetch(topicId: string, success: Ok<Topic>, fail: Fail): void {
    http.get(api`/forums/topics/auto/${topicId}`, reading(topicShape, success, fail), fail);
  }
}
export const theTopics = new Topics();

const keyOf = (topicId: string, subjectId: string): string => `${topicId}/${subjectId}`;

/** Threads, by topic id and thread id. */
export class Subjects extends BaseCache<Subject> {
  constructor() {
    super('subjects', 'page');
  }

  get(topicId: string, subjectId: string, success: Ok<Subject>, fail: Fail): void {
    this.find(keyOf(topicId, subjectId), success, fail);
  }

  /** Fetches one page of a topic. */
  all(topicId: string, offset: number, size: number, success: Ok<Subject[]>, fail: Fail): void {
    const keep = (threads: Subject[]): void => {
      for (const thread of threads) {
        this.set(keyOf(thread.tId, thread._id), this.construct(thread));
        // Updates the copy without a topic, too. A player who returns to the thread then sees the latest posts.
        const key = keyOf(ANY_TOPIC, thread._id);
        if (this.getFromCache(key)) this.set(key, thread);
      }
      success(threads);
    };
    const page = api`/forums/subjects/${topicId}?offset=${offset}&size=${size}`;
    http.get(page, reading(listOf(subjectShape), keep, fail), fail);
  }

  /** Removes a changed thread under both of its keys. */
  delThread({ tId, _id }: Subject): void {
    for (const topicId of [tId, ANY_TOPIC]) this.del(keyOf(topicId, _id));
  }

  construct(thread: Subject): Subject {
    return Object.assign(thread, { _expire: now() + MINUTE });
  }

  protected override fetch(key: string, success: Ok<Subject>, fail: Fail): void {
    const [topicId, subjectId] = key.split('/');
    const keep = (thread: Subject): void => success(this.construct(thread));
    http.get(api`/forums/subjects/${topicId}/${subjectId}`, reading(subjectShape, keep, fail), fail);
  }
}
export const theSubjects = new Subjects();
