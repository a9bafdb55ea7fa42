/*
 * Draws the box of one forum category: its name, description and number of threads, then a row for
 * each topic with that topic's first threads. The topics are requested as soon as the widget is
 * created, and a row is built before its threads, which come from a further request. Clicks open
 * nothing here: they are published through two signals, and the widget's creator decides what
 * follows.
 */
import { ago } from '../../../core/ago.ts';
import { make, setContent } from '../../../platform/dom.ts';
import { html } from '../../../platform/markup.ts';
import { Signal } from '../../../platform/signal.ts';
import { theSubjects } from '../../../vod/caches/forums.ts';
import type { Category, ForumSummaryRecord, Subject, Topic } from '../../../vod/records.ts';
import { forumTopics } from '../../../vod/user/forums.ts';
import { User } from '../../../vod/user/user.ts';
import { onClick } from '../../../widgets/taps.ts';
import { counted, nameOf, repliesTo } from '../../forum/forums.ts';
import { retryButton } from '../screen.ts';
import { type GroupOptions, kp_group } from './group.ts';
import { authorsOf, threadButton } from './threadButton.ts';

export interface CategoryOptions extends GroupOptions {
  category: Category;
  /** Numbers of threads in the category and in its topics. */
  summary?: ForumSummaryRecord[string];
  /** A topic to open at once. */
  topicId?: string;
}

/** Number of threads shown for each topic. */
const THREADS_PER_TOPIC = 3;

/** A category of the forums: its topics, each with its first threads. */
export class kp_category extends kp_group<CategoryOptions> {
  readonly topic = new Signal<Topic>();
  readonly thread = new Signal<Subject>();

  protected override create(): void {
    super.create();
    const { name, description } = this.options.category;
    // Falls back to 0 if the summary does not list the category. An unlisted topic is treated the
    // same way in row().
    const count = this.options.summary?.threads ?? 0;
    setContent(this.$name, html`<bdi>${name}</bdi><small class="desc"><bdi>${description}</bdi></small>`);
    this.$title.append(make('span', 'count', counted(count, 'labelThread', 'labelThreads')));
    this.topics();
  }

  private topics(): void {
    const { category, topicId } = this.options;
    const show = (topics: Topic[]): void => {
      setContent(this.$list, ...topics.map((topic) => this.row(topic)));
      // Without a topicId nothing matches, so no topic opens. The option is read again on each
      // call, so it also takes effect after a retry.
      const wanted = topics.find(({ _id }) => _id === topicId);
      // The creator of this widget adds its listeners only after this call.
      if (wanted) this.later(() => this.topic.publish(wanted), 1);
    };
    // Replaces the list by a button that starts over; the next success overwrites the button in
    // turn.
    const offerRetry = (): void =>
      setContent(
        this.$list,
        retryButton(() => this.topics()),
      );
    forumTopics(User.instance, category._id, this.whileAlive(show), this.whileAlive(offerRetry));
  }

  private row(topic: Topic): HTMLElement {
    const count = this.options.summary?.topics[topic._id]?.threads ?? 0;
    const name = make('button', 'name dotdotdot', html`<bdi>${nameOf(topic)}</bdi> (${count})`);
    const threads = make('div', 'threads');
    onClick(name, () => this.topic.publish(topic));
    // The number of threads still to come: 3 if the topic has 11, 1 if it has 1. topThreads()
    // removes the property when the buttons are added.
    threads.style.setProperty('--awaited', String(Math.min(count, THREADS_PER_TOPIC)));
    this.topThreads(threads, topic);
    return make('section', 'row', name, threads);
  }

  private topThreads(place: HTMLElement, { _id }: Topic): void {
    // The authors of the whole batch are looked up first, so the buttons appear together, in the
    // order of the threads and with their names.
    const show = (threads: Subject[]): void =>
      authorsOf(
        threads,
        this.whileAlive((authors) => {
          place.style.removeProperty('--awaited');
          for (const thread of threads) place.append(this.threadRow(thread, authors[thread.userId]?.display));
        }),
      );
    // If this fails, the topic can still be opened.
    theSubjects.all(_id, 0, THREADS_PER_TOPIC, this.whileAlive(show), () => {});
  }

  private threadRow(thread: Subject, author?: string): HTMLElement {
    const replies = repliesTo(thread);
    const button = threadButton(thread, replies, author, ago(thread.created));
    onClick(button, () => this.thread.publish(thread));
    return button;
  }
}
