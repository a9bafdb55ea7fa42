import { now } from '../../../core/clock.ts';
import { retryWhenOnline } from '../../../core/connection.ts';
import { isResponseLost } from '../../../core/http.ts';
import { isText, serverText, string, type TextKey } from '../../../core/strings.ts';
import { failureText, showBan, showSignedOut } from '../../../kp/errors.ts';
import { make, setContent } from '../../../platform/dom.ts';
import { safely } from '../../../platform/errors.ts';
import { html } from '../../../platform/markup.ts';
import { Alert } from '../../../widgets/alert.ts';
import { topLayer } from '../../../widgets/layerStack.ts';
import { onClick } from '../../../widgets/taps.ts';
import type { GameError, GamesId } from '../../api/records.ts';
import { auditEmail, showAddFriend } from '../../doors.ts';
import { fyn } from '../../fyn.ts';
import { theInventory } from '../../models/inventory.ts';
import { loadErrors } from '../../models/loadErrors.ts';
import { notifyOtherTabs } from '../../models/otherTabs.ts';
import { resync } from '../../models/resync.ts';
import { picture } from '../../pictures.ts';
import { retryButton } from '../controls/buttons.ts';
import { fyn_modal } from '../dialogs/modal.ts';
import { showNotification } from '../dialogs/notification.ts';
import { smokeySimple } from '../dialogs/toast.ts';
import { offerAgreement, offerCredits, offerHistory, offerMembership, offerVip } from '../money/offers.ts';
import { readableSeconds } from '../words/durations.ts';
import { stepBack } from './pageHead.ts';
import { processNotification } from './replies.ts';
import { endPageTransition } from './slowScreens.ts';

/**
 * How to report an error to the player:
 *
 * - `onError` if an action fails: shows a toast or an alert, or offers a solution such as buying credits;
 * - `smokeyError` if the dialog of the action stays open and a toast is enough;
 * - `apiError` if a screen or a dialog cannot be loaded: offers to try again or to leave it;
 * - `showError` if a part of a screen cannot be loaded and has its own message: offers to try again or to go on.
 */

/** The text keys with which the server reports a lack of money. */
export const ErrorCodes = { needsBBs: 'bodyNotEnoughCredits', needsVCs: 'bodyInsufficientVC' } as const;

/** Status codes of the game's server: the player lacks credits. */
const NEEDS_CREDITS = 436;
/** There is nothing to show besides the notices in the response. */
const NOTICES_ONLY = 438;
/** Only friends of the farm's owner can do this. */
const FRIENDS_ONLY = 442;

export type FailureCallback = (first: number | GameError, error?: GameError) => void;

/**
 * Creates the failure callback of a request: it informs the player, and then calls back. The game's server fails with
 * an error record, the other services with a status code before it.
 */
export const onError =
  (context = '', after: (error?: GameError) => void = () => {}): FailureCallback =>
  (first, error = {}) => {
    if (typeof first === 'object') {
      showErrorMessage(context, first);
      after(first);
    } else if (first === 401) showSignedOut(() => fyn.theGame?.onSignOut());
    else if (first === 403 && error.reason) showBan(error);
    else if (first === FRIENDS_ONLY && strangerOf(error)) showAddFriend(strangerOf(error));
    else if (first === NEEDS_CREDITS) offerCredits();
    else Alert.start(string('titleError'), failureText(context, first, error), undefined, () => after());
  };

/** Reactions to certain text keys from the server. All other keys are shown as text. */
const REACTIONS: Record<string, (error: GameError, context: string) => unknown> = {
  errorItemIsPremium: offerMembership,
  bodyPremiumItem: offerMembership,
  bodyBuyBackLimitReached: () => {},
  bodyTooSoonToCancel: ({ data: { canCancel = 0 } = {} }) =>
    smokeySimple(string('bodyTooSoonToCancel', readableSeconds((canCancel - now()) / 1000))),
  bodyVipOnly: offerVip,
  msgMayHavePaid: offerHistory,
  bodyVerifiedOnly: () => auditEmail(string('bodyVerifiedOnly')),
  bodyInvalidSelection: (_, context) =>
    context === 'VIP' ? offerAgreement() : smokeySimple(string('bodyInvalidSelection')),
};

/** After these errors the player's data may have changed, so it is fetched again. */
const CHANGES = ['bodyMayHaveWorked', 'msgMayHavePaid', 'msgBillingSuccess', 'msgPreviousPaid'];

function showErrorMessage(context: string, error: GameError): void {
  const { status, stringKey, message, Notification } = error;
  if (Notification) processNotification({ Notification });
  if (isResponseLost(error) || CHANGES.includes(stringKey ?? '')) {
    resync();
    notifyOtherTabs();
  }
  if (status === 304 || status === NOTICES_ONLY) return;
  if (status === NEEDS_CREDITS) offerCredits(stringKey && serverText(stringKey));
  else if (status === FRIENDS_ONLY && strangerOf(error)) showAddFriend(strangerOf(error));
  else if (stringKey && Object.hasOwn(REACTIONS, stringKey)) REACTIONS[stringKey]?.(error, context);
  else if (stringKey && isText(stringKey)) smokeySimple(serverText(stringKey));
  else if (error.unreachable) smokeySimple(string('errorNetwork'));
  else if (status === 404 && Object.hasOwn(NOT_FOUND_HANDLERS, context)) NOT_FOUND_HANDLERS[context]?.();
  else smokeySimple(message ? `Oops! ${message}` : string('bodyServerBusy'));
}

/**
 * Messages for status 404, by context: something is gone, because another player was faster, or this player in another
 * tab or on another device.
 */
const NOT_FOUND_HANDLERS: Record<string, () => void> = {
  Charity: () => smokeySimple(string('bodyTakenAlready')),
  Plot: () => smokeySimple(string('bodyDoesNotNeedHelp')),
  'Public Zedo': () => smokeySimple(string('bodyMissingItems')),
  Zedo: () => {
    theInventory.expireAll();
    smokeySimple(string('bodyNotInBarn'));
  },
};

/** Returns the player on whose farm only friends may do this. */
const strangerOf = ({ data }: GameError): GamesId => data?.userId ?? '';

/** Shows an error as a toast. */
export function smokeyError(context: string, error: GameError | string = {}): void {
  if (typeof error === 'string') return smokeySimple(error);
  const { stringKey, status, message, data } = error;
  if (stringKey === ErrorCodes.needsVCs) offerCredits(serverText(stringKey));
  else if (stringKey) showErrorMessage(context, { stringKey, message, data });
  else smokeySimple(status ? failureText(context, status, error) : string('error502'));
}

type RetryAction = () => void;
/**
 * The callbacks of a retry button. A request that fails several times is retried once, if it passes the same callback
 * each time.
 */
type RetryActions = Set<RetryAction>;

/** The latest notice with a retry button, and everything that the button retries. */
let openRetryNotice: { notice: fyn_modal; tries: RetryActions } | undefined;

/**
 * Reports that something could not be loaded, and offers to try again. While the notice is open, further failures are
 * added to its retry button.
 */
export function apiError(error: GameError, again?: RetryAction): void {
  const unknown = error.name === 'UserNotFound';
  const tries = new Set(again && !unknown ? [again] : []);
  if (tries.size && openRetryNotice && openRetryNotice.notice.element === topLayer())
    return join(openRetryNotice.tries, tries);
  const notice = warn('titleUhOh', string(causeOf(error)));
  if (tries.size) {
    openRetryNotice = { notice, tries };
    offerAgain(notice, tries, error);
  }
  if (!unknown) addButton(notice, 'buttonCancel', () => giveUp(notice), 'quiet');
  else
    addButton(notice, 'labelBackBtn', () => {
      giveUp(notice);
      stepBack();
    });
}

/** Returns the text that explains a failure, as far as the cause is known. */
export function causeOf({ name, stringKey = '', unreachable }: GameError): TextKey {
  if (name === 'UserNotFound') return 'bodyUserNotFound';
  if (name === 'Maintenance') return 'bodyServerBusy';
  if (isText(stringKey)) return stringKey;
  return unreachable ? 'errorNetwork' : 'errorServerTrouble';
}

/** Closes the notice, and the dialog below it that waits for the data. */
function giveUp(notice: fyn_modal): void {
  notice.close();
  const below = topLayer();
  if (below) fyn_modal.of(below)?.close();
  endPageTransition();
}

/** Reports an error, and offers to try again if there is a callback for it. */
export function showError(context: string, error: GameError, again?: RetryAction): void {
  const notice = warn('titleError', failureText(context, error.status ?? 0, error));
  if (again) offerAgain(notice, new Set([again]), error);
  else addButton(notice, 'labelOkay', () => notice.close());
}

/**
 * Adds a retry button to a notice. If the player closes the notice, the button moves to the loading panel of the
 * screen, if there is one. After a connection failure, the retry starts by itself when the connection is back.
 */
function offerAgain(notice: fyn_modal, tries: RetryActions, { unreachable }: GameError): void {
  let isOver = false;
  let tried = false;
  const again = (): void => {
    if (isOver) return;
    tried = true;
    // Closes the notice first: data that is available at once opens where the player was, and an immediate failure
    // needs a new notice.
    notice.close();
    tryAll(tries);
  };
  addButton(notice, 'buttonRetry', again);
  if (unreachable) retryWhenOnline(again);
  notice.closed.addListener(() => {
    isOver = true;
    const panel = document.querySelector('#wait, #loading > p');
    if (!tried && panel) offerLater(panel, tries);
  });
}

/** Postponed retries, by the loading panel that offers them. */
const postponedRetries = new WeakMap<Element, RetryActions>();

function offerLater(panel: Element, tries: RetryActions): void {
  endPageTransition();
  const others = postponedRetries.get(panel);
  if (others) return join(others, tries);
  postponedRetries.set(panel, tries);
  const before = [...panel.childNodes];
  const again = (): void => {
    postponedRetries.delete(panel);
    setContent(panel, ...before);
    tryAll(tries);
  };
  setContent(panel, retryButton(again));
}

function join(tries: RetryActions, more: RetryActions): void {
  for (const one of more) tries.add(one);
}

/** If one retry throws, the others still run. */
function tryAll(tries: RetryActions): void {
  for (const one of tries) safely(one);
}

loadErrors.offerRetry = apiError;

/** Shows a notice without a button. The caller adds at least one. */
const warn = (title: TextKey, msg: string): fyn_modal =>
  showNotification({ title, msg: html`${msg}`, images: [picture('cowWarning')], hasButtons: true });

function addButton(notice: fyn_modal, label: TextKey, press: () => void, kind = ''): void {
  const button = make('button', `button ${kind}`, string(label));
  const footer = notice.modal.querySelector('.footer') ?? make('div', 'footer');
  footer.append(button);
  notice.modal.querySelector('.modalContainer')?.append(footer);
  onClick(button, press);
}
