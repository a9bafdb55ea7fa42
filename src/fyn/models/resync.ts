import { theUser } from '../../vod/users.ts';
import { fyn } from '../fyn.ts';
import { theAccount } from './account.ts';
import { theInventory } from './inventory.ts';
import { theWallet } from './wallet.ts';

/**
 * Reads anew what the player owns and what they see, after an answer that was lost: the service may have acted all the
 * same.
 */
export function resync(): void {
  theInventory.forget();
  theWallet.refresh();
  theAccount.del(theUser.userId);
  if (fyn.currentFarm) fyn.currentFarm.refresh();
  else {
    theAccount.get(
      theUser.userId,
      () => {},
      () => {},
    );
  }
}
