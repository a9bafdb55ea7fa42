import type { BoardId } from '../api/endpoints/boards.ts';
import type { GamesId } from '../api/records.ts';
import { theGuildNames } from './guilds.ts';
import { getPeople, type Person } from './people.ts';
import { BUCKET, theLeaderboard } from './scores.ts';

/** Leaderboards of the contests between teams. */
export const TEAM_FARMING = 22;
export const TEAM_FISHING = 24;

/** Leaderboards whose scores are weights. */
const WEIGHTS = [20, TEAM_FISHING, 25, 32];
/** Leaderboards whose rows are teams. */
const TEAMS = [TEAM_FARMING, TEAM_FISHING];

/** One row of a leaderboard, in the order of the service. */
export interface Leader {
  /** Id of a player or, on a team board, of a team. */
  gamesId: GamesId;
  score: number;
  rank: number;
  /** Name of a team; empty if it has none. */
  team?: string;
  player?: Person;
}

/** Returns the number of a board, without the date that marks a past contest. */
export const boardOf = (boardId: BoardId): number => Number.parseInt(String(boardId), 10);

export const isWeightBoard = (boardId: BoardId): boolean => WEIGHTS.includes(boardOf(boardId));
export const isTeamBoard = (boardId: BoardId): boolean => TEAMS.includes(boardOf(boardId));

/**
 * Reads the page of a leaderboard that starts at row `offset`, with the names of its players or teams. `among` ranks
 * only the friends of that player.
 */
export function getLeaders(
  boardId: BoardId,
  { offset = 0, among }: { offset?: number; among?: GamesId },
  success: (leaders: Leader[]) => void,
  fail: () => void,
): void {
  theLeaderboard.get(
    // The id is a number in a list of boards, and a text in a URL. Both must have the same cache key.
    String(boardId),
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
