import { GC } from '../../../core/gc.ts';
import { string } from '../../../core/strings.ts';
import { buyMembership, showWallet } from '../../doors.ts';
import { confirm } from '../dialogs/confirm.ts';
import { smokeySimple } from '../dialogs/toast.ts';

/** What the player wants is for members. */
export const offerMembership = (): void =>
  void confirm({ title: string('msgFWBOnly') }, () => buyMembership());

/** The player lacks credits. On some devices there are none to buy. */
export function offerCredits(message?: string): void {
  if (GC.disableBilling) smokeySimple(string('errorNoIab'));
  else showWallet({ message });
}

/** Without an agreement with the payment service, nothing can be charged at one tap. */
export function offerAgreement(): void {
  showWallet({ refill: true });
  smokeySimple(string('bodyNoPreapproval'));
}

/** Nobody knows yet what has become of a payment. */
export function offerHistory(): void {
  const body = string('msgMayHavePaid');
  confirm({ title: string('titleBilling'), body, yesString: 'titleTrans' }, () => {
    location.hash = '#/trans';
  });
}

export function offerVip(): void {
  if (GC.disableBilling) return smokeySimple(string('errorNoIab'));
  showWallet({ tab: 'subscription' });
  smokeySimple(string('bodyVipOnly'));
}
