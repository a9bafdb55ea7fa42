/*
 * Shows the posts of a thread page by page, and lets the player reply, report a post or, as a
 * moderator, delete one. refresh() reads the thread for its current count, then the posts, then
 * their authors, and hands the finished rows to showPage(). Its responses pass through the wrapper
 * from turnPage(), so those for a page that is no longer wanted are dropped. `options.thread`
 * holds the latest known state and is replaced on each load. After a reply or deletion,
 * delThread() must come before refresh(), so that the count is read anew.
 */
import { ago } from '../../../core/ago.ts';
import { isResponseLost } from '../../../core/http.ts';
import { string } from '../../../core/strings.ts';
import { make, partOf, partsOf } from '../../../platform/dom.ts';
import { html } from '../../../platform/markup.ts';
import { Signal } from '../../../platform/signal.ts';
import { theSubjects } from '../../../vod/caches/forums.ts';
import { postShape } from '../../../vod/recordShapes.ts';
import type { Post, Subject } from '../../../vod/records.ts';
import { forumCreatePost, forumDelPost, forumGetPosts, forumReportPost } from '../../../vod/user/forums.ts';
import { profiles } from '../../../vod/user/profile.ts';
import { User } from '../../../vod/user/user.ts';
import { Alert } from '../../../widgets/alert.ts';
import { busyEvenIfClosed, showBusy } from '../../../widgets/busy.ts';
import { gc_popup } from '../../../widgets/popup.ts';
import { onClick } from '../../../widgets/taps.ts';
import { failureText } from '../../errors.ts';
import { FORUM_COUNT, lastOffset, withMine } from '../../forum/forums.ts';
import { kp_portrait } from '../../portrait.ts';
import { kp_text } from '../words/text.ts';
import { kp_forumConfirm } from './confirm.ts';
import { PagedGroup, type PagesOptions } from './pages.ts';
import { PostForm } from './postForm.ts';

export interface ThreadOptions extends PagesOptions {
  /**
   * Replaced by refresh() and post(), so code that runs later should read it again from the
   * options.
   */
  thread: Subject;
}

/** The posts of a thread. */
export class kp_thread extends PagedGroup<ThreadOptions> {
  /** The player wants to see another player's profile. */
  readonly profile = new Signal<string>();

  protected override create(): void {
    super.create();
    this.addButton(string('buttonReply'), () => this.post());
  }

  protected override heading(): string {
    return this.options.thread.subject;
  }

  /** Shows the player's new post (`mine`) even if the server does not count and list it yet. */
  override refresh(offset = this.options.offset, mine?: Post): void {
    const { thread } = this.options;
    const answered = this.turnPage();
    const failed = answered(this.onError());
    const show = (posts: Post[], from: number, count: number): void => {
      // The only post on the last page has been deleted.
      if (!posts.length && from && !mine) return this.refresh(from - FORUM_COUNT);
      const shown = withMine(posts, mine);
      // The Set makes sure that an author with several posts on the page is asked for once.
      profiles(
        [...new Set(shown.map(({ userId }) => userId))],
        answered((authors) => {
          const rows = shown.map((post) => this.row(post, authors[post.userId]?.display));
          this.showPage(rows, from, count);
          // Must follow showPage(), which scrolls to the top of the thread when the page changes
          // and would move the new post out of view.
          if (mine) rows.at(-1)?.scrollIntoView({ block: 'nearest' });
        }),
      );
    };
    theSubjects.get(
      thread.tId,
      thread._id,
      answered((found) => {
        // After a reply the server may still say 10 where 11 is already known, so the larger
        // number wins. Otherwise the server's count is taken, as it can shrink through deletions.
        const count = mine ? Math.max(found.count, thread.count) : found.count;
        this.options.thread = { ...found, count };
        // If posts have been deleted meanwhile, the wanted page may no longer exist; the last one
        // is shown instead.
        const from = Math.min(offset, lastOffset(count));
        const read = answered((posts: Post[]) => show(posts, from, count));
        forumGetPosts(User.instance, thread._id, from, FORUM_COUNT, read, failed);
      }),
      failed,
    );
  }

  /**
   * `author` is empty if no display name was found; the post is shown all the same.
   */
  private row(post: Post, author = ''): HTMLElement {
    const { isMod } = User.instance;
    const row = make(
      'div',
      `row thread ${post.blue ? 'blue' : ''}`,
      html`<button class="face" aria-label="${author}"><canvas class="photo"></canvas></button>`,
    );
    // Moderators delete posts; other players can only report them.
    const content = make(
      isMod ? 'div' : 'button',
      'said flex1',
      html`<b class="name"><bdi>${author}</bdi></b><span class="count">${ago(post.created)}</span>
        <span class="text"><bdi class="words">${post.msg.text}</bdi></span>`,
    );
    row.append(content);
    const { face, words } = partsOf(row, 'face', 'words');
    onClick(face, () => this.profile.publish(post.userId));
    kp_portrait.on(partOf(row, 'photo', HTMLCanvasElement), { userId: post.userId });
    kp_text.on(words);
    if (isMod) this.addMod(row, post);
    else onClick(content, () => this.report(post));
    return row;
  }

  private addMod(row: HTMLElement, post: Post): void {
    const button = make('button', '', string('buttonDelete'));
    onClick(button, () => this.deleteMsg(post));
    row.append(make('div', 'mod', button));
  }

  /**
   * The popup stays open until the server has answered. Success and failure both close it and
   * differ only in the text shown.
   */
  private report({ id, msg }: Post): void {
    const popup = gc_popup.on(make('div', 'forumPopup'), {
      title: string('titleConfirm'),
      text: `${string('confirmReportPost')} -- ${msg.text}`,
      ok: string('buttonReport'),
      shade: true,
      onPaintButton: this.options.onPaintButton,
    });
    popup.chosen.addListener(() => {
      const answered = busyEvenIfClosed(popup);
      const closeWith = (text: string): void => {
        popup.close();
        Alert.start('', text);
      };
      forumReportPost(
        User.instance,
        this.options.thread._id,
        id,
        answered(() => closeWith(string('msgPostReported'))),
        answered((status, error) => closeWith(failureText('Forum', status, error))),
      );
    });
  }

  private deleteMsg({ id, userId, msg }: Post): void {
    const { onPaintButton } = this.options;
    const question = { userId, quote: msg.text, msg: string('confirmDeletePost'), onPaintButton };
    kp_forumConfirm.on(make('div'), question).agreed.addListener(() => {
      // Read when the moderator agrees, not when the question is asked, because a refresh in
      // between replaces the object.
      const { thread } = this.options;
      const answered = busyEvenIfClosed(this);
      // Wrapped separately from `deleted`: the cached thread is to be dropped even if this view
      // has been closed meanwhile, but then there is nothing to redraw.
      const refresh = this.whileAlive(() => this.refresh());
      const deleted = (): void => {
        theSubjects.delThread(thread);
        refresh();
      };
      forumDelPost(User.instance, thread._id, id, answered(deleted), answered(this.onError()));
    });
  }

  /** Opens a dialog for a reply. */
  post(): void {
    const { thread, onPaintButton } = this.options;
    const options = { title: string('titlePost'), ok: string('buttonPost'), quote: thread.subject };
    const form = PostForm.on(make('div'), { ...options, onPaintButton });
    // Goes to the last page, where a new post belongs. With `mine`, the count is raised first: 10
    // posts become 11, and refresh() compares this number with the server's. Without it, the page
    // is merely loaded again.
    const showPosts = this.whileAlive((mine?: Post) => {
      const count = this.options.thread.count + (mine ? 1 : 0);
      theSubjects.delThread(thread);
      this.options.thread = { ...thread, count };
      this.refresh(lastOffset(count), mine);
    });
    form.written.addListener(({ text }) => {
      const settled = showBusy(form, string('waitPosting'));
      forumCreatePost(
        User.instance,
        thread._id,
        text,
        (made) => {
          // The form is closed only after a success, before the page with the new post is loaded.
          settled();
          form.close();
          showPosts(postShape(made));
        },
        (status, error) => {
          settled();
          // The post may have arrived without a response, so the thread is loaded again.
          if (isResponseLost(error)) form.closed.addListener(() => showPosts());
          // Shows the reason but leaves the form open, so the player can change the text and send
          // it again.
          this.refuse(status, error);
        },
      );
    });
  }
}
