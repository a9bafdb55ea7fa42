import { isText, serverText, string } from '../../core/strings.ts';
import { readUrl, safeUrl } from '../../platform/address.ts';
import { theDisplays } from '../../vod/caches/profiles.ts';
import { http } from '../../vod/http.ts';
import { theUser } from '../../vod/users.ts';
import { Alert } from '../../widgets/alert.ts';
import { busy } from '../../widgets/busy.ts';
import type { PaymentReply, PreApproval, PricePoint } from '../api/endpoints/store.ts';
import { fyn } from '../fyn.ts';
import { getUrlPrefix } from '../host.ts';
import { thePromos } from '../models/prices.ts';
import { theWallet } from '../models/wallet.ts';
import { confirm } from '../ui/confirm.ts';
import type { fyn_dialog } from '../ui/dialog.ts';
import { smokeySimple } from '../ui/toast.ts';
import type { WalletView } from './walletView.ts';

/** Paying for credits on the web: once, or by an agreement that lets the player refill the wallet with one tap. */

const REDIRECT = 3000;
const YEAR = 365;
const MOST = 100;

/** Both a refusal and an answer with a message. */
interface Failure {
  status?: number | string;
  msg?: string;
  details?: { L_ERRORCODE0?: string };
}

/** The payment service's own words for a failure, where we have them. */
function tellFailure({ details, status = '', msg = '' }: Failure): void {
  const key = `msgPaypalError${details?.L_ERRORCODE0}`;
  Alert.start(string('titleError'), isText(key) ? serverText(key) : `${status} ${msg}`.trim());
}

/** The page to pay at comes through the player's messages, and later the credits. */
export function payOnce(dialog: fyn_dialog, { purchaseKey }: PricePoint, promoId?: string): void {
  const answered = busy(dialog);
  const redirect = readUrl('/ejs/close')?.href;
  fyn.api.payNow(
    theUser.userId,
    { pk: purchaseKey, pId: promoId, redirect },
    answered(() => {
      smokeySimple(string('paypalStatus202'));
      thePromos.drop('paypal');
      dialog.close();
    }),
    answered(tellFailure),
  );
}

export function refillNow(
  wallet: WalletView,
  pack: PricePoint,
  agreement: PreApproval,
  promoId?: string,
): void {
  const { purchaseKey, points, exactPrice = '', currency = '' } = pack;
  const body = string('confirmManualRefill', exactPrice, currency, points, string('labelCredits'));
  confirm({ body }, () => {
    const answered = busy(wallet);
    fyn.api.payNow(
      theUser.userId,
      { pk: purchaseKey, pId: promoId, token: agreement._id },
      answered((reply) => {
        if (reply.msg) return tellFailure(reply);
        theWallet.refresh();
        thePromos.drop('paypal');
        wallet.close();
        smokeySimple(string('msgBillingSuccess'));
      }),
      answered(tellFailure),
    );
  });
}

/** Makes the agreement, for a year. The player has to approve it at the payment service. */
export function setUpRefill(wallet: WalletView): void {
  const today = new Date();
  const end = new Date(today);
  end.setDate(end.getDate() + YEAR);
  const back = `${getUrlPrefix(true)}/paypal-redirect`;
  theDisplays.get(
    theUser.userId,
    wallet.whileHere(({ display = '' }) => {
      const answered = busy(wallet);
      const refused = (error: Failure & Pick<PaymentReply, 'redirect'>): void =>
        error.status === 202 ? leaveFor(wallet, error) : tellFailure(error);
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
      );
    }),
  );
}

/** Leads back to the page on which the player had not decided yet. */
export function continueRefill(wallet: WalletView, { _id }: PreApproval): void {
  const answered = busy(wallet);
  const tell = (text: string): void => void Alert.start('', text, undefined, () => wallet.load());
  http.request<PaymentReply>(
    'PATCH',
    `/1/paypal/ec/reference/${encodeURIComponent(_id)}`,
    {},
    undefined,
    answered((reply) => {
      if (reply.redirect) leaveFor(wallet, reply);
      else if (reply.status === 'CANCELED') tell(string('msgPreApprovalTokenExpired'));
      else wallet.load();
    }),
    answered((_status, error) => {
      const { msg = '' } = error ?? {};
      if (msg.includes('does not exist')) tell(string('errorPreApproval404'));
      else if (msg.includes('canceled')) tell(string('errorPreApproval406'));
      else tell(string('bodyOopsies'));
    }),
  );
}

export function cancelRefill(wallet: WalletView, { _id, cur_payments }: PreApproval): void {
  const notes = [string('confirmAutoRefillCancel'), string('confirmAutoRefillCancelNote')];
  if (cur_payments) notes.push(string('confirmAutoRefillCancelNote2'));
  confirm({ body: notes.join(' ') }, () => {
    const answered = busy(wallet);
    fyn.api.cancelPreApproval(
      _id,
      answered((reply) => (reply.msg ? tellFailure(reply) : wallet.load())),
      answered(tellFailure),
    );
  });
}

function leaveFor(wallet: WalletView, { redirect, msg }: Pick<PaymentReply, 'redirect' | 'msg'>): void {
  const address = safeUrl(redirect);
  if (!address) return tellFailure({ msg: msg ?? string('error502') });
  smokeySimple(string('msgPaypalRedirect'));
  wallet.close();
  setTimeout(() => window.open(address, '_blank'), REDIRECT);
}
