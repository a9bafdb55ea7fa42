/*
 * Counts a player's harvests per item and, when a count reaches a multiple of the item's cycle,
 * stores a choice of rewards on that count's record. The claim route accepts only an ID from the
 * stored choice, puts that reward into the barn and clears the choice, so the same offer cannot be
 * claimed twice.
 */
import type { ItemId } from '../../src/fyn/api/records.ts';
import { addBarn, addToBarn } from '../barn/barn.ts';
import { Answer } from '../game/answer.ts';
import { game } from '../game/service.ts';
import { itemById, itemNamed } from '../items/catalogue.ts';
import { type Player, players } from '../people/player.ts';
import { bodyFields, currentPlayer, found, HttpError } from '../server/router.ts';
import { superGifts } from './harvestCounts.ts';

/** After a certain number of harvests of one kind, the player can choose one of these rewards. */

const REWARDS = ['Fertilizer', 'SuperFeed', 'MagicWand'];

/** Counts a harvest, and offers the rewards if there were enough. */
export function countHarvest(answer: Answer, player: Player, itemId: ItemId): void {
  const cycle = itemById(itemId)?.superGiftCycle;
  if (!cycle) return;
  const gift = superGifts(player).get(itemId) ?? { count: 0 };
  gift.count++;
  superGifts(player).set(itemId, gift);
  answer.misc({ superGiftProgress: gift.count });
  // With a cycle of 50, the counts 1 to 49 leave a remainder and stop here, while 50 and 100 go on
  // to the offer.
  if (gift.count % cycle) return;
  gift.pendingGift = REWARDS.map((key) => itemNamed(key).itemId);
  answer.misc({ superGiftItems: gift.pendingGift });
}

game.on('GET', '/1/sgift/:owner', (call) => {
  const all = superGifts(found(players(call.world).get(call.params.owner)));
  const asked = call.query.get('itemId');
  return asked ? (all.get(Number(asked)) ?? { count: 0 }) : Object.fromEntries(all);
});

game.on('POST', '/1/sgift/claim', (call) => {
  const player = currentPlayer(call);
  const { giftItemId, chosenItemId } = bodyFields(call);
  const gift = superGifts(player).get(Number(giftItemId));
  const chosen = gift?.pendingGift?.find((id) => id === Number(chosenItemId));
  if (!gift || !chosen)
    throw new HttpError(406, 'You cannot choose a reward yet.', { stringKey: 'bodyInvalidSelection' });
  addToBarn(player, chosen, 1);
  // Cleared only after the barn has the reward, so an error in addToBarn leaves the choice open.
  gift.pendingGift = undefined;
  return addBarn(new Answer().received('rewardInfo', chosen, 1), player);
});
