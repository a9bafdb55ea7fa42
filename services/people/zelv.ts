import type { ZelvId } from '../../src/fyn/api/records.ts';
import type { Player } from './player.ts';

/** The player's account on the maker's portal, also before the player has entered it. */
export const zelvIdOf = (player: Player): ZelvId =>
  (player.zelvId ?? String(Number.parseInt(player.userId.slice(0, 12), 16))) as ZelvId;
