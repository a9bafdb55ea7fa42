import type { Fail } from '../../../core/http.ts';
import { string } from '../../../core/strings.ts';
import { make, remove, setContent } from '../../../platform/dom.ts';
import { createImage } from '../../../platform/images.ts';
import { Signal } from '../../../platform/signal.ts';
import { Widget } from '../../../platform/widget.ts';
import {
  ANY_TOPIC,
  theCategories,
  theForumSummary,
  theSubjects,
  theTopics,
} from '../../../vod/caches/forums.ts';
import type { Category, ForumSummaryRecord, Subject, Topic } from '../../../vod/records.ts';
import { forumMod } from '../../../vod/user/forumMod.ts';
import { User } from '../../../vod/user/user.ts';
import { Alert } from '../../../widgets/alert.ts';
import { showBusy } from '../../../widgets/busy.ts';
import { Drag } from '../../../widgets/drag.ts';
import { failureText } from '../../errors.ts';
import { kp_category } from './category.ts';
import type { GroupOptions } from './group.ts';
import { kp_thread } from './thread.ts';
import { kp_threads } from './threads.ts';

export interface ForumsOptions extends GroupOptions {
  /**
   * The page's URL determines what is open. The forums only report where the player wants to go; their creator opens
   * it.
   */
  hash: boolean;
  /** A topic to open at once. */
  topicId?: string;
  /** Shows only the categories whose name contains this text, or the one with this id. */
  search: string;
}

/** The forums: all categories, or the topic or thread that the player has opened. */
export class kp_forums extends Widget<ForumsOptions> {
  static override defaults: ForumsOptions = { hash: false, search: '' };
  readonly topic = new Signal<Topic>();
  readonly thread = new Signal<Subject>();
  /** The player wants to see another player's profile. */
  readonly profile = new Signal<string>();
  /** The player wants to go back, and the page's URL must change. */
  readonly closed = new Signal();
  private readonly $groups = make('div', 'groups');

  protected override create(): void {
    super.create();
    const { element, options, $groups } = this;
    Drag.start();
    this.addCleanup(() => Drag.stop());
    element.id = 'forums';
    options.$buttonX ??= createImage('XbuttonBlue');
    element.append($groups);
    const user = User.instance;
    const begin = (isMod: boolean): void => {
      user.isMod = isMod;
      // The creator may already have opened a topic or thread.
      if (!options.hash && element.lastElementChild === $groups) this.refresh();
    };
    forumMod(
      user,
      this.whileAlive((answer) => begin(Boolean(answer))),
      this.whileAlive(() => begin(false)),
    );
  }

  /** Loads and shows all categories. */
  refresh(): void {
    this.clear();
    this.$groups.hidden = false;
    const settled = showBusy(this, string('waitFetchForums'));
    const failed = this.whileAlive<Parameters<Fail>>((...failure) => {
      settled();
      this.onError(() => this.refresh())(...failure);
    });
    theForumSummary.get(
      this.whileAlive((summary) =>
        theCategories.get(
          this.whileAlive((categories) => {
            settled();
            this.show(categories, summary);
          }),
          failed,
        ),
      ),
      failed,
    );
  }

  /** Hides the categories and removes the open topic or thread. */
  clear(): void {
    this.$groups.hidden = true;
    for (const view of [...this.element.children]) if (view !== this.$groups) remove(view);
  }

  onError(after: () => void): Fail {
    return (status, error) =>
      void Alert.start(string('titleError'), failureText('Forum', status, error), undefined, after);
  }

  openTopic(topic: Topic, parent: Element = this.element): void {
    const { hash, onPaintButton, $buttonX } = this.options;
    this.clear();
    const view = kp_threads.on(make('div'), { topic, hash, onPaintButton, $buttonX });
    parent.append(view.element);
    view.chosen.addListener((thread) => this.thread.publish(thread));
    view.profile.addListener((userId) => this.profile.publish(userId));
    view.closed.addListener(() => this.onBack());
  }

  openThread(thread: Subject, parent: Element = this.element): void {
    const { onPaintButton, $buttonX } = this.options;
    this.clear();
    const view = kp_thread.on(make('div'), { thread, onPaintButton, $buttonX });
    parent.append(view.element);
    view.profile.addListener((userId) => this.profile.publish(userId));
    view.closed.addListener(() => this.onBack());
  }

  openTopicId(topicId: string, parent?: Element): void {
    theTopics.get(
      topicId,
      this.whileAlive((topic) => this.openTopic(topic, parent)),
      this.whileAlive(this.onError(() => this.onBack())),
    );
  }

  openThreadId(threadId: string, parent?: Element): void {
    theSubjects.get(
      ANY_TOPIC,
      threadId,
      this.whileAlive((thread) => this.openThread(thread, parent)),
      this.whileAlive(this.onError(() => this.onBack())),
    );
  }

  /** Called when the open topic or thread has been closed. */
  private onBack(): void {
    if (this.options.hash) this.closed.publish();
    else this.refresh();
  }

  private show(categories: Category[], summary: ForumSummaryRecord): void {
    const { options, $groups } = this;
    const { search, topicId, onPaintButton } = options;
    const wanted = categories.filter(({ _id, name }) => name.includes(search) || _id === search);
    const groups = wanted.map((category) => {
      const options = { category, summary: summary[category._id], topicId, onPaintButton };
      const group = kp_category.on(make('div'), options);
      group.topic.addListener((topic) => this.onTopic(topic));
      group.thread.addListener((thread) => this.onThread(thread));
      return group.element;
    });
    setContent($groups, ...(groups.length ? groups : [make('p', 'none', string('labelEmptyList'))]));
    // Opened only once, not again when the player comes back.
    options.topicId = undefined;
  }

  private onTopic(topic: Topic): void {
    if (this.options.hash) this.topic.publish(topic);
    else this.openTopic(topic);
  }

  private onThread(thread: Subject): void {
    if (this.options.hash) this.thread.publish(thread);
    else this.openThread(thread);
  }
}
