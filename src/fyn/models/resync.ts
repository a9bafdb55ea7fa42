import { retryOnFailure, runWhenOnline } from '../../core/connection.ts';
import { theUser } from '../../vod/users.ts';
import type { ActionReply } from '../api/records.ts';
import { fyn } from '../fyn.ts';
import { readOwnFarm, theAccount } from './account.ts';
import { theInventory } from './inventory.ts';
import { theCharity } from './social.ts';
import { theWallet } from './wallet.ts';

/**
 * Reads the player's possessions and the visible farm again after a lost response, because the service may have
 * processed the request. While the connection is down, it waits.
 */
export const resync = (): void => runWhenOnline(readAll);

function readAll(): void {
  theInventory.expireAll();
  theWallet.refresh(undefined, retryOnFailure(readAll));
  readOwnFarm();
  // If the player is visiting a friend, that farm has to be read as well.
  if (fyn.currentFarm?.userId !== theUser.userId) fyn.currentFarm?.refresh();
}

/** Reads the barn again after a change, unless the response already contains it. */
export function expireBarnUnlessIncluded({ Misc }: ActionReply): void {
  if (!Misc?.inventory) theInventory.expireAll();
}

/** Reads all of the player's money again, and marks the gifts from their team as outdated. */
export function refreshWallet(): void {
  const nothing = (): void => {};
  theCharity.invalidate('walletGift');
  theWallet.refresh();
  theAccount.expire(theUser.userId);
  theAccount.get(theUser.userId, nothing, nothing);
}
