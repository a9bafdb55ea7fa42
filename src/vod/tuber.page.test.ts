/*
 * Checks how `Tuber` polls the message channel and hands the messages to an `MsgHandler`, against
 * the local services or against mocked requests. Tests that use the services start with `newWorld`
 * and mostly sign in through `listenAs`; the others set the fields of a `User` directly and play
 * the server themselves. `Tuber`, the caches and the signed-in player are shared by the whole
 * page, so the tests depend on the cleanup after each one and must run one after another.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { saveNow } from './cache.ts';
import { theIMsgs } from './caches/messages.ts';
import { theFriends } from './caches/people.ts';
import { theLA } from './caches/playerData.ts';
import { theDisplays } from './caches/profiles.ts';
import { http } from './http.ts';
import { MsgHandler } from './msgHandler.ts';
import type { TubeMessage } from './records.ts';
import { ask, newWorld, requests } from './testing.ts';
import { Tuber } from './tuber.ts';
import { postMsg } from './user/messages.ts';
import { User } from './user/user.ts';
import { theUser } from './users.ts';

afterEach(() => {
  // Stopping comes first, while the test's spies are still in place to catch a request that the
  // stop may send.
  Tuber.stop();
  vi.useRealTimers();
  vi.restoreAllMocks();
});

/** Signs a player in and passes every message to a handler. */
async function listenAs(key: string, handler: MsgHandler): Promise<User> {
  const me = new User();
  // Both callbacks end the wait, so a refused sign-in shows up in the assertions instead of
  // hanging here.
  await new Promise<void>((done) =>
    theUser.me(
      key,
      (user) => done(me.initUser(user)),
      () => done(),
    ),
  );
  // The handler has to be registered before the first poll starts, or an early message could miss
  // it.
  Tuber.register(handler);
  Tuber.start();
  return me;
}

test('a thousand messages arrive exactly once, despite errors on the way', async () => {
  await newWorld('channel');
  const received: string[] = [];
  // One handler error is deliberate. `preventDefault` keeps the browser from reporting it as
  // uncaught, while the mock still counts it.
  const faults = vi.fn((event: ErrorEvent) => event.preventDefault());
  window.addEventListener('error', faults);
  class Counter extends MsgHandler {
    override onSystemMsg({ system }: TubeMessage): boolean {
      // Records the number before throwing, so message 500 counts as received and a second
      // delivery of it would show.
      received.push(String(system?.number));
      if (system?.number === 500) throw new Error('a handler at fault');
      return true;
    }
  }
  const me = await listenAs('moss', new Counter());
  let number = 0;
  const send = async (count: number): Promise<void> => {
    // `last` is fixed before the loop, while building a batch advances `number`. A count of 200
    // gives five batches of 40; a count that is no multiple of 40 would overshoot, and the total
    // of 1000 below would be wrong.
    for (const last = number + count; number < last; ) {
      const messages = Array.from({ length: 40 }, () => ({ system: { number: ++number } }));
      await ask('POST', '/local/message', { to: me.user?.apiKey, messages });
    }
  };
  const trouble = (failure: object): Promise<unknown> =>
    ask('POST', '/local/fail', { path: '/1/tubes/', ...failure });

  await send(200);
  await trouble({ status: 0 });
  await send(200);
  await trouble({ status: 503, times: 2 });
  await send(200);
  await trouble({ status: 502, body: '<html>', delay: 50 });
  await send(200);
  await ask('POST', '/local/rekey', { to: me.user?.apiKey });
  await vi.waitFor(() => expect(theUser.get().apiKey).not.toBe('moss'));
  await send(200);
  // The set reaches 1000 when no number is missing. The length check after it then rules out
  // duplicates, which the set would hide.
  await vi.waitFor(() => expect(new Set(received).size).toBe(1000));
  expect(received).toHaveLength(1000);
  expect(faults).toHaveBeenCalledTimes(1);
  window.removeEventListener('error', faults);
});

test('a batch passes through the handler in order, and unhandled messages are shown', () => {
  // `Tuber` is not given this user; it has to find the current player by itself.
  new User().userId = 'me';
  const steps: string[] = [];
  class Steps extends MsgHandler {
    override beginMsgs = () => void steps.push('begin');
    override endMsgs = () => void steps.push('end');
    override peek = ({ msgId, created }: TubeMessage) => {
      steps.push(`${msgId.length} ${created instanceof Date || typeof created}`);
      // The two refusals differ: `peek` turns down 'b', and `handle` turns down 'c'. Both must end
      // up in the toast.
      return msgId !== 'b';
    };
    override handle = ({ msgId }: TubeMessage) => msgId !== 'c';
  }
  const toast = vi.fn();
  Tuber.register(new Steps());
  Tuber.toast({ toast });
  theLA.reset();
  const created = '2026-01-02 03:04:05';
  const batch = (...messages: Partial<TubeMessage>[]): boolean => Tuber.onMessage(messages as TubeMessage[]);
  expect(batch({ created }, { msgId: 'b', created }, { msgId: 'c', created })).toBe(false);
  // The first message came without an id and gets one of 32 characters. The text in `created` has
  // become a `Date` before `peek` sees it.
  expect(steps).toEqual(['begin', '32 true', '1 true', '1 true', 'end']);
  expect(toast.mock.calls).toMatchObject([[[{ msgId: 'b' }, { msgId: 'c' }]]]);
  saveNow();
  // The time text names no zone and is read as UTC, whatever the zone of the device. The month 0
  // is January.
  expect(theLA.la()).toBe(Date.UTC(2026, 0, 2, 3, 4, 5));
  // The device's clock must not affect which messages the server sends.
  expect(batch({ msgId: 'd' })).toBe(true);
  expect(batch()).toBe(true);
  saveNow();
  expect(theLA.la()).toBe(Date.UTC(2026, 0, 2, 3, 4, 5));
});

test('a poll without a response is replaced after two minutes', async () => {
  await newWorld('stale');
  // `Date` is faked together with the timers, so that the age of the poll grows as they advance.
  vi.useFakeTimers({ toFake: ['setInterval', 'setTimeout', 'Date'] });
  const me = Object.assign(new User(), { userId: 'me', tubeId: 'tube', user: { userId: 'me' } });
  const aborted = vi.fn();
  // This request never calls back, which is how a lost response looks to the channel.
  const get = vi.spyOn(me, 'get').mockReturnValue({ abort: aborted, header: () => null });
  Tuber.register(new MsgHandler());
  Tuber.start();
  // A second start must not open a second poll, hence the single call after 119 seconds.
  Tuber.start();
  vi.advanceTimersByTime(119_000);
  expect([get.mock.calls.length, aborted.mock.calls.length]).toEqual([1, 0]);
  // Now 123 seconds have passed: the old poll is aborted once and a new one sent.
  vi.advanceTimersByTime(4000);
  expect([get.mock.calls.length, aborted.mock.calls.length]).toEqual([2, 1]);
  // After the clock was set back, the age of the poll is unknown.
  vi.setSystemTime(Date.now() - 86_400_000);
  vi.advanceTimersByTime(4000);
  expect([get.mock.calls.length, aborted.mock.calls.length]).toEqual([3, 2]);
  const post = vi.spyOn(http, 'post').mockReturnValue({ abort: aborted, header: () => null });
  Tuber.stop();
  Tuber.stop();
  // Two stops send a single farewell. The map drops the remaining arguments, such as callbacks.
  expect(post.mock.calls.map(([url, headers, body]) => [url, headers, body])).toEqual([
    ['/1/tubes/tube', { sync: 1 }, { unload: 1 }],
  ]);
  vi.advanceTimersByTime(300_000);
  expect(get).toHaveBeenCalledTimes(3);
});

test('messages for one player do not reach the next one', () => {
  vi.useFakeTimers({ toFake: ['setInterval', 'setTimeout', 'Date'] });
  const asked = requests();
  const me = new User();
  const signIn = (name: string) => Object.assign(me, { userId: name, tubeId: name, user: { userId: name } });
  const handler = new MsgHandler();
  const peek = vi.spyOn(handler, 'peek');
  Tuber.register(handler);
  signIn('fern');
  Tuber.start();
  // Changes the player on the same `User` while the poll for 'fern' is still open.
  signIn('moss');
  vi.advanceTimersByTime(4000);
  expect(asked[1]?.url).toContain('/tubes/moss');
  // Aborting does nothing in the mock, so a late refusal can still arrive. It concerns 'fern' and
  // must not sign 'moss' out.
  asked[0]?.refuse(401, {});
  expect(me.userId).toBe('moss');

  signIn('reed');
  asked[1]?.answer([{ msgId: 'for Moss', msg: { text: 'A secret' } }]);
  expect(peek).not.toHaveBeenCalled();
  vi.advanceTimersByTime(4000);
  expect(asked[2]?.url).toContain('/tubes/reed');
});

test('a closed message channel signs the player out', async () => {
  await newWorld('closed');
  const refused = vi.fn();
  class Closed extends MsgHandler {
    override onError = refused;
  }
  // Set before the sign-in, so that the first poll is already refused. The path leaves the sign-in
  // request itself alone.
  await ask('POST', '/local/fail', { path: '/1/tubes/', status: 401 });
  await listenAs('reed', new Closed());
  await vi.waitFor(() => expect(refused).toHaveBeenCalledWith(401, expect.anything()));
  expect([User.instance.loggedIn(), Tuber._started]).toEqual([false, false]);
});

test('messages update the caches and call their hooks', async () => {
  await newWorld('dispatch');
  const me = await listenAs('fern', new MsgHandler());
  // From here on the test passes messages to `peek` itself, so the channel must not add its own.
  Tuber.stop();
  const raised: string[] = [];
  class Hooks extends MsgHandler {
    override onFriendRequest = () => void raised.push('friend request');
    /**
     * `push` returns the new length, which is at least 1, so this hook reports the message as
     * handled.
     */
    override onWalletMsg = () => Boolean(raised.push('wallet'));
    override onSystemMsg = () => Boolean(raised.push('system'));
    override onGameInvited = (_: TubeMessage, title: string, game: string, url: string) =>
      void raised.push([title, game, url].join(' '));
  }
  const handler = new Hooks();
  const see = (content: Partial<TubeMessage>, age = 0): boolean => {
    const message = { msgId: '', created: new Date(Date.now() - age), userId: 'stranger', ...content };
    return handler.peek(message);
  };
  await new Promise<void>((done) =>
    theFriends.get(
      me.userId,
      () => done(),
      () => done(),
    ),
  );
  // Loads the profile first, so that the null below shows that the message has dropped it.
  await new Promise<void>((done) => theDisplays.get('stranger', () => done()));

  expect(see({ targetId: me.userId, msg: { text: 'Hi' } })).toBe(true);
  expect(see({ userId: me.userId, targetId: 'peer', msg: { text: 'Hello' } })).toBe(true);
  // A received message counts as new under its sender; the player's own message to 'peer' does
  // not.
  expect([theIMsgs.count('stranger'), theIMsgs.count('peer')]).toEqual([1, 0]);

  expect(see({ system: { profile: 1 } })).toBe(false);
  expect(theDisplays.getFromCache('stranger')).toBeNull();
  expect(see({ system: { wallet: 1 } })).toBe(true);
  // At 25 hours old, this message is too late for `onSystemMsg`: 'system' is missing from the list
  // expected below.
  expect(see({ system: { anything: 1 } }, 25 * 3_600_000)).toBe(false);
  see({ system: { frequest: 1 } });
  see({ system: { frequest: 1 } });
  see({ system: { inviteUrl: 'x', title: 'Come', data: { game: 'fyn', pin: 'p', gameId: 'g' } } });
  // Two friend requests in a row raise the hook once. The invitation's address is built from the
  // game and the pin, not from `inviteUrl`.
  await vi.waitFor(() => expect(raised).toEqual(['wallet', 'friend request', 'Come fyn /fyn5/?icode=p']));
  expect(see({})).toBe(false);
});

test('a letter reaches the other player, even on the same page', async () => {
  await newWorld('letters');
  const { user: moss } = await ask<{ user: { userId: string } }>('GET', '/1/me?device=1', undefined, 'moss');
  const writing = new MsgHandler();
  const echo = vi.spyOn(writing, 'peek');
  const me = await listenAs('fern', writing);
  const sent = await new Promise<TubeMessage>((done) =>
    postMsg(me, moss.userId, 'Rain is coming', done, () => {}),
  );
  expect(sent._read).toBe(1);
  // The channel also brings the sender's own letter back, under the id that the post returned.
  await vi.waitFor(() => expect(echo).toHaveBeenCalledWith(expect.objectContaining({ msgId: sent.msgId })));
  Tuber.stop();

  // Signs the recipient in on the same page. The letter must be new for 'moss', although it was
  // marked as read for 'fern'.
  await listenAs('moss', new MsgHandler());
  await vi.waitFor(() =>
    expect(theIMsgs.actives()).toMatchObject([{ new: 1, last: { msg: { text: 'Rain is coming' } } }]),
  );
});
