/*
 * Keeps the player's credits in a cache for a minute, and copies known amounts of money into
 * fyn.user. Amounts arrive in two ways: refresh expires the entry and requests the wallet, while
 * update takes them from a response that is already there. Both end in applyMoney, which also
 * raises fyn.money. Calling get alone fills the cache but leaves fyn.user as it was.
 */
import { now } from '../../core/clock.ts';
import { MINUTE } from '../../core/dates.ts';
import type { Fail, Ok } from '../../core/http.ts';
import { raise } from '../../platform/events.ts';
import { BaseCache } from '../../vod/cache.ts';
import { api, http } from '../../vod/http.ts';
import { isForCurrentPlayer, UpdateOrder } from '../../vod/responseOrder.ts';
import { theUser } from '../../vod/users.ts';
import type { ActionReply } from '../api/records.ts';
import { fyn } from '../fyn.ts';
import type { Money } from './gameEvents.ts';

interface WalletRecord {
  points: number;
  _expire?: number;
}

interface Changes extends Money {
  wallet?: ActionReply['Wallet'];
}

/**
 * The player's money: barn bucks and crop coins from the farm's account, and credits from the social-network service.
 * Only this class writes them to `fyn.user`.
 */
class Wallet extends BaseCache<WalletRecord> {
  private readonly updateOrder = new UpdateOrder(() => this.refresh());

  constructor() {
    super('wallet', 'page');
  }

  get(success: Ok<WalletRecord>, fail: Fail): void {
    this.find(theUser.userId, success, fail);
  }

  /** Reads the credits again. `refreshWallet` does so for all kinds of money. */
  refresh(success: Ok<WalletRecord> = () => {}, fail: Fail = () => {}): void {
    // Without this, get could answer from an entry that has not expired, and no request would be
    // sent.
    this.expire(theUser.userId);
    this.get((wallet) => {
      this.applyMoney({ credits: wallet.points });
      success(wallet);
    }, fail);
  }

  /** Applies the amounts from a response. */
  update({ wallet, ...money }: Changes): void {
    const { userId } = theUser;
    const isNew = (): boolean => wallet?.points !== this.getFromCache(userId, true)?.points;
    // The type check lets a balance of 0 through. If the wallet is not accepted, credits stay out
    // of money, but the other amounts are still applied.
    if (typeof wallet?.points === 'number' && this.updateOrder.acceptsUpdate(userId, isNew)) {
      this.set(userId, { ...wallet, _expire: now() + MINUTE });
      money.credits = wallet.points;
    }
    this.applyMoney(money);
  }

  protected override fetch(userId: string, success: Ok<WalletRecord>, fail: Fail): void {
    const keep = (wallet: WalletRecord): void => {
      this.updateOrder.recordComplete(userId);
      success({ ...wallet, _expire: now() + MINUTE });
    };
    http.get<WalletRecord>(api`/wallets/${userId}`, keep, fail);
  }

  private applyMoney(money: Money): void {
    // An undefined amount was not in the response, and assigning it would erase the one in
    // fyn.user. Zero is kept.
    const known = Object.entries(money).filter(([, amount]) => amount !== undefined);
    if (!known.length || !isForCurrentPlayer()) return;
    const news: Money = Object.fromEntries(known);
    Object.assign(fyn.user, news);
    raise(window, 'fyn.money', news);
  }
}
export const theWallet = new Wallet();
