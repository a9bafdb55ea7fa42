import type { Profile } from '../../src/vod/records.ts';
import { newId } from '../server/values.ts';
import { stateOf, type World } from '../server/world.ts';
import type { Password } from './credentials.ts';
import { seeded } from './initialPlayers.ts';

/** The account data of a player. Each domain stores its own data about them. */
export interface Player {
  readonly world: World;
  readonly userId: string;
  email?: string;
  phonenumber?: string;
  userName?: string;
  deviceId?: string;
  zelvId?: string;
  password?: Promise<Password>;
  promo?: string;
  verified: number;
  created: number;
  profile: Profile;
  /** The chosen photo while it waits for approval. Other players do not see it yet. */
  newPhoto?: string;
}

/** All players of a world, by ID. */
export const players = stateOf(
  (world: World) => new Map(seeded(world).map((player) => [player.userId, player])),
);

export function addPlayer(world: World, known: Partial<Player>): Player {
  const player = { world, userId: newId(), verified: 0, created: world.now(), profile: {}, ...known };
  players(world).set(player.userId, player);
  return player;
}

export function findPlayer(world: World, test: (player: Player) => boolean): Player | undefined {
  for (const player of players(world).values()) if (test(player)) return player;
  return undefined;
}

/** Finds a player by display name. */
export const byDisplay = (world: World, name: string): Player | undefined =>
  findPlayer(world, ({ profile }) => profile.display?.toLowerCase() === name.toLowerCase());
