import { ago } from '../../../core/ago.ts';
import { now } from '../../../core/clock.ts';
import { MINUTE } from '../../../core/dates.ts';
import { dict, serverText, string } from '../../../core/strings.ts';
import { make, remove, setContent } from '../../../platform/dom.ts';
import { type Html, html } from '../../../platform/markup.ts';
import { Widget } from '../../../platform/widget.ts';
import { theUser } from '../../../vod/users.ts';
import { busy, isBusy } from '../../../widgets/busy.ts';
import type { FarmComment, GameError, GamesId, Seconds } from '../../api/records.ts';
import { fyn } from '../../fyn.ts';
import { fyn_chatfooter } from '../../ui/chatFooter.ts';
import { confirm } from '../../ui/confirm.ts';
import { onError } from '../../ui/failures.ts';
import { onClick } from '../../ui/modal.ts';
import { drawNames } from '../../ui/names.ts';
import { picture } from '../../ui/pictures.ts';
import { portraitOf, showPortraits } from '../../ui/portrait.ts';
import { processNotification } from '../../ui/replies.ts';
import { clickableDisplay } from '../../ui/tags.ts';
import { fyn_userInput } from '../../ui/textDialog.ts';
import { smokeySimple } from '../../ui/toast.ts';
import { processUserInput } from '../../ui/userInput.ts';

interface CommentsOptions {
  userId: GamesId;
}

const PAGE = 10;
/** So many removed within this time mean that all shall go. */
const MANY = 3;
const AT_ONCE = 5000;

/** What visitors write on a farm. Its owner removes what is not welcome. */
export class Comments extends Widget<CommentsOptions> {
  private readonly list = make('ul', 'comments');
  /** Once it comes near, there is more to load. */
  private readonly end = make('li', 'last');
  private readonly observer = new IntersectionObserver(
    (entries) => entries.some(({ isIntersecting }) => isIntersecting) && this.load(),
    { root: this.list, rootMargin: '200px' },
  );
  private total = 1;
  private loading = false;
  private removed: number[] = [];

  protected override create(): void {
    super.create();
    const writing = fyn_chatfooter.on(make('div'), { defaultText: string('labelSaySomething') });
    writing.posted.hear((post) => {
      post.clear = false;
      this.post(post.text.trim(), () => writing.text(''));
    });
    this.list.append(this.end);
    this.element.append(writing.element, this.list);
    this.listen('fyn.letter', (letter) => this.onLetter(letter), window);
    this.observer.observe(this.end);
    this.own(() => this.observer.disconnect());
  }

  private get shown(): HTMLElement[] {
    return [...this.list.querySelectorAll<HTMLElement>('.commentBox')];
  }

  /** The next page, until there are no more. */
  private load(): void {
    const offset = this.shown.length;
    if (this.loading || offset >= this.total) return;
    this.loading = true;
    setContent(this.end, string('labelLoading'));
    fyn.api.getComments(
      this.options.userId,
      { offset, size: PAGE },
      this.whileHere(({ comments, count }) =>
        this.add(comments, (cells) => {
          this.end.before(...cells);
          // A page without anything new is the last one, whatever the count says.
          this.settle(cells.length ? count : this.shown.length);
        }),
      ),
      onError(
        'Comments',
        this.whileHere(() => this.offerRetry()),
      ),
    );
  }

  private settle(total: number): void {
    this.loading = false;
    this.total = total;
    setContent(this.end);
    if (!total && !this.list.querySelector('.empty')) this.end.before(nobodyYet());
    // Tells anew whether the end is in view: a page may not fill the list.
    this.observer.unobserve(this.end);
    this.observer.observe(this.end);
  }

  private offerRetry(): void {
    this.loading = false;
    const retry = make('button', 'button quiet', string('buttonRetry'));
    onClick(retry, () => this.load());
    setContent(this.end, retry);
  }

  private add(comments: FarmComment[], place: (cells: HTMLElement[]) => void): void {
    drawNames(
      comments.map(({ userId }) => userId),
      this.whileHere((names) => {
        const known = new Set(this.shown.map(({ id }) => id));
        const fresh = comments.filter(({ _id }) => !known.has(_id));
        place(fresh.map((one) => this.draw(one, names[one.userId])));
      }),
    );
  }

  private draw(comment: FarmComment, writer: Html | undefined): HTMLElement {
    const mayRemove = [this.options.userId, comment.userId].includes(theUser.userId);
    const cell = make('li', 'commentBox', commentBox(comment, writer, mayRemove));
    cell.id = comment._id;
    showPortraits(cell);
    onClick(cell, (target) => {
      if (!(target instanceof Element) || clickableDisplay(target)) return;
      if (target.closest('.commentClose')) this.remove(cell, comment);
      else if (comment.userId !== theUser.userId) this.answer(comment, writer);
    });
    return cell;
  }

  private post(text: string, sent: () => void): void {
    if (!text || isBusy(this)) return;
    const answered = busy(this);
    fyn.api.postComment(
      this.options.userId,
      text,
      answered((reply) => {
        if (processNotification(reply)) return;
        sent();
        this.putFirst([reply.msg.comment]);
      }),
      answered(tellFailure),
    );
  }

  /** An answer is written on the farm of who has commented. */
  private answer({ userId, msg }: FarmComment, writer: Html | undefined): void {
    const dialog = fyn_userInput.on(make('div'), {
      title: string('labelAnswer'),
      message: html`<blockquote class="quote"><b>${writer}</b> ${processUserInput(msg)}</blockquote>`,
      defaultText: string('labelSaySomething'),
    });
    dialog.posted.hear((text) => {
      const answered = busy(dialog);
      fyn.api.postComment(
        userId,
        text,
        answered((reply) => {
          if (processNotification(reply)) return;
          dialog.close();
          smokeySimple(dict('bodyAnswerPosted', writer));
        }),
        answered(tellFailure),
      );
    });
  }

  private remove(cell: HTMLElement, { _id }: FarmComment): void {
    if (isBusy(this)) return;
    const answered = busy(this);
    fyn.api.deleteComment(
      this.options.userId,
      _id,
      answered(() => {
        remove(cell);
        this.settle(this.total - 1);
        smokeySimple(string('bodyCommentRemoved'));
        this.offerToRemoveAll();
      }),
      answered(onError('Comments')),
    );
  }

  private offerToRemoveAll(): void {
    const time = Date.now();
    this.removed = [...this.removed.filter((before) => time - before < AT_ONCE), time];
    const { userId } = this.options;
    if (this.removed.length < MANY || userId !== theUser.userId || !this.total) return;
    this.removed = [];
    confirm({ body: string('bodyDeleteAllCommentsPrompt') }, () =>
      fyn.api.deleteAllComments(
        userId,
        this.whileHere(() => {
          setContent(this.list, this.end);
          this.settle(0);
          smokeySimple(string('bodyAllCommentsRemoved'));
        }),
        onError('Comments'),
      ),
    );
  }

  private onLetter(letter: { about: string; message: { system?: { data?: object } }; shown: boolean }): void {
    const { commentedOn } = (letter.message.system?.data ?? {}) as { commentedOn?: GamesId };
    if (letter.about !== 'comment' || commentedOn !== this.options.userId) return;
    letter.shown = true;
    fyn.api.getComments(
      commentedOn,
      { offset: 0, size: PAGE },
      this.whileHere(({ comments }) => this.putFirst(comments)),
      () => {},
    );
  }

  private putFirst(comments: FarmComment[]): void {
    this.add(comments, (cells) => {
      this.total += cells.length;
      this.list.querySelector('.empty')?.remove();
      this.list.prepend(...cells);
      this.list.scrollTop = 0;
    });
  }
}

const commentBox = (
  { userId, msg, timestamp }: FarmComment,
  writer: Html | undefined,
  mayRemove: boolean,
): Html => html`
  ${portraitOf(userId)}
  <div class="said">
    <b class="displayBox">${writer}</b> <small>${howLongAgo(timestamp)}</small>
    <div>${processUserInput(msg)}</div>
  </div>
  ${mayRemove && html`<button class="commentClose" aria-label="${string('labelRemove')}">×</button>`}`;

const howLongAgo = (time: Seconds): string =>
  now() - time * 1000 < MINUTE ? string('labelJustNow') : ago(time * 1000);

const nobodyYet = (): HTMLElement =>
  make('li', 'empty', html`${picture('lonelyfarmer')}<p>${string('bodyNoOneHasBeenHere')}</p>`);

function tellFailure({ name, stringKey, msg }: GameError): void {
  smokeySimple(name === 'FynBan' && stringKey ? serverText(stringKey, msg) : string('bodyPostFailed'));
}
