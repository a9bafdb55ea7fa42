/*
 * Turns one item into another at the cost of a token. Both endpoints let `chosen` find the token
 * by the slot in the path and the source by the slot in the body, look up in the catalogue what
 * the source can become, and leave the exchange to `turn`. One kind of token also costs money, the
 * other lets the player pick the reward.
 */
import { Answer } from '../game/answer.ts';
import { game } from '../game/service.ts';
import { itemById } from '../items/catalogue.ts';
import { addMoney, sellTo } from '../money/purse.ts';
import type { Player } from '../people/player.ts';
import { bodyFields, type Call, currentPlayer, found, HttpError, text } from '../server/router.ts';
import { unusableItemError } from '../store/choice.ts';
import { addBarn, addToBarn, hasRoom, type Stack, stackOf, takeFromBarn } from './barn.ts';

/** Tokens convert an item in the barn into another one. */

game.on('POST', '/1/craft/token/:slot', (call) => {
  const { player, token, source } = chosen(call, 'MysteriousToken');
  const { vcPrice = 0 } = found(itemById(token.itemId));
  const heirloom = found(itemById(source.itemId)).heirloom?.spawn;
  if (!heirloom) throw unusableItemError();
  sellTo(player, 'vc', vcPrice, () => turn(player, token, source, heirloom));
  return addBarn(addMoney(new Answer().misc({ heirloom }), player), player);
});

game.on('POST', '/1/regift/token/:slot', (call) => {
  const { player, token, source } = chosen(call, 'ReGiftToken');
  // The reward must be on the item's own list. A missing or invalid ID becomes NaN, which equals
  // nothing, so it is refused.
  const reward = found(itemById(source.itemId)).reGift?.personal.find(
    (id) => id === Number(bodyFields(call).rewardId),
  );
  if (!reward) throw unusableItemError();
  turn(player, token, source, reward);
  return addBarn(new Answer().received('rewardInfo', reward, 1), player);
});

function chosen(call: Call<{ slot: string }>, key: string): { player: Player; token: Stack; source: Stack } {
  const player = currentPlayer(call);
  const token = stackOf(player, call.params.slot);
  if (itemById(token.itemId)?.itemStringKey !== key) throw unusableItemError();
  return { player, token, source: stackOf(player, text(bodyFields(call).source)) };
}

function turn(player: Player, token: Stack, source: Stack, itemId: number): void {
  // Checked before anything is taken, so a full barn costs the player nothing. A stack with a
  // count of 1 disappears and leaves its slot to the new item.
  const frees = token.count === 1 || source.count === 1;
  if (!frees && !hasRoom(player, itemId)) {
    throw new HttpError(406, 'The barn is full.', { stringKey: 'bodyZedoFull' });
  }
  takeFromBarn(player, token, 1, () => {});
  takeFromBarn(player, source, 1, () => {});
  addToBarn(player, itemId, 1);
}
