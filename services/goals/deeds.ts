import type { ItemId } from '../../src/fyn/api/records.ts';
import type { Answer } from '../game/answer.ts';
import type { Action } from '../items/trophies.ts';
import type { Player } from '../people/player.ts';
import { countForQuests } from './quests.ts';
import { countForTrophies } from './trophies.ts';

/** Something that a player has done, and with what. */
export interface Deed {
  action: Action;
  itemId: ItemId;
  count: number;
}

/** Lets a deed count for the player's quests and trophies. */
export function done(answer: Answer, player: Player, deed: Deed): void {
  countForQuests(answer, player, deed);
  countForTrophies(player, deed);
}
