import type { ZelvId } from '../../src/fyn/api/records.ts';
import { ids, network } from '../ground/router.ts';
import { findPlayer, type Player, players } from './player.ts';

/** The player's account on the maker's portal, also before the player has entered it. */
export const zelvIdOf = (player: Player): ZelvId =>
  (player.zelvId ?? String(Number.parseInt(player.userId.slice(0, 12), 16))) as ZelvId;

/** Whose portal accounts these are. A player's own id stands for itself. */
network.on('GET', '/1/zelvIds/:ids', ({ world, params }) =>
  Object.fromEntries(
    ids(params.ids).flatMap((id) => {
      const player = players(world).get(id) ?? findPlayer(world, (one) => zelvIdOf(one) === id);
      return player ? [[id, player.userId]] : [];
    }),
  ),
);
