import { string } from '../../core/strings.ts';
import { showWallet } from '../doors.ts';
import { smokeySimple } from '../ui/dialogs/toast.ts';

/** The auction house is not open to the player yet. Members enter at once. */
export function turnAway(trophies: number, open: typeof showWallet = showWallet): void {
  open({ tab: 'subscription', message: string('bodyVipAuctionAccess') });
  smokeySimple(string('warnAuctionLevel', trophies));
}
