/*
 * Draws a forum poll inside a post and sends the player's vote. On creation, the widget shows a
 * loading text and requests the poll. The answer becomes one row per option, with either a vote
 * button or a result bar, and a failed request becomes plain post text or a retry button. Voting
 * does not redraw the rows here: it ends in the `voted` signal, and the owner of the widget has to
 * load the poll again.
 */
import { now } from '../../core/clock.ts';
import { string } from '../../core/strings.ts';
import { addContent, make, setContent } from '../../platform/dom.ts';
import { type Html, html } from '../../platform/markup.ts';
import { Signal } from '../../platform/signal.ts';
import { Widget } from '../../platform/widget.ts';
import type { Post, Subject } from '../../vod/records.ts';
import { theUser } from '../../vod/users.ts';
import { onClick } from '../../widgets/taps.ts';
import type { ForumPoll } from '../api/endpoints/account.ts';
import { fyn } from '../fyn.ts';
import { retryButton } from '../ui/controls/buttons.ts';
import { fyn_endsIn } from '../ui/controls/countdown.ts';
import { onError } from '../ui/screen/failures.ts';
import { writtenBy } from './posts.ts';
import { actInForum } from './shared.ts';

/** Milliseconds that the server needs to count a vote. */
const COUNTING = 1500;

interface PollOptions {
  thread: Subject;
  post: Post;
  /** Restricts voting to players who can write in the topic. */
  gate: (action: () => void) => () => void;
}

/** A poll with its options, or with the result if the player has voted or the poll is over. */
export class Poll extends Widget<PollOptions> {
  /** Raised when the vote has been counted, or may have been. */
  readonly voted = new Signal();

  protected override create(): void {
    super.create();
    this.read();
  }

  private read(): void {
    const { thread, post } = this.options;
    setContent(this.element, string('labelLoading'));
    fyn.api.getForumPoll(
      theUser.userId,
      thread._id,
      this.whileAlive((poll) => this.show(poll)),
      this.whileAlive((error) => {
        onError('Forum')(error);
        const isGone = error.status === 404;
        // With status 404 there is no poll to draw, so the post's own text is shown as in an
        // ordinary post. After other failures, the button runs the whole request again.
        setContent(this.element, isGone ? writtenBy(post, post.msg.text) : retryButton(() => this.read()));
      }),
    );
  }

  private show({ poll, endDate }: ForumPoll): void {
    const { userId } = theUser;
    const options = Object.entries(poll);
    const total = options.reduce((sum, [, { count }]) => sum + count, 0);
    // `endDate` is in seconds and the clock in milliseconds, hence the factor.
    const isOpen = endDate * 1000 > now();
    // Voters are stored as keys of an option, next to `item` and `count`. One match in any option
    // switches all rows from buttons to results.
    const hasVoted = options.some(([, option]) => Object.hasOwn(option, userId));
    setContent(this.element);
    for (const [voteId, option] of options) {
      const row = make(
        'div',
        'pollOption',
        html`<div class="text">${writtenBy(this.options.post, option.item)}</div>`,
      );
      if (hasVoted || !isOpen) addContent(row, result(option.count, total, Object.hasOwn(option, userId)));
      else row.append(this.voteButton(voteId));
      this.element.append(row);
    }
    addContent(this.element, html`<p class="total">${string('bodyTotalVotes', total)}</p>`);
    this.element.append(isOpen ? ending(endDate * 1000) : make('p', '', string('bodyVotingEnded')));
  }

  private voteButton(voteId: string): HTMLElement {
    const button = make('button', 'button quiet', string('labelPostForumVote'));
    onClick(
      button,
      this.options.gate(() => this.vote(voteId)),
    );
    return button;
  }

  private vote(voteId: string): void {
    const { _id, tId } = this.options.thread;
    const again = (): void => this.voted.publish();
    actInForum(
      this,
      (...callbacks) => fyn.api.postForumVote(theUser.userId, _id, { topicId: tId, voteId }, ...callbacks),
      {
        explainError: onError('Forum'),
        onLostResponse: again,
        onSuccess: () => {
          // Blocks a second vote while the server counts. The reload waits as well, because
          // results read at once could still lack this vote. A lost response skips the wait and
          // reloads immediately.
          this.element.inert = true;
          this.later(again, COUNTING);
        },
      },
    );
  }
}

/**
 * Without votes, the result is 0 instead of NaN. Each option is rounded on its own, so the sum can
 * miss 100: three options with one vote each show 33% each, 99% together.
 */
const percentOf = (count: number, total: number): number => (total ? Math.round((count / total) * 100) : 0);

function result(count: number, total: number, isOwn: boolean): Html {
  const percent = percentOf(count, total);
  return html`<div class="result">
    <progress value="${percent}" max="100"></progress>
    <b>${percent}%</b> <small>${string('bodyFraction', count, total)}</small>${isOwn && html` <i class="fi-check"></i>`}
  </div>`;
}

function ending(endsIn: number): HTMLElement {
  const clock = make('b');
  fyn_endsIn.on(clock, { endsIn });
  return make('p', '', `${string('bodyEndsIn')} `, clock);
}
