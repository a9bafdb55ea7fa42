import { now } from '../../core/clock.ts';
import { runWhenOnline } from '../../core/connection.ts';
import { mayHaveWorked } from '../../core/http.ts';
import { dict, isText, serverText, string } from '../../core/strings.ts';
import { readUrl, safeUrl } from '../../platform/address.ts';
import { raise } from '../../platform/events.ts';
import { html } from '../../platform/markup.ts';
import { Signal } from '../../platform/signal.ts';
import { theDisplays } from '../../vod/caches/profiles.ts';
import { theUser } from '../../vod/users.ts';
import { Alert } from '../../widgets/alert.ts';
import { busyEvenIfClosed, showBusy } from '../../widgets/busy.ts';
import type { PaymentOrder, PaymentReply } from '../api/endpoints/payments.ts';
import type { PreApproval } from '../api/endpoints/store.ts';
import { isPaymentState } from '../api/payment.ts';
import { pendingPayments } from '../api/pendingPayments.ts';
import type { GameError } from '../api/records.ts';
import { fyn } from '../fyn.ts';
import { getUrlPrefix } from '../host.ts';
import { notifyOtherTabs } from '../models/otherTabs.ts';
import { thePromos } from '../models/prices.ts';
import { theWallet } from '../models/wallet.ts';
import { confirm } from '../ui/dialogs/confirm.ts';
import { smokeySimple } from '../ui/dialogs/toast.ts';
import { payElsewhere } from '../ui/money/payElsewhere.ts';
import { coin } from '../ui/money/price.ts';
import { onError } from '../ui/screen/failures.ts';
import { disableSpecial, type Row } from './listing.ts';
import type { WalletView } from './walletView.ts';

/**
 * Payments for credits on the web: single payments, and an agreement that lets the player refill the wallet with one
 * tap.
 */

const YEAR = 365;
const MAX_REFILL_AMOUNT = 100;

/** Covers error responses as well as successful responses with an error message. */
interface PaymentFailure {
  status?: number | string;
  msg?: string;
  message?: string;
  unreachable?: true;
  details?: { L_ERRORCODE0?: string };
}

/** Returns the message for an agreement that was cancelled elsewhere or no longer exists. */
function lostAgreement({ msg = '', message = msg }: PaymentFailure): string | undefined {
  if (message.includes('does not exist')) return string('errorPreApproval404');
  return message.includes('canceled') ? string('errorPreApproval406') : undefined;
}

/** Shows why a payment failed. Known error codes of the payment provider have their own texts. */
function alertPaymentFailure({ details, status = '', msg = '', unreachable }: PaymentFailure): void {
  const key = `msgPaypalError${details?.L_ERRORCODE0}`;
  const reason = unreachable ? string('errorNetwork') : msg && `${status} ${msg}`.trim();
  Alert.start(string('titleError'), isText(key) ? serverText(key) : reason || string('errorServerTrouble'));
}

/** Shows why a payment failed, or the status of an earlier payment that blocks it. */
export function showPaymentError(
  failure: GameError,
  showFailure: (failure: GameError) => void = alertPaymentFailure,
): void {
  if (isPaymentState(failure)) onError()(failure);
  else showFailure(failure);
}

/**
 * Tells the player to wait for the payment page, which opens through a push message. If the response was slow, they may
 * have paid there already, and nothing is shown.
 */
export function showPaymentPending(): void {
  if (pendingPayments().asking.read()) smokeySimple(string('paypalStatus202'));
}

/** Orders a credit pack. The player pays at the payment provider. */
export function payForPack(view: WalletView, { point, kind, offer }: Row): void {
  const { purchaseKey } = point;
  const order = { pk: purchaseKey, pId: offer?.promoId, redirect: readUrl('/ejs/close')?.href };
  orderCredits(view, order, () => {
    if (kind === 'dailyVipSpecial') disableSpecial(purchaseKey);
    showPaymentPending();
  });
}

/** Asks for confirmation, and then charges a refill through the agreement. */
export function refillNow(view: WalletView, { point, offer }: Row, { _id }: PreApproval): void {
  const { purchaseKey, points, exactPrice = '', currency = '' } = point;
  const credits = points + (offer?.bonusCredits ?? 0);
  const sign = html`<span class="money inline">${coin('icon_credits')}</span>`;
  const paid = (): void => {
    // Closes a wallet that the player has opened meanwhile to ask again. The push message may be late, or never arrive.
    // If it came first, a wallet opened after it is meant for another refill, and stays open.
    raise(window, 'fyn.paid', pendingPayments().charging.read()?.confirmedAt ?? now());
    theWallet.refresh();
    notifyOtherTabs();
    smokeySimple(string('msgBillingSuccess'));
  };
  const refused = (failure: PaymentFailure): void => {
    const reason = lostAgreement(failure);
    if (reason) reloadWithReason(view, reason);
    else alertPaymentFailure(failure);
  };
  const order = { pk: purchaseKey, pId: offer?.promoId, token: _id };
  const question = confirm({ body: dict('confirmManualRefill', exactPrice, currency, sign, credits) }, () =>
    orderCredits(view, order, paid, refused),
  );
  // The wallet dialog closes when an earlier payment succeeds. Confirming after that would pay twice.
  view.addCleanup(() => question.close());
}

/** Shows the reason, then reloads the dialog. */
const reloadWithReason = (view: WalletView, reason: string): void =>
  void Alert.start(
    '',
    reason,
    undefined,
    view.whileAlive(() => view.load()),
  );

/** Sends an order, and shows the result even if the player has closed the dialog in the meantime. */
function orderCredits(
  view: WalletView,
  order: PaymentOrder,
  paid: () => void,
  refused = alertPaymentFailure,
): void {
  const endBusy = showBusy(view);
  fyn.api.payNow(
    theUser.userId,
    order,
    () => {
      endBusy();
      thePromos.invalidate('paypal');
      view.close();
      paid();
    },
    (error) => {
      endBusy();
      showPaymentError(error, refused);
    },
  );
}

/** Creates the refill agreement for one year. The player has to approve it at the payment provider. */
export function setUpRefill(view: WalletView): void {
  const today = new Date(now());
  const end = new Date(today);
  end.setDate(end.getDate() + YEAR);
  const back = `${getUrlPrefix(true)}/paypal-redirect`;
  const answered = busyEvenIfClosed(view);
  // A player who has closed the dialog does not want to pay any more.
  const leave = view.whileAlive((reply: Pick<PaymentReply, 'redirect' | 'msg'>) => leaveFor(view, reply));
  const refused = (error: GameError & Pick<PaymentReply, 'redirect'>): void => {
    if (error.status === 202) return leave(error);
    const isUnclear = mayHaveWorked(error);
    // With code -1, the message is not the service's own: the response was lost, or replaced by a proxy.
    const isExplained = error.msg && error.code !== -1;
    if (isUnclear && !isExplained) onError()({ ...error, stringKey: 'bodyMayHaveWorked' });
    else showPaymentError(error);
    // The agreement may exist, so it must not be offered again.
    if (isUnclear) runWhenOnline(view.whileAlive(() => view.load()));
  };
  theDisplays.get(theUser.userId, ({ display = '' }) =>
    fyn.api.startPreApproval(
      theUser.userId,
      {
        secondary_id: theUser.get().zelvId ?? '',
        starting_date: today.toISOString(),
        ending_date: end.toISOString(),
        return_url: back,
        cancel_url: `${back}?cancel=1`,
        memo: `FYN credit purchase preapproval for ${display}`,
        max: MAX_REFILL_AMOUNT,
      },
      answered(leave),
      answered(refused),
    ),
  );
}

/** Leads back to the approval page of an agreement that the player has not decided on yet. */
export function continueRefill(view: WalletView, { _id }: PreApproval): void {
  const answered = busyEvenIfClosed(view);
  const proceed = view.whileAlive((reply: PaymentReply) => {
    if (reply.redirect) leaveFor(view, reply);
    else if (reply.status === 'CANCELED') reloadWithReason(view, string('msgPreApprovalTokenExpired'));
    else view.load();
  });
  fyn.api.patchPreApproval(
    _id,
    answered(proceed),
    answered((error) => reloadWithReason(view, lostAgreement(error) ?? string('bodyOopsies'))),
  );
}

/** Tells the open wallet dialog to reload. It may not be the one that sent the request. */
export const refillChanged = new Signal();

export function cancelRefill(view: WalletView, { _id, cur_payments }: PreApproval): void {
  const body = html`
    ${string('confirmAutoRefillCancel')}<br>${string('confirmAutoRefillCancelNote')}
    ${cur_payments > 0 && html`<br><strong class="red">${string('confirmAutoRefillCancelNote2')}</strong>`}`;
  confirm({ body, noString: 'buttonNo' }, () => {
    const answered = busyEvenIfClosed(view);
    const refused = (failure: PaymentFailure): void => {
      // An agreement that was already cancelled elsewhere is no failure.
      if (!lostAgreement(failure)) alertPaymentFailure(failure);
      refillChanged.publish();
    };
    fyn.api.cancelPreApproval(
      _id,
      answered((reply) => (reply?.msg ? refused(reply) : refillChanged.publish())),
      answered(refused),
    );
  });
}

function leaveFor(view: WalletView, { redirect, msg }: Pick<PaymentReply, 'redirect' | 'msg'>): void {
  const address = safeUrl(redirect);
  if (!address) return alertPaymentFailure({ msg: msg ?? string('error502') });
  view.close();
  payElsewhere(address);
}
