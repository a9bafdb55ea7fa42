import type { FarmStatus, GamesId } from '../api/records.ts';

/** The orders in which players can have their friends. */
export const ORDERS = ['online', 'status', 'help', 'fav'] as const;
export type FriendOrder = (typeof ORDERS)[number];

/** What the list of friends knows of each. */
export interface Friend {
  userId: GamesId;
  /** As others see it. */
  display: string;
  /** Above 0 while they are here, else how many milliseconds ago that was, below 0; without end for who never was. */
  online: number;
  /** There is none where the order does not ask for it. */
  status?: FarmStatus;
  favorite: boolean;
  /** The player stands above all others, and the game's guide below them. */
  who?: 'me' | 'guide';
}

type Compare = (one: Friend, other: Friend) => number;

const PLACES = { me: -1, guide: 1 };
const placeOf = ({ who }: Friend): number => (who ? PLACES[who] : 0);

export const isHere = ({ online }: Friend): boolean => online > 0;

const ascending = <T extends string | number>(a: T, b: T): number => Number(a > b) - Number(a < b);
const nameOf = ({ display }: Friend): string => display.toLowerCase();

/** Who is here comes first, by name, and then who was here last. */
const byPresence: Compare = (one, other) =>
  placeOf(one) - placeOf(other) ||
  Number(isHere(other)) - Number(isHere(one)) ||
  (isHere(one) ? ascending(nameOf(one), nameOf(other)) : ascending(other.online, one.online));

/** What some orders go by before all else, the most first. */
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

export function named(friends: readonly Friend[], part: string): Friend[] {
  const word = part.trim().toLowerCase();
  return friends.filter(({ display }) => display.toLowerCase().includes(word));
}
