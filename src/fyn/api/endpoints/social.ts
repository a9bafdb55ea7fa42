import { sha1 } from '../../../core/digest.ts';
import { path } from '../../../core/path.ts';
import type { TubeMessage } from '../../../vod/records.ts';
import { id, listOf, number, record, text } from '../../../vod/shapes.ts';
import { storeSentMessage, typed } from '../../../vod/user/messages.ts';
import type {
  ActionReply,
  EmoteRecord,
  FarmerProfile,
  FarmStatus,
  Feed,
  Flag,
  GamesId,
  ItemRecord,
  Milliseconds,
} from '../records.ts';
import { free, get, invalidRequest, list, mapResponse, rising, withDefaults } from '../request.ts';

/** Accepts only news entries with a type. */
export const feedsShape = listOf(
  record<Feed>(
    { created: number, msg: record<Feed['msg']>({ feedType: text }, {}) },
    { userId: id, targetId: id },
  ),
);

/** Prefixes for the ids of invited people, by network. */
const INVITED = { facebook: 'fb_', twitter: 'tw_', email: '', phonenumber: '' } as const;

/** An announcement to all players. */
export interface BroadcastRecord {
  id: string;
  /** Players who do not see it: those on certain platforms, and those with a confirmed email address. */
  exclude?: Partial<Record<'ios' | 'android' | 'web' | 'verified', Flag>>;
  /** Texts by language. */
  string?: Record<string, string>;
  url?: string;
  urlParams?: Flag;
  item?: ItemRecord;
  loot?: string;
  callback?: { ACTION: string; CGI?: { target?: GamesId; sbjctd?: string; itemId?: number } };
}

/** Other players: friends, names and messages. */
export const social = {
  requestContact: (friendId: GamesId, type = 'friends') =>
    free.post(path`/fynapi/1/contact/${friendId}/${type}`),
  deleteContact: (friendId: GamesId, type = 'friends') =>
    free.del(path`/fynapi/1/contact/${friendId}/${type}`),
  getFavoriteFarmers: () => list<GamesId>(path`/fynapi/1/friends/fav`),
  addFavoriteFarmer: (friendId: GamesId) => free.post<GamesId[]>(path`/fynapi/1/friends/fav/${friendId}`),
  removeFavoriteFarmer: (friendId: GamesId) => free.del<GamesId[]>(path`/fynapi/1/friends/fav/${friendId}`),
  getFarmerProfiles: (userIds: readonly GamesId[]) =>
    withDefaults(get<{ users: Record<GamesId, FarmerProfile> }>(path`/fynapi/1/profiles/${userIds}`), {
      users: {},
    }),
  getFarmStatuses: (userIds: readonly GamesId[]) =>
    withDefaults(
      get<{ users: Record<GamesId, FarmStatus> }>(path`/fynapi/1/profiles/${userIds}`, {
        flags: 'farmStatus',
      }),
      { users: {} },
    ),
  getDisplayNameHistory: (userId: GamesId) =>
    withDefaults(get<{ history: string[]; item: ItemRecord }>(path`/fynapi/1/user/${userId}/display`), {
      history: [],
    }),
  setDisplayName: (userId: GamesId, display: string) =>
    rising.put<ActionReply>(path`/fynapi/1/user/${userId}/display`, { display }),
  /** Returns the game ids of portal accounts, although the name says the opposite. */
  lookupZelvIdsFromUserIds: (ids: readonly string[]) => get<Record<string, string>>(path`/1/zelvIds/${ids}`),
  /** Sends only hashes of addresses and ids, not the personal data of invited people. */
  invite: (userId: GamesId, type: keyof typeof INVITED, list: readonly string[]) =>
    list.length
      ? free.post(
          path`/1/invites/${userId}?size=${list.length}`,
          list.map((one) => sha1(INVITED[type] + one)),
        )
      : invalidRequest('Missing list of inivitees'),

  postChatMsg: (receiverId: GamesId, text: string) =>
    mapResponse(
      free.post<TubeMessage>(path`/fynapi/1/imsgs/${receiverId}`, typed(text)),
      storeSentMessage(receiverId),
    ),
  /** Returns entries newer than `since`, oldest first. The service sends a list, or an object that contains it. */
  getFeeds: (userId: GamesId, since: Milliseconds) =>
    mapResponse(
      get<unknown[] | { feeds?: unknown }>(path`/gc/kp/1/feeds/${userId}/cloddale,mail`, {
        la: since,
        ass: 1,
      }),
      (reply) => feedsShape(Array.isArray(reply) ? reply : reply.feeds) ?? [],
    ),
  broadcast: (message: string) => free.post<ActionReply>(path`/fynapi/user/broadcast`, { message }),
  getBroadcast: () => list<BroadcastRecord>(path`/fynapi/broadcast`),
  share: (type: 'farmer' | 'auction' | 'forum', options: object, message: string) =>
    free.post<ActionReply>(path`/fynapi/1/share/${type}`, { ...options, message }),
  getOnlineNow: () => list<GamesId>(path`/fynapi/1/onlinenow`),
  likeFriend: (userId: GamesId) => free.post<ActionReply>(path`/fynapi/1/user/${userId}/farmerRating/1`),
  dislikeFriend: (userId: GamesId) => free.post<ActionReply>(path`/fynapi/1/user/${userId}/farmerRating/0`),

  getEmoteData: () =>
    withDefaults(get<{ default: EmoteRecord[]; premium: EmoteRecord[] }>(path`/fynapi/2/emotes`), {
      default: [],
      premium: [],
    }),
};
