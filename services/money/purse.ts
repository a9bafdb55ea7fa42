import type { ItemId } from '../../src/fyn/api/records.ts';
import type { Answer } from '../game/answer.ts';
import type { Player } from '../people/player.ts';
import { wallet } from '../people/wallet.ts';
import { HttpError } from '../server/router.ts';
import { stateOf } from '../server/world.ts';

const KEPT = 500;
const OTHER: Memo = { stringKey: 'labelOther' };

/** Barn bucks, crop coins and credits. */
const CURRENCIES = ['bb', 'fc', 'vc'] as const;
export type Currency = (typeof CURRENCIES)[number];
/** An amount in each currency. */
export type Bill = Partial<Record<Currency, number>> & { memo?: Memo };

/** The reason for a change of money, as shown in the wallet's history. */
export interface Memo {
  type?: 'fyn' | 'auction';
  itemId?: ItemId;
  quantity?: number;
  stringKey?: string;
}

export interface Movement {
  currency: Currency;
  amount: number;
  memo: Memo;
  created: number;
}

/** A player's barn bucks and crop coins. The credits are in the wallet. */
export const purse = stateOf((_: Player) => ({ bb: 500, fc: 5 }));
const movements = stateOf((_: Player) => [] as Movement[]);
/** Returns the changes in one currency, the newest first. */
export const history = (player: Player, currency: Currency): Movement[] =>
  movements(player).filter((one) => one.currency === currency);

export const balance = (player: Player, currency: Currency): number =>
  currency === 'vc' ? wallet(player).points : purse(player)[currency];

export function changeBalance(player: Player, currency: Currency, amount: number, memo: Memo = OTHER): void {
  if (!amount) return;
  const list = movements(player);
  list.unshift({ currency, amount, memo, created: player.world.now() });
  list.splice(KEPT);
  if (currency === 'vc') wallet(player).points += amount;
  else purse(player)[currency] += amount;
}

/** Charges a player and hands over the goods. If `handOver` throws, nothing is charged. */
export function chargeFor<T>(player: Player, bill: Bill, handOver: () => T): T {
  const lacking = CURRENCIES.find((currency) => balance(player, currency) < (bill[currency] ?? 0));
  if (lacking) throw short(lacking);
  const goods = handOver();
  for (const currency of CURRENCIES) changeBalance(player, currency, -(bill[currency] ?? 0), bill.memo);
  return goods;
}

export const sellTo = <T>(player: Player, currency: Currency, price: number, handOver: () => T): T =>
  chargeFor(player, { [currency]: price }, handOver);

const short = (currency: Currency): HttpError =>
  currency === 'bb'
    ? new HttpError(406, 'There are not enough barn bucks.', { stringKey: 'bodyNotEnoughCredits' })
    : new HttpError(436, 'There are not enough credits.', { stringKey: 'bodyInsufficientVC' });

/** Adds the player's current money to the response. */
export function addMoney(answer: Answer, player: Player): Answer {
  const { bb, fc } = purse(player);
  answer.Wallet = { points: wallet(player).points };
  return answer.account(player.userId, { credits: bb, fc });
}

/** Returns the currency for a price in credits: crop coins if the player has enough of them, otherwise credits. */
export const coinsOrCredits = (player: Player, price: number): Currency =>
  balance(player, 'fc') >= price ? 'fc' : 'vc';

/** Returns the currency that a request names. Barn bucks have two names. */
export function currencyOf(payType: unknown): Currency {
  const named = CURRENCIES.find((one) => one === (payType === 'bbs' ? 'bb' : payType));
  if (!named) throw new HttpError(400, 'Unknown currency.');
  return named;
}
