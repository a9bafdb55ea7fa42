/*
 * Sells packs of credits and records each purchase as a transaction. An ordinary purchase stores a
 * pending transaction, sends the player the address of the payment page, and is completed by the
 * `approve` callback. A refill charges the agreement and completes at once. Both ways end in
 * `completePayment`, which books the credits, hands out the gifts and tells the player.
 */
import { forceIntoBarn } from '../barn/barn.ts';
import { game } from '../game/service.ts';
import { changeBalance, history } from '../money/purse.ts';
import type { Player } from '../people/player.ts';
import { send } from '../people/sessions.ts';
import { bodyFields, currentPlayer, found, network, page, requireOwner, text } from '../server/router.ts';
import { newId } from '../server/values.ts';
import { stateOf } from '../server/world.ts';
import { giveTeamBoxes } from '../teams/boxes.ts';
import { chargeAgreement } from './agreements.ts';
import { askForPayment } from './orders.ts';
import { keyOf, type Pack, packOf, price } from './packs.ts';
import { CREDITS, countSpecial, type Gifts, promotionFor, startupGifts } from './promotions.ts';

/** Payments for credits. */

export interface Transaction {
  guid: string;
  itemRef: string;
  /** 202 while the payment is pending, 200 once it is complete. */
  response: number;
  /** The code of the step that the player has to take next. */
  action?: number;
  created: number;
}
export const transactions = stateOf((_: Player) => [] as Transaction[]);

// The memo goes out as a JSON string here, while the log of crop coins below sends it as an
// object.
network.on('GET', '/1/history/me', (call) =>
  page(call, history(currentPlayer(call), 'vc')).map(({ amount, memo, created }) => ({
    points: amount,
    memo: JSON.stringify(memo),
    app: 'fyn',
    created,
  })),
);
game.on('GET', '/1/user/:owner/fcLog', (call) =>
  page(call, history(requireOwner(call), 'fc')).map(({ amount, memo, created }) => ({
    amount,
    memo,
    context: 'other',
    created,
  })),
);

/**
 * Starts a payment, which the player confirms at the payment service. A refill needs no confirmation, because its
 * agreement covers it.
 */
game.on('POST', '/1/paypal/:owner', (call) => {
  const player = requireOwner(call);
  const { pk, pId } = bodyFields(call);
  const isRefill = text(pk).startsWith('PPAP_');
  const pack = found(packOf(isRefill ? 'PPAP' : 'PP', pk));
  const promotion = promotionFor(player, text(pk), text(pId));
  if (!isRefill) return sendToPay(player, pack, promotion);
  // Throws if no agreement covers the amount. It must come first, so that a refused refill leaves
  // neither a transaction nor credits.
  chargeAgreement(player, pack.dollars);
  completePayment(player, pack, addTransaction(player, text(pk)), promotion);
  return {};
});
/** Starts the payment for the startup offer. This request names no promotion. */
network.on('POST', '/2/paypal/:owner', (call) => {
  const player = requireOwner(call);
  const pack = found(packOf('PP', bodyFields(call).itemRef));
  return sendToPay(player, pack, startupGifts(player, keyOf('PP', pack)));
});

/**
 * The address does not come back in the response, which is empty; it reaches the player as a
 * wallet message with status 302.
 */
function sendToPay(player: Player, pack: Pack, promotion?: Gifts): object {
  const transaction = addTransaction(player, keyOf('PP', pack));
  const url = askForPayment(player.world, {
    what: `${creditsOf(pack, promotion)} credits`,
    price: `${price(pack.dollars)} dollars`,
    // The promotion was settled when the payment started, so the player gets the credits that
    // `what` announced, however long the approval takes.
    approve: () => completePayment(player, pack, transaction, promotion),
  });
  notifyWallet(player, { status: 302, url });
  return {};
}

export function addTransaction(player: Player, itemRef: string): Transaction {
  const transaction = { guid: newId(), itemRef, response: 202, created: player.world.now() };
  transactions(player).unshift(transaction);
  return transaction;
}

/**
 * Adds the credits among the gifts to those of the pack: 100 points with a gift of 20 credits make
 * 120. Other gifts do not count.
 */
const creditsOf = ({ points }: Pack, promotion?: Gifts): number =>
  (promotion?.items ?? []).reduce(
    (sum, { itemId, count }) => (itemId === CREDITS ? sum + count : sum),
    points,
  );

export function completePayment(
  player: Player,
  pack: Pack,
  transaction: Transaction,
  promotion?: Gifts,
): void {
  transaction.response = 200;
  countSpecial(player, promotion);
  changeBalance(player, 'vc', creditsOf(pack, promotion), { stringKey: 'titleCreditPurchase' });
  // Credits are left out because `creditsOf` has already booked them; otherwise they would also
  // land in the barn.
  const gifts = (promotion?.items ?? []).filter(({ itemId }) => itemId !== CREDITS);
  for (const { itemId, count } of gifts) forceIntoBarn(player, itemId, count);
  notifyWallet(player, { status: 200 });
  giveTeamBoxes(player);
  // A promotion that brings nothing but credits sends no message about prizes.
  if (gifts.length)
    send(player, { userId: player.userId, targetId: player.userId, system: { promoPrizes: 1 } });
}

/**
 * Sends a system message from the player to the same player. Status 302 comes with the address to
 * open, 200 reports a completed payment.
 */
function notifyWallet(player: Player, notice: { status: number; url?: string }): void {
  send(player, { userId: player.userId, targetId: player.userId, system: { wallet: 1, ...notice } });
}

/** Videos that reward the player are not available locally. */
for (const provider of ['applixir', 'unityAds']) {
  game.on('GET', `/1/${provider}/:owner/remaining`, () => ({ remaining: 0 }));
}
