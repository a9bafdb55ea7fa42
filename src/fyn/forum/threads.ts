/*
 * Lists the threads of a topic page by page, starts new threads and polls, and lets moderators
 * pin, lock and delete threads. `open` fetches the topic once and then calls `refresh`, which
 * reads the number of threads from the forum summary, loads one page, looks up the authors' names
 * and hands the rows to `show`. Both the summary and the threads are cached. Actions therefore
 * clear the outdated part first and call `refresh` afterwards.
 */
import { string } from '../../core/strings.ts';
import { FORUM_COUNT, lastOffset, pagesOf } from '../../kp/forum/forums.ts';
import { escapeUrl } from '../../platform/address.ts';
import { make, partsOf } from '../../platform/dom.ts';
import { renderEach } from '../../platform/errors.ts';
import { html } from '../../platform/markup.ts';
import { theForumSummary, theSubjects, theTopics } from '../../vod/caches/forums.ts';
import type { Subject, Topic } from '../../vod/records.ts';
import { forumCreateThread, forumDelThread, forumLock, forumSticky } from '../../vod/user/forums.ts';
import { User } from '../../vod/user/user.ts';
import { onClick } from '../../widgets/taps.ts';
import type { GameError } from '../api/records.ts';
import { getFriendlyDisplays } from '../models/blocks.ts';
import { picture } from '../pictures.ts';
import { draftOf } from '../ui/controls/drafts.ts';
import { PostDialog } from '../ui/dialogs/postDialog.ts';
import { smokeySimple } from '../ui/dialogs/toast.ts';
import { kp_fyn_forumConfirm } from './confirmDelete.ts';
import { kp_fyn_group } from './group.ts';
import {
  actInForum,
  goToThread,
  isModerator,
  isPollTopic,
  isVipTopic,
  refusalText,
  threadRow,
  topicName,
} from './shared.ts';
import { SurveyDialog } from './survey.ts';

interface ThreadsOptions {
  topicId: string;
  /** Starts at 0. */
  page: number;
}

/** The threads of a topic. */
export class kp_fyn_threads extends kp_fyn_group<ThreadsOptions> {
  private topic: Topic | undefined;

  protected override create(): void {
    super.create();
    this.open();
  }

  protected override isVIP(): boolean {
    return Boolean(this.topic && isVipTopic(this.topic));
  }

  private open(): void {
    const { topicId, page } = this.options;
    theTopics.get(
      topicId,
      this.whileAlive((topic) => {
        this.topic = topic;
        // Turns the page from the address into an offset. `show` does the reverse when it writes
        // the address.
        this.refresh(page * FORUM_COUNT);
      }),
      this.whileAlive(this.onLoadError(() => this.open())),
    );
  }

  /** Loads a page. A thread that was just changed is shown correctly even if the server's list is outdated. */
  protected override refresh(offset = this.offset, changed?: Subject): void {
    const { topic } = this;
    // Without the topic there is nothing to look up. `open` stores it before its own call.
    if (!topic) return;
    const answered = this.turnPage();
    const failed = answered(this.onLoadError(() => this.refresh(offset, changed)));
    theForumSummary.get(
      answered((summary) => {
        const counted = summary[topic.cId]?.topics[topic._id];
        // A topic that is missing from the summary is reported like a failed load with status 404,
        // including the handler's way to try again.
        if (!counted) return failed(404, {});
        // The page in the address may no longer exist after deletions. The offset is then moved
        // back to the last page that the summary knows.
        const from = Math.min(offset, lastOffset(counted.threads));
        const show = (threads: Subject[]): void => {
          // The only thread of the last page was deleted.
          if (!threads.length && from) return this.refresh(from - FORUM_COUNT);
          // Replaces the thread by id and keeps its place. If the changed thread is not on this
          // page, nothing is added.
          const shown = threads.map((thread) => (thread._id === changed?._id ? changed : thread));
          getFriendlyDisplays(
            shown.map(({ userId }) => userId),
            answered((people) => {
              // An author without a known name gets an empty one, so the thread is still listed.
              const rows = renderEach(shown, (thread) =>
                this.row(thread, people[thread.userId]?.display ?? ''),
              );
              this.show(topic, rows, from, counted.threads);
            }),
          );
        };
        theSubjects.all(topic._id, from, FORUM_COUNT, answered(show), failed);
      }),
      failed,
    );
  }

  private show(topic: Topic, rows: HTMLElement[], offset: number, count: number): void {
    const nothing = make('li', 'emptyList', html`${picture('write')}${string('bodyNoThreads')}`);
    // The buttons depend on the topic, so they can be built only now and not in `create`.
    this.showActions(topic);
    this.showPage(topicName(topic), rows.length ? rows : [nothing], offset, pagesOf(count));
    // The player returns to the same page from a thread.
    const address = `#/forum/tid/${escapeUrl(topic._id)}/page/${offset / FORUM_COUNT}`;
    // Replaces the current history entry, so turning pages adds no steps to the back button. It
    // also fires no `hashchange` event, so this line does not trigger navigation by itself.
    history.replaceState(history.state, '', address);
  }

  private showActions(topic: Topic): void {
    // This runs after every load. Without clearing, each turn of the page would add the same
    // buttons again.
    this.$actions.replaceChildren();
    const asks = isPollTopic(topic);
    // A poll topic has no button for threads, and unless it is also a VIP topic, only moderators
    // can ask there. An ordinary topic has only the thread button. A VIP topic that is not a poll
    // topic has both, with the poll button in the quiet style.
    if (!asks) {
      this.addAction(
        string('buttonThread'),
        this.onVip(() => this.beginThread(topic)),
      );
    }
    if (isVipTopic(topic) || (asks && isModerator())) {
      this.addAction(
        html`<i class="fi-graph-horizontal"></i> ${string('buttonSurvey')}`,
        this.onVip(() => this.survey(topic)),
        asks ? '' : 'quiet',
      );
    }
  }

  private row(thread: Subject, author: string): HTMLElement {
    const row = make('li', 'thread', threadRow(thread, author));
    onClick(row, () => goToThread(thread));
    if (isModerator()) this.addMod(row, thread);
    return row;
  }

  private addMod(row: HTMLElement, thread: Subject): void {
    const tools = make(
      'div',
      'modTools',
      html`<button class="sticky">${string(thread.sticky ? 'buttonUnsticky' : 'buttonSticky')}</button>
        <button class="lock">${string(thread.lock ? 'buttonUnlock' : 'buttonLock')}</button>
        <button class="delete">${string('buttonDelete')}</button>`,
    );
    const buttons = partsOf(tools, 'sticky', 'lock', 'delete');
    // Otherwise, the tap would also open the thread.
    onClick(tools, (_, event) => event.stopPropagation());
    // Sends the opposite of the state that this row was drawn with, matching the label on the
    // button. The row is drawn anew after a success.
    onClick(buttons.sticky, () => this.change(thread, forumSticky, !thread.sticky));
    onClick(buttons.lock, () => this.change(thread, forumLock, !thread.lock));
    onClick(buttons.delete, () => this.delete(thread));
    row.append(tools);
  }

  /**
   * Pins or locks a thread: both requests take the same arguments, so the caller passes the one to
   * use.
   */
  private change({ tId, _id }: Subject, change: typeof forumLock, value: boolean): void {
    actInForum<Subject>(this, (...callbacks) => change(User.instance, tId, _id, value, ...callbacks), {
      onSuccess: (changed) => {
        // Stands outside `whileAlive`, so the outdated thread leaves the cache even if the player
        // has gone elsewhere. Only the redrawing depends on the widget.
        theSubjects.delThread(changed);
        this.whileAlive(() => this.refresh(this.offset, changed))();
      },
      onLostResponse: this.whileAlive(() => this.refresh()),
    });
  }

  private delete({ tId, _id, userId, subject }: Subject): void {
    const question = { userId, quote: subject, msg: string('confirmDeleteThread') };
    kp_fyn_forumConfirm.on(make('div'), question).agreed.addListener(() =>
      actInForum(this, (...callbacks) => forumDelThread(User.instance, tId, _id, ...callbacks), {
        onSuccess: () => this.reloadThreads(),
        // The thread may be deleted or not. Loading the list again shows the actual state in both
        // cases.
        onLostResponse: () => this.reloadThreads(),
      }),
    );
  }

  /** Loads the threads again after one was added or deleted. */
  private reloadThreads(): void {
    // The summary supplies the number of threads, and with it the last page and the page count. It
    // has to go before `refresh` reads it.
    theForumSummary.del();
    this.whileAlive(() => this.refresh())();
  }

  private beginThread({ _id }: Topic): void {
    const options = { title: string('titleSubject'), submit: string('buttonCreate'), asksSubject: true };
    // The draft is kept by topic id here, while drafts of replies are kept by thread id.
    const dialog = PostDialog.on(make('div'), { ...options, draft: draftOf(_id) });
    dialog.posted.addListener(({ subject, text }) => {
      const { onRefused: refused, onLostResponse: doubted } = dialog.sending();
      actInForum<CreatedThread>(dialog, (...callbacks) => createThread(_id, subject, text, ...callbacks), {
        onSuccess: ({ thread, refusal }) => {
          theForumSummary.del();
          // The thread exists, but its first post was refused. The text moves to the draft of the
          // new thread, where the reply dialog finds it.
          if (refusal) Object.assign(draftOf(thread._id), { text });
          dialog.close();
          // Opens the thread only if the player is still on this list. The reason for a refusal is
          // shown in either case.
          this.whileAlive(() => goToThread(thread))();
          if (refusal) smokeySimple(refusalText(refusal));
        },
        onRefused: refused,
        // The player sees whether the thread is there. If not, the text is kept for another try.
        onLostResponse: () => {
          doubted();
          this.reloadThreads();
        },
      });
    });
  }

  private survey(topic: Topic): void {
    SurveyDialog.on(make('div'), { topic }).created.addListener(this.whileAlive(goToThread));
  }
}

/** A new thread. If only its first post was refused, the thread exists, and the player can continue with a reply. */
interface CreatedThread {
  thread: Subject;
  refusal?: GameError;
}

/**
 * Turns a failure that still brings a thread into a success with a `refusal`. The status is put
 * into the error, because `refusalText` reads it there: status 403 with a subject gives
 * `refusal.status` 403. A failure without a thread is passed on unchanged.
 */
const createThread = (
  topicId: string,
  subject: string,
  text: string,
  success: (created: CreatedThread) => void,
  fail: (status: number, error: GameError) => void,
): void =>
  forumCreateThread(
    User.instance,
    topicId,
    subject,
    text,
    (thread) => success({ thread }),
    (status, { subject: thread, ...error }) =>
      thread ? success({ thread, refusal: { ...error, status } }) : fail(status, error),
  );
