import { isRecord } from './merge.ts';
import { localStorage } from './storage.ts';

const KEY = 'owner';
/** The player who has signed in on this page. */
let here: string | undefined;

/** How often players have come and gone on this page. */
export const sessions = { count: 0 };

/**
 * Whether this page may write what is private. Not once another page of this browser has let another player in, or has
 * signed this one out: their data must not mix, and nothing comes back.
 */
export const ownsDevice = (): boolean => here === undefined || (localStorage.getItem(KEY) ?? here) === here;

/** Who plays on this page; nobody before the first sign-in. */
export const playerHere = (): string | undefined => here;

/** Whose things this browser keeps. */
export const ownerOfDevice = (): unknown => localStorage.getItem(KEY) || undefined;

/** Makes a player the owner of what this browser keeps. Gives the owner before; nothing for one who has signed out. */
export function claimDevice(userId: string): string | undefined {
  const before = localStorage.getItem(KEY) ?? here;
  if (here !== userId) sessions.count++;
  here = userId;
  localStorage.setItem(KEY, userId);
  return typeof before === 'string' && before ? before : undefined;
}

export function leaveDevice(): void {
  sessions.count++;
  if (ownsDevice()) localStorage.setItem(KEY, '');
}

/** Who plays on this page or, before the first sign-in, whose things this browser keeps. */
const player = (): unknown => here ?? ownerOfDevice();

/** Keeps a record on the device that no other player finds there. */
export const keepOwn = (key: string, record: object): void =>
  void localStorage.setItem(key, { ...record, owner: player() });

/** What `keepOwn` has kept for this player, or while nobody was signed in. */
export function ownRecord(key: string): Record<string, unknown> | undefined {
  const kept = localStorage.getItem(key);
  return isRecord(kept) && (!kept.owner || kept.owner === player()) ? kept : undefined;
}
