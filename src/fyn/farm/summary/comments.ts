import { ago } from '../../../core/ago.ts';
import { dict, serverText, string } from '../../../core/strings.ts';
import { make, remove, setContent } from '../../../platform/dom.ts';
import { type Html, html } from '../../../platform/markup.ts';
import { Widget } from '../../../platform/widget.ts';
import { theUser } from '../../../vod/users.ts';
import { busy, isBusy } from '../../../widgets/busy.ts';
import type { FarmComment, GameError, GamesId } from '../../api/records.ts';
import { fyn } from '../../fyn.ts';
import { confirm } from '../../ui/confirm.ts';
import { showEmotes } from '../../ui/emotePicker.ts';
import { onError } from '../../ui/failures.ts';
import { onClick } from '../../ui/modal.ts';
import { fyn_motd } from '../../ui/motd.ts';
import { drawNames } from '../../ui/names.ts';
import { picture } from '../../ui/pictures.ts';
import { portraitOf, showPortraits } from '../../ui/portrait.ts';
import { processNotification } from '../../ui/replies.ts';
import { clickableDisplay } from '../../ui/tags.ts';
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
  private readonly end = make('li', 'last');
  private readonly field = make('input', 'searchField');
  private offset = 0;
  private total = 1;
  private loading = false;
  private removed: number[] = [];

  protected override create(): void {
    super.create();
    const { field, list, end } = this;
    Object.assign(field, {
      placeholder: string('labelSaySomething'),
      ariaLabel: string('labelSaySomething'),
    });
    const smile = make('button', 'button quiet', ':)');
    const send = make('button', 'button', string('labelPost'));
    list.append(end);
    this.element.append(make('div', 'writing', smile, field, send), list);
    this.listen('gc.drag.click', () => showEmotes(field), smile);
    this.listen('gc.drag.click', () => this.post(), send);
    this.listenNative(field, 'keydown', ({ key }) => key === 'Enter' && this.post());
    this.listen('fyn.letter', (letter) => this.onLetter(letter), window);
    const observer = new IntersectionObserver(
      (entries) => entries.some(({ isIntersecting }) => isIntersecting) && this.load(),
      { root: list, rootMargin: '200px' },
    );
    observer.observe(end);
    this.own(() => observer.disconnect());
  }

  /** The next page, until there are no more. */
  private load(): void {
    const { userId } = this.options;
    if (this.loading || this.offset >= this.total) return;
    this.loading = true;
    const ended = (): void => {
      this.loading = false;
    };
    fyn.api.getComments(
      userId,
      { offset: this.offset, size: PAGE },
      this.whileHere(({ comments, count }) => {
        this.total = count;
        this.offset += PAGE;
        if (!count) this.end.before(nobodyYet());
        this.add(comments, (cells) => {
          this.end.before(...cells);
          ended();
        });
      }),
      onError('Comments', ended),
    );
  }

  private add(comments: FarmComment[], place: (cells: HTMLElement[]) => void): void {
    drawNames(
      comments.map(({ userId }) => userId),
      this.whileHere((names) => place(comments.map((one) => this.draw(one, names[one.userId])))),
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

  private post(): void {
    const { field } = this;
    const text = field.value.trim();
    if (!text || isBusy(this)) return;
    const answered = busy(this);
    fyn.api.postComment(
      this.options.userId,
      text,
      answered((reply) => {
        if (processNotification(reply)) return;
        field.value = '';
        this.add([reply.msg.comment], (cells) => this.putFirst(cells));
      }),
      answered(tellFailure),
    );
  }

  /** An answer is written on the farm of who has commented. */
  private answer({ userId }: FarmComment, writer: Html | undefined): void {
    const dialog = fyn_motd.on(make('div'), {
      title: 'labelAnswer',
      text: 'labelSaySomething',
      accept: 'labelPost',
    });
    dialog.accepted.hear((text) => {
      if (!text) return;
      const answered = busy(dialog);
      fyn.api.postComment(
        userId,
        text,
        answered(() => {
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
        smokeySimple(string('bodyCommentRemoved'));
        this.offerToRemoveAll();
      }),
      answered(onError('Comments')),
    );
  }

  private offerToRemoveAll(): void {
    const now = Date.now();
    this.removed = [...this.removed.filter((time) => now - time < AT_ONCE), now];
    const { userId } = this.options;
    if (this.removed.length < MANY || userId !== theUser.userId || !this.list.querySelector('.commentBox'))
      return;
    this.removed = [];
    confirm({ body: string('bodyDeleteAllCommentsPrompt') }, () =>
      fyn.api.deleteAllComments(
        userId,
        this.whileHere(() => {
          setContent(this.list, nobodyYet());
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
    const first = this.list.querySelector('.commentBox')?.id;
    fyn.api.getComments(
      commentedOn,
      { offset: 0, size: PAGE },
      this.whileHere(({ comments }) => {
        const known = comments.findIndex(({ _id }) => _id === first);
        const fresh = known < 0 ? comments : comments.slice(0, known);
        this.add(fresh, (cells) => this.putFirst(cells));
      }),
      () => {},
    );
  }

  private putFirst(cells: HTMLElement[]): void {
    this.list.querySelector('.empty')?.remove();
    this.list.prepend(...cells);
    this.list.scrollTop = 0;
  }
}

const commentBox = (
  { userId, msg, timestamp }: FarmComment,
  writer: Html | undefined,
  mayRemove: boolean,
): Html => html`
  ${portraitOf(userId)}
  <div class="said">
    <b class="displayBox">${writer}</b> <small>${ago(timestamp * 1000)}</small>
    <div>${processUserInput(msg)}</div>
  </div>
  ${mayRemove && html`<button class="commentClose" aria-label="${string('labelRemove')}">×</button>`}`;

const nobodyYet = (): HTMLElement =>
  make('li', 'empty', html`${picture('lonelyfarmer')}<p>${string('bodyNoOneHasBeenHere')}</p>`);

function tellFailure({ name, stringKey, msg }: GameError): void {
  smokeySimple(name === 'FynBan' && stringKey ? serverText(stringKey, msg) : string('bodyPostFailed'));
}
