import type { PayType } from '../../src/fyn/api/records.ts';
import type { Answer } from '../game/answer.ts';
import { Refusal } from '../ground/router.ts';
import { stateOf } from '../ground/world.ts';
import type { Player } from '../people/player.ts';
import { wallet } from '../people/wallet.ts';

/** A player's barn bucks and crop coins. The credits are in the wallet. */
export const purse = stateOf((_: Player) => ({ bb: 500, fc: 5 }));

export function balance(player: Player, payType: PayType): number {
  if (payType === 'vc') return wallet(player).points;
  if (payType === 'pp') return 0;
  return purse(player)[payType === 'fc' ? 'fc' : 'bb'];
}

export function earn(player: Player, payType: PayType, amount: number): void {
  if (payType === 'vc') wallet(player).points += amount;
  else purse(player)[payType === 'fc' ? 'fc' : 'bb'] += amount;
}

/** Hands something over for money. Where it cannot be handed over, nothing is paid. */
export function sell<T>(player: Player, payType: PayType, price: number, handOver: () => T): T {
  if (balance(player, payType) < price) throw short(payType);
  const goods = handOver();
  earn(player, payType, -price);
  return goods;
}

const short = (payType: PayType): Refusal =>
  payType === 'bb' || payType === 'bbs'
    ? new Refusal(406, 'There are not enough barn bucks.', { stringKey: 'bodyNotEnoughCredits' })
    : new Refusal(436, 'There are not enough credits.', { stringKey: 'bodyInsufficientVC' });

/** Shows a player what is left. */
export function showMoney(answer: Answer, player: Player): Answer {
  const { bb, fc } = purse(player);
  answer.Wallet = { points: wallet(player).points };
  return answer.account(player.userId, { credits: bb, fc });
}

/** A currency that a request names. */
export function payTypeOf(value: unknown): PayType {
  const named = (['bb', 'bbs', 'fc', 'vc'] as const).find((one) => one === value);
  if (!named) throw new Refusal(400, 'This cannot be paid here.');
  return named === 'bbs' ? 'bb' : named;
}
