import { now } from '../../core/clock.ts';
import { MINUTE } from '../../core/dates.ts';
import type { Fail, Ok } from '../../core/http.ts';
import { Store } from '../../vod/cache.ts';
import { api, http } from '../../vod/http.ts';
import { theUser } from '../../vod/users.ts';
import type { ActionReply } from '../api/records.ts';
import { type Money, tellMoney } from './news.ts';

interface WalletRecord {
  points: number;
  _expire?: number;
}

interface Changes extends Money {
  wallet?: ActionReply['Wallet'];
}

/** The player's credits, which lie with the network and not with the farm. */
class Wallet extends Store<WalletRecord> {
  /** The last that is known of them. */
  credits = 0;

  constructor() {
    super('wallet', 'page');
  }

  get(success: Ok<WalletRecord>, fail: Fail): void {
    this.find(theUser.userId, success, fail);
  }

  /** Asks for them anew, whatever is known. */
  refresh(success: Ok<WalletRecord> = () => {}, fail: Fail = () => {}): void {
    this.del(theUser.userId);
    this.get((wallet) => {
      tellMoney({ credits: wallet.points });
      success(wallet);
    }, fail);
  }

  /** Takes up what an answer says of the player's money, and tells it on. */
  update({ wallet, ...money }: Changes): void {
    if (typeof wallet?.points === 'number') {
      this.credits = wallet.points;
      this.set(theUser.userId, { ...wallet, _expire: now() + MINUTE });
      tellMoney({ ...money, credits: wallet.points });
    } else tellMoney(money);
  }

  protected override fetch(userId: string, success: Ok<WalletRecord>, fail: Fail): void {
    http.get<WalletRecord>(
      api`/wallets/${userId}`,
      (wallet) => {
        // What has come in since the question is newer.
        const newer = this.getFromCache(userId);
        if (newer) return success(newer);
        this.credits = wallet.points;
        success({ ...wallet, _expire: now() + MINUTE });
      },
      fail,
    );
  }
}
export const theWallet = new Wallet();
