import { now } from '../../../core/clock.ts';
import { isUnanswered } from '../../../core/http.ts';
import { whenBack } from '../../../core/line.ts';
import { isText, serverText, string, type TextKey } from '../../../core/strings.ts';
import { failureText, tellBan, tellSignedOut } from '../../../kp/errors.ts';
import { make, setContent } from '../../../platform/dom.ts';
import { safely } from '../../../platform/errors.ts';
import { html } from '../../../platform/markup.ts';
import { Alert } from '../../../widgets/alert.ts';
import { topLayer } from '../../../widgets/onTop.ts';
import { onClick } from '../../../widgets/taps.ts';
import type { GameError, GamesId } from '../../api/records.ts';
import { auditEmail, showAddFriend } from '../../doors.ts';
import { fyn } from '../../fyn.ts';
import { theInventory } from '../../models/inventory.ts';
import { tellOtherTabs } from '../../models/otherTabs.ts';
import { resync } from '../../models/resync.ts';
import { trouble } from '../../models/trouble.ts';
import { picture } from '../../pictures.ts';
import { retryButton } from '../controls/buttons.ts';
import { fyn_modal } from '../dialogs/modal.ts';
import { showNotification } from '../dialogs/notification.ts';
import { smokeySimple } from '../dialogs/toast.ts';
import { offerAgreement, offerCredits, offerHistory, offerMembership, offerVip } from '../money/offers.ts';
import { readableSeconds } from '../words/durations.ts';
import { endPageTransition } from './curtain.ts';
import { stepBack } from './pageHead.ts';
import { processNotification } from './replies.ts';

/**
 * How to tell the player that something went wrong:
 *
 * - `onError` where they have done something: in a line or an alert, or with what would help, such as buying credits;
 * - `smokeyError` where the dialog for it stays open and a line is enough;
 * - `apiError` where a screen or a layer cannot be loaded: they try again, or leave it;
 * - `showError` where a part of a screen cannot be loaded, and the room has words for that: they try again, or go on.
 */

/** The lack of money, as the service names it. */
export const ErrorCodes = { needsBBs: 'bodyNotEnoughCredits', needsVCs: 'bodyInsufficientVC' } as const;

export type Failure = (first: number | GameError, error?: GameError) => void;

/**
 * What a screen hands over as the failure of a request: it tells the player, and then calls back. The game's service
 * fails with a record, the others with a status before it.
 */
export const onError =
  (context = '', after: (error?: GameError) => void = () => {}): Failure =>
  (first, error = {}) => {
    if (typeof first === 'object') {
      explain(context, first);
      after(first);
    } else if (first === 401) tellSignedOut(() => fyn.theGame?.onSignOut());
    else if (first === 403 && error.reason) tellBan(error);
    else if (first === 442 && strangerOf(error)) showAddFriend(strangerOf(error));
    else if (first === 436) offerCredits();
    else Alert.start(string('titleError'), failureText(context, first, error), undefined, () => after());
  };

/** What the service's own keys lead to. All others are told as they are. */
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

/** Who hears this may own something else by now. */
const CHANGES = ['bodyMayHaveWorked', 'msgMayHavePaid', 'msgBillingSuccess'];

function explain(context: string, error: GameError): void {
  const { status, stringKey, message, Notification } = error;
  if (Notification) processNotification({ Notification });
  if (isUnanswered(error) || CHANGES.includes(stringKey ?? '')) {
    resync();
    tellOtherTabs();
  }
  if (status === 304 || status === 438) return;
  if (status === 436) offerCredits(stringKey && serverText(stringKey));
  else if (status === 442 && strangerOf(error)) showAddFriend(strangerOf(error));
  else if (stringKey && Object.hasOwn(REACTIONS, stringKey)) REACTIONS[stringKey]?.(error, context);
  else if (stringKey && isText(stringKey)) smokeySimple(serverText(stringKey));
  else if (error.unreachable) smokeySimple(string('errorNetwork'));
  else if (status === 404 && Object.hasOwn(GONE, context)) GONE[context]?.();
  else smokeySimple(message ? `Oops! ${message}` : string('bodyServerBusy'));
}

/** Somebody else was faster, or the player in another tab or on another device. */
const GONE: Record<string, () => void> = {
  Charity: () => smokeySimple(string('bodyTakenAlready')),
  Plot: () => smokeySimple(string('bodyDoesNotNeedHelp')),
  'Public Zedo': () => smokeySimple(string('bodyMissingItems')),
  Zedo: () => {
    theInventory.expireAll();
    smokeySimple(string('bodyNotInBarn'));
  },
};

/** Only a friend may do this on the farm of that player. */
const strangerOf = ({ data }: GameError): GamesId => data?.userId ?? '';

/** A failure in one line. */
export function smokeyError(context: string, error: GameError | string = {}): void {
  if (typeof error === 'string') return smokeySimple(error);
  const { stringKey, status, message, data } = error;
  if (stringKey === ErrorCodes.needsVCs) offerCredits(serverText(stringKey));
  else if (stringKey) explain(context, { stringKey, message, data });
  else smokeySimple(status ? failureText(context, status, error) : string('error502'));
}

type Try = () => void;
/** What fails more than once comes back once, if it hands over the same callback each time. */
type Tries = Set<Try>;

/** The latest notice that offers to try again, and all that its button brings back. */
let offer: { notice: fyn_modal; tries: Tries } | undefined;

/**
 * Says that something could not be loaded, and offers to try again. What else fails while that notice is up comes back
 * with the same button.
 */
export function apiError(error: GameError, again?: Try): void {
  const unknown = error.name === 'UserNotFound';
  const tries = new Set(again && !unknown ? [again] : []);
  if (tries.size && offer && offer.notice.element === topLayer()) return join(offer.tries, tries);
  const notice = warn('titleUhOh', string(causeOf(error)));
  if (tries.size) {
    offer = { notice, tries };
    offerAgain(notice, tries, error);
  }
  if (!unknown) addButton(notice, 'buttonCancel', () => giveUp(notice), 'quiet');
  else
    addButton(notice, 'labelBackBtn', () => {
      giveUp(notice);
      stepBack();
    });
}

/** Why something could not be loaded, as far as anybody knows. */
export function causeOf({ name, stringKey = '', unreachable }: GameError): TextKey {
  if (name === 'UserNotFound') return 'bodyUserNotFound';
  if (name === 'Maintenance') return 'bodyServerBusy';
  if (isText(stringKey)) return stringKey;
  return unreachable ? 'errorNetwork' : 'errorServerTrouble';
}

/** What should have been loaded will not come, so that what waits for it goes, too. */
function giveUp(notice: fyn_modal): void {
  notice.close();
  const below = topLayer();
  if (below) fyn_modal.of(below)?.close();
  endPageTransition();
}

/** Says that something went wrong, and offers to try again where that makes sense. */
export function showError(context: string, error: GameError, again?: Try): void {
  const notice = warn('titleError', failureText(context, error.status ?? 0, error));
  if (again) offerAgain(notice, new Set([again]), error);
}

/**
 * The player can try again now, or later where the screen, or the start, still waits for what has failed. Where the line
 * was to blame, it goes on by itself once that is back.
 */
function offerAgain(notice: fyn_modal, tries: Tries, { unreachable }: GameError): void {
  let isOver = false;
  let tried = false;
  const again = (): void => {
    if (isOver) return;
    tried = true;
    // What is at hand by now opens where the player was, and what fails at once needs a notice of its own.
    notice.close();
    tryAll(tries);
  };
  addButton(notice, 'buttonRetry', again);
  if (unreachable) whenBack(again);
  notice.closed.hear(() => {
    isOver = true;
    const panel = document.querySelector('#wait, #loading > p');
    if (!tried && panel) offerLater(panel, tries);
  });
}

/** What the player has put off, by the panel that waits for it. */
const putOff = new WeakMap<Element, Tries>();

function offerLater(panel: Element, tries: Tries): void {
  const others = putOff.get(panel);
  if (others) return join(others, tries);
  putOff.set(panel, tries);
  const before = [...panel.childNodes];
  const again = (): void => {
    putOff.delete(panel);
    setContent(panel, ...before);
    tryAll(tries);
  };
  setContent(panel, retryButton(again));
}

function join(tries: Tries, more: Tries): void {
  for (const one of more) tries.add(one);
}

/** One that breaks takes no other along. */
function tryAll(tries: Tries): void {
  for (const one of tries) safely(one);
}

trouble.offerRetry = apiError;

const warn = (title: TextKey, msg: string): fyn_modal =>
  showNotification({ title, msg: html`${msg}`, images: [picture('cowWarning')] });

function addButton(notice: fyn_modal, label: TextKey, press: () => void, kind = ''): void {
  const button = make('button', `button ${kind}`, string(label));
  const footer = notice.modal.querySelector('.footer') ?? make('div', 'footer');
  footer.append(button);
  notice.modal.querySelector('.modalContainer')?.append(footer);
  onClick(button, press);
}
