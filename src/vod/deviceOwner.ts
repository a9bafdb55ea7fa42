import { isRecord } from './merge.ts';
import { localStorage } from './storage.ts';

const KEY = 'owner';
/** Id of the player who last signed in on this page. */
let pagePlayer: string | undefined;

/** Number of sign-ins and sign-outs on this page. */
export const sessions = { count: 0 };

/**
 * Whether this page may write private data. False once another tab has signed in another player, or has signed this one
 * out: their data must not mix, and deleted data must not come back.
 */
export const ownsDevice = (): boolean =>
  pagePlayer === undefined || (localStorage.getItem(KEY) ?? pagePlayer) === pagePlayer;

/** Returns the id of the player who last signed in on this page, if any. */
export const currentPlayerId = (): string | undefined => pagePlayer;

/** Returns the id of the player to whom the stored data belong. */
export const ownerOfDevice = (): unknown => localStorage.getItem(KEY) || undefined;

/** Makes a player the owner of the stored data. Returns the previous owner, unless they have signed out. */
export function claimDevice(userId: string): string | undefined {
  const before = localStorage.getItem(KEY) ?? pagePlayer;
  if (pagePlayer !== userId) sessions.count++;
  pagePlayer = userId;
  localStorage.setItem(KEY, userId);
  return typeof before === 'string' && before ? before : undefined;
}

export function leaveDevice(): void {
  sessions.count++;
  if (ownsDevice()) localStorage.setItem(KEY, '');
}

/** The player of this page or, before the first sign-in, the owner of the stored data. */
const player = (): unknown => pagePlayer ?? ownerOfDevice();

/** Stores a record on this device that only the same player can read again. */
export const savePrivateRecord = (key: string, record: object): void =>
  void localStorage.setItem(key, { ...record, owner: player() });

/** Returns a private record if it was stored by this player, or while no player was signed in. */
export function readPrivateRecord(key: string): Record<string, unknown> | undefined {
  const kept = localStorage.getItem(key);
  return isRecord(kept) && (!kept.owner || kept.owner === player()) ? kept : undefined;
}
