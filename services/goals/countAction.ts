/*
 * Passes one counted action on to everything that keeps score: quests, then trophies and, for a
 * harvest, the leaderboards and the team. Only the quests receive the answer to add to.
 */
import { score } from '../boards/boards.ts';
import type { Answer } from '../game/answer.ts';
import { itemById } from '../items/catalogue.ts';
import type { CountedAction } from '../items/trophies.ts';
import type { Player } from '../people/player.ts';
import { earnForTeam } from '../teams/teams.ts';
import { countForQuests } from './quests.ts';
import { countForTrophies } from './trophies.ts';

/** Counts an action for the player's quests and trophies, and a harvest also for the leaderboards. */
export function countAction(answer: Answer, player: Player, counted: CountedAction): void {
  countForQuests(answer, player, counted);
  countForTrophies(player, counted);
  if (counted.action === 'harvest') countProfit(player, counted);
}

function countProfit(player: Player, { itemId, count }: CountedAction): void {
  // An unknown item, or one without a price, is worth 0 and has no leaderboards.
  const { sellPrice = 0, leaderboards = [] } = itemById(itemId) ?? {};
  for (const board of leaderboards) score(player.world, board, player.userId, sellPrice * count);
  // A harvest of 5 at a price of 4 earns 20.
  earnForTeam(player, sellPrice * count);
}
