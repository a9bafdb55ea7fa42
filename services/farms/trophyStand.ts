import type { ItemId } from '../../src/fyn/api/records.ts';
import { completed } from '../goals/trophies.ts';
import type { Player } from '../people/player.ts';
import { HttpError } from '../server/router.ts';
import { stateOf } from '../server/world.ts';

/** The trophy that shows the player's figure from the sister game. */
const FIGURE = 10_414;

interface Stand {
  trophy: ItemId;
  /** The player's account in the sister game, if the trophy is their figure from there. */
  mhId?: string;
}

/** The trophy that visitors see. Reed's is his cat from the sister game. */
const stand = stateOf(
  (player: Player): Stand =>
    player.userName === 'reed' ? { trophy: FIGURE, mhId: 'reed' } : { trophy: completed(player)[0] ?? 0 },
);

export const mainTrophy = (player: Player): Readonly<Stand> => stand(player);

export function showTrophy(player: Player, id: string, mhId: unknown): void {
  if (Number(id) === FIGURE && typeof mhId === 'string') {
    Object.assign(stand(player), { trophy: FIGURE, mhId });
    return;
  }
  const trophy = completed(player).find((one) => String(one) === id);
  if (!trophy)
    throw new HttpError(406, 'You have not won this trophy yet.', { stringKey: 'bodyInvalidSelection' });
  Object.assign(stand(player), { trophy, mhId: undefined });
}
