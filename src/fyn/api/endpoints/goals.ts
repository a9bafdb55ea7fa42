import type { ActionReply, GamesId, ItemId, PayType, QuestsRecord, ZelvId } from '../records.ts';
import { del, get, path } from '../request.ts';

export interface TrophyRecord {
  quests: Record<string, number>;
  completedQuests: ItemId[];
  isHiddenTrophy?: 0 | 1;
  numQuests?: number;
  numCompletedQuests?: number;
}

export interface TrophyCategory {
  id: number;
  name: string;
  icon?: string;
}

/** Trophies, which the game calls blings, and daily quests. */
export const goals = {
  getTrophyCategories: () => get<TrophyCategory[]>('/fynapi/1/bling/categories'),
  getTrophyCategory: (userId: GamesId, category: number) =>
    get<Record<string, TrophyRecord>>(path`/fynapi/1/user/${userId}/bling/cat/${category}`),
  getTrophy: (userId: GamesId, trophyId: ItemId) =>
    get<TrophyRecord>(path`/fynapi/1/user/${userId}/bling/trophy/${trophyId}`),
  /** How many quests are done of each trophy under way. */
  getTrophyProgress: (userId: GamesId) =>
    get<Record<string, number>>(path`/fynapi/1/user/${userId}/bling/tInProgress`),
  getCompletedTrophies: (userId: GamesId | ZelvId) =>
    get<ItemId[]>(path`/fynapi/1/user/${userId}/bling/completedTrophies`),
  getHiddenTrophyQuests: (userId: GamesId, trophyIds: readonly ItemId[]) =>
    get<Record<string, ItemId[]>>(path`/fynapi/1/user/${userId}/bling/hidden/${trophyIds}`),

  getUserQuests: (userId: GamesId) => get<QuestsRecord>(path`/fynapi/1/user/${userId}/quests`),
  doSkipQuest: (questId: string, payType?: PayType) =>
    del<ActionReply>(path`/fynapi/1/quests/${questId}`, { payType }),
};
