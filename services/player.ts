import { randomBytes, scryptSync, timingSafeEqual } from 'node:crypto';
import type { Photo, Profile, UserRecord } from '../src/vod/records.ts';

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
  password?: string;
  promo?: string;
  token?: string;
  app?: string;
  /** The key and channel that a client may still know. */
  former?: { tubeId: string; apiKey: string };
  verified: 0 | 1;
  created: number;
  /** When the player was last heard of. */
  seen: number;
  profile: Profile;
  album: Photo[];
  friends: string[];
  ignores: string[];
  points: number;
}

export const newId = (): string => randomBytes(16).toString('hex');

export function newPlayer(now: number, known: Partial<Player> = {}): Player {
  return {
    userId: newId(),
    apiKey: newId(),
    tubeId: newId(),
    verified: 0,
    created: now,
    seen: 0,
    profile: {},
    album: [],
    friends: [],
    ignores: [],
    points: 0,
    ...known,
  };
}

/** A password as it is kept: salt and hash, never the word itself. */
export function hash(password: string, salt = newId()): string {
  return `${salt}:${scryptSync(password, salt, 32).toString('hex')}`;
}

export function matches(password: string, kept: string | undefined): boolean {
  const salt = kept?.split(':')[0];
  return Boolean(kept && salt && timingSafeEqual(Buffer.from(hash(password, salt)), Buffer.from(kept)));
}

/** What the player's own client is told. */
export function userRecord(player: Player): UserRecord {
  const { userId, apiKey, tubeId, email, phonenumber, zelvId, verified, promo } = player;
  return {
    userId,
    apiKey,
    tubeId,
    email,
    phonenumber,
    zelvId,
    verified,
    promo,
    created: new Date(player.created).toISOString(),
  };
}
