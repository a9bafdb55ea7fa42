import { beforeEach, expect, test, vi } from 'vitest';
import { theFRequests } from '../../vod/caches/messages.ts';
import { theFriends } from '../../vod/caches/people.ts';
import { theDisplays } from '../../vod/caches/profiles.ts';
import type { TubeMessage, UserRecord } from '../../vod/records.ts';
import { ask, newWorld } from '../../vod/testing.ts';
import { User } from '../../vod/user/user.ts';
import { theUser } from '../../vod/users.ts';
import { press } from '../../widgets/pressable.ts';
import { pause, stage } from '../../widgets/testing.ts';
import { createApi } from '../api/fynAPI.ts';
import { fyn } from '../fyn.ts';
import { theAccount } from '../models/account.ts';
import { type FriendlyDisplay, getFriendlyDisplay, getFriendlyDisplays } from '../models/blocks.ts';
import { deliver } from '../models/gameEvents.ts';
import {
  acceptFriendRequest,
  addFriend,
  block,
  showAddFriend,
  showBlock,
  showRemoveFriend,
  unblock,
} from './friends.ts';
import '../texts.ts';
import { renderFriendRequests } from './requests.ts';

let fern: UserRecord;
let moss = '';

const answer = <T>(question: (found: (value: T) => void) => void): Promise<T> => new Promise(question);
const toastSays = (text: string): Promise<void> =>
  vi.waitFor(() => expect(document.getElementById('smokey')?.textContent).toContain(text));
const seen = (userId: string): Promise<FriendlyDisplay> =>
  answer((found) => getFriendlyDisplay(userId, found));
const friends = (): Promise<string[]> => ask('GET', `/1/contacts/${fern.userId}/friends`);

async function agree(question: string): Promise<void> {
  await vi.waitFor(() =>
    expect(document.querySelector('#confirmModal .title')?.textContent).toContain(question),
  );
  const yes = document.getElementById('yesConfirm');
  if (yes) press(yes);
}

beforeEach(async () => {
  vi.restoreAllMocks();
  await newWorld('friends');
  stage();
  fyn.api = createApi();
  const me = new User();
  fern = await new Promise((done, fail) => theUser.me('fern', done, fail));
  me.initUser(fern);
  moss = await ask('GET', '/1/names/Moss');
});

test('a removed friend can be asked again, and is added immediately if they have asked first', async () => {
  const relationship = (): Promise<string | undefined> =>
    new Promise((found, fail) => theAccount.get(moss, (farm) => found(farm.relationship), fail));
  expect(await relationship()).toBe('friend');
  showRemoveFriend(moss);
  await agree('Moss');
  await toastSays('no longer friends');
  expect(await relationship()).not.toBe('friend');
  expect(await friends()).not.toContain(moss);
  expect(await answer((found) => theFriends.isFriend(theUser.userId, moss, found))).toBe(false);

  showAddFriend(moss);
  await agree('Moss');
  await toastSays('on its way');
  await ask('POST', `/1/contacts/${moss}/friends`, [{ userId: fern.userId }], 'moss');
  const letters = await ask<TubeMessage[]>('GET', `/1/tubes/${fern.tubeId}`, undefined, 'fern');
  const request = letters.find(({ system }) => system?.frequest);
  if (!request) return expect.fail('The request did not arrive.');
  theFRequests.add(theUser.userId, { ...request, created: new Date() });
  addFriend(moss);
  await toastSays('You and Moss are friends now!');
  expect(await friends()).toContain(moss);
  expect(await relationship()).toBe('friend');
  theFRequests.get(theUser.userId, (left) => expect(left).toEqual([]));
});

test('after lost responses, a removed friend stays removed and a blocked player stays blocked', async () => {
  await answer((found) => theFriends.get(theUser.userId, found, found));
  // The server has processed the request, but the response is lost.
  const lose = (path: string): Promise<unknown> =>
    ask('POST', '/local/fail', { path, status: 502, body: 'Nobody is there.' });
  await ask('DELETE', `/1/contacts/${fern.userId}/friends/${moss}`, undefined, 'fern');
  await lose('/fynapi/1/contact');
  showRemoveFriend(moss);
  await agree('Moss');
  await toastSays('may have worked');
  expect(await answer((found) => theFriends.isFriend(theUser.userId, moss, found))).toBe(false);
  await ask('POST', `/1/contacts/${fern.userId}/ignores`, { userId: moss }, 'fern');
  await lose('/ignores');
  block(moss);
  await vi.waitFor(async () => expect((await seen(moss)).display).toBe('Blocked farmer'));
});

test('if a received friend request has expired, a new one is sent', async () => {
  await ask('DELETE', `/1/contacts/${fern.userId}/friends/${moss}`, undefined, 'fern');
  const stale = {
    msgId: '1',
    userId: moss,
    created: new Date(),
    system: { frequest: 1, rid: 'old' },
  } as const;
  theFRequests.add(theUser.userId, stale);
  addFriend(moss);
  await toastSays('on its way');
  theFRequests.get(theUser.userId, (left) => expect(left).toEqual([]));
});

test('no request is sent to a player who may already be a friend', async () => {
  const asked = vi.spyOn(fyn.api, 'requestContact');
  const system = { frequest: 1, rid: 'lost' } as const;
  theFRequests.add(theUser.userId, { msgId: '3', userId: moss, created: new Date(), system });
  await ask('POST', '/local/fail', { path: '/friends', status: 502, body: 'Nobody is there.' });
  addFriend(moss);
  await toastSays('may have worked');
  expect(asked).not.toHaveBeenCalled();
});

test('the list of requests adds new ones, and drops players who have become friends elsewhere', async () => {
  const [reed, stranger] = [await ask<string>('GET', '/1/names/Reed'), 'stranger'];
  for (const friend of [moss, reed])
    await ask('DELETE', `/1/contacts/${fern.userId}/friends/${friend}`, undefined, 'fern');
  const rows = (count: number): Promise<void> =>
    vi.waitFor(() => expect(document.querySelectorAll('#friendRequests .playerRow')).toHaveLength(count));
  const receive = (userId: string): void => {
    const message = {
      msgId: userId,
      userId,
      created: new Date(),
      system: { frequest: 1, rid: userId },
    } as const;
    theFRequests.add(theUser.userId, message);
    deliver('friend', message);
  };
  receive(moss);
  renderFriendRequests(() => {});
  await rows(1);
  // The response with one name arrives after the response with both.
  await ask('POST', '/local/fail', { path: `/profiles/${reed},/`, status: 200, late: 300 });
  receive(reed);
  receive(stranger);
  await rows(3);
  await pause(500);
  await rows(3);
  theFriends.addFriend(theUser.userId, moss);
  await rows(2);
});

test('requests can be accepted in quick succession, and no row moves under the finger', async () => {
  const both = [moss, await ask<string>('GET', '/1/names/Reed')];
  for (const friend of both) {
    await ask('DELETE', `/1/contacts/${fern.userId}/friends/${friend}`, undefined, 'fern');
    const key = friend === moss ? 'moss' : 'reed';
    await ask('POST', `/1/contacts/${friend}/friends`, [{ userId: fern.userId }], key);
  }
  for (const letter of await ask<TubeMessage[]>('GET', `/1/tubes/${fern.tubeId}`, undefined, 'fern'))
    if (letter.system?.frequest) theFRequests.add(theUser.userId, { ...letter, created: new Date() });
  for (const rid of ['open', 'withdrawn']) {
    const system = { frequest: 1, rid } as const;
    theFRequests.add(theUser.userId, { msgId: rid, userId: rid, created: new Date(0), system });
  }
  renderFriendRequests(() => {});
  const buttons = (): HTMLElement[] => [...document.querySelectorAll<HTMLElement>('#friendRequests .accept')];
  await vi.waitFor(() => expect(buttons()).toHaveLength(4));
  const places = (): number[] => buttons().map((button) => button.getBoundingClientRect().top);
  const before = places();
  const [withdrawn, open, ...others] = buttons();
  for (const button of others) press(button);
  await vi.waitFor(async () => expect(await friends()).toEqual(expect.arrayContaining(both)));
  await vi.waitFor(() => theFRequests.get(theUser.userId, (left) => expect(left).toHaveLength(2)));
  expect(places()).toEqual(before);
  // A request that the server refuses must not look as if it had been accepted.
  if (withdrawn) press(withdrawn);
  await vi.waitFor(() => expect(buttons()).toEqual([open, ...others]));
});

test('two players who accept each other at the same moment both see that they are friends', async () => {
  const system = { frequest: 1, rid: 'crossed' } as const;
  theFRequests.add(theUser.userId, { msgId: '4', userId: moss, created: new Date(), system });
  acceptFriendRequest('crossed', () => {});
  theFRequests.pull(theUser.userId, () => true);
  await toastSays('You and Moss are friends now!');
});

test.each([
  ['the response to accepting it is lost', 502, 'Nobody is there.'],
  ['the server reports an error', 500, {}],
])('a friend request stays in the list if %s', async (_, status, body) => {
  const request = {
    msgId: '2',
    userId: moss,
    created: new Date(),
    system: { frequest: 1, rid: 'mine' },
  } as const;
  theFRequests.add(theUser.userId, request);
  await ask('POST', '/local/fail', { path: '/friends', status, body });
  await answer<void>((ended) => acceptFriendRequest('mine', ended));
  theFRequests.get(theUser.userId, (left) => expect(left).toHaveLength(1));
  await answer<void>((ended) => acceptFriendRequest('mine', ended));
  // Moss is already a friend: the browser may have sent the request twice.
  await toastSays('You and Moss are friends now!');
  theFRequests.get(theUser.userId, (left) => expect(left).toEqual([]));
});

test.each([
  [{ name: 'AccessDenied', stringKey: 'labelTimeM', msg: '5' }, '5m'],
  [{ msg: 'Please ask again.' }, 'may have worked'],
  [{ name: 'Outstanding' }, ''],
])('the refusal %o shows "%s"', async (body, text) => {
  const answered = vi.spyOn(fyn.api, 'requestContact');
  await ask('POST', '/local/fail', { path: '/fynapi/1/contact', status: 409, body, times: 9 });
  addFriend(moss);
  await vi.waitFor(() => expect(answered).toHaveBeenCalled());
  if (text) return toastSays(text);
  await new Promise((done) => setTimeout(done, 300));
  expect(document.getElementById('smokey')).toBeNull();
});

test('a blocked player has no name and is no friend, until the block ends', async () => {
  const isFriend = (): Promise<boolean> =>
    answer((found) => theFriends.isFriend(theUser.userId, moss, found));
  expect([(await seen(moss)).display, await isFriend()]).toEqual(['Moss', true]);
  theFriends.save();
  showBlock(moss);
  await agree('Moss');
  await toastSays('not hear');
  const all = await answer<Record<string, FriendlyDisplay>>((found) =>
    getFriendlyDisplays([moss, theUser.userId], found),
  );
  expect(all[moss]).toMatchObject({ display: 'Blocked farmer', blocked: 1 });
  expect(all[theUser.userId]?.display).toBe('Fern');
  theDisplays.get(moss, (kept) => expect(kept.display).toBe('Moss'));
  await vi.waitFor(async () => expect(await friends()).not.toContain(moss));
  await vi.waitFor(async () => expect(await isFriend()).toBe(false));
  // A reload reads the saved list.
  theFriends.init();
  expect(await isFriend()).toBe(false);
  // The block was made on another device.
  theFriends.addFriend(theUser.userId, moss);
  block(moss);
  await toastSays('already');
  expect(await isFriend()).toBe(false);
  unblock(moss);
  await toastSays('again');
  expect((await seen(moss)).display).toBe('Moss');
});
