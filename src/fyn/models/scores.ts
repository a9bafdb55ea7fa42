import { HOUR, MINUTE } from '../../core/dates.ts';
import { type BoardId, boards } from '../api/endpoints/boards.ts';
import type { GamesId } from '../api/records.ts';
import { ResponseCache } from './responseCache.ts';

/** Number of rows on a page of a leaderboard. */
export const BUCKET = 10;

/** Pages of a leaderboard, counted from 0: of all players, or of the friends of one player. */
export const theLeaderboard = new ResponseCache(
  'leaderboard',
  MINUTE,
  (boardId: BoardId, page: number, from?: GamesId) =>
    boards.getLeaders2(boardId, { from, offset: page * BUCKET, size: BUCKET }),
);

/** Ranks of players or teams among all. */
export const theScores = new ResponseCache('scores', MINUTE, boards.getScores);
/** Rank of a player among friends. */
export const theFriendScore = new ResponseCache('friendScore', MINUTE, boards.getMyScore);
/** The current champions of the contests. They change once a week, and are stored on the device for the next visit. */
export const theChampions = new ResponseCache('Champions', HOUR, boards.getHOF, 'device').init();
