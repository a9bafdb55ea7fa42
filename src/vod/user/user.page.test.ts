/*
 * Tests the player's operations in a real browser page, from requests to caches and session state.
 * Before each test, a new world is set up and `me` becomes the player fern, while `moss` holds the
 * record of a second player. Many tests wait for the local services through `answer`, and use
 * `/local/fail` to arrange a particular response for a path. Others collect the requests with
 * `requests` and answer them by hand, which lets them choose what happens before a response
 * arrives.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { sha1 } from '../../core/digest.ts';
import { GC } from '../../core/gc.ts';
import type { Fail, Ok } from '../../core/http.ts';
import { page } from '../../platform/address.ts';
import { theIMsgs } from '../caches/messages.ts';
import { theAlbums, theFriends } from '../caches/people.ts';
import { theLA } from '../caches/playerData.ts';
import { theDisplays, theProfiles } from '../caches/profiles.ts';
import { Facebook } from '../facebook.ts';
import { http } from '../http.ts';
import type { GameRecord, Photo, Profile, Topic, TubeMessage, UserRecord } from '../records.ts';
import { theStaticVars } from '../staticVars.ts';
import { ask, newWorld, requests } from '../testing.ts';
import { Tuber } from '../tuber.ts';
import { theUser } from '../users.ts';
import * as contacts from './contacts.ts';
import * as forums from './forums.ts';
import * as messages from './messages.ts';
import { getWall } from './offerWall.ts';
import * as payments from './payments.ts';
import { getPhotoData } from './photoData.ts';
import { gotoZelv } from './portal.ts';
import * as profiles from './profile.ts';
import * as signIn from './signIn.ts';
import { User } from './user.ts';

/**
 * Fills a callback whose call the test does not look at. A failure that ends here goes unnoticed,
 * so a test that waits for the success would run into its time limit.
 */
const nothing = (): void => {};
/**
 * The same object serves whichever player is signed in. Read `me.userId` into a constant before
 * calling `comeAs` if the earlier player's id is still needed.
 */
let me: User;
/**
 * Only the record of the other player. Loading it does not keep that player signed in, because
 * `beforeEach` goes on to sign in fern.
 */
let moss: UserRecord;

/** Returns what an operation passes to its callback; a failure throws its status. */
const answer = <T>(operation: (success: Ok<T>, fail: Fail) => void): Promise<T> =>
  new Promise((done, refuse) => operation(done, (status) => refuse(new Error(String(status)))));

/**
 * Switches `me` to the player with this API key. The record goes to `initUser`, not to `signedIn`,
 * so tests that depend on what a full sign-in sets off must call `signedIn` themselves.
 */
async function comeAs(key: string): Promise<UserRecord> {
  const user = await new Promise<UserRecord>((done, refuse) => theUser.me(key, done, refuse));
  me.initUser(user);
  return user;
}

// The order matters: the world must exist before players are loaded from it, and fern comes last
// because the last one loaded stays signed in.
beforeEach(async () => {
  await newWorld('operations');
  me = new User();
  moss = await comeAs('moss');
  await comeAs('fern');
});
// These fields are assigned directly, so `restoreAllMocks` would not reset them. If `ready` stayed
// 1, for instance, `twitter` would take the phone app's path in the next test.
afterEach(() => {
  GC.native.ready = 0;
  GC.native.emails = undefined;
  GC.native.host = undefined;
  window.FB = undefined;
  Facebook._initialized = false;
  vi.restoreAllMocks();
});

// The patterns are tried in order, from 32 hex digits to an email address. Ten digits get a
// leading 1, nine stay as they are, and five are too few for a phone number and so count as a user
// name. Blanks are removed only for the email check, which `two words` still fails for lack of an
// @.
test.each([
  ['5551234567', { phonenumber: '15551234567' }],
  ['555123456', { phonenumber: '555123456' }],
  ['55512', { userName: '55512' }],
  ['0123456789ABCDEF0123456789abcdef', { userId: '0123456789ABCDEF0123456789abcdef' }],
  [' ann @farm.example ', { email: 'ann@farm.example' }],
  ['two words', undefined],
  [7, undefined],
])('the account id "%s" is recognised by its format', (typed, named) =>
  expect(signIn.credential(typed)).toEqual(named),
);

// The requested 60 x 120 becomes 100 x 120, as each side is raised to at least 100. The avatar
// case also has a `photoId`, which must be ignored because `pic` is not 1.
test.each<[string, Profile, string]>([
  ['a photo', { pic: 1, photoId: 'p' }, '/im/im/profile/p/100/120/1/1/p.png'],
  ['a cropped photo', { pic: 1, photoId: 'x/{crop}' }, '/im/gtf/x/jpg/100/120/256/1/90/1.jpg'],
  ['an avatar', { pic: 0, photoId: 'p', avatarId: 'a' }, '/ZelvPlay/avatars/a_2.png'],
  ['no picture', {}, '/gc/kp/static/images/profile.png'],
])('the address of %s', (_, profile, address) => {
  expect(profiles.photo(me, profile, 60, 120)).toBe(address);
});

/** Every request must reach an endpoint that understands it. */
test('the local services understand all requests', async () => {
  // The game is created first because the invitation code, the queue and the configuration below
  // need its id.
  const game = await answer<GameRecord>((...back) =>
    messages.createGame(me, 'fyn', [moss.userId ?? ''], ...back),
  );
  const { gameId } = game;
  const code = await answer<string>((...back) => messages.createIcode(me, 'fyn', gameId, ...back));
  expect(await answer((...back) => messages.queryIcode(me, code, ...back))).toMatchObject({
    data: { gameId },
  });
  expect(await answer((...back) => messages.enqueue(me, gameId, ...back))).toMatchObject({ queue: 1 });
  expect(await answer((...back) => messages.dequeue(me, gameId, ...back))).toMatchObject({ queue: 0 });
  expect(await answer((...back) => messages.getGameConfig(gameId, ...back))).toMatchObject({ url: '/fyn5/' });
  // Counts one game of `fyn`, which the list read next must show as played once.
  await answer((...back) => messages.addGamesPlayed(me, 'fyn', ...back));
  expect(await answer((...back) => messages.getGamesPlayed(me, me.userId, ...back))).toEqual([
    { game: 'fyn', played: 1 },
  ]);
  await answer((...back) => messages.scores(me, 'fyn', ...back));
  await answer((...back) => messages.inviteUser(me, 'fyn', gameId, { userId: moss.userId }, ...back));

  await answer((...back) => profiles.avatars(me, ...back));
  expect(await answer((success) => profiles.displays(me, success))).toContain('Fern');
  expect(await answer((...back) => profiles.names(me, 'Moss', ...back))).toBe(moss.userId);
  await answer((...back) => profiles.email(me, 'moss@farm.example', ...back));
  await answer((...back) => profiles.setEmail(me, 'other@farm.example', ...back));
  await answer((...back) => profiles.setPhone(me, '15550100', ...back));
  // The quotation marks show that the value survives its encoding on the way to the server: the
  // sign-in below succeeds only if exactly this password was stored.
  await answer((...back) => profiles.setPassword(me, 'other "word"', ...back));
  await answer((...back) => signIn.login(me, 'fern@farm.example', 'other "word"', ...back));
  await answer((...back) => profiles.countries(me, ...back));
  await answer((...back) => profiles.reportUser(me, moss.userId ?? '', 'Rude', ...back));
  // The quotes belong to the stored message. `reportUser` encodes the text once and the request
  // encodes it again, but the service has undone only one of the two.
  expect(await ask('GET', '/local/reports')).toMatchObject([{ userId: moss.userId, message: '"Rude"' }]);

  await answer((...back) => payments.transactions(me, {}, ...back));
  await answer((...back) => payments.paypalPrices(me, ...back));
  await answer((...back) => payments.paypalPurchase(me, 'PP_4_99_USD', ...back));
  await answer((...back) => payments.carrierList(me, { countryId: 'GB' }, ...back));
  expect(await answer(payments.carrierConfigs.bind(null, me))).toEqual({});
  await answer((...back) => signIn.password(me, 'fern@farm.example', ...back));
  await answer((...back) => signIn.offline(me, ...back));
  // Both calls are expected to fail, so `allSettled` is needed: `Promise.all` would reject at the
  // first failure and hide the second result.
  const outside = await Promise.allSettled([
    answer((...back) => payments.createIab(me, '1', ...back)),
    answer((...back) => messages.postFB(me, 'fyn', 'token', 'Hi', ...back)),
  ]);
  // `answer` turns the status into the message of an error, hence the text 503 instead of a
  // number.
  const unreachable = { status: 'rejected', reason: new Error('503') };
  expect(outside).toEqual([unreachable, unreachable]);
});

test('null from the server counts as an empty list or record', () => {
  const asked = requests();
  const found = vi.fn();
  theAlbums.get('nobody', found, nothing);
  theFriends.get('nobody', found, nothing);
  payments.carrierConfigs(me, found);
  // The answers arrive in the order of the three lookups, so the results below can be compared by
  // position: two lists, then one record.
  for (const { answer } of asked) answer(null);
  expect(found.mock.calls).toEqual([[[]], [[]], [{}]]);
});

// Both sides of a friendship are played in turn. Fern starts out with moss as a friend, removes
// and invites them again, and moss then accepts.
test('a friend can be invited by an address in any spelling, accepted, and removed', async () => {
  const friends = (): Promise<string[]> => answer((...back) => contacts.friends(me, ...back));
  // Kept now, because `me` stands for moss in the second half.
  const fern = me.userId;
  const friend = moss.userId ?? '';
  expect(await friends()).toContain(friend);
  await answer<void>((success, fail) => contacts.delFriend(me, friend, () => success(), fail));
  expect(await friends()).not.toContain(friend);
  await answer((...back) => contacts.addFriend(me, ' MOSS@Farm. example', ...back));

  await comeAs('moss');
  // Reads the messages waiting for moss with moss's own key. The friend request among them carries
  // the `rid` that `accept` needs.
  const waiting = await ask<TubeMessage[]>('GET', `/1/tubes/${moss.tubeId}`, undefined, 'moss');
  const rid = waiting.find(({ system }) => system?.frequest)?.system?.rid ?? '';
  // An invitation alone does not make a friend: fern must be missing here and present only after
  // `accept`, which returns the id of the inviting player.
  expect(await friends()).not.toContain(fern);
  expect(await answer((...back) => contacts.accept(me, rid, ...back))).toBe(fern);
  expect(await friends()).toContain(fern);
});

test('the phone’s addresses are uploaded as hashes, without duplicates', async () => {
  const upload = vi.spyOn(me, 'post');
  const sync = (): Promise<void> =>
    answer((success, fail) => contacts.syncAddressbook(me, () => success(), fail));
  // While the phone offers no `emails` function, the upload fails with 500. An empty address book,
  // in contrast, is a success for which no request is sent.
  await expect(sync()).rejects.toThrow('500');
  GC.native.emails = (found) => found([]);
  await sync();
  expect(upload).not.toHaveBeenCalled();
  // Three addresses of which two differ only in a capital letter, so two hashes are expected. They
  // are made from the lower-case spelling.
  GC.native.emails = (found) =>
    found([
      { name: 'Moss', vals: ['moss@farm.example', 'm@x.example'] },
      { name: 'M', vals: ['Moss@farm.example'] },
    ]);
  // A 202 must count as success here, although `setPhoto` receives that status through its failure
  // callback.
  await ask('POST', '/local/fail', { path: '/friends', status: 202 });
  await sync();
  expect(upload.mock.lastCall?.[1]).toEqual(
    ['moss@farm.example', 'm@x.example'].map((one) => ({ hash: sha1(one) })),
  );
  // The friends list must have left the cache, so that the next lookup fetches the list with any
  // friends found by the upload.
  expect(theFriends.getFromCache(me.userId)).toBeNull();
});

test('sixty Facebook friends are looked up in three steps', async () => {
  theUser.get().facebookId = '1';
  const upload = vi.spyOn(me, 'post');
  // Serves the sixty friends in pages as requested, but claims that more follow even after the
  // last one. The sync therefore cannot depend on `next` alone to know when to stop.
  const api = (
    _: string,
    { offset, limit }: { offset: number; limit: number },
    found: (answer: object) => void,
  ) => {
    const data = Array.from({ length: 60 }, (_, id) => ({ id: String(id) })).slice(offset, offset + limit);
    found({ data, paging: { next: 'more' } });
  };
  window.FB = {
    api,
    getLoginStatus: (found: (answer: object) => void) =>
      found({ status: 'connected', authResponse: { accessToken: 'token', userID: '1' } }),
  } as unknown as NonNullable<typeof window.FB>;
  Facebook._initialized = true;
  // Makes `framed` return false even if the test runner shows this page inside a frame.
  vi.spyOn(window, 'parent', 'get').mockReturnValue(window);
  await answer<void>((success) => contacts.syncFacebook(me, () => success(), nothing));
  // 60 friends in pages of 25 make uploads of 25, 25 and 10 entries.
  expect(upload.mock.calls.map(([, entries]) => (entries as []).length)).toEqual([25, 25, 10]);
  // Ids run from 0 to 59, so this is the last friend. The id is hashed with the prefix `fb_`, not
  // alone.
  expect(upload.mock.lastCall?.[1]).toContainEqual({ hash: sha1('fb_59') });
});

/** Creates a picture whose middle square is green. */
async function picture(width: number, height: number): Promise<Blob> {
  const canvas = Object.assign(document.createElement('canvas'), { width, height });
  const pen = canvas.getContext('2d');
  if (pen) {
    pen.fillStyle = 'red';
    pen.fillRect(0, 0, width, height);
    pen.fillStyle = 'lime';
    const side = Math.min(width, height);
    // For 1200 x 800 this is an 800 x 800 square starting at x = 200. The red strips beside it
    // would show up in a crop that is off centre.
    pen.fillRect((width - side) / 2, (height - side) / 2, side, side);
  }
  return new Promise((done) => canvas.toBlob((blob) => done(blob ?? new Blob())));
}

// The first picture is cropped to 800 x 800 and scaled down to 300. The second is cropped to 120 x
// 120 and stays that size, as small pictures are not enlarged.
test.each([
  [1200, 800, 300],
  [200, 120, 120],
])('a photo of %i x %i becomes a square', async (width, height, side) => {
  // Only the success callback is handed on. A picture that cannot be read would leave this promise
  // waiting until the test times out.
  const data = await answer<string>(async (...back) =>
    getPhotoData(await picture(width, height), back[0], nothing),
  );
  expect(data).toMatch(/^data:image\/jpeg/);
  const square = await createImageBitmap(await (await fetch(data)).blob());
  expect([square.width, square.height]).toEqual([side, side]);
  const pen = new OffscreenCanvas(side, side).getContext('2d');
  pen?.drawImage(square, 0, 0);
  // Looks just inside the left and right edges, at x = 2 and 297 for a side of 300, where red
  // would appear first if the crop were shifted.
  for (const x of [2, side - 3]) {
    // JPEG changes colours slightly, so the limits are loose. The defaults are red, which makes
    // the test fail if no pixel could be read.
    const [red = 255, green = 0] = pen?.getImageData(x, side / 2, 1, 1).data ?? [];
    expect([red < 60, green > 200]).toEqual([true, true]);
  }
});

// Follows one photo through upload, use, approval and deletion. The steps build on each other,
// since they share the same photo id and the same caches.
test('a new photo is in use at once, and gone after it was deleted', async () => {
  const refused = vi.fn();
  // Bytes that are no image make `createImageBitmap` reject, which must end in the failure
  // callback.
  getPhotoData(new Blob(['no picture']), nothing, refused);
  await vi.waitFor(() => expect(refused).toHaveBeenCalled());
  const data = await answer<string>(async (success) => getPhotoData(await picture(50, 50), success, nothing));
  const mine = await answer<Profile>((...back) => profiles.addPhoto(me, data, ...back));
  const { photoId = '' } = mine;
  const album = (): Promise<Photo[]> => answer((...back) => theAlbums.get(me.userId, ...back));
  // The returned profile, the cached display and the album must agree. `addPhoto` appends to the
  // album, so the new photo is its last entry.
  expect([mine.pic, theDisplays.getFromCache(me.userId)?.photoId, (await album()).at(-1)?.pid]).toEqual([
    1,
    photoId,
    photoId,
  ]);
  const image = await fetch(profiles.photo(me, mine));
  expect(image.headers.get('content-type')).toBe('image/jpeg');

  // The next player on this device sees the photo only after it was approved.
  const fern = me.userId;
  await comeAs('moss');
  expect(await answer<Profile>((found) => theDisplays.get(fern, found))).toMatchObject({ display: 'Fern' });
  expect(theDisplays.getFromCache(fern)?.photoId).not.toBe(photoId);
  await comeAs('fern');

  // With a 202, `setPhoto` gets no profile from the server and has to merge the photo into the
  // stored one itself.
  await ask('POST', '/local/fail', { path: '/default/photoId', status: 202 });
  expect(await answer((...back) => profiles.setPhoto(me, photoId, ...back))).toMatchObject({
    pic: 1,
    photoId,
  });
  await answer((...back) => profiles.delPhoto(me, photoId, ...back));
  // `delPhoto` drops the cached display but replaces the album with the one from the response,
  // hence null beside an empty list.
  expect([theDisplays.getFromCache(me.userId), await album()]).toEqual([null, []]);
  // The origin differs from that of the picture host, so `usePhotoUrl` fails with 400 before
  // sending a request.
  const elsewhere = answer((...back) => profiles.usePhotoUrl(me, 'https://evil.example/a.png', ...back));
  await expect(elsewhere).rejects.toThrow('400');
});

test('a profile is fetched again if the server confirms a change with an empty response', async () => {
  await ask('POST', '/local/fail', { path: '/default', status: 200, body: '' });
  const changed = await answer<Profile>((...back) => profiles.setProfile(me, { countryId: 'US' }, ...back));
  // The change itself contains only `countryId`. An `_id` proves that the result is the fetched
  // profile and not an echo of the change.
  expect(changed._id).toBe(me.userId);
});

test('a player without a name can also use a photo that awaits approval', async () => {
  // Replaces fern with a guest, whose profile must not be mistaken for a failed request, which
  // `_untold` would mark.
  me.initUser(await new Promise<UserRecord>((done, refuse) => theUser.guest(done, refuse)));
  await ask('POST', '/local/fail', { path: '/default/photoId', status: 202 });
  expect(await answer((...back) => profiles.setPhoto(me, 'new', ...back))).toMatchObject({ photoId: 'new' });
});

// The player's own letter opens a conversation with its recipient but does not count as new.
test('a sent letter appears at once, and earlier letters from others are still delivered', async () => {
  await answer<TubeMessage>((...back) => messages.postMsg(me, moss.userId ?? '', 'Hi', ...back));
  expect(theIMsgs.actives()).toMatchObject([
    { new: 0, targetId: moss.userId, last: { msg: { text: 'Hi' } } },
  ]);
  expect(theLA.la()).toBe(0);
});

// Six requests are sent for fern, then moss signs in, and only then do the responses arrive. What
// belongs to fern must be stored for fern or dropped, and the state of moss must stay as it was.
test('late responses do not affect the next player', () => {
  const fern = theUser.get();
  const [own = '', next = ''] = [fern.userId, moss.userId];
  // The countries differ so that the checks below can tell whose profile was used or changed.
  theProfiles.set(own, { countryId: 'GB' }).set(next, { countryId: 'US' });
  // Refuses at once, so that the request of the offer wall is sent before the other five. The
  // answers are matched by position.
  vi.spyOn(navigator.geolocation, 'getCurrentPosition').mockImplementation((_, refused) =>
    refused?.({} as GeolocationPositionError),
  );
  const asked = requests();
  const [wall, linked] = [vi.fn(), vi.fn()];
  getWall(me, wall, nothing);
  messages.postMsg(me, next, 'Hi', nothing, nothing);
  signIn.setZelvId(me, '', '', 1, linked, nothing);
  signIn.tango(me, 'id', 'token', 'Fern', nothing, nothing);
  signIn.delFacebookId(me, nothing, nothing);
  profiles.setProfile(me, { avatarId: 'late' }, nothing, nothing);
  // Both the shared record and `me` have to change, as the operations consult one or the other.
  theUser.set(moss);
  me.initUser(moss);
  const linkedAccount = { userId: own, zelvId: '1' };
  const replies = [
    '/wall?uid=1',
    { msgId: '1', created: 0, msg: { text: 'Hi' } },
    linkedAccount,
    linkedAccount,
  ];
  // The two added replies belong to `delFacebookId` and `setProfile`. The first drops fern's
  // cached profile and the second stores a new one, so this order lets `late` survive.
  for (const [i, reply] of [...replies, {}, { avatarId: 'late' }].entries()) asked[i]?.answer(reply);

  // The address is completed only after the switch, yet it must carry fern's GB and not the US of
  // moss.
  expect(wall).toHaveBeenCalledWith(expect.stringContaining('country=GB'));
  // The first player's account must never be combined with the next one's API key.
  expect(linked).toHaveBeenCalledWith(linkedAccount);
  // No conversation of fern's shows up for moss, and neither linked account has replaced the
  // signed-in player.
  expect([theIMsgs.actives(), theUser.get(), me.userId]).toEqual([[], moss, next]);
  const avatars = [own, next].map((userId) => theProfiles.getFromCache(userId)?.avatarId);
  expect(avatars).toEqual(['late', undefined]);
  expect(theProfiles.getFromCache(next)).toMatchObject({ countryId: 'US' });
});

test('a player can be poked once a minute at most', async () => {
  const { gameId } = await answer<GameRecord>((...back) =>
    messages.createGame(me, 'fyn', [moss.userId ?? ''], ...back),
  );
  // Passes the same callback for success and failure, so that the promise settles either way and
  // the second, suppressed poke can be awaited.
  const poke = (): Promise<unknown> =>
    new Promise((done) => messages.poke(me, gameId, moss.userId ?? '', done, done));
  expect(await poke()).toMatchObject({ gameId, msg: { ping: 1, query: 'afk' } });
  expect(await poke()).toBeNull();
});

test('a thread whose first post fails is not lost', async () => {
  const [category] = await ask<{ _id: string }[]>('GET', '/1/forums/categories');
  const [topic] = await answer<Topic[]>((...back) => forums.forumTopics(me, category?._id ?? '', ...back));
  // Only the path for posts fails, so the thread already exists when its first post is refused.
  // The error must hand over that thread, or the caller could not continue with it.
  await ask('POST', '/local/fail', { path: '/1/forums/posts', status: 503 });
  const error = await new Promise<object>((done) =>
    forums.forumCreateThread(me, topic?._id ?? '', 'Rain', 'When?', nothing, (_, reason) => done(reason)),
  );
  expect(error).toMatchObject({ subject: { subject: 'Rain', tId: topic?._id } });
});

test('the offer wall gets the player’s details that it asks for', async () => {
  const place = { coords: { latitude: 1.5, longitude: -2 } } as GeolocationPosition;
  // The position is delivered immediately. It appears in the address as latitude and longitude,
  // joined by an unescaped comma.
  vi.spyOn(navigator.geolocation, 'getCurrentPosition').mockImplementation((found) => found(place));
  GC.android = 1;
  const address = await answer<string>((...back) => getWall(me, ...back));
  // Reset before the check, because a failed expectation would skip it and `afterEach` does not
  // cover this field.
  GC.android = 0;
  expect(address).toBe(
    `/portal/wall/mobilePanel.php?uid=${me.userId}&deviceOs=android&applicationUserGender=female` +
      '&applicationUserBirthday=1990-04-12&country=GB&location=1.5,-2',
  );
});

test('signing out ends the session before the server has responded', () => {
  const done = vi.fn();
  signIn.logout(me, done);
  expect([me.loggedIn(), me.userId, http.apiKey]).toEqual([false, '', null]);
  // Watched only from here on, so the request of the first sign-out is not counted. The second
  // call finds nobody signed in: it runs `done` again but sends nothing.
  const request = vi.spyOn(http, 'request');
  signIn.logout(me, done);
  expect([done.mock.calls.length, request.mock.calls.length]).toEqual([2, 0]);
});

test('a sign-out is complete once Facebook has signed the player out, whatever the game’s server does', () => {
  // Changes the shared record in place. `logout` reads it before clearing the player, and without
  // a Facebook id it would not wait for Facebook at all.
  theUser.get().facebookId = '1';
  const letGo = vi.fn();
  Object.assign(window, { FB: { logout: letGo } });
  // Nothing is sent and so nothing is ever answered, which shows that `done` does not depend on
  // the game's server.
  vi.spyOn(http, 'request').mockReturnValue(Tuber.Xhr());
  const done = vi.fn();
  signIn.logout(me, done);
  expect(done).not.toHaveBeenCalled();
  // Plays Facebook's part by running the callback that `logout` was given.
  letGo.mock.lastCall?.[0]();
  expect(done).toHaveBeenCalledOnce();
  delete window.FB;
});

test('the device is registered for push notifications once, and not after a sign-out', async () => {
  const fern = await comeAs('fern');
  const asked = requests();
  // Empties the list of collected requests and returns the tube ids addressed in them. Each check
  // thus sees only what was sent since the previous one. The request that `logout` sends goes to
  // `/devices/`, which the pattern does not match.
  const channels = (): string[] =>
    asked.splice(0).flatMap(({ url }) => /\/tubes\/(.+)/.exec(url)?.slice(1) ?? []);
  me.signedIn(fern);
  GC.registerDevice('phone', 'app');
  // A failure makes `setToken` forget the registration, so the same token may be sent again.
  asked[0]?.refuse(500, {});
  // Of these three calls only the first sends a request, the others find the registration
  // unchanged. With the refused one, that makes two.
  for (let i = 0; i < 3; i++) GC.registerDevice('phone', 'app');
  expect(channels()).toEqual([fern.tubeId, fern.tubeId]);
  // The tube id is part of what `setToken` compares, so a new one leads to a new registration
  // although the token is the same.
  me.renew({ tubeId: 'newer' });
  expect(channels()).toEqual(['newer']);
  signIn.logout(me);
  GC.registerDevice('phone', 'app');
  GC.registerDevice('other phone', 'app');
  expect(channels()).toEqual([]);
  // Signing in registers the device by itself, without another call of `registerDevice`. The
  // sign-out in between must not leave the second sign-in thinking that this was already done.
  me.signedIn(fern);
  signIn.logout(me);
  me.signedIn(fern);
  expect(channels()).toEqual([fern.tubeId, fern.tubeId]);
  GC.registerDevice(() => {});
  // `afterEach` does not clear the token, so this test has to.
  GC.native.token = undefined;
});

test('the phone app accepts a sign-in only from its own server', async () => {
  Object.assign(GC.native, { ready: 1, host: 'ours.example' });
  // One target serves all three attempts. Listeners of an earlier attempt stay attached and also
  // receive the later events.
  const opened = Object.assign(new EventTarget(), { close: vi.fn() });
  vi.spyOn(window, 'open').mockReturnValue(opened as unknown as Window);
  const [signedIn, refused] = [vi.fn(), vi.fn()];
  const load = (url: string): void =>
    void opened.dispatchEvent(Object.assign(new Event('loadstop'), { url }));
  signIn.twitter(me, signedIn, refused);
  opened.dispatchEvent(new Event('exit'));
  // Closing the window counts as cancelling, which is reported by a failure without any arguments.
  expect(refused.mock.calls).toEqual([[]]);
  signIn.twitter(me, signedIn, refused);
  // Neither the right path on a foreign host nor another path on the own host may be taken as the
  // end of the sign-in, even with a valid key in the query.
  load('https://evil.example/ejs/twitcb?a=moss');
  load('https://ours.example/ejs/other?a=moss');
  expect(opened.close).not.toHaveBeenCalled();
  load('https://ours.example/ejs/twitcb?error=403&msg=No');
  // The status is a string because it was read from the address.
  expect(refused).toHaveBeenCalledWith('403', { status: '403', msg: 'No' });
  signIn.twitter(me, signedIn, refused);
  // `a` is the API key with which the player's record is fetched, hence the wait below. `me` was
  // fern until now and must be moss afterwards.
  load('https://ours.example/ejs/twitcb?a=moss&new=1');
  await vi.waitFor(() => expect(signedIn).toHaveBeenCalledWith(expect.objectContaining({ isNew: 1 })));
  expect(me.userId).toBe(moss.userId);
});

test('returning to the portal signs the player in there', async () => {
  // Keeps the test page from navigating away and records the address instead.
  const go = vi.spyOn(page, 'go').mockReturnValue();
  // Links a portal account first, so that there is a `zelvId` to compare with the session's.
  await answer((...back) => signIn.setZelvId(me, '', '', 1, ...back));
  // The port must be kept, while the deeper folders and the query give way to the app's name.
  theStaticVars.set('zelv', 'https://portal.example:8443/games/deep/page?x=1');
  gotoZelv(me, 'chess');
  await vi.waitFor(() => expect(go).toHaveBeenCalled());
  const address = new URL(go.mock.lastCall?.[0] ?? '');
  expect([address.origin, address.pathname]).toEqual(['https://portal.example:8443', '/games/chess']);
  const { from, zelv, uid } = Object.fromEntries(address.searchParams);
  expect([from, Boolean(zelv), uid]).toEqual([location.href, true, theUser.get().zelvId]);
});
