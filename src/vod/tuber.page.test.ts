import { afterEach, expect, test, vi } from 'vitest';
import { theDisplays, theFriends, theIMsgs, theUser } from './instances.ts';
import { MsgHandler } from './msgHandler.ts';
import type { TubeMessage } from './records.ts';
import { ask, newWorld } from './testing.ts';
import { Tuber } from './tuber.ts';
import { postMsg } from './user/messages.ts';
import { User } from './user/user.ts';

afterEach(() => Tuber.stop());

/** Signs a player in and hands every message to a handler. */
async function listenAs(key: string, handler: MsgHandler): Promise<User> {
  const me = new User();
  await new Promise<void>((done) =>
    theUser.me(
      key,
      (user) => done(me.initUser(user)),
      () => done(),
    ),
  );
  Tuber.register(handler);
  Tuber.start();
  return me;
}

test('a thousand messages arrive once each, whatever happens on the way', { timeout: 60_000 }, async () => {
  await newWorld('channel');
  const heard: string[] = [];
  const faults = vi.fn((event: ErrorEvent) => event.preventDefault());
  window.addEventListener('error', faults);
  class Counter extends MsgHandler {
    override onSystemMsg({ system }: TubeMessage): boolean {
      heard.push(String(system?.number));
      if (system?.number === 500) throw new Error('a handler at fault');
      return true;
    }
  }
  const me = await listenAs('moss', new Counter());
  let number = 0;
  const send = async (count: number): Promise<void> => {
    for (let i = 0; i < count; i++) {
      number++;
      await ask('POST', '/local/message', { to: me.user?.apiKey, message: { system: { number } } });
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
  await vi.waitFor(() => expect(theUser.get().apiKey).not.toBe('moss'), { timeout: 20_000 });
  await send(200);
  await vi.waitFor(() => expect(new Set(heard).size).toBe(1000), { timeout: 20_000 });
  expect(heard).toHaveLength(1000);
  expect(faults).toHaveBeenCalledTimes(1);
  window.removeEventListener('error', faults);
});

test('a channel that is closed signs the player out', async () => {
  await newWorld('closed');
  const refused = vi.fn();
  class Closed extends MsgHandler {
    override onError = refused;
  }
  await ask('POST', '/local/fail', { path: '/1/tubes/', status: 401 });
  await listenAs('reed', new Closed());
  await vi.waitFor(() => expect(refused).toHaveBeenCalledWith(401, expect.anything()));
  expect([User.instance.loggedIn(), Tuber._started]).toEqual([false, false]);
});

test('messages bring the caches up to date and raise their hooks', async () => {
  await newWorld('dispatch');
  const me = await listenAs('fern', new MsgHandler());
  Tuber.stop();
  const raised: string[] = [];
  class Hooks extends MsgHandler {
    override onFriendRequest = () => void raised.push('friend request');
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
  await new Promise<void>((done) => theDisplays.get('stranger', () => done()));

  expect(see({ targetId: me.userId, msg: { text: 'Hi' } })).toBe(true);
  expect(see({ userId: me.userId, targetId: 'peer', msg: { text: 'Hello' } })).toBe(true);
  expect([theIMsgs.count('stranger'), theIMsgs.count('peer')]).toEqual([1, 0]);

  expect(see({ system: { profile: 1 } })).toBe(false);
  expect(theDisplays.getFromCache('stranger')).toBeNull();
  expect(see({ system: { wallet: 1 } })).toBe(true);
  expect(see({ system: { anything: 1 } }, 25 * 3_600_000)).toBe(false);
  see({ system: { frequest: 1 } });
  see({ system: { frequest: 1 } });
  see({ system: { inviteUrl: 'x', title: 'Come', data: { game: 'fyn', pin: 'p', gameId: 'g' } } });
  await vi.waitFor(() => expect(raised).toEqual(['wallet', 'friend request', 'Come fyn /fyn5/?icode=p']));
  expect(see({})).toBe(false);
});

test('what one player writes, the other one reads', async () => {
  await newWorld('letters');
  const { user: moss } = await ask<{ user: { userId: string } }>('GET', '/1/me?device=1', undefined, 'moss');
  const me = await listenAs('fern', new MsgHandler());
  const sent = await new Promise<TubeMessage>((done) =>
    postMsg(me, moss.userId, 'Rain is coming', done, () => {}),
  );
  expect(sent._read).toBe(1);
  Tuber.stop();

  await listenAs('moss', new MsgHandler());
  await vi.waitFor(() =>
    expect(theIMsgs.actives()).toMatchObject([{ new: 1, last: { msg: { text: 'Rain is coming' } } }]),
  );
});
