import { path } from '../../../core/path.ts';
import type { Post } from '../../../vod/records.ts';
import { number, or, record, tableOf, text } from '../../../vod/shapes.ts';
import type { ActionReply, GamesId, ItemId, PayType, Seconds } from '../records.ts';
import { bought, free, get, mapResponse, repeatable, withDefaults } from '../request.ts';

/** The player's settings, by key. Keys that begin with "PushNotify" control push notifications. */
export type UserSettings = Record<string, 0 | 1 | boolean | string>;

export interface ForumPoll {
  endDate: Seconds;
  poll: Record<string, PollOption>;
}

/** An option of a poll with its number of votes, and the ids of the players who have chosen it. */
interface PollOption {
  item: string;
  count: number;
  [userId: GamesId]: unknown;
}
const pollOptions = tableOf(record<PollOption>({ item: text, count: or(number, 0) }, {}));

/** The player's own account, its settings and memberships, and polls in the forums. */
export const account = {
  /** The service expects JSON, also for a single string. */
  setEmail: (email: string) =>
    repeatable(free.put<ActionReply>(path`/fynapi/1/profile/email`, JSON.stringify(email))),
  getPending: () => get<{ email?: string }>(path`/1/userupdates/me`),
  setPassword: (userId: GamesId, password: string) =>
    free.put(path`/1/users/${userId}/password`, JSON.stringify(password)),
  getUserSettings: () => get<UserSettings>(path`/fynapi/1/configs`),
  putUserSetting: (key: string, value: UserSettings[string]) =>
    free.put(path`/fynapi/1/configs`, { key, value }),
  /** An empty name restores the default theme. */
  setVipTheme: (theme: string) => free.post(path`/fynapi/1/account`, { field: 'vipTheme', value: theme }),
  getSession: () =>
    withDefaults(get<{ client: Record<string, unknown> }>(path`/fynapi/1/session/client`), { client: {} }),
  trackSwitchableAccounts: (others: Record<GamesId, 1>) => free.put(path`/fynapi/1/aliases`, others),
  setAmazonPushRegId: (regId: string) => free.post(path`/fynapi/1/amazon/push/regId`, { regId }),
  useItem: (
    userId: GamesId,
    itemId: ItemId | string,
    options: { source: 'store'; payType: PayType } | { source: 'inventory' },
  ) => bought.post<ActionReply>(path`/fynapi/1/user/${userId}/use/${itemId}`, options),

  getForumPoll: (userId: GamesId, subjectId: string) =>
    mapResponse(
      get<ForumPoll>(path`/fynapi/1/user/${userId}/forum/subject/${subjectId}`),
      ({ endDate, poll }): ForumPoll => ({ endDate: number(endDate) ?? 0, poll: pollOptions(poll) ?? {} }),
    ),
  postForumVote: (userId: GamesId, subjectId: string, vote: { topicId: string; voteId: string }) =>
    free.post(path`/fynapi/1/user/${userId}/forum/subject/${subjectId}/vote`, vote),
  createForumPoll: (
    subjectId: string,
    poll: { categoryId: string; topicId: string; options: string[]; days: number },
  ) => free.put(path`/fynapi/1/forum/subject/${subjectId}`, poll),
  forumCreatePost: (threadId: string, text: string) =>
    free.post<ActionReply & Post>(path`/fynapi/1/forums/posts/${threadId}`, { text: String(text) }),
};
