import { scrypt, timingSafeEqual } from 'node:crypto';
import { promisify } from 'node:util';
import type { Photo, Profile, UserRecord } from '../src/vod/records.ts';
import { Channel } from './channel.ts';
import { newId } from './values.ts';

/** What is verified of an account, as bits. */
export const PHONE = 1;
export const EMAIL = 2;

/** Everything that the services know of one player. */
export interface Player {
  userId: string;
  apiKey: string;
  tubeId: string;
  email?: string;
  phonenumber?: string;
  userName?: string;
  deviceId?: string;
  zelvId?: string;
  password?: Promise<Password>;
  promo?: string;
  token?: string;
  app?: string;
  /** The key and channel that a client may still know. */
  former?: { tubeId: string; apiKey: string };
  verified: number;
  created: number;
  /** When the player was last heard of. */
  seen: number;
  /** The player has not signed out or closed the game since. */
  present: boolean;
  profile: Profile;
  album: Photo[];
  friends: string[];
  ignores: string[];
  /** How often the player has played each game of the lobby. */
  played: Map<string, number>;
  points: number;
  /** May look after the forums. */
  isMod: boolean;
  ban?: { until: number; reason: string };
  readonly channel: Channel;
}

/** A password as it is kept, never the word itself. */
interface Password {
  salt: string;
  key: Buffer;
}

export function newPlayer(now: number, known: Partial<Player> = {}): Player {
  return {
    userId: newId(),
    apiKey: newId(),
    tubeId: newId(),
    verified: 0,
    created: now,
    seen: now,
    present: false,
    profile: {},
    album: [],
    friends: [],
    ignores: [],
    played: new Map(),
    points: 0,
    isMod: false,
    channel: new Channel(),
    ...known,
  };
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

/** What the player's own client is told. */
export function userRecord(player: Player): UserRecord {
  const { userId, apiKey, tubeId, email, phonenumber, deviceId, zelvId, verified, promo } = player;
  return {
    userId,
    apiKey,
    tubeId,
    email,
    phonenumber,
    deviceId,
    zelvId,
    verified,
    promo,
    pass: player.password && 1,
    display: player.profile.display,
    created: new Date(player.created).toISOString(),
  };
}
