import { scrypt, timingSafeEqual } from 'node:crypto';
import { promisify } from 'node:util';
import type { Profile } from '../../src/vod/records.ts';
import { newId } from '../ground/values.ts';
import { stateOf, type World } from '../ground/world.ts';
import { seeded } from './seeds.ts';

/** What is verified of an account, as bits. */
export const PHONE = 1;
export const EMAIL = 2;

/** Who a player is. What else is known of them lies with each domain. */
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
}

/** A password as it is kept, never the word itself. */
export interface Password {
  salt: string;
  key: Buffer;
}

/** All players of a world, by id. */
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

/** Hashing is slow on purpose: it runs beside everything else. */
const derive = promisify<string, string, number, object, Buffer>(scrypt);

export async function hash(password: string, salt = newId()): Promise<Password> {
  return { salt, key: await derive(password, salt, 32, {}) };
}

export async function matches(password: string, kept: Promise<Password> | undefined): Promise<boolean> {
  const known = await kept;
  return Boolean(known && timingSafeEqual((await hash(password, known.salt)).key, known.key));
}
