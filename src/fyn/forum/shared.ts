import type { Fail } from '../../core/http.ts';
import { isText, string } from '../../core/strings.ts';
import { failureText } from '../../kp/errors.ts';
import { counted, isRude, nameOf, readPoll, repliesTo } from '../../kp/forum/forums.ts';
import { escapeUrl } from '../../platform/address.ts';
import { type Html, html } from '../../platform/markup.ts';
import { sanitizeHtml } from '../../platform/sanitize.ts';
import type { Widget } from '../../platform/widget.ts';
import type { Subject, Topic } from '../../vod/records.ts';
import { User } from '../../vod/user/user.ts';
import { Alert } from '../../widgets/alert.ts';
import type { ActionReply, GameError } from '../api/records.ts';
import { picture } from '../pictures.ts';
import { plainUserInput } from '../ui/controls/userInput.ts';
import { type FailureCallback, onError, showError } from '../ui/screen/failures.ts';
import { type ResultCallbacks, sendChange } from '../ui/screen/sendChange.ts';
import { timeAgo } from '../ui/words/durations.ts';
import './texts.ts';

/** Functions that all screens of the forums share. */

/** Text of the first post in a poll. The poll itself is stored on the game's server. */
export const POLL_MARK = '{"isVote":1}';

/** Whether the player is a moderator of the forums. */
export const isModerator = (): boolean => User.instance.isMod;

/** Topics in which only moderators create polls, and all players vote. */
export const isPollTopic = ({ name }: Topic): boolean => readPoll(name)?.tName !== undefined;
export const isVipTopic = ({ mreq, creq }: Topic): boolean => mreq === 'vip' && Boolean(creq);

/** Returns the name of a topic and the minimum level for writing there. The staff can use HTML in the name. */
export function topicName(topic: Topic): Html {
  const { mreq, creq } = topic;
  const level = mreq === 'fyn' && Boolean(creq);
  return html`<i class="fi-comments"></i>
    <bdi class="${isVipTopic(topic) && 'vipName'}">${sanitizeHtml(nameOf(topic))}</bdi>
    ${level && html`<span class="userLevel badge">${string('labelMin')} ${string('labelLevel')} ${creq}</span>`}`;
}

/** Sorts by weight, from high to low, and then by name. */
export const topicsInOrder = (topics: Topic[]): Topic[] =>
  topics.toSorted((a, b) => (b.weight ?? 0) - (a.weight ?? 0) || a.name.localeCompare(b.name));

/** A thread in a list: its subject, its author, and the numbers of replies and views. */
export const threadRow = (thread: Subject, author: string): Html => html`
  <button class="listRow ${thread.blue && 'blue'}">
    <span class="said">
      <b class="subject">${plainUserInput(thread.subject)}</b>
      ${thread.sticky && picture('fsticky')}${thread.lock && picture('flock')}
      <small>${string('labelBySomeone', author)} (${timeAgo(thread.lastAccess ?? thread.created)})</small>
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

/** Returns an error handler that shows what failed to load, and offers to try again. */
export const loadErrorHandler =
  (again: () => void): Fail =>
  (status, error) => {
    if (status === 401) onError('Forum')(status, error);
    else showError('Forum', { ...error, status }, again);
  };

interface Answered<T> extends ActionReply {
  answer: T;
}

interface ForumCallbacks<T> extends Omit<ResultCallbacks, 'onSuccess'> {
  onSuccess: (answer: T) => void;
}

/** Like `sendChange`, but for requests of the forums, which do not change anything on the farm. */
export function actInForum<T>(
  widget: Widget,
  request: (success: (answer: T) => void, fail: FailureCallback) => void,
  { onSuccess: done, ...outcome }: ForumCallbacks<T>,
): void {
  sendChange<Answered<T>>(
    widget,
    (success, fail) =>
      request(
        (answer) => success({ answer }),
        (first, error) => fail(typeof first === 'number' ? { ...error, status: first } : first),
      ),
    { context: 'Forum', explainError: showForumError, ...outcome, onSuccess: ({ answer }) => done(answer) },
  );
}

export const refusalText = (error: GameError): string =>
  isRude(error) ? string('errorProfanity') : failureText('Forum', error.status ?? 0, error);

/** Shows why the server has refused a post or another action. Most reasons have a text of their own. */
function showForumError(error: GameError): void {
  const { status = 0, reason } = error;
  if (isRude(error)) Alert.start('', refusalText(error));
  else if (reason || isText(`errorForum${status}`)) onError('Forum')(status, error);
  else onError('Forum')(error);
}
