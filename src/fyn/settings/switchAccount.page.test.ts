/*
 * Checks switching between two accounts on one device, with a real message channel and a simulated
 * server. One test changes players while messages are pouring in and counts them after the return.
 * The other lets the sign-in fail and expects the session to be as it was. Both go through the
 * list of accounts, as a player would.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { theCrons } from '../../core/cron.ts';
import { parseUrl } from '../../core/url.ts';
import { theIMsgs } from '../../vod/caches/messages.ts';
import { http } from '../../vod/http.ts';
import { MsgHandler } from '../../vod/msgHandler.ts';
import { ask, newWorld } from '../../vod/testing.ts';
import { Tuber } from '../../vod/tuber.ts';
import { User } from '../../vod/user/user.ts';
import { theUser } from '../../vod/users.ts';
import { press } from '../../widgets/pressable.ts';
import { stage } from '../../widgets/testing.ts';
import { fyn, type TheGame } from '../fyn.ts';
import { theApiKeys } from '../models/apiKeys.ts';
import { showSwitchableAccounts } from './switchAccount.ts';
import '../texts.ts';

/**
 * Maps the short keys to the user IDs that the server gives out, filled in again before each test.
 */
const ids: Record<string, string> = {};

/** Fern is playing. Moss has played on this device before. */
beforeEach(async () => {
  await newWorld('accounts');
  new User();
  Tuber.register(new MsgHandler());
  // The game connects the message channel of the next player only when their farm has loaded.
  const changePlayer = (): void => void theCrons.once('tube', Tuber.start, 1000);
  const game: Partial<TheGame> = { changePlayer, url: parseUrl(location.href) };
  fyn.theGame = game as TheGame;
  // The order matters: the last one to sign in is the current player. Storing both keys leaves
  // Moss as the only other account.
  for (const key of ['moss', 'fern']) {
    await new Promise<void>((done, fail) =>
      theUser.me(key, (user) => done(User.instance.initUser(user)), fail),
    );
    ids[key] = theUser.userId;
    theApiKeys.set(theUser.userId, key);
  }
  Tuber.start();
});
afterEach(() => {
  // A start that is still waiting would otherwise open the channel during the next test.
  theCrons.stop('tube');
  Tuber.stop();
  stage();
});

/** Taps on the other player in the list. */
async function choose(): Promise<void> {
  showSwitchableAccounts();
  // With two known accounts, the list must show exactly one, as the current player is left out.
  await vi.waitFor(() => expect(document.querySelectorAll('.account')).toHaveLength(1));
  const [account] = document.querySelectorAll<HTMLElement>('.account');
  if (account) press(account);
}

async function changeTo(key: string): Promise<void> {
  await choose();
  await vi.waitFor(() => expect(theUser.userId).toBe(ids[key]));
  stage();
}

test('no message is lost when the player changes while 500 conversations arrive', async () => {
  let sent = 0;
  const write = async (count: number): Promise<void> => {
    // The counter runs on across calls, so each message has a different sender: 25 calls of 20
    // messages make 500 conversations.
    const messages = Array.from({ length: count }, () => ({
      userId: `peer${++sent}`,
      targetId: ids.fern,
      msg: { type: 101, text: 'Hello' },
    }));
    await ask('POST', '/local/message', { to: 'fern', messages });
  };
  // Not awaited here, so that messages keep arriving during the change of player.
  const writing = (async () => {
    for (let i = 0; i < 25; i++) await write(20);
  })();
  // Makes sure that the change happens in the middle: some conversations have arrived before it.
  await vi.waitFor(() => expect(theIMsgs.actives().length).toBeGreaterThan(50));
  await changeTo('moss');
  expect(theIMsgs.actives()).toEqual([]);
  // The rest is written while Moss is playing. Fern must still get all 500 after returning.
  await writing;
  await changeTo('fern');
  await vi.waitFor(() => expect(theIMsgs.actives()).toHaveLength(500));
});

// A status of 401 means that the stored key is refused, so Moss is forgotten. After a 500 the key
// may still be good, and both accounts stay.
test.each([
  [500, ['fern', 'moss']],
  [401, ['fern']],
])('if another sign-in fails with status %i, the current player stays signed in', async (status, known) => {
  await ask('POST', '/local/fail', { path: '/1/me', status, body: {} });
  await choose();
  await vi.waitFor(() => expect(document.querySelector('.gc_alert, #alternateAccountLogin')).toBeTruthy());
  // The player, the key for requests and the open channel must all be as before the attempt.
  expect([theUser.userId, http.apiKey, Tuber._started]).toEqual([ids.fern, 'fern', true]);
  expect(theApiKeys.listUsers().sort()).toEqual(known.map((key) => ids[key]).sort());
});
