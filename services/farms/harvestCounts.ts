import type { ItemId } from '../../src/fyn/api/records.ts';
import type { Player } from '../people/player.ts';
import { stateOf } from '../server/world.ts';

/** How often a player has harvested each item, and the rewards that the player can choose from. */
interface SuperGift {
  count: number;
  pendingGift?: ItemId[];
}

export const superGifts = stateOf((_: Player) => new Map<ItemId, SuperGift>());

export const harvestsOf = (player: Player, itemId: ItemId): number =>
  superGifts(player).get(itemId)?.count ?? 0;
