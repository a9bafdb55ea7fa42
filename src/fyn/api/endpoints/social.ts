import { sha1 } from '../../../core/digest.ts';
import type { ActionReply, EmoteRecord, FarmerProfile, GamesId, ItemRecord } from '../records.ts';
import { del, get, path, post, put } from '../request.ts';

/** How people are known who do not play yet. */
const INVITED = { facebook: 'fb_', twitter: 'tw_', email: '', phonenumber: '' } as const;

/** Other players: friends, names, messages, and what one tells them. */
export const social = {
  requestContact: (friendId: GamesId, type = 'friends') => post(path`/fynapi/1/contact/${friendId}/${type}`),
  deleteContact: (friendId: GamesId, type = 'friends') => del(path`/fynapi/1/contact/${friendId}/${type}`),
  getFavoriteFarmers: () => get<GamesId[]>('/fynapi/1/friends/fav'),
  addFavoriteFarmer: (friendId: GamesId) => post<GamesId[]>(path`/fynapi/1/friends/fav/${friendId}`),
  removeFavoriteFarmer: (friendId: GamesId) => del<GamesId[]>(path`/fynapi/1/friends/fav/${friendId}`),
  getFarmerProfiles: (userIds: readonly GamesId[], flags?: string) =>
    get<{ users: Record<GamesId, FarmerProfile> }>(path`/fynapi/1/profiles/${userIds}`, { flags }),
  getDisplayNameHistory: (userId: GamesId) =>
    get<{ history: string[]; item: ItemRecord }>(path`/fynapi/1/user/${userId}/display`),
  setDisplayName: (userId: GamesId, display: string) =>
    put(path`/fynapi/1/user/${userId}/display`, { display }),
  lookupZelvIdsFromUserIds: (ids: readonly string[]) => get<Record<string, string>>(path`/1/zelvIds/${ids}`),
  /** Invites people by hashes of what they are known by: the service never learns it. */
  invite: (userId: GamesId, type: keyof typeof INVITED, list: readonly string[]) =>
    post(
      path`/1/invites/${userId}?size=${list.length}`,
      list.map((one) => sha1(INVITED[type] + one)),
    ),

  broadcast: (message: string) => post('/fynapi/user/broadcast', { message }),
  getBroadcast: () => get<unknown[]>('/fynapi/broadcast'),
  share: (type: 'farmer' | 'auction' | 'forum', options: object, message: string) =>
    post<ActionReply>(path`/fynapi/1/share/${type}`, { ...options, message }),
  getOnlineNow: () => get<GamesId[]>('/fynapi/1/onlinenow'),
  likeFriend: (userId: GamesId) => post(path`/fynapi/1/user/${userId}/farmerRating/1`),
  dislikeFriend: (userId: GamesId) => post(path`/fynapi/1/user/${userId}/farmerRating/0`),

  getEmoteData: () => get<{ default: EmoteRecord[]; premium: EmoteRecord[] }>('/fynapi/2/emotes'),
};
