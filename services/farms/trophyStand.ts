import type { ItemId } from '../../src/fyn/api/records.ts';
import { completed } from '../goals/trophies.ts';
import { Refusal } from '../ground/router.ts';
import { stateOf } from '../ground/world.ts';
import type { Player } from '../people/player.ts';

/** The trophy that a player shows to visitors. */
const stand = stateOf((player: Player): { trophy: ItemId } => ({ trophy: completed(player)[0] ?? 0 }));

export const mainTrophy = (player: Player): ItemId => stand(player).trophy;

export function showTrophy(player: Player, id: string): void {
  const trophy = completed(player).find((one) => String(one) === id);
  if (!trophy) throw new Refusal(406, 'This has not been won yet.', { stringKey: 'bodyInvalidSelection' });
  stand(player).trophy = trophy;
}
