import { now } from '../../core/clock.ts';
import { isUnanswered } from '../../core/http.ts';
import { whenUp } from '../../core/line.ts';
import { dict, isText, serverText, string } from '../../core/strings.ts';
import { readUrl, safeUrl } from '../../platform/address.ts';
import { html } from '../../platform/markup.ts';
import { Signal } from '../../platform/signal.ts';
import { theDisplays } from '../../vod/caches/profiles.ts';
import { theUser } from '../../vod/users.ts';
import { Alert } from '../../widgets/alert.ts';
import { busy, busyInAnyCase, showBusy } from '../../widgets/busy.ts';
import type { PaymentOrder, PaymentReply } from '../api/endpoints/payments.ts';
import type { PreApproval } from '../api/endpoints/store.ts';
import { tellsStanding } from '../api/payment.ts';
import { paymentNotes } from '../api/paymentNotes.ts';
import type { GameError } from '../api/records.ts';
import { fyn } from '../fyn.ts';
import { getUrlPrefix } from '../host.ts';
import { tellOtherTabs } from '../models/otherTabs.ts';
import { thePromos } from '../models/prices.ts';
import { theWallet } from '../models/wallet.ts';
import { confirm } from '../ui/dialogs/confirm.ts';
import { smokeySimple } from '../ui/dialogs/toast.ts';
import { payElsewhere } from '../ui/money/payElsewhere.ts';
import { coin } from '../ui/money/price.ts';
import { onError } from '../ui/screen/failures.ts';
import { type Row, restSpecial } from './listing.ts';
import type { WalletView } from './walletView.ts';

/** Paying for credits on the web: once, or by an agreement that lets the player refill the wallet with one tap. */

const YEAR = 365;
const MOST = 100;

/** Both a refusal and an answer with a message. */
interface Failure {
  status?: number | string;
  msg?: string;
  message?: string;
  unreachable?: true;
  details?: { L_ERRORCODE0?: string };
}

/** What becomes of an agreement that was ended elsewhere, or long ago. */
function lostAgreement({ msg = '', message = msg }: Failure): string | undefined {
  if (message.includes('does not exist')) return string('errorPreApproval404');
  return message.includes('canceled') ? string('errorPreApproval406') : undefined;
}

/** The payment service's own words for a failure, where we have them. */
function tellFailure({ details, status = '', msg = '', unreachable }: Failure): void {
  const key = `msgPaypalError${details?.L_ERRORCODE0}`;
  const reason = unreachable ? string('errorNetwork') : msg && `${status} ${msg}`.trim();
  Alert.start(string('titleError'), isText(key) ? serverText(key) : reason || string('errorServerTrouble'));
}

/** Tells why a payment has failed, or how the one stands that was ordered before. */
export function tellUnpaid(failure: GameError, tell: (failure: GameError) => void = tellFailure): void {
  if (tellsStanding(failure)) onError()(failure);
  else tell(failure);
}

/** The page to pay at comes through the player's messages. Before a slow answer, they may have paid there. */
export function tellOrdered(): void {
  if (paymentNotes().asking.read()) smokeySimple(string('paypalStatus202'));
}

/** Brings credits once they are paid for. */
export function payForPack(wallet: WalletView, { point, kind, offer }: Row): void {
  const { purchaseKey } = point;
  const order = { pk: purchaseKey, pId: offer?.promoId, redirect: readUrl('/ejs/close')?.href };
  pay(wallet, order, () => {
    if (kind === 'dailyVipSpecial') restSpecial(purchaseKey);
    tellOrdered();
  });
}

/** Charges the player at once, by the agreement. */
export function refillNow(wallet: WalletView, { point, offer }: Row, { _id }: PreApproval): void {
  const { purchaseKey, points, exactPrice = '', currency = '' } = point;
  const credits = points + (offer?.bonusCredits ?? 0);
  const sign = html`<span class="money inline">${coin('icon_credits')}</span>`;
  const paid = (): void => {
    theWallet.refresh();
    tellOtherTabs();
    smokeySimple(string('msgBillingSuccess'));
  };
  const refused = (failure: Failure): void => {
    const reason = lostAgreement(failure);
    if (reason) tellAnew(wallet, reason);
    else tellFailure(failure);
  };
  const order = { pk: purchaseKey, pId: offer?.promoId, token: _id };
  const question = confirm({ body: dict('confirmManualRefill', exactPrice, currency, sign, credits) }, () =>
    pay(wallet, order, paid, refused),
  );
  // The wallet closes once an earlier payment has gone through. Who says yes a moment later would pay twice.
  wallet.own(() => question.close());
}

/** The wallet shows then how things are by now. */
const tellAnew = (wallet: WalletView, reason: string): void =>
  void Alert.start(
    '',
    reason,
    undefined,
    wallet.whileHere(() => wallet.load()),
  );

/** The player hears how it went, also when they have closed the wallet meanwhile. */
function pay(wallet: WalletView, order: PaymentOrder, paid: () => void, refused = tellFailure): void {
  const over = showBusy(wallet);
  fyn.api.payNow(
    theUser.userId,
    order,
    () => {
      over();
      thePromos.drop('paypal');
      wallet.close();
      paid();
    },
    (error) => {
      over();
      tellUnpaid(error, refused);
    },
  );
}

/** Makes the agreement, for a year. The player has to approve it at the payment service. */
export function setUpRefill(wallet: WalletView): void {
  const today = new Date(now());
  const end = new Date(today);
  end.setDate(end.getDate() + YEAR);
  const back = `${getUrlPrefix(true)}/paypal-redirect`;
  const answered = busy(wallet);
  const refused = (error: GameError & Pick<PaymentReply, 'redirect'>): void => {
    if (error.status === 202) return leaveFor(wallet, error);
    if (!isUnanswered(error)) return tellUnpaid(error);
    onError()(error);
    // The agreement may wait for the player by now.
    whenUp(wallet.whileHere(() => wallet.load()));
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
        max: MOST,
      },
      answered((reply) => leaveFor(wallet, reply)),
      answered(refused),
    ),
  );
}

/** Leads back to the page on which the player had not decided yet. */
export function continueRefill(wallet: WalletView, { _id }: PreApproval): void {
  const answered = busy(wallet);
  fyn.api.patchPreApproval(
    _id,
    answered((reply) => {
      if (reply.redirect) leaveFor(wallet, reply);
      else if (reply.status === 'CANCELED') tellAnew(wallet, string('msgPreApprovalTokenExpired'));
      else wallet.load();
    }),
    answered((error) => tellAnew(wallet, lostAgreement(error) ?? string('bodyOopsies'))),
  );
}

/** For the wallet that is open by then: it may be another one. */
export const refillChanged = new Signal();

export function cancelRefill(wallet: WalletView, { _id, cur_payments }: PreApproval): void {
  const body = html`
    ${string('confirmAutoRefillCancel')}<br>${string('confirmAutoRefillCancelNote')}
    ${cur_payments > 0 && html`<br><strong class="red">${string('confirmAutoRefillCancelNote2')}</strong>`}`;
  confirm({ body, noString: 'buttonNo' }, () => {
    const answered = busyInAnyCase(wallet);
    const refused = (failure: Failure): void => {
      // What was ended elsewhere is as the player wants it.
      if (!lostAgreement(failure)) tellFailure(failure);
      refillChanged.tell();
    };
    fyn.api.cancelPreApproval(
      _id,
      answered((reply) => (reply?.msg ? refused(reply) : refillChanged.tell())),
      answered(refused),
    );
  });
}

function leaveFor(wallet: WalletView, { redirect, msg }: Pick<PaymentReply, 'redirect' | 'msg'>): void {
  const address = safeUrl(redirect);
  if (!address) return tellFailure({ msg: msg ?? string('error502') });
  wallet.close();
  payElsewhere(address);
}
