import { string } from '../../core/strings.ts';
import { showWallet } from '../doors.ts';
import { smokeySimple } from '../ui/dialogs/toast.ts';

/**
 * Tells the player that the auction house is not open to them yet, and offers VIP membership, which opens it
 * immediately.
 */
export function showNoAccess(trophies: number, open: typeof showWallet = showWallet): void {
  open({ tab: 'subscription', message: string('bodyVipAuctionAccess') });
  smokeySimple(string('warnAuctionLevel', trophies));
}
