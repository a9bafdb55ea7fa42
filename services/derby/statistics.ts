/*
 * Turns the log of a derby into statistics and medals. The log is first flattened into catches,
 * one for each entry with an acting player, and thefts are the steals among them that brought in
 * fish. Medals are settled once across all users, then each user's record is put together from the
 * same two lists. Nothing is stored, so the result depends only on the log and the order of the
 * users.
 */
import type { DerbyLogEntry, Fish, Haul, PlayerStats, Statistic } from '../../src/fyn/api/derbyRecords.ts';

/** The statistics of a finished derby for each player, calculated from its log. */

interface Catch {
  type: string;
  by: string;
  from?: string;
  fishes: Fish[];
}

/** Expects the user IDs in the order of their ranks. */
export function statistics(log: DerbyLogEntry[], users: string[]): Record<string, PlayerStats> {
  // The victim is the first user in the entry who is not the acting player, so `from` stays
  // undefined when the player acted alone.
  const catches = log.flatMap(({ type, userIds, details: { gamesId: by, fishers } }): Catch[] =>
    by ? [{ type, by, from: userIds.find((id) => id !== by), fishes: fishers?.[by]?.fishes?.in ?? [] }] : [],
  );
  const thefts = catches.filter(({ type, fishes }) => type === 'Steal' && fishes.length);
  // A tie goes to the better rank, because `indexOf` finds the first match: values of 2, 5 and 5
  // give the second user. If the highest value is 0, nobody gets the medal.
  const best = (value: (userId: string) => number): string | undefined => {
    const values = users.map(value);
    const most = Math.max(...values);
    return most ? users[values.indexOf(most)] : undefined;
  };
  const medals = {
    TotalWeight: users[0],
    Pirate: best((id) => haul(thefts.filter(({ by }) => by === id)).total),
    TopCatch: best((id) => heaviest(catches, id)),
  } as const;
  const kinds = ['TotalWeight', 'Pirate', 'TopCatch'] as const;
  return Object.fromEntries(
    users.map((id) => {
      const won = kinds.filter((category) => medals[category] === id).map((category) => ({ category }));
      return [id, { stats: [...caught(catches, id), ...stolen(thefts, id, users)], medals: won }];
    }),
  );
}

function caught(catches: Catch[], userId: string): Statistic[] {
  const count = catches
    .filter(({ by, type }) => by === userId && type === 'Fish')
    .flatMap((one) => one.fishes);
  return [{ category: 'TopCatch', count: count.length, weight: heaviest(catches, userId) }];
}

/**
 * The leading 0 covers a player without a catch, for whom `Math.max` would otherwise return
 * -Infinity.
 */
const heaviest = (catches: Catch[], userId: string): number =>
  Math.max(
    0,
    ...catches
      .filter(({ by, type }) => by === userId && type === 'Fish')
      .flatMap(({ fishes }) => fishes.map(({ weight }) => weight)),
  );

function stolen(thefts: Catch[], userId: string, users: string[]): Statistic[] {
  // Sums up, for each user, the fish taken from this player and keeps the greediest thief. Equal
  // totals keep the order of the ranks, as the sort is stable.
  const [worst] = users
    .map((gamesId) => ({
      gamesId,
      ...haul(thefts.filter(({ by, from }) => by === gamesId && from === userId)),
    }))
    .sort((a, b) => b.total - a.total);
  return [
    { category: 'Steals', ...haul(thefts.filter(({ by }) => by === userId)) },
    ...(worst?.total ? [{ category: 'StolenMostFromMe' as const, ...worst }] : []),
  ];
}

/**
 * Counts fish, not thefts: one steal of two small fish and a big one gives a total of 3 with sizes
 * 2, 0 and 1.
 */
function haul(thefts: Catch[]): Haul {
  const sizes = { small: 0, medium: 0, big: 0 };
  const fishes = thefts.flatMap((theft) => theft.fishes);
  for (const { size } of fishes) sizes[size]++;
  return { total: fishes.length, sizes };
}
