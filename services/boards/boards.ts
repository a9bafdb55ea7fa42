import { levelOf } from '../goals/trophies.ts';
import { friendsOf } from '../people/friends.ts';
import { SEEDED_IDS } from '../people/initialPlayers.ts';
import { type Player, players } from '../people/player.ts';
import { TEAMS, VILLAGERS } from '../people/villagers.ts';
import { ids, social } from '../server/router.ts';
import { DAY, seededId } from '../server/values.ts';
import { stateOf, type World } from '../server/world.ts';

/** The leaderboards, by the IDs that the client uses. On team boards, the scores belong to teams. */
export const BOARD = {
  profit: 1,
  level: 5,
  helpful: 11,
  watering: 12,
  bugs: 13,
  feeding: 14,
  gifts: 17,
  team: 22,
  teamMember: 23,
  teamFishing: 24,
  fisher: 25,
  catch: 32,
} as const;

/** The best initial score on each board. */
const BEST: Record<string, number> = {
  1: 48_200,
  2: 17_300,
  3: 21_900,
  4: 26_400,
  6: 12,
  11: 940,
  12: 520,
  13: 210,
  14: 330,
  16: 75_000,
  17: 160,
  18: 45,
  20: 38,
  22: 310_000,
  23: 41_000,
  24: 2870,
  25: 640,
  28: 9400,
  29: 88,
  30: 1800,
  31: 23,
  32: 47,
  300: 7,
};
const OF_TEAMS = [BOARD.team, BOARD.teamFishing].map(String);

/** The initial scores of Fern, Moss and Reed. */
const PLAYER_SCORES: Record<string, Record<string, number>> = {
  [BOARD.profit]: { moss: 1200, reed: 800, fern: 300 },
  [BOARD.helpful]: { reed: 40, moss: 12 },
};

type Scores = Map<string, number>;

/**
 * Returns the initial scores of a board. Few are close to the best. They are derived from the IDs, so they are the same
 * in every world.
 */
function firstScores(board: string, best: number): Scores {
  const who = OF_TEAMS.includes(board.split('_')[0] ?? '')
    ? TEAMS.map(({ id }) => id)
    : VILLAGERS.map(({ userId }) => userId);
  const luck = (id: string): number => Number.parseInt(seededId(`${board} ${id}`).slice(0, 6), 16) / 0xffffff;
  const scores = who.map((id): [string, number] => [id, Math.ceil(best * luck(id) ** 3)]);
  const players = Object.entries(PLAYER_SCORES[board] ?? {}).map(([name, score]): [string, number] => [
    SEEDED_IDS.get(name) ?? name,
    score,
  ]);
  return new Map([...scores, ...players]);
}

/** Returns the Mondays of the last weeks as YYYYMMDD, the latest first. */
export function lastWeeks(world: World, count: number): string[] {
  const today = world.day();
  // Day 0 of Unix time was a Thursday.
  const monday = today - ((today + 3) % 7);
  return Array.from({ length: count }, (_, i) =>
    new Date((monday - 7 * i) * DAY).toISOString().slice(0, 10).replaceAll('-', ''),
  );
}

/** The scores by board ID. Past team contests have their date in the ID, and the latest comes first. */
const boards = stateOf((world: World) => {
  const past = lastWeeks(world, 4).map((date): [string, number] => [`${BOARD.team}_${date}`, 280_000]);
  const all = [...past, ...Object.entries(BEST)];
  return new Map(all.map(([board, best]) => [board, firstScores(board, best)]));
});

function board(world: World, id: string): Map<string, number> {
  if (id === String(BOARD.level)) {
    return new Map([...players(world).values()].map((player) => [player.userId, levelOf(player)]));
  }
  const all = boards(world);
  const known = all.get(id) ?? new Map<string, number>();
  all.set(id, known);
  return known;
}

export function score(world: World, id: number, who: string, points: number): void {
  const scores = board(world, String(id));
  scores.set(who, (scores.get(who) ?? 0) + points);
}

/** Records a score if it is better than the previous one. */
export function scoreBest(world: World, id: number, who: string, points: number): void {
  const scores = board(world, String(id));
  scores.set(who, Math.max(scores.get(who) ?? 0, points));
}

interface Row {
  u: string;
  s: number;
  r: number;
}

const ranked = (scores: Iterable<[string, number]>): Row[] =>
  [...scores].toSorted(([, a], [, b]) => b - a).map(([u, s], i) => ({ u, s, r: i + 1 }));

export const leaders = (world: World, id: number, count: number): Row[] =>
  ranked(board(world, String(id))).slice(0, count);

/** Returns the rows of a player and their friends. */
function among(player: Player, scores: Map<string, number>): Row[] {
  const circle = [player.userId, ...friendsOf(player)];
  return ranked([...scores].filter(([id]) => circle.includes(id)));
}

const cut = (rows: Row[], query: URLSearchParams): Row[] => {
  const offset = Number(query.get('offset') ?? 0);
  return rows.slice(offset, offset + Number(query.get('size') ?? 10));
};

social.on('GET', '/gleaders/:board', ({ world, params, query }) =>
  cut(ranked(board(world, params.board)), query),
);
social.on('GET', '/gleaders/:board/:who', ({ world, params, query }) => {
  const scores = board(world, params.board);
  const player = players(world).get(params.who);
  const rows = player ? among(player, scores) : ranked(scores);
  return query.get('me') === '1' ? rows.filter(({ u }) => u === params.who) : cut(rows, query);
});
/** Returns the score for one ID, or the scores by ID for a list. A list ends in a comma. */
social.on('GET', '/gscores/:who/:board', ({ world, params }) => {
  const rows = ranked(board(world, params.board));
  const find = (id: string): Row => rows.find(({ u }) => u === id) ?? { u: id, s: 0, r: 0 };
  return params.who.includes(',')
    ? Object.fromEntries(ids(params.who).map((id) => [id, find(id)]))
    : find(params.who);
});
social.on('GET', '/configs/boards', ({ world }) => ({ ids: [...boards(world).keys()] }));
