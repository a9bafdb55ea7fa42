import { GC } from '../../../core/gc.ts';
import { string } from '../../../core/strings.ts';
import { buyMembership, showWallet } from '../../doors.ts';
import { confirm } from '../dialogs/confirm.ts';
import { smokeySimple } from '../dialogs/toast.ts';

/** Offers a membership to a player who wants something for members only. */
export const offerMembership = (): void =>
  void confirm({ title: string('msgFWBOnly') }, () => buyMembership());

/** Offers credits to a player who has too few. Some devices do not sell credits. */
export function offerCredits(message?: string): void {
  if (GC.disableBilling) smokeySimple(string('errorNoIab'));
  else showWallet({ message });
}

/** Offers an agreement with the payment service. Without one, the player cannot be charged with one tap. */
export function offerAgreement(): void {
  showWallet({ refill: true });
  smokeySimple(string('bodyNoPreapproval'));
}

/** Offers the list of transactions when the result of a payment is unknown. */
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
