/*
 * Shows a thread page by page, with replying, sharing, reporting and voting for players, and
 * editing and deleting for moderators. `refresh` runs a chain in which each request needs the
 * answer before it: the thread, its topic, the posts, and the names of their authors; then `show`
 * draws the page. On the way it stores `thread` and `topic`, which the buttons and the VIP check
 * use later. Actions that change the posts end in another `refresh`, and those that change their
 * number first clear the cached thread.
 */
import { GC } from '../../core/gc.ts';
import { string } from '../../core/strings.ts';
import {
  FORUM_COUNT,
  FORUM_POST_LENGTH,
  lastOffset,
  pagesOf,
  readPoll,
  withMine,
} from '../../kp/forum/forums.ts';
import { make, partsOf } from '../../platform/dom.ts';
import { renderEach } from '../../platform/errors.ts';
import { type Html, html } from '../../platform/markup.ts';
import { ANY_TOPIC, theSubjects, theTopics } from '../../vod/caches/forums.ts';
import { postShape } from '../../vod/recordShapes.ts';
import type { Post, Subject, Topic } from '../../vod/records.ts';
import { forumDelPost, forumEditPost, forumGetPosts, forumReportPost } from '../../vod/user/forums.ts';
import { User } from '../../vod/user/user.ts';
import { theUser } from '../../vod/users.ts';
import { onClick, onHold } from '../../widgets/taps.ts';
import type { GamesId } from '../api/records.ts';
import { share } from '../doors.ts';
import { fyn } from '../fyn.ts';
import { picture } from '../pictures.ts';
import { draftOf } from '../ui/controls/drafts.ts';
import { plainUserInput } from '../ui/controls/userInput.ts';
import { confirm } from '../ui/dialogs/confirm.ts';
import { PostDialog } from '../ui/dialogs/postDialog.ts';
import { smokeySimple } from '../ui/dialogs/toast.ts';
import { showPortraits } from '../ui/players/portrait.ts';
import { clickableDisplay } from '../ui/players/tags.ts';
import { insertScrollerTag } from '../ui/screen/ads.ts';
import { kp_fyn_forumConfirm } from './confirmDelete.ts';
import { kp_fyn_group } from './group.ts';
import { Poll } from './poll.ts';
import { drawAuthors, postMarkup } from './posts.ts';
import { actInForum, isModerator, isVipTopic } from './shared.ts';

/** An offset that selects the last page. */
const LAST = Number.POSITIVE_INFINITY;

/** The posts of a thread. */
export class kp_fyn_thread extends kp_fyn_group<{ threadId: string }> {
  /**
   * Undefined until the first load has got as far as the posts. Until then, sharing does nothing.
   */
  private thread: Subject | undefined;
  private topic: Topic | undefined;
  /** A reply that may or may not have arrived. */
  private unconfirmedReply: { text: string } | undefined;

  protected override create(): void {
    super.create();
    this.addAction(html`<i class="fi-share"></i> ${string('labelShare')}`, () => this.share(), 'quiet');
    this.addAction(
      html`<i class="fi-comment"></i> ${string('buttonReply')}`,
      this.onVip(() => this.reply()),
    );
    onClick(this.$list, (target) => clickableDisplay(target));
    // In the phone app, links do not lead out of the app.
    this.listenNative(this.$list, 'click', (event) => {
      // The tap can land on an element inside a link, so its ancestors are searched as well.
      const isLink = event.target instanceof Element && event.target.closest('a');
      if (GC.native.ready && isLink) event.preventDefault();
    });
    this.refresh();
  }

  /**
   * False until the topic is loaded, even if it turns out to be a VIP topic.
   */
  protected override isVIP(): boolean {
    return Boolean(this.topic && isVipTopic(this.topic));
  }

  /** Loads a page. The player's own new post is shown even if the server does not list it yet. */
  protected override refresh(offset = this.offset, mine?: Post): void {
    const { threadId } = this.options;
    // Belongs to this one load. Every callback of the chain goes through it, the error handler
    // included, so a new step has to be wrapped too.
    const answered = this.turnPage();
    // Trying again keeps the offset and the player's new post, so neither is lost after a failure.
    const failed = answered(this.onLoadError(() => this.refresh(offset, mine)));
    const read = (thread: Subject, topic: Topic): void => {
      this.thread = thread;
      this.topic = topic;
      // Brings an offset beyond the end back to the last page. This is what makes `LAST` work: if
      // the last page starts at 40, the smaller of infinity and 40 is 40.
      const from = Math.min(offset, lastOffset(thread.count));
      const show = (posts: Post[]): void => {
        // The only post of the last page was deleted.
        if (!posts.length && from) return this.refresh(from - FORUM_COUNT);
        const all = withMine(posts, mine);
        this.clearArrivedDraft(all);
        drawAuthors(
          all.map(({ userId }) => userId),
          answered((authors) => this.show(thread, all, authors, from, Boolean(mine))),
        );
      };
      forumGetPosts(User.instance, threadId, from, FORUM_COUNT, answered(show), failed);
    };
    const withTopic = (thread: Subject): void =>
      theTopics.get(
        thread.tId,
        answered((topic) => read(thread, topic)),
        failed,
      );
    // The thread comes first, because it supplies both the id of its topic and the number of posts
    // that limits the offset.
    theSubjects.get(ANY_TOPIC, threadId, answered(withTopic), failed);
  }

  /** Clears the draft of a reply that has arrived after all. */
  private clearArrivedDraft(posts: Post[]): void {
    const { unconfirmedReply: doubted } = this;
    // The reply has no known id, as its response was lost. It is recognized by its author and its
    // text, ignoring spaces at the ends.
    const isIt = ({ userId, msg }: Post): boolean =>
      userId === theUser.userId && msg.text.trim() === doubted?.text.trim();
    // This is the same object that the reply dialog got as its draft, so emptying it here empties
    // the draft.
    if (doubted && posts.some(isIt)) doubted.text = '';
    // One successful load settles the question. If the reply was not on the page, the draft keeps
    // its text for another try.
    this.unconfirmedReply = undefined;
  }

  private show(
    thread: Subject,
    posts: Post[],
    authors: Record<GamesId, Html>,
    offset: number,
    toEnd: boolean,
  ): void {
    // Only the first row at offset 0 counts as the start of the thread. The first row of a later
    // page does not.
    const rows = renderEach(posts, (post, i) => this.row(post, thread, authors[post.userId], !offset && !i));
    const nothing = make('li', 'emptyList', string('bodyNoThreads'));
    const name = html`${plainUserInput(thread.subject)}${thread.lock && picture('flock')}`;
    this.showPage(name, rows.length ? rows : [nothing], offset, pagesOf(thread.count));
    showPortraits(this.$list);
    insertScrollerTag('forum', this.$list, 'post');
    // Has to follow `showPage`, since the height is known only with the rows in place. It happens
    // only after a reply of the player's own, which stands at the end.
    if (toEnd) this.$list.scrollTop = this.$list.scrollHeight;
  }

  /** Draws a post. Only the first post of a thread can be a poll. */
  private row(post: Post, thread: Subject, author: Html | undefined, isFirst: boolean): HTMLElement {
    const row = make('li', `post card${post.blue ? ' blue' : ''}`, postMarkup(post, author));
    const { text, report } = partsOf(row, 'text', 'report');
    // A poll gets no report button, no hold gesture and no moderator tools, because the method
    // returns before they are added.
    if (isFirst && readPoll(post.msg.text)) {
      report.hidden = true;
      const poll = Poll.on(text, { thread, post, gate: (action) => this.onVip(action) });
      // Loading the page again replaces this row with a new `Poll`, which then requests the
      // counted result.
      poll.voted.addListener(() => this.refresh());
      return row;
    }
    onClick(report, () => this.report(post));
    // Text that the staff wrote as HTML may not contain this element. Such a post can still be
    // reported with the button.
    const words = text.querySelector('.userInput');
    if (words) onHold(words, () => this.report(post));
    if (isModerator()) row.append(this.modTools(post));
    return row;
  }

  private modTools(post: Post): HTMLElement {
    const tools = make(
      'div',
      'modTools',
      html`<button class="edit">${string('buttonEdit')}</button><button class="delete">${string('buttonDelete')}</button>`,
    );
    const buttons = partsOf(tools, 'edit', 'delete');
    onClick(buttons.edit, () => this.editMsg(post));
    onClick(buttons.delete, () => this.deleteMsg(post));
    return tools;
  }

  private share(): void {
    const { thread } = this;
    if (thread) share({ type: 'forum', topicId: thread.tId, subjectId: thread._id, subject: thread.subject });
  }

  private reply(): void {
    const { threadId } = this.options;
    // Drafts of replies are kept by thread id. `beginThread` in the list of threads puts a refused
    // first post under the same id, so it appears here.
    const draft = draftOf(threadId);
    const longest = isModerator() ? 0 : FORUM_POST_LENGTH;
    const options = { title: string('labelPostReply'), submit: string('labelPost'), draft, longest };
    const dialog = PostDialog.on(make('div'), options);
    const look = (mine?: Post): void => this.reloadPosts(LAST, mine);
    dialog.posted.addListener(({ text }) => {
      const { onRefused: refused, onLostResponse: doubted } = dialog.sending();
      actInForum<Post>(dialog, (...callbacks) => fyn.api.forumCreatePost(threadId, text, ...callbacks), {
        onSuccess: (post) => {
          dialog.close();
          look(postShape(post));
        },
        onRefused: refused,
        // The player sees whether the reply is there. If not, the text is kept for another try.
        onLostResponse: () => {
          doubted();
          // Has to be set before `look`, because the load that follows compares the posts with it
          // and then clears it.
          this.unconfirmedReply = draft;
          look();
        },
      });
    });
  }

  /** Loads the posts again after one was added or deleted. The cached thread is cleared even if the player has left. */
  private reloadPosts(offset?: number, mine?: Post): void {
    // The cached thread holds the number of posts. With the old number, a reply that opens a new
    // page would be missed, as the offset would be limited to the page before.
    if (this.thread) theSubjects.delThread(this.thread);
    this.whileAlive(() => this.refresh(offset, mine))();
  }

  private editMsg(post: Post): void {
    // A separate object, so editing a post leaves the draft of the player's reply alone.
    const draft = { subject: '', text: post.msg.text };
    const options = { title: string('titleEditPost'), submit: string('labelPost'), draft, longest: 0 };
    const dialog = PostDialog.on(make('div'), options);
    dialog.posted.addListener(({ text }) =>
      actInForum(
        dialog,
        (...callbacks) => forumEditPost(User.instance, this.options.threadId, post.id, text, ...callbacks),
        {
          onSuccess: () => {
            dialog.close();
            // Editing does not change the number of posts, so the cached thread can stay and the
            // same page is loaded again.
            this.whileAlive(() => this.refresh())();
          },
          // The player can safely save the post again.
          onLostResponse: () => {},
        },
      ),
    );
  }

  private deleteMsg({ id, userId, msg }: Post): void {
    const question = { userId, quote: msg.text, msg: string('confirmDeletePost') };
    kp_fyn_forumConfirm.on(make('div'), question).agreed.addListener(() =>
      actInForum(
        this,
        (...callbacks) => forumDelPost(User.instance, this.options.threadId, id, ...callbacks),
        {
          onSuccess: () => this.reloadPosts(),
          // The post may or may not be gone, and the reloaded page shows which.
          onLostResponse: () => this.reloadPosts(),
        },
      ),
    );
  }

  private report({ id }: Post): void {
    const question = { title: string('titleConfirm'), body: string('confirmReportPost') };
    confirm({ ...question, yesString: 'buttonReport' }, () =>
      actInForum(
        this,
        (...callbacks) => forumReportPost(User.instance, this.options.threadId, id, ...callbacks),
        {
          // Not a dialog: the player may have left the forum, and it would take the next tap.
          onSuccess: () => smokeySimple(string('msgPostReported')),
        },
      ),
    );
  }
}
