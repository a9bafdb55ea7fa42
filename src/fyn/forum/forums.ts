import type { Fail } from '../../core/http.ts';
import { isText, string } from '../../core/strings.ts';
import { failureText } from '../../kp/errors.ts';
import { counted, isRude, nameOf, readPoll, repliesTo } from '../../kp/forum/forums.ts';
import { escapeUrl } from '../../platform/address.ts';
import { foreign } from '../../platform/foreign.ts';
import { type Html, html } from '../../platform/markup.ts';
import type { Widget } from '../../platform/widget.ts';
import type { Subject, Topic } from '../../vod/records.ts';
import { User } from '../../vod/user/user.ts';
import { Alert } from '../../widgets/alert.ts';
import type { ActionReply, GameError } from '../api/records.ts';
import { picture } from '../pictures.ts';
import { plainUserInput } from '../ui/controls/userInput.ts';
import { act, type Outcome } from '../ui/screen/act.ts';
import { type Failure, onError, showError } from '../ui/screen/failures.ts';
import { since } from '../ui/words/durations.ts';
import './texts.ts';

/** What all screens of the forums share. */

/** The first post of a poll. The game's service has the rest. */
export const POLL_MARK = '{"isVote":1}';

/** Whether the player keeps order here. */
export const isModerator = (): boolean => User.instance.isMod;

/** Where only moderators ask, and all others answer. */
export const isPollTopic = ({ name }: Topic): boolean => readPoll(name)?.tName !== undefined;
export const isVipTopic = ({ mreq, creq }: Topic): boolean => mreq === 'vip' && Boolean(creq);

/** Its name, and who may write there. The staff shapes the names of topics. */
export function topicName(topic: Topic): Html {
  const { mreq, creq } = topic;
  const level = mreq === 'fyn' && Boolean(creq);
  return html`<i class="fi-comments"></i>
    <bdi class="${isVipTopic(topic) && 'vipName'}">${foreign(nameOf(topic))}</bdi>
    ${level && html`<span class="userLevel badge">${string('labelMin')} ${string('labelLevel')} ${creq}</span>`}`;
}

/** The heaviest first, those of one weight by their names. */
export const topicsInOrder = (topics: Topic[]): Topic[] =>
  topics.toSorted((a, b) => (b.weight ?? 0) - (a.weight ?? 0) || a.name.localeCompare(b.name));

/** A thread in a list: what it is about, who has begun it, and how much is said there. */
export const threadRow = (thread: Subject, author: string): Html => html`
  <button class="listRow ${thread.blue && 'blue'}">
    <span class="said">
      <b class="subject">${plainUserInput(thread.subject)}</b>
      ${thread.sticky && picture('fsticky')}${thread.lock && picture('flock')}
      <small>${string('labelBySomeone', author)} (${since(thread.lastAccess ?? thread.created)})</small>
    </span>
    <small class="counts">
      <span>${repliesTo(thread)}</span>
      <span>${counted(thread.views, 'labelView', 'labelViews')}</span>
    </small>
  </button>`;

export const threadAddress = ({ _id }: Pick<Subject, '_id'>): string => `#/forum/sid/${escapeUrl(_id)}`;

export const goToThread = (thread: Subject): void => {
  location.hash = threadAddress(thread);
};

/** Says what could not be read, and offers another try. */
export const offerAgain =
  (again: () => void): Fail =>
  (status, error) => {
    if (status === 401) onError('Forum')(status, error);
    else showError('Forum', { ...error, status }, again);
  };

interface Answered<T> extends ActionReply {
  answer: T;
}

interface ForumOutcome<T> extends Omit<Outcome, 'done'> {
  done: (answer: T) => void;
}

/** As `act`, for what players write and moderators decide: nothing of the farm changes with it. */
export function actInForum<T>(
  widget: Widget,
  request: (success: (answer: T) => void, fail: Failure) => void,
  { done, ...outcome }: ForumOutcome<T>,
): void {
  act<Answered<T>>(
    widget,
    (success, fail) =>
      request(
        (answer) => success({ answer }),
        (first, error) => fail(typeof first === 'number' ? { ...error, status: first } : first),
      ),
    { context: 'Forum', tell: tellRefusal, ...outcome, done: ({ answer }) => done(answer) },
  );
}

export const refusalText = (error: GameError): string =>
  isRude(error) ? string('errorProfanity') : failureText('Forum', error.status ?? 0, error);

/** Says why the forums do not take something. They have words of their own for most reasons. */
export function tellRefusal(error: GameError): void {
  const { status = 0, reason } = error;
  if (isRude(error)) Alert.start('', refusalText(error));
  else if (reason || isText(`errorForum${status}`)) onError('Forum')(status, error);
  else onError('Forum')(error);
}
