import { orWhenBack, whenUp } from '../../core/line.ts';
import { theUser } from '../../vod/users.ts';
import type { ActionReply } from '../api/records.ts';
import { fyn } from '../fyn.ts';
import { readOwnFarm, theAccount } from './account.ts';
import { theInventory } from './inventory.ts';
import { theCharity } from './social.ts';
import { theWallet } from './wallet.ts';

/**
 * Reads anew what the player owns and what they see, after an answer that was lost: the service may have acted all the
 * same. While the line is down, it waits.
 */
export const resync = (): void => whenUp(readAll);

function readAll(): void {
  theInventory.expireAll();
  theWallet.refresh(undefined, orWhenBack(readAll));
  readOwnFarm();
  // A friend's farm does not tell what the player owns.
  if (fyn.currentFarm?.userId !== theUser.userId) fyn.currentFarm?.refresh();
}

/** After what has changed the barn. Most answers bring it; after the others, it is read anew. */
export function readBarnAfter({ Misc }: ActionReply): void {
  if (!Misc?.inventory) theInventory.expireAll();
}

/** Reads all kinds of the player's money anew, and the gifts that wait for them in their team. */
export function refreshWallet(): void {
  const nothing = (): void => {};
  theCharity.drop('walletGift');
  theWallet.refresh();
  theAccount.expire(theUser.userId);
  theAccount.get(theUser.userId, nothing, nothing);
}
