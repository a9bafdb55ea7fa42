import { now } from '../../../core/clock.ts';
import { MINUTE } from '../../../core/dates.ts';
import { dict, serverText, string } from '../../../core/strings.ts';
import { make, removeInPlace } from '../../../platform/dom.ts';
import { type Html, html } from '../../../platform/markup.ts';
import { Signal } from '../../../platform/signal.ts';
import { Widget } from '../../../platform/widget.ts';
import { localStorage } from '../../../vod/storage.ts';
import { theUser } from '../../../vod/users.ts';
import { busyEvenIfClosed } from '../../../widgets/busy.ts';
import { shieldPlace } from '../../../widgets/shield.ts';
import { onClick } from '../../../widgets/taps.ts';
import type { ActionReply, FarmComment, GameError, GamesId } from '../../api/records.ts';
import { showUserProfile } from '../../doors.ts';
import { fyn } from '../../fyn.ts';
import type { Letter } from '../../models/gameEvents.ts';
import { picture } from '../../pictures.ts';
import { fyn_chatfooter, type Post } from '../../ui/controls/chatFooter.ts';
import { processUserInput } from '../../ui/controls/userInput.ts';
import { confirm } from '../../ui/dialogs/confirm.ts';
import { fyn_pages, type PageEnded } from '../../ui/dialogs/pages.ts';
import { fyn_userInput } from '../../ui/dialogs/textDialog.ts';
import { smokeySimple } from '../../ui/dialogs/toast.ts';
import { drawNames } from '../../ui/players/names.ts';
import { portraitOf, showPortraits } from '../../ui/players/portrait.ts';
import { clickableDisplay } from '../../ui/players/tags.ts';
import { onError } from '../../ui/screen/failures.ts';
import { type ResultCallbacks, responseCallbacks, sendChange } from '../../ui/screen/sendChange.ts';
import { timeAgo } from '../../ui/words/durations.ts';

interface CommentsOptions {
  userId: GamesId;
}

type PostReply = ActionReply & { msg?: { comment: FarmComment } };

const PAGE = 10;
/** Characters. The server silently cuts off the rest. */
const LONGEST = 400;
/** After this many removals within `REMOVAL_WINDOW` milliseconds, the player is offered to remove all comments. */
const REMOVAL_LIMIT = 3;
const REMOVAL_WINDOW = 5000;
/** Milliseconds that a player needs to see that the comments have moved, and to stop a tap. */
const REACTION_TIME = 700;
/** Storage key of the times of recent removals, on any farm. */
const REMOVALS = 'delCommentsTs';

/** Comments on a farm. Its owner can remove them. */
export class Comments extends Widget<CommentsOptions> {
  private readonly list = make('ul', 'comments');
  private readonly pages = fyn_pages.on(this.list, { size: PAGE, load: (...page) => this.load(...page) });

  protected override create(): void {
    super.create();
    const writing = fyn_chatfooter.on(make('div'), {
      defaultText: string('labelSaySomething'),
      place: `comments/${this.options.userId}`,
      longest: LONGEST,
    });
    writing.posted.addListener((post) => this.post(post));
    this.addCleanup(
      posted.addListener(({ farm, comment }) => {
        if (farm !== this.options.userId) return;
        this.putFirst([comment]);
        this.list.scrollTop = 0;
      }),
    );
    this.element.append(writing.element, this.list);
    this.listen('fyn.letter', (letter) => this.onLetter(letter), window);
  }

  private get shown(): HTMLElement[] {
    return [...this.list.querySelectorAll<HTMLElement>('.commentBox')];
  }

  private load(offset: number, ended: PageEnded): void {
    fyn.api.getComments(
      this.options.userId,
      { offset, size: PAGE },
      this.whileAlive(({ comments, count }) =>
        this.add(comments, (cells) => {
          this.pages.end.before(...cells);
          this.updateEmptyText();
          ended(offset + PAGE < count);
        }),
      ),
      showServerMessage(() => ended()),
    );
  }

  private updateEmptyText(): void {
    const notice = this.list.querySelector('.empty');
    if (this.shown.length) notice?.remove();
    else if (!notice) this.list.replaceChildren(emptyNotice(this.options.userId), this.pages.end);
  }

  private add(comments: FarmComment[], place: (cells: HTMLElement[]) => void): void {
    drawNames(
      comments.map(({ userId }) => userId),
      this.whileAlive((names) => {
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
      if (clickableDisplay(target)) return;
      if (target.closest('.commentClose')) this.remove(cell, comment);
      else if (target.closest('.displayBox')) showUserProfile(comment.userId);
      else if (comment.userId !== theUser.userId) this.answer(comment, writer);
    });
    return cell;
  }

  private post({ text: typed, sendInOrder, giveBack }: Post): void {
    const { userId } = this.options;
    const text = typed.trim();
    if (!text) return;
    const outcome = outcomeOf(userId, text, () => {}, giveBack);
    sendInOrder((over) => fyn.api.postComment(userId, text, ...responseCallbacks(outcome, over)));
  }

  /** Posts the answer on the farm of the player who wrote the comment. */
  private answer({ userId, msg }: FarmComment, writer: Html | undefined): void {
    const dialog = fyn_userInput.on(make('div'), {
      title: string('labelAnswer'),
      message: html`<blockquote class="quote"><b>${writer}</b> ${processUserInput(msg)}</blockquote>`,
      defaultText: string('labelSaySomething'),
      longest: LONGEST,
    });
    const sent = (): void => {
      dialog.close();
      smokeySimple(dict('bodyAnswerPosted', writer));
    };
    dialog.posted.addListener((text) =>
      sendChange(
        dialog,
        (...callbacks) => fyn.api.postComment(userId, text, ...callbacks),
        outcomeOf(userId, text, sent),
      ),
    );
  }

  private remove(cell: HTMLElement, { _id }: FarmComment): void {
    const answered = busyEvenIfClosed(Widget.on(cell));
    fyn.api.deleteComment(
      this.options.userId,
      _id,
      answered(
        this.whileAlive(() => {
          removeInPlace(cell);
          this.pages.onRowRemoved();
          this.updateEmptyText();
          smokeySimple(string('bodyCommentRemoved'));
          this.offerToRemoveAll();
        }),
      ),
      answered(showServerMessage()),
    );
  }

  private offerToRemoveAll(): void {
    const { userId } = this.options;
    const time = Date.now();
    const kept: unknown = localStorage.getItem(REMOVALS);
    const before = (Array.isArray(kept) ? kept.map(Number) : []).filter((one) => time - one < REMOVAL_WINDOW);
    const offers = before.length + 1 >= REMOVAL_LIMIT && userId === theUser.userId && this.shown.length;
    if (!offers) return void localStorage.setItem(REMOVALS, [...before.slice(-1), time]);
    localStorage.removeItem(REMOVALS);
    const restart = this.whileAlive(() => this.pages.restart());
    const removed = (): void => {
      restart();
      smokeySimple(string('bodyAllCommentsRemoved'));
    };
    confirm({ body: string('bodyDeleteAllCommentsPrompt') }, () =>
      fyn.api.deleteAllComments(userId, removed, showServerMessage()),
    );
  }

  private onLetter(letter: Letter): void {
    const { userId } = this.options;
    if (letter.about !== 'comment' || letter.message.system?.data?.commentedOn !== userId) return;
    letter.shown = true;
    fyn.api.getComments(
      userId,
      { offset: 0, size: PAGE },
      this.whileAlive(({ comments }) => this.putFirst(comments)),
      () => {},
    );
  }

  /** Adds new comments at the top. In a list that is scrolled down, the visible ones keep their position. */
  private putFirst(comments: FarmComment[]): void {
    this.add(comments, (cells) => {
      if (!cells.length) return;
      const { list } = this;
      const { scrollTop, scrollHeight } = list;
      list.prepend(...cells);
      this.updateEmptyText();
      if (scrollTop) list.scrollTop = scrollTop + list.scrollHeight - scrollHeight;
      // The comments have moved, so a tap could remove the wrong one. The list itself can still be scrolled.
      else for (const cell of this.shown) shieldPlace(cell, REACTION_TIME);
    });
  }
}

/** Announces a posted comment to the list of its farm, which the player may have closed and reopened meanwhile. */
const posted = new Signal<{ farm: GamesId; comment: FarmComment }>();

/** Handles the result of posting a comment. If the response is lost, checks whether the comment is on the server. */
function outcomeOf(
  farm: GamesId,
  text: string,
  sent: () => void,
  giveBack = (): void => {},
): ResultCallbacks<PostReply> {
  const began = now() - MINUTE;
  const isIt = ({ userId, msg, timestamp }: FarmComment): boolean =>
    userId === theUser.userId && msg === text && timestamp * 1000 > began;
  const arrived = (comment?: FarmComment): void => {
    if (comment) posted.publish({ farm, comment });
    sent();
  };
  const look = ({ comments }: { comments: FarmComment[] }): void => {
    const found = comments.find(isIt);
    if (found) arrived(found);
    else giveBack();
  };
  return {
    explainError: showPostError,
    onSuccess: ({ msg }) => arrived(msg?.comment),
    onRefused: giveBack,
    onLostResponse: () => fyn.api.getComments(farm, { offset: 0, size: PAGE }, look, giveBack),
  };
}

const commentBox = (
  { userId, msg, timestamp }: FarmComment,
  writer: Html | undefined,
  mayRemove: boolean,
): Html => html`
  ${portraitOf(userId)}
  <div class="said">
    <b class="displayBox">${writer}</b> <small>${timeAgo(timestamp * 1000)}</small>
    <div>${processUserInput(msg)}</div>
  </div>
  ${mayRemove && html`<button class="commentClose" aria-label="${string('labelRemove')}">×</button>`}`;

const emptyNotice = (owner: GamesId): HTMLElement => {
  const text = string(owner === theUser.userId ? 'bodyNoVisitorsYet' : 'bodyNoOneHasBeenHere');
  return make('li', 'empty', html`${picture('lonelyfarmer')}<p>${text}</p>`);
};

function showPostError({ name, stringKey, msg }: GameError): void {
  smokeySimple(name === 'FynBan' && stringKey ? serverText(stringKey, msg) : string('bodyPostFailed'));
}

/** Shows the server's own explanation of an error, if there is one. */
const showServerMessage =
  (after: () => void = () => {}) =>
  (error: GameError): void => {
    const { msg, code, stringKey } = error;
    if (!msg || code === -1 || stringKey) return onError('Comments', after)(error);
    smokeySimple(msg);
    after();
  };
