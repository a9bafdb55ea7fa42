import { path } from '../../../core/path.ts';
import type { ActionReply, GamesId, ItemId, PayType, QuestsRecord, ZelvId } from '../records.ts';
import { bought, get, list, withDefaults } from '../request.ts';

/** A player's progress in one quest. */
export interface TrophyQuest {
  prog: number;
  desc: string;
}

/** A player's progress towards a trophy. A hidden trophy does not reveal what its quests are. */
export interface TrophyRecord {
  catId?: ItemId;
  quests?: Record<string, TrophyQuest>;
  completedQuests?: ItemId[];
  isHiddenTrophy?: 1;
  questsProg?: (TrophyQuest & { req: number })[];
  numQuests?: number;
  numCompletedQuests?: number;
}

/** Rewards for reaching a level. */
export interface LevelReward {
  level: number;
  type?: PayType;
  count?: number;
  rewards?: { type?: PayType; count?: number }[];
}

/** Trophies, which the game calls blings, and daily quests. */
export const goals = {
  /** Categories, each with the trophy whose picture represents it. */
  getTrophyCategories: () => get<Record<string, ItemId>>(path`/fynapi/1/bling/categories`),
  /** The trophies of a category, each with its completed quests. */
  getTrophyCategory: (userId: GamesId, category: number) =>
    get<Record<string, ItemId[]>>(path`/fynapi/1/user/${userId}/bling/cat/${category}`),
  getTrophy: (userId: GamesId, trophyId: ItemId) =>
    get<TrophyRecord>(path`/fynapi/1/user/${userId}/bling/trophy/${trophyId}`),
  /** Number of completed quests for each trophy that the player has started. */
  getTrophyProgress: (userId: GamesId) =>
    get<Record<string, number>>(path`/fynapi/1/user/${userId}/bling/tInProgress`),
  getCompletedTrophies: (userId: GamesId | ZelvId) =>
    list<ItemId>(path`/fynapi/1/user/${userId}/bling/completedTrophies`),
  getHiddenTrophyQuests: (userId: GamesId, trophyIds: readonly ItemId[]) =>
    get<Record<string, { numQuests: number; numCompletedQuests: number }>>(
      path`/fynapi/1/user/${userId}/bling/hidden/${trophyIds}`,
    ),
  getNextLevelRewards: (userId: GamesId) =>
    list<LevelReward>(path`/fynapi/1/user/${userId}/getNextLevelRewards`),

  getUserQuests: (userId: GamesId) =>
    withDefaults(get<QuestsRecord>(path`/fynapi/1/user/${userId}/quests`), { userQuests: {} }),
  doSkipQuest: (questId: string, payType?: PayType) =>
    bought.del<ActionReply>(path`/fynapi/1/quests/${questId}`, { payType }),
};
