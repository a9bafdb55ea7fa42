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
  const { currentFarm } = fyn;
  currentFarm?.refresh();
  // A friend's farm does not tell what the player owns.
  if (currentFarm?.userId !== theUser.userId) {
    theAccount.get(
      theUser.userId,
      () => {},
      () => {},
    );
  }
}
