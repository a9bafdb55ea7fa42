import { type Path, path } from '../../../core/path.ts';
import type { QueryValues } from '../../../core/url.ts';
import { entryOf } from '../../../vod/merge.ts';
import { id, listOf, number, or, record, type Shape, tableOf } from '../../../vod/shapes.ts';
import type { GamesId, ItemId } from '../records.ts';
import { get, type Request, shaped } from '../request.ts';
import type { PageOptions } from './farm.ts';

/** The number of a board. A contest that is over has its date behind it. */
export type BoardId = number | string;

export interface ScoreRow {
  /** A player; on the boards of teams, a team. */
  u: GamesId;
  s: number;
  /** From 1; 0 without a rank. */
  r: number;
}

interface Catch {
  itemId: ItemId;
  weight?: number;
}

export interface Champion {
  /** A player or a team. */
  id: GamesId;
  score: number;
  numWeeks: number;
  display?: Catch | Catch[];
  popupDetails?: Share[];
}

/** What a member of the team has added, and the best that they have caught for it. */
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
/** The service may have an empty record in place of a list without champions. */
const champions = or(listOf(champion), []);
const titles = tableOf(record<Title>({ cur: champions, prev: champions }, {}));

const noScore = (u: GamesId): ScoreRow => ({ u, s: 0, r: 0 });
const scores = listOf(record<ScoreRow>({ u: id, s: points, r: points }, {}));
const getRows = (url: Path, query: QueryValues): Request<ScoreRow[]> =>
  shaped(get<unknown>(url, query), (answer) => scores(answer) ?? []);

/** Who has done best. */
export const boards = {
  /** Of all players, or as seen from one of them. */
  getLeaders2: (boardId: BoardId, { from, offset = 0, size = 10 }: PageOptions & { from?: GamesId }) =>
    getRows(from ? path`/gc/kp/1/gleaders/${boardId}/${from}` : path`/gc/kp/1/gleaders/${boardId}`, {
      offset,
      size,
    }),
  /** Among friends. */
  getMyScore: (boardId: BoardId, userId: GamesId) =>
    shaped(
      getRows(path`/gc/kp/1/gleaders/${boardId}/${userId}`, { me: 1 }),
      ([row, ...others]): ScoreRow => (row && !others.length ? row : noScore(userId)),
    ),
  /** Among all players. The service knows by the last comma that a list is meant. */
  getScores: (boardId: BoardId, ids: readonly GamesId[]) =>
    shaped(
      get<Record<GamesId, ScoreRow>>(path`/gc/kp/1/gscores/${[...ids, '']}/${boardId}`),
      (rows): Record<GamesId, ScoreRow> =>
        Object.fromEntries(ids.map((id) => [id, entryOf(rows, id) ?? noScore(id)])),
    ),
  getHOF: () =>
    shaped(get<unknown>(path`/fynapi/1/hof`), (answer): Record<string, Title> => titles(answer) ?? {}),
};
