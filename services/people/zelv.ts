import type { ZelvId } from '../../src/fyn/api/records.ts';
import { ids, network } from '../server/router.ts';
import { findPlayer, type Player, players } from './player.ts';

/** Returns the ID of the player's account on the maker's portal, even if the account is not linked yet. */
export const zelvIdOf = (player: Player): ZelvId =>
  (player.zelvId ?? String(Number.parseInt(player.userId.slice(0, 12), 16))) as ZelvId;

/** Returns the user IDs that belong to portal accounts. User IDs map to themselves. */
network.on('GET', '/1/zelvIds/:ids', ({ world, params }) =>
  Object.fromEntries(
    ids(params.ids).flatMap((id) => {
      const player = players(world).get(id) ?? findPlayer(world, (one) => zelvIdOf(one) === id);
      return player ? [[id, player.userId]] : [];
    }),
  ),
);
