/*
 * Keeps the player's friend list in step with the server and finds new friends through hashed
 * contacts. Reads go through the people and buddy caches, while changes go to the server first and
 * reach `theFriends` only in the success callback, so a failed request leaves that cache as it
 * was. The address book and Facebook searches both end in `upload`, which posts a list of entries
 * to the same path that `addFriend` uses. Contacts must be normalized before they are hashed,
 * since otherwise one address would yield several hashes.
 */
import { sha1 } from '../../core/digest.ts';
import { GC } from '../../core/gc.ts';
import type { ApiError, ChangeFail, ChangeOk, Fail, Ok } from '../../core/http.ts';
import { below, type Path } from '../../core/path.ts';
import { callExternal, PLAYER_TIMEOUT } from '../../platform/outside/callExternal.ts';
import { facebookSdk } from '../../platform/outside/facebook.ts';
import type { Buddy } from '../buds.ts';
import { theBuds } from '../buds.ts';
import { theFriends, theRecents, theZelv, type ZelvFriend } from '../caches/people.ts';
import { Facebook } from '../facebook.ts';
import { api } from '../http.ts';
import type { Partner } from '../records.ts';
import { theUser } from '../users.ts';
import { type Credential, credential, framed, leaveForFacebook, setFacebook } from './signIn.ts';
import type { User } from './user.ts';

/** Friends, and the search for friends among the player's other contacts. */

/** Contacts are sent as hashes, so that the server cannot read the addresses of people who do not play. */
type Entry = { hash: string } | Credential;

/**
 * Both the page size and the step of the offset in `uploadPage`, where a page with fewer entries
 * counts as the last one.
 */
const FRIENDS_PER_REQUEST = 25;
const url = (me: User): Path => api`/contacts/${me.userId}/friends`;

export const friends = (me: User, success: Ok<string[]>, fail: Fail): void =>
  theFriends.get(me.userId, success, fail);

export const buds = (me: User, success: Ok<Buddy[]>, fail: Fail): void =>
  theBuds.get(me.userId, success, fail);

export function addBuds(me: User, partners: Partner[], success: Ok<Buddy[]>, fail: Fail): void {
  theRecents.addBuds(me.userId, partners);
  buds(me, success, fail);
}

/** Fetches the friend list again. */
export function syncFriend(me: User, success: Ok<Buddy[]>, fail: Fail): void {
  theFriends.del(me.userId);
  buds(me, success, fail);
}

export const zelv = (me: User, success: Ok<ZelvFriend[]>, fail: Fail): void =>
  theZelv.get(me.userId, success, fail);

/** Sends a friend request to a player, given by email address, phone number, id or name. */
export function addFriend(me: User, id: string, success: ChangeOk<unknown>, fail: ChangeFail): void {
  // Text that `credential` cannot interpret fails with 400 here, without a request.
  const named = credential(id);
  // A single player is sent as a list of one entry, the same format as in `upload`.
  if (named) me.post(url(me), [entry(named)], success, fail);
  else fail(400, {});
}

export function delFriend(me: User, userId: string, success: ChangeOk<void>, fail: ChangeFail): void {
  // Read before the request, so that the answer changes the list of the player who asked, even if
  // `me` has changed by then.
  const own = me.userId;
  const removed = (): void => {
    theFriends.delFriend(own, userId).save();
    success();
  };
  me.del(below(url(me))`/${userId}`, removed, fail);
}

export function accept(me: User, requestId: string, success: ChangeOk<string>, fail: ChangeFail): void {
  const { userId } = me;
  const accepted = (friendId: string): void => {
    theFriends.addFriend(userId, friendId);
    success(friendId);
  };
  // Same path as a friend request, but the body is an object with `rid` instead of a list. The
  // answer is the new friend's id, which goes to both the cache and the caller.
  me.post<string>(url(me), { rid: requestId }, accepted, fail);
}

export function getAddressbook(success: (contacts: unknown) => void, fail: Fail): void {
  const refused = (): void => fail(500, {});
  const { contacts } = GC.native;
  if (!contacts) return refused();
  callExternal((answered) => contacts(answered(success), answered(fail)), refused, PLAYER_TIMEOUT);
}

/** Finds friends by the email addresses in the player's phone. */
export function syncAddressbook(me: User, success: () => void, fail: Fail): void {
  if (!GC.native.emails) return fail(500, {});
  const { userId } = me;
  GC.native.emails((contacts) => {
    // The set is built after normalizing, so spellings that differ only in case or spaces are
    // uploaded once.
    const addresses = new Set(contacts.flatMap(({ vals }) => vals.map(normalized)));
    // With nothing to upload, no request is sent and the cached friend list stays.
    if (!addresses.size) return success();
    const uploaded = (): void => {
      theFriends.del(userId);
      success();
    };
    upload(me, [...addresses].map(hashed), uploaded, fail);
  }, fail);
}

/** Finds friends among the player's Facebook friends. */
export function syncFacebook(
  me: User,
  success: () => void,
  fail: (status?: unknown, error?: ApiError) => void,
): void {
  // Inside a frame, control passes to `leaveForFacebook`, and neither callback is called from
  // here.
  const begin = (): void => {
    if (framed()) return leaveForFacebook('friend');
    Facebook.initialize(() => Facebook.me(() => uploadPage(me, 0, success, fail), fail), fail);
  };
  // Without a linked Facebook account, linking comes first and `begin` runs only once that
  // succeeds.
  if (theUser.get().facebookId) begin();
  else setFacebook(me, begin, fail);
}

export const syncZelv = (me: User, success: Ok<unknown>, fail: Fail): void =>
  void me.post(api`/contacts/${me.userId}/Zelv`, {}, success, fail);

interface FriendsPage {
  data?: { id: string }[];
  paging?: { next?: string };
}

/**
 * Uploads one page and requests the next only after the server has taken it. With 60 friends the
 * offsets are 0, 25 and 50, and the last page of 10 ends the run. A failure stops the run, but
 * pages already uploaded stay with the server.
 */
function uploadPage(me: User, offset: number, success: () => void, fail: Fail): void {
  const take = ({ data, paging }: FriendsPage): void => {
    if (!Array.isArray(data) || !data.length) return success();
    const uploaded = (): void => {
      if (paging?.next && data.length === FRIENDS_PER_REQUEST)
        uploadPage(me, offset + FRIENDS_PER_REQUEST, success, fail);
      else success();
    };
    // The prefix keeps a Facebook id apart from a phone number with the same digits: id 123 is
    // hashed as "fb_123".
    upload(
      me,
      data.map(({ id }) => hashed(`fb_${id}`)),
      uploaded,
      fail,
    );
  };
  callExternal(
    (answered) =>
      facebookSdk()?.api('/me/friends', { fields: 'id', offset, limit: FRIENDS_PER_REQUEST }, answered(take)),
    () => fail(503, {}),
  );
}

/** For a long list, the server may answer 202 and process it later. That is a success, too. */
function upload(me: User, entries: Entry[], success: () => void, fail: Fail): void {
  // A 202 arrives through the failure callback, so it is turned into a success here for all
  // callers.
  const failed: Fail = (status, error) => (status === 202 ? success() : fail(status, error));
  me.post(url(me), entries, success, failed);
}

/**
 * Emails are normalized and hashed, phone numbers are hashed as they are, and any other credential
 * is sent in clear.
 */
function entry(named: Credential): Entry {
  if ('email' in named) return hashed(normalized(named.email));
  return 'phonenumber' in named ? hashed(named.phonenumber) : named;
}

const hashed = (contact: string): Entry => ({ hash: sha1(contact) });
const normalized = (address: string): string => address.replace(/\s/g, '').toLowerCase();
