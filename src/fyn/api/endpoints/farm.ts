import { path } from '../../../core/path.ts';
import type { QueryValues } from '../../../core/url.ts';
import { id, listOf, number, record, text } from '../../../vod/shapes.ts';
import type {
  ActionReply,
  FarmComment,
  GamesId,
  ItemId,
  ItemRecord,
  PlotCrd,
  PlotType,
  StoreOffer,
} from '../records.ts';
import { bought, free, get, list, mapResponse, withDefaults } from '../request.ts';

const written = listOf(record<FarmComment>({ _id: id, userId: id, msg: text, timestamp: number }, {}));

/** A page of a list. */
export interface PageOptions extends QueryValues {
  offset?: number;
  size?: number;
}

export interface PetStats {
  healthtest: number;
  positive: number;
  total: { recovered: number; mutated: number };
}

/** Farms as a whole: their accounts, helpers, notes and comments, the farm hand and the pet. */
export const farm = {
  getSelfFarm: () => get<ActionReply>(path`/fynapi/user`),
  getFarm: (userId: GamesId, options?: QueryValues) =>
    get<ActionReply>(path`/fynapi/user/${userId}`, options),
  getPlot: (userId: GamesId, crd: PlotCrd, plotType: PlotType) =>
    get<ActionReply>(path`/fynapi/1/user/${userId}/plot/${crd}`, { plotType }),

  getFarmHelpers: (userId: GamesId) =>
    list<{ sourceGamesId: GamesId; count: number }>(path`/fynapi/user/${userId}/recentHelpers`),
  postFarmNote: (userId: GamesId, content: string) =>
    withDefaults(free.post<{ content: string }>(path`/fynapi/user/${userId}/farmNote`, { content }), {
      content,
    }),
  /** Sorts the comments of a page, latest first, because the order of the service varies. */
  getComments: (userId: GamesId, options: PageOptions) =>
    mapResponse(
      get<{ comments?: unknown; count?: unknown }>(path`/fynapi/1/user/${userId}/comments`, options),
      ({ comments, count }) => ({
        comments: (written(comments) ?? []).sort((a, b) => b.timestamp - a.timestamp),
        count: number(count) ?? 0,
      }),
    ),
  postComment: (userId: GamesId, msg: string) =>
    free.post<ActionReply & { msg?: { comment: FarmComment } }>(path`/fynapi/1/user/${userId}/comments`, {
      msg,
    }),
  deleteComment: (userId: GamesId, commentId: string) =>
    free.del(path`/fynapi/1/user/${userId}/comments/${commentId}`, { type: 'message' }),
  deleteAllComments: (userId: GamesId) => free.del(path`/fynapi/1/user/${userId}/comments`),

  /** Each pair moves a plot from the first place to the second. */
  doSwapFarm: (swaps: [from: PlotCrd, to: PlotCrd][]) =>
    bought.post<ActionReply>(path`/fynapi/swapPlots`, swaps),

  activateFarmHand: () => free.get<ActionReply>(path`/fynapi/farmHand/activate`),
  getFarmHandStyles: () => get<Record<string, StoreOffer[]>>(path`/fynapi/1/farmhand/styles`),
  doFarmHandStyleChange: (itemId: ItemId | string, options: QueryValues) =>
    bought.get<ActionReply>(path`/fynapi/farmHand/changeStyle/${itemId}`, options),

  contestPrizeList: () =>
    withDefaults(
      get<ActionReply & { winner: { itemId: ItemId }[]; runnerups: { itemId: ItemId }[] }>(
        path`/fynapi/contest/prizeList`,
      ),
      { winner: [], runnerups: [] },
    ),
  /** Statistics of a day (yyyy-MM-dd), by default today. */
  getPetStats: (date?: string) =>
    withDefaults(get<PetStats>(path`/fynapi/2/disease/stats`, { date }), {
      healthtest: 0,
      positive: 0,
      total: { recovered: 0, mutated: 0 },
    }),
  getPetFeed: (dId: number, page: PageOptions) =>
    list<{ dId: number; feed: Record<string, string> }>(path`/fynapi/2/disease/${dId}/feed`, {
      dId,
      ...page,
    }),

  /** The items that can be used for each action. The keys are the action's name and "_personal" or "_friend". */
  getConsumables: () => get<Record<string, (ItemId | 'all')[]>>(path`/fynapi/2/item/useables`),
  getLootTable: (name: string) => list<ItemRecord & { percentage: number }>(path`/fynapi/lootTable/${name}`),
};
