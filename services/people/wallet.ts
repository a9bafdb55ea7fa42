import { network, requireOwner } from '../server/router.ts';
import { stateOf } from '../server/world.ts';
import { isSeeded } from './initialPlayers.ts';
import type { Player } from './player.ts';

/** The players' credits. */
export const wallet = stateOf(({ userId }: Player) => ({ points: isSeeded(userId) ? 100 : 0 }));

network.on('GET', '/1/wallets/:owner', (call) => ({ points: wallet(requireOwner(call)).points }));
/** Returns the URL of the offer wall. The client appends data about the player. */
network.on('GET', '/1/walls/:owner', (call) => `/portal/wall/panel.php?uid=${requireOwner(call).userId}`);
