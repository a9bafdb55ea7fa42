import type { ItemRecord } from '../../src/fyn/api/records.ts';
import { addBarn } from '../barn/barn.ts';
import { account } from '../farms/account.ts';
import { farmOf, farmOwner } from '../farms/farm.ts';
import { Answer } from '../game/answer.ts';
import { game } from '../game/service.ts';
import { isUsable } from '../items/uses.ts';
import { addMoney } from '../money/purse.ts';
import type { Player } from '../people/player.ts';
import { send } from '../people/sessions.ts';
import { bodyFields, currentPlayer, HttpError } from '../server/router.ts';
import { choice } from './choice.ts';

/** The effects of items that are used directly: they open plots, raise the level of emotes, or allow more planting. */

const HIGHEST_EMOTE = 11;
const PLANTINGS = 10;

const EFFECTS: Record<string, (farmer: Player, item: ItemRecord, count: number) => void> = {
  planting: (player, _item, count) => {
    farmOf(player).plantings += PLANTINGS * count;
  },
  fwbPackage: (player, item, count) => extend(player, 'fwb', item, count),
  PlotRental: (player, item, count) => extend(player, 'rent1', item, count),
  vip: (player, item, count) => extend(player, 'vip', item, count),
  emotes: (player, { itemStringKey }, count) => {
    const { emotes } = farmOf(player);
    const level = (emotes[itemStringKey] ?? 0) + count;
    if (level > HIGHEST_EMOTE) {
      const more = { stringKey: 'errorMaxLevelReached_emotes', data: { maxLvl: HIGHEST_EMOTE } };
      throw new HttpError(406, 'This emote already has the highest level.', more);
    }
    emotes[itemStringKey] = level;
  },
};

/** Applies the effect of an item to a player. Throws before anything changes if the item cannot be used. */
export function takeEffect(receiver: Player, item: ItemRecord, count: number): void {
  if (!isUsable(item))
    throw new HttpError(406, 'This item cannot be used directly.', { stringKey: 'bodyDoesNotFit' });
  EFFECTS[item.itemTypeName]?.(receiver, item, count);
}

/** Extends a membership or a rental. The remaining time is kept. */
function extend(
  player: Player,
  what: 'fwb' | 'rent1' | 'vip',
  { subscriptionDuration = 0 }: ItemRecord,
  count: number,
): void {
  const farm = farmOf(player);
  farm[what] = Math.max(farm[what], player.world.now()) + subscriptionDuration * 1000 * count;
}

/** Uses a membership or a rental, for the player or for a friend, who is then notified. */
game.on('POST', '/1/user/:owner/use/:id', (call) => {
  const player = currentPlayer(call);
  const receiver = farmOwner(call.world, call.params.owner);
  const { item, use } = choice(player, call.params.id, bodyFields(call));
  if (Boolean(item.isFriend) !== (receiver !== player)) {
    throw new HttpError(406, 'This item cannot be used for this player.', {
      stringKey: 'bodyInvalidSelection',
    });
  }
  use(1, () => takeEffect(receiver, item, 1));
  const answer = new Answer().account(receiver.userId, account(receiver, player));
  if (receiver !== player) notify(receiver, player, item);
  return addBarn(addMoney(answer, player), player);
});

function notify(
  receiver: Player,
  giver: Player,
  { itemTypeName, subscriptionDuration = 0 }: ItemRecord,
): void {
  const data = {
    userId: receiver.userId,
    numDays: subscriptionDuration / 86_400,
    subStringKey: 'labelRent1',
  };
  const kind = itemTypeName === 'PlotRental' ? 'plotsRented' : 'fwbEnrolled';
  send(receiver, { userId: giver.userId, targetId: receiver.userId, system: { [kind]: 1, data } });
}
