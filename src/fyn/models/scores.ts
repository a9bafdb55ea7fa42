import { HOUR, MINUTE } from '../../core/dates.ts';
import { type BoardId, boards } from '../api/endpoints/boards.ts';
import type { GamesId } from '../api/records.ts';
import { Answers } from './answers.ts';

/** How many rows a page of a board has. */
export const BUCKET = 10;

/** A board by pages, from 0: that of all players, or as seen from one of them. */
export const theLeaderboard = new Answers(
  'leaderboard',
  MINUTE,
  (boardId: BoardId, page: number, from?: GamesId) =>
    boards.getLeaders2(boardId, { from, offset: page * BUCKET, size: BUCKET }),
);

/** Where players, or teams, stand among all. */
export const theScores = new Answers('scores', MINUTE, boards.getScores);
/** Where a player stands among friends. */
export const theFriendScore = new Answers('friendScore', MINUTE, boards.getMyScore);
/** Who holds the titles of the contests. They change once a week, and wait on the device for the next visit. */
export const theChampions = new Answers('Champions', HOUR, boards.getHOF, 'device').init();
