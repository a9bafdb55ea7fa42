/*
 * Loads one page of a topic's threads and shows them as rows, with extra buttons for a moderator.
 * A load runs in three steps: the forum summary gives the number of threads and so the last page,
 * then come the threads of the page, then their authors' names. Changing, deleting or creating a
 * thread clears the cache concerned and then refreshes the list. A chosen thread is either
 * published to the creator of the widget or opened in place of the list, depending on `hash`.
 */
import { isResponseLost } from '../../../core/http.ts';
import { string } from '../../../core/strings.ts';
import { make, partsOf } from '../../../platform/dom.ts';
import { html } from '../../../platform/markup.ts';
import { Signal } from '../../../platform/signal.ts';
import { theForumSummary, theSubjects } from '../../../vod/caches/forums.ts';
import type { Subject, Topic } from '../../../vod/records.ts';
import { forumCreateThread, forumDelThread, forumLock, forumSticky } from '../../../vod/user/forums.ts';
import { User } from '../../../vod/user/user.ts';
import { busyEvenIfClosed, showBusy } from '../../../widgets/busy.ts';
import { onClick } from '../../../widgets/taps.ts';
import { counted, FORUM_COUNT, lastOffset, nameOf } from '../../forum/forums.ts';
import { kp_forumConfirm } from './confirm.ts';
import { PagedGroup, type PagesOptions } from './pages.ts';
import { PostForm } from './postForm.ts';
import { kp_thread } from './thread.ts';
import { authorsOf, threadButton } from './threadButton.ts';

export interface ThreadsOptions extends PagesOptions {
  topic: Topic;
  /** The creator of this widget opens the threads. */
  hash: boolean;
}

/** The threads of a topic. */
export class kp_threads extends PagedGroup<ThreadsOptions> {
  static override defaults = { ...PagedGroup.defaults, hash: false };
  /** The player wants to read a thread, which the creator of this widget must open. */
  readonly chosen = new Signal<Subject>();
  /** The player wants to see another player's profile. */
  readonly profile = new Signal<string>();

  protected override create(): void {
    super.create();
    this.addButton(string('buttonThread'), () => this.thread());
  }

  protected override heading(): string {
    return nameOf(this.options.topic);
  }

  /** Shows the new state of a `changed` thread, even if the server's list is outdated. */
  override refresh(offset = this.options.offset, changed?: Subject): void {
    // The topic is looked up again in the summary at each refresh, because the thread count in
    // `options.topic` may be outdated by then.
    const { _id, cId } = this.options.topic;
    // All callbacks of one load go through this one wrapper, `failed` included, so they belong to
    // the same turn of the page.
    const answered = this.turnPage();
    const failed = answered(this.onError());
    // Stepping back starts a whole new refresh, without `changed`. An empty list at offset 0 is
    // shown as it is, which ends the stepping.
    const show = (threads: Subject[], from: number, count: number): void => {
      // The only thread on the last page has been deleted.
      if (!threads.length && from) return this.refresh(from - FORUM_COUNT);
      // Without `changed` the comparison is with undefined, so the threads stay as the server sent
      // them.
      const shown = threads.map((thread) => (thread._id === changed?._id ? changed : thread));
      authorsOf(
        shown,
        answered((authors) => {
          // An author without a profile gives undefined here, and the button then shows its
          // default, an empty name.
          const rows = shown.map((thread) => this.row(thread, authors[thread.userId]?.display));
          this.showPage(rows, from, count);
        }),
      );
    };
    theForumSummary.get(
      answered((summary) => {
        const topic = summary[cId]?.topics[_id];
        if (!topic) return failed(404, {});
        // Deletions can leave the requested offset beyond the end. If the last page starts at 20,
        // a request for 40 reads from 20.
        const from = Math.min(offset, lastOffset(topic.threads));
        const read = answered((threads: Subject[]) => show(threads, from, topic.threads));
        theSubjects.all(_id, from, FORUM_COUNT, read, failed);
      }),
      failed,
    );
  }

  private row(thread: Subject, author?: string): HTMLElement {
    const button = threadButton(thread, counted(thread.count, 'labelPost', 'labelPosts'), author);
    onClick(button, () => this.onThread(thread));
    // The row is a div around the button, so that the moderator's buttons can be siblings of it.
    // HTML does not allow a button inside a button.
    const row = make('div', 'row thread', button);
    if (User.instance.isMod) this.addMod(row, thread);
    return row;
  }

  private addMod(row: HTMLElement, thread: Subject): void {
    const mod = make(
      'div',
      'mod',
      html`<button class="sticky">${string(thread.sticky ? 'buttonUnsticky' : 'buttonSticky')}</button>
        <button class="lock">${string(thread.lock ? 'buttonUnlock' : 'buttonLock')}</button>
        <button class="delete">${string('buttonDelete')}</button>`,
    );
    const buttons = partsOf(mod, 'sticky', 'lock', 'delete');
    // The value sent is the wanted state, not a toggle. It is fixed when the row is built, and the
    // refresh after a change builds new rows with the opposite value.
    onClick(buttons.sticky, () => this.change(thread, forumSticky, !thread.sticky));
    onClick(buttons.lock, () => this.change(thread, forumLock, !thread.lock));
    onClick(buttons.delete, () => this.delete(thread));
    row.append(mod);
  }

  /**
   * `change` is either `forumSticky` or `forumLock`, which share one signature. The cache is
   * updated before the list refreshes, and also if the list has been closed meanwhile, because
   * only `show` depends on the widget being alive.
   */
  private change({ tId, _id }: Subject, change: typeof forumLock, value: boolean): void {
    const answered = busyEvenIfClosed(this);
    // Passing undefined selects the default parameter, so the player stays on the current page.
    const show = this.whileAlive((changed: Subject) => this.refresh(undefined, changed));
    const changed = (thread: Subject): void => {
      theSubjects.delThread(thread);
      show(thread);
    };
    change(User.instance, tId, _id, value, answered(changed), answered(this.onError(() => {})));
  }

  private delete({ tId, _id, userId, subject }: Subject): void {
    const { onPaintButton } = this.options;
    const question = { userId, quote: subject, msg: string('confirmDeleteThread'), onPaintButton };
    kp_forumConfirm.on(make('div'), question).agreed.addListener(() => {
      const answered = busyEvenIfClosed(this);
      const refresh = this.whileAlive(() => this.refresh());
      const deleted = (): void => {
        // The summary holds the thread count from which `refresh` derives the last page, so it
        // must go before the list is read again.
        theForumSummary.del();
        refresh();
      };
      forumDelThread(User.instance, tId, _id, answered(deleted), answered(this.onError(() => {})));
    });
  }

  /** Updates the list after the number of threads has changed. */
  private recount(): void {
    // The refresh must come second, or it would count with the old summary. It returns to the
    // first page.
    theForumSummary.del();
    this.refresh(0);
  }

  /** Opens a dialog for a new thread. */
  thread(): void {
    const { onPaintButton, topic } = this.options;
    const options = { title: string('titleSubject'), ok: string('buttonThread'), asksSubject: true };
    const form = PostForm.on(make('div'), { ...options, onPaintButton });
    const openNewThread = this.whileAlive((made: Subject) => {
      this.recount();
      this.onThread(made);
    });
    // A failure has three outcomes. If the error carries a subject, the thread exists and is
    // opened. If the response was lost, the thread may exist, so the list is recounted once the
    // form closes. Otherwise the form just stays open with the player's text. The error is
    // reported in all three cases.
    form.written.addListener(({ subject, text }) => {
      const settled = showBusy(form, string('waitPosting'));
      forumCreateThread(
        User.instance,
        topic._id,
        subject,
        text,
        (made) => {
          settled();
          form.close();
          openNewThread(made);
        },
        (status, { subject: made, ...error }) => {
          settled();
          // The thread exists without its first post. The player can add it as a reply.
          if (made) {
            form.close();
            openNewThread(made);
          } else if (isResponseLost(error)) form.closed.addListener(this.whileAlive(() => this.recount()));
          this.refuse(status, error);
        },
      );
    });
  }

  private onThread(thread: Subject): void {
    if (this.options.hash) this.chosen.publish(thread);
    else this.openThread(thread);
  }

  /** Opens a thread instead of the list, which returns when the thread is closed. */
  openThread(thread: Subject): void {
    const { element, options } = this;
    const { onPaintButton, $buttonX } = options;
    const view = kp_thread.on(make('div'), { thread, onPaintButton, $buttonX });
    // The list is hidden rather than destroyed, so its page and rows are still there when the
    // thread closes.
    element.hidden = true;
    element.after(view.element);
    // The creator listens to the list alone, so requests for a profile from within the thread are
    // passed on through the list's own signal.
    view.profile.addListener((userId) => this.profile.publish(userId));
    view.closed.addListener(() => {
      element.hidden = false;
    });
  }
}
