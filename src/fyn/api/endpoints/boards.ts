import { type Path, path } from '../../../core/path.ts';
import type { QueryValues } from '../../../core/url.ts';
import { entryOf } from '../../../vod/merge.ts';
import { id, listOf, number, or, record, type Shape, tableOf } from '../../../vod/shapes.ts';
import type { GamesId, ItemId } from '../records.ts';
import { get, mapResponse, type Request } from '../request.ts';
import type { PageOptions } from './farm.ts';

/** The number of a leaderboard. For a past contest, its date follows. */
export type BoardId = number | string;

export interface ScoreRow {
  /** Id of a player or, on a team board, of a team. */
  u: GamesId;
  s: number;
  /** Starts at 1; 0 means no rank. */
  r: number;
}

interface Catch {
  itemId: ItemId;
  weight?: number;
}

export interface Champion {
  /** Id of a player or a team. */
  id: GamesId;
  score: number;
  numWeeks: number;
  display?: Catch | Catch[];
  popupDetails?: Share[];
}

/** A team member's part of the score, with their best catches. */
interface Share {
  id: GamesId;
  score: number;
  catches?: Catch[];
}

interface Title {
  cur: Champion[];
  prev: Champion[];
}

const points = or(number, 0);
const caught = record<Catch>({ itemId: number }, { weight: number });
const catches = listOf(caught);
const shares = listOf(record<Share>({ id, score: points }, { catches }));
const display: Shape<Catch | Catch[]> = (value) => catches(value) ?? caught(value);
const champion = record<Champion>({ id, score: points, numWeeks: points }, { display, popupDetails: shares });
/** Without champions, the service may send an empty object instead of a list. */
const champions = or(listOf(champion), []);
const titles = tableOf(record<Title>({ cur: champions, prev: champions }, {}));

const noScore = (u: GamesId): ScoreRow => ({ u, s: 0, r: 0 });
const scores = listOf(record<ScoreRow>({ u: id, s: points, r: points }, {}));
const getRows = (url: Path, query: QueryValues): Request<ScoreRow[]> =>
  mapResponse(get<unknown>(url, query), (answer) => scores(answer) ?? []);

/** Leaderboards and champions. */
export const boards = {
  /** Ranks all players or, with `from`, the friends of that player. */
  getLeaders2: (boardId: BoardId, { from, offset = 0, size = 10 }: PageOptions & { from?: GamesId }) =>
    getRows(from ? path`/gc/kp/1/gleaders/${boardId}/${from}` : path`/gc/kp/1/gleaders/${boardId}`, {
      offset,
      size,
    }),
  /** Returns a player's rank among friends. */
  getMyScore: (boardId: BoardId, userId: GamesId) =>
    mapResponse(
      getRows(path`/gc/kp/1/gleaders/${boardId}/${userId}`, { me: 1 }),
      ([row, ...others]): ScoreRow => (row && !others.length ? row : noScore(userId)),
    ),
  /** Returns ranks among all players. The comma at the end tells the service that this is a list. */
  getScores: (boardId: BoardId, ids: readonly GamesId[]) =>
    mapResponse(
      get<Record<GamesId, ScoreRow>>(path`/gc/kp/1/gscores/${[...ids, '']}/${boardId}`),
      (rows): Record<GamesId, ScoreRow> =>
        Object.fromEntries(ids.map((id) => [id, entryOf(rows, id) ?? noScore(id)])),
    ),
  getHOF: () =>
    mapResponse(get<unknown>(path`/fynapi/1/hof`), (answer): Record<string, Title> => titles(answer) ?? {}),
};
