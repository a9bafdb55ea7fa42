import type { BoardId } from '../api/endpoints/boards.ts';
import type { GamesId } from '../api/records.ts';
import { theGuildNames } from './guilds.ts';
import { getPeople, type Person } from './people.ts';
import { BUCKET, theLeaderboard } from './scores.ts';

/** The contests between teams, by their boards. */
export const TEAM_FARMING = 22;
export const TEAM_FISHING = 24;

/** Boards whose scores are weights. */
const WEIGHTS = [20, TEAM_FISHING, 25, 32];
/** Boards whose rows are teams. */
const TEAMS = [TEAM_FARMING, TEAM_FISHING];

/** One row of a board, in the order of the service. */
export interface Leader {
  /** A player; on the boards of teams, a team. */
  gamesId: GamesId;
  score: number;
  rank: number;
  /** The name of a team; empty where it has none. */
  team?: string;
  player?: Person;
}

/** The number of a board, also of one whose contest is over. */
export const boardOf = (boardId: BoardId): number => Number.parseInt(String(boardId), 10);

export const isWeightBoard = (boardId: BoardId): boolean => WEIGHTS.includes(boardOf(boardId));
export const isTeamBoard = (boardId: BoardId): boolean => TEAMS.includes(boardOf(boardId));

/**
 * The page of a board that begins with a row, with all that is known of who stands there. `among` ranks the friends of a
 * player. A page that cannot be had is told to `fail`.
 */
export function getLeaders(
  boardId: BoardId,
  { offset = 0, among }: { offset?: number; among?: GamesId },
  success: (leaders: Leader[]) => void,
  fail: () => void,
): void {
  theLeaderboard.get(
    boardId,
    Math.trunc(offset / BUCKET),
    among,
    (rows) => {
      const leaders = rows.map(({ u, s, r }) => ({ gamesId: u, score: s, rank: r }));
      const ids = leaders.map(({ gamesId }) => gamesId);
      if (isTeamBoard(boardId)) {
        const named = (names: Record<string, string>): void =>
          success(leaders.map((leader) => ({ ...leader, team: names[leader.gamesId] ?? '' })));
        return theGuildNames.get(ids, named, fail);
      }
      getPeople(ids, (people) =>
        success(
          leaders.map((leader) => ({
            ...leader,
            player: people.find(({ userId }) => userId === leader.gamesId),
          })),
        ),
      );
    },
    fail,
  );
}
