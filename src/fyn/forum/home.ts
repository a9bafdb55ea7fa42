/*
 * Draws the overview of the forums in steps, each with its own wait and retry. The summary and the
 * categories are read together, then the topics of each category that fits the player's forum,
 * then the latest threads of each topic, and last the names of their authors. Counts from the
 * summary are shown at once and corrected when the threads arrive. Callbacks go through
 * `whileAlive`, so answers for a closed screen are dropped.
 */
import { both } from '../../core/flow.ts';
import type { Fail } from '../../core/http.ts';
import { Utils } from '../../core/language.ts';
import { string } from '../../core/strings.ts';
import { escapeUrl } from '../../platform/address.ts';
import { make, setContent } from '../../platform/dom.ts';
import { renderEach } from '../../platform/errors.ts';
import { html } from '../../platform/markup.ts';
import { theCategories, theForumSummary, theSubjects } from '../../vod/caches/forums.ts';
import type { Category, ForumSummaryRecord, Subject, Topic } from '../../vod/records.ts';
import { forumTopics } from '../../vod/user/forums.ts';
import { User } from '../../vod/user/user.ts';
import { getFriendlyDisplays } from '../models/blocks.ts';
import { retryButton, retryRow } from '../ui/controls/buttons.ts';
import { insertScrollerTag } from '../ui/screen/ads.ts';
import { openEntryOnTap } from '../ui/screen/besideList.ts';
import { Screen, waitPanel } from '../ui/screen/screen.ts';
import { loadErrorHandler, threadAddress, threadRow, topicName, topicsInOrder } from './shared.ts';

/** Number of threads that are shown for each topic. */
const TOP = 3;

/**
 * Thread counts by the id of the topic. A topic may be missing, and then counts as 0.
 */
type Counts = ForumSummaryRecord[string]['topics'];

/** The topics in the player's language, with their latest threads. */
export class kp_fyn_forums extends Screen {
  protected override create(): void {
    super.create();
    this.setTitle(string('labelForum'));
    // Reads everything again whenever the window reports a change of threads.
    this.listen('vod.threads', () => this.refresh(), window);
    this.refresh();
  }

  private refresh(): void {
    const failed = this.whileAlive(loadErrorHandler(() => this.refresh()));
    // Neither answer is of use alone: the categories say what to show, the summary how many
    // threads to expect.
    both<ForumSummaryRecord, Category[], Parameters<Fail>>(
      (...callbacks) => theForumSummary.get(...callbacks),
      (...callbacks) => theCategories.get(...callbacks),
      this.whileAlive((summary, categories) => this.show(categories, summary)),
      failed,
    );
  }

  private show(categories: Category[], summary: ForumSummaryRecord): void {
    const wanted = forumOf(User.instance.custom?.forum?.fyn);
    // The configuration may name a forum by a part of its name or by its exact id.
    const shown = categories.filter(({ _id, name }) => name.includes(wanted) || _id === wanted);
    // Counts the categories whose topics are not drawn yet. One that fails holds the ad back until
    // its retry succeeds, and without categories no ad is placed.
    let awaited = shown.length;
    // The position of the ad depends on the content of all topics.
    const filled = (): void => {
      awaited--;
      if (!awaited) insertScrollerTag('forum', this.element, 'topic');
    };
    const boxes = shown.map((category) =>
      this.category(category, summary[category._id]?.topics ?? {}, filled),
    );
    this.element.classList.add('paper', 'wide');
    this.draw(...(boxes.length ? boxes : [html`<p class="emptyList">${string('bodyEmptyList')}</p>`]));
  }

  /**
   * Returns the box at once with a wait panel, and fills it when the topics arrive. After a
   * failure the box holds a button that runs `read` again.
   */
  private category({ _id }: Category, counts: Counts, filled: () => void): HTMLElement {
    const box = make('div', 'category', waitPanel());
    const read = (): void =>
      forumTopics(
        User.instance,
        _id,
        this.whileAlive((topics) => {
          setContent(box, ...topicsInOrder(topics).map((topic) => this.topic(topic, counts)));
          filled();
        }),
        this.whileAlive(() => setContent(box, retryButton(read))),
      );
    read();
    return box;
  }

  private topic(topic: Topic, counts: Counts): HTMLElement {
    const count = counts[topic._id]?.threads ?? 0;
    const name = make('button', 'topicName');
    // Called first with the count from the summary, then perhaps with the number of rows found.
    // With 5 counted and 3 found, 5 stays, as only three are requested; 2 found proves that there
    // are just 2, and 3 found with 2 counted gives 3.
    const showCount = (all: number): void =>
      setContent(name, html`${topicName(topic)} <small>(${all})</small>`);
    showCount(count);
    const threads = make('ul', 'rows');
    openEntryOnTap(`#/forum/tid/${escapeUrl(topic._id)}`, name);
    // Tells the style sheet how many rows are coming, at most three. `fill` removes it once they
    // are there.
    threads.style.setProperty('--awaited', String(Math.min(count, TOP)));
    // Threads may have been added or deleted since they were counted.
    this.fill(topic, threads, (found) => (found < TOP || found > count) && showCount(found));
    return make('section', 'card topic', name, threads);
  }

  /**
   * Appends the latest threads to the list and reports how many rows were made. The rows wait for
   * the names of the authors, and an unknown author is left blank.
   */
  private fill(topic: Topic, place: HTMLElement, found: (count: number) => void): void {
    const show = (threads: Subject[]): void =>
      getFriendlyDisplays(
        threads.map(({ userId }) => userId),
        this.whileAlive((people) => {
          const rows = renderEach(threads, (thread) => {
            const row = make('li', '', threadRow(thread, people[thread.userId]?.display ?? ''));
            openEntryOnTap(threadAddress(thread), row);
            return row;
          });
          place.style.removeProperty('--awaited');
          place.append(...rows);
          found(rows.length);
        }),
      );
    const again = (): void => {
      // Removes the retry row first, because new rows are appended to what the list holds.
      setContent(place);
      this.fill(topic, place, found);
    };
    theSubjects.all(
      topic._id,
      0,
      TOP,
      this.whileAlive(show),
      this.whileAlive(() => setContent(place, retryRow(again))),
    );
  }
}

/** Returns the forum for the player's language, unless the configuration names another one. */
const forumOf = (configured?: string): string =>
  configured || (Utils.languageId() === 'es' ? 'Furrowfen (ES)' : 'Furrowfen (EN)');
