import type { FarmStatus, GamesId } from '../api/records.ts';

/** The orders in which players can sort their friends. */
export const ORDERS = ['online', 'status', 'help', 'fav'] as const;
export type FriendOrder = (typeof ORDERS)[number];

/** An entry in the list of friends. */
export interface Friend {
  userId: GamesId;
  display: string;
  /**
   * Positive while the friend is online. Otherwise, the negative number of milliseconds since then, or -Infinity if that
   * is unknown.
   */
  online: number;
  /** Only loaded for orders that need it. */
  status?: FarmStatus;
  favorite: boolean;
  /** The player is listed first, and the game's guide last. */
  who?: 'me' | 'guide';
}

type Compare = (one: Friend, other: Friend) => number;

const PLACES = { me: -1, guide: 1 };
const placeOf = ({ who }: Friend): number => (who ? PLACES[who] : 0);

export const isOnline = ({ online }: Friend): boolean => online > 0;

const ascending = <T extends string | number>(a: T, b: T): number => Number(a > b) - Number(a < b);
const nameOf = ({ display }: Friend): string => display.toLowerCase();

/** Online friends come first, sorted by name. The others follow by when they were last online. */
const byPresence: Compare = (one, other) =>
  placeOf(one) - placeOf(other) ||
  Number(isOnline(other)) - Number(isOnline(one)) ||
  (isOnline(one) ? ascending(nameOf(one), nameOf(other)) : ascending(other.online, one.online));

/** Values that some orders sort by first, from high to low. */
const MEASURES: Partial<Record<FriendOrder, (friend: Friend) => number>> = {
  status: ({ status }) => status?.needsAttn ?? 0,
  help: ({ status }) => status?.helpCounts ?? 0,
};

export const needsStatus = (order: FriendOrder): boolean => order in MEASURES;

export function inOrder(friends: readonly Friend[], order: FriendOrder): Friend[] {
  const measure = MEASURES[order] ?? (() => 0);
  const among = order === 'fav' ? friends.filter(({ favorite }) => favorite) : friends;
  return among.toSorted((one, other) => measure(other) - measure(one) || byPresence(one, other));
}

export function filterByName(friends: readonly Friend[], part: string): Friend[] {
  const word = part.trim().toLowerCase();
  return friends.filter(({ display }) => display.toLowerCase().includes(word));
}
