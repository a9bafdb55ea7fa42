import type { ItemId } from '../../src/fyn/api/records.ts';
import type { Answer } from '../game/answer.ts';
import { Refusal } from '../ground/router.ts';
import { stateOf } from '../ground/world.ts';
import type { Player } from '../people/player.ts';
import { wallet } from '../people/wallet.ts';

const KEPT = 500;
const OTHER: Memo = { stringKey: 'labelOther' };

/** Barn bucks, crop coins and credits. */
const CURRENCIES = ['bb', 'fc', 'vc'] as const;
export type Currency = (typeof CURRENCIES)[number];
/** An amount in each. */
export type Bill = Partial<Record<Currency, number>> & { memo?: Memo };

/** What money was for, as the history of the wallet tells it. */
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
/** The last one comes first. */
export const history = (player: Player, currency: Currency): Movement[] =>
  movements(player).filter((one) => one.currency === currency);

export const balance = (player: Player, currency: Currency): number =>
  currency === 'vc' ? wallet(player).points : purse(player)[currency];

export function earn(player: Player, currency: Currency, amount: number, memo: Memo = OTHER): void {
  if (!amount) return;
  const list = movements(player);
  list.unshift({ currency, amount, memo, created: player.world.now() });
  list.splice(KEPT);
  if (currency === 'vc') wallet(player).points += amount;
  else purse(player)[currency] += amount;
}

/** Hands something over for money. Where it cannot be handed over, nothing is paid. */
export function settle<T>(player: Player, bill: Bill, handOver: () => T): T {
  const lacking = CURRENCIES.find((currency) => balance(player, currency) < (bill[currency] ?? 0));
  if (lacking) throw short(lacking);
  const goods = handOver();
  for (const currency of CURRENCIES) earn(player, currency, -(bill[currency] ?? 0), bill.memo);
  return goods;
}

export const sell = <T>(player: Player, currency: Currency, price: number, handOver: () => T): T =>
  settle(player, { [currency]: price }, handOver);

const short = (currency: Currency): Refusal =>
  currency === 'bb'
    ? new Refusal(406, 'There are not enough barn bucks.', { stringKey: 'bodyNotEnoughCredits' })
    : new Refusal(436, 'There are not enough credits.', { stringKey: 'bodyInsufficientVC' });

/** Shows a player what is left. */
export function showMoney(answer: Answer, player: Player): Answer {
  const { bb, fc } = purse(player);
  answer.Wallet = { points: wallet(player).points };
  return answer.account(player.userId, { credits: bb, fc });
}

/** What is priced in credits: crop coins pay it where there are enough of them. */
export const coinsOrCredits = (player: Player, price: number): Currency =>
  balance(player, 'fc') >= price ? 'fc' : 'vc';

/** The currency that a request names, in which barn bucks have two names. */
export function currencyOf(payType: unknown): Currency {
  const named = CURRENCIES.find((one) => one === (payType === 'bbs' ? 'bb' : payType));
  if (!named) throw new Refusal(400, 'This cannot be paid here.');
  return named;
}
