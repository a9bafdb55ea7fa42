/*
 * Drives one signed-in player's lobby against a simulated server, through direct calls, messages
 * put into the player's channel and taps on buttons. Results are read from the recorded chat
 * lines, the open layers and alerts, and the server's own answers. `beforeEach` builds a new world
 * and fills the shared lobby and user ids, so the helpers that use them work only inside a running
 * test. Many effects arrive later, so the tests poll for them before they compare.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { string } from '../../../core/strings.ts';
import { raise } from '../../../platform/events.ts';
import { theGames } from '../../../vod/caches/games.ts';
import { theFRequests, theMessages } from '../../../vod/caches/messages.ts';
import { theDisplays } from '../../../vod/caches/profiles.ts';
import type { GameRecord, MessageContent, TubeMessage } from '../../../vod/records.ts';
import { ask, newWorld } from '../../../vod/testing.ts';
import { Tuber } from '../../../vod/tuber.ts';
import { theUser } from '../../../vod/users.ts';
import { Alert } from '../../../widgets/alert.ts';
import { gc_popup } from '../../../widgets/popup.ts';
import { stage } from '../../../widgets/testing.ts';
import { Wait } from '../../../widgets/wait.ts';
import { createGame, icode, joinLounge } from './finding.ts';
import { addressBook, inviteFriend, playerAdd } from './invitations.ts';
import { Lobby } from './lobby.ts';
import { playerMenu } from './playerMenu.ts';
import { ping, poke } from './presence.ts';

const NAME = 'fyn';
/**
 * Polls until the callback returns something truthy, so a count such as `lobby.watching.size` can
 * serve as a condition.
 */
const until = vi.waitUntil;

/** A game whose chat is a list of lines. */
class Chess extends Lobby {
  readonly lines: string[] = [];

  /**
   * Records the line instead of showing it. A post without a user gets `*`, and an id that is not
   * in `names` appears as it is.
   */
  override addPost(userId: string | undefined, text: string): void {
    this.lines.push(`${(userId && names.get(userId)) ?? userId ?? '*'}: ${text}`);
  }
}

const names = new Map<string, string>();
let lobby: Chess;
/**
 * Empty until `beforeEach` has run. The tables of `test.each` are built earlier, so they must hold
 * functions such as `() => fern` instead of the ids.
 */
let [fern, moss, reed] = ['', '', ''];

const idOf = async (key: string): Promise<string> =>
  (await ask<{ user: { userId: string } }>('GET', '/1/me?device=1', undefined, key)).user.userId;
/**
 * Creates the game on the server only; the lobby enters it through `joinGame`. Fern is a player
 * without being named: `newGame(moss)` has the players Fern and Moss, in this order.
 */
const newGame = (...users: string[]): Promise<GameRecord> =>
  ask('POST', '/1/games', { game: NAME, users }, 'fern');
const alertText = (): string | undefined => Alert.$alert?.textContent ?? undefined;
/**
 * The text must match exactly. A missing button throws, so that a test cannot go on without its
 * tap.
 */
const tap = (text: string): void => {
  const button = [...document.querySelectorAll('button')].find((one) => one.textContent === text);
  if (!button) throw new Error(`There is no button "${text}"`);
  raise(button, 'gc.drag.click');
};
const layers = (): number => document.querySelectorAll('.gc_fullscreen').length;

/**
 * Not reset between tests, so no two messages made by `from` share an id.
 */
let count = 0;
/**
 * An omitted or undefined `gameId` means the lobby's game at the moment of the call, which is why
 * `say` can hand on its own optional argument.
 */
const from = (userId: string, msg: MessageContent, gameId = lobby.game?.gameId): TubeMessage => ({
  msgId: `m${count++}`,
  created: Date.now(),
  userId,
  gameId,
  msg,
});
/** Delivers a message through the player's channel. */
const say = (userId: string, msg: MessageContent, gameId?: string): boolean =>
  Tuber.onMessage([from(userId, msg, gameId)]);

/** Fern is signed in here. Moss, a friend, and Reed, who is not a friend, play elsewhere. */
beforeEach(async () => {
  await newWorld('lounge');
  stage().id = 'main';
  // An alert left by an earlier test would end the next `until(alertText)` at once.
  Alert.$alert = undefined;
  theDisplays.reset();
  [fern, moss, reed] = await Promise.all([idOf('fern'), idOf('moss'), idOf('reed')]);
  // The tests of the player menu and of friend requests need Reed to be a stranger.
  await ask('DELETE', `/1/contacts/${fern}/friends/${reed}`, undefined, 'fern');
  for (const [id, name] of [
    [fern, 'fern'],
    [moss, 'moss'],
    [reed, 'reed'],
  ] as const)
    names.set(id, name);
  lobby = new Chess(NAME);
  // Turns the callbacks of `me` into a promise, so that the lobby knows its player before the test
  // begins. A failed sign-in fails the setup.
  await new Promise<void>((done, fail) =>
    theUser.me(
      'fern',
      (user) => {
        lobby.user.initUser(user);
        done();
      },
      fail,
    ),
  );
  Tuber.register(lobby);
});
afterEach(() => {
  Tuber.stop();
  Wait.stop();
  vi.restoreAllMocks();
  vi.useRealTimers();
});

test('messages from other players affect only the game they belong to, and only their first command counts', async () => {
  lobby.joinGame(await newGame(moss));
  const state = (): unknown => {
    const { users, queue, _ready, _offline } = lobby.game ?? {};
    return [users?.map((id) => names.get(id) ?? id), queue, Object.keys(_ready ?? {}).length, _offline];
  };
  // The rows build on each other and run in order. Text sent along with `queue` gives no line of
  // its own, inviting Moss again adds nothing because Moss already plays, and an `invite` that is
  // not a list changes nothing.
  const commands: [who: string, MessageContent, lines: string[]][] = [
    [moss, { text: '<b>Hi</b>' }, ['moss: <b>Hi</b>']],
    [moss, { queue: 1 }, [`*: ${string('msgEnqueue')}`]],
    [moss, { queue: 0, text: 'Ignored' }, [`*: ${string('msgDequeue')}`]],
    [moss, { ready: 1 }, [`moss: ${string('msgReady')}`]],
    [reed, { invite: [reed, moss] }, [`reed: ${string('msgJoinGame')}`]],
    [reed, { invite: 'everybody' }, []],
  ];
  for (const [who, msg, lines] of commands) {
    lobby.lines.length = 0;
    expect(say(who, msg)).toBe(true);
    await vi.waitFor(() => expect(lobby.lines).toEqual(lines));
  }
  expect(state()).toEqual([['fern', 'moss', 'reed'], 0, 1, {}]);
  // Reed is marked offline first, so that the empty `_offline` below shows that leaving removes
  // the mark. The number of ready players also falls from 1 to 0, and the unknown id `nobody`
  // gives no line.
  lobby.offline(reed);
  lobby.lines.length = 0;
  say(reed, { uninvite: [reed, 'nobody'] });
  expect([lobby.lines, state()]).toEqual([[`reed: ${string('msgLeftGame')}`], [['fern', 'moss'], 0, 0, {}]]);
  for (const other of [from(moss, { text: 'Elsewhere' }, 'another'), { ...from(moss, {}), msg: undefined }])
    expect(lobby.peek(other)).toBe(false);
  lobby.lines.length = 0;
  // Only the plain chat text comes back, neither the status lines nor the text that was sent along
  // with `queue`.
  lobby.populateChat(lobby.game?.gameId ?? '');
  expect(lobby.lines).toEqual(['moss: <b>Hi</b>']);
});

test('joining another game leaves the current one; joining the same one only closes open dialogs', async () => {
  const [first, second] = [await newGame(moss), await newGame(moss)];
  const leave = vi.spyOn(lobby.user, 'leaveGame');
  expect(lobby.joinGame(first)).toBe(true);
  Alert.start('', 'A notice');
  lobby.wait('...');
  // The alert and the wait are both gone, `false` tells that the game did not change, and no
  // request to leave was made.
  expect([lobby.joinGame(first), layers(), leave.mock.calls]).toEqual([false, 0, []]);
  expect([lobby.joinGame(second), leave.mock.calls]).toEqual([true, [[NAME, first.gameId]]]);
});

test('a player who does not answer is offline until their next message', async () => {
  lobby.joinGame(await newGame(moss, reed));
  // Only timeouts are faked. `Date` stays real, so the time stamps of messages remain current.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  if (lobby.game) ping(lobby, lobby.game);
  await until(() => lobby.watching.size);
  say(moss, { reply: 1 });
  // This reply carries the id of another game, so it does not count and Reed is still being
  // watched.
  say(reed, { reply: 1 }, 'another');
  vi.advanceTimersByTime(10_000);
  expect([lobby.lines, lobby.watching.size]).toEqual([[`reed: ${string('msgOffline')}`], 0]);
  say(reed, { reply: 1 });
  expect(lobby.lines.at(-1)).toBe(`reed: ${string('msgOnline')}`);
});

test('a poked player who does not answer is removed, and can be poked only once a minute', async () => {
  lobby.joinGame(await newGame(moss));
  const { gameId = '' } = lobby.game ?? {};
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  poke(lobby, moss);
  await until(() => lobby.watching.size && lobby.lines.length);
  expect(lobby.lines[0]).toContain('You poked Moss.');
  // The first poke is less than a minute old, so this one only shows the alert.
  poke(lobby, moss);
  expect(alertText()).toContain(string('msgPokeSpam'));
  // The time to answer runs out, which removes Moss from the lobby's game; the request below
  // checks that the server has removed Moss too.
  vi.advanceTimersByTime(10_000);
  await until(() => lobby.game?.users.length === 1);
  expect(lobby.lines.at(-1)).toBe(`moss: ${string('msgLeftGame')}`);
  const games = await ask<Record<string, GameRecord>>('GET', `/1/games/${gameId},`, undefined, 'fern');
  expect(games[gameId]?.users).toEqual([fern]);
});

test('a ping is answered only to its sender, and several pokes show one question', async () => {
  lobby.joinGame(await newGame(moss));
  const post = vi.spyOn(lobby.user, 'post');
  say(moss, { ping: 1 });
  // The path ends with Moss's id, so the reply goes to Moss alone. The answer to the question
  // further down is posted without an id, to the whole game.
  expect(post.mock.lastCall?.slice(0, 2)).toEqual([
    `/1/games/${lobby.game?.gameId}/messages/${moss}`,
    { reply: 1 },
  ]);
  for (const who of [moss, moss]) say(who, { ping: 1, query: 'afk' });
  expect([layers(), alertText()]).toEqual([1, expect.stringContaining(string('msgAreYouAfk'))]);
  // Closing the question counts as an answer, so it posts a message.
  Alert.stop();
  expect(post.mock.lastCall?.[0]).toBe(`/1/games/${lobby.game?.gameId}/messages`);
});

test('a game that no longer exists is left after the player has closed the message', async () => {
  // The server does not know this id, so the ping fails with 404. The lobby keeps the game until
  // the alert is closed.
  lobby.joinGame({ gameId: 'gone', game: NAME, users: [fern] });
  if (lobby.game) ping(lobby, lobby.game);
  await until(alertText);
  expect([alertText(), Boolean(lobby.game)]).toEqual([expect.stringContaining(string('errorGame404')), true]);
  Alert.stop();
  expect(lobby.game).toBeUndefined();
});

test('a player who is removed from a game sees a message and does not find the same game again', async () => {
  const game = await newGame(moss);
  // `joinLounge` looks for earlier games in this cache, so a game that stayed here could be joined
  // again after the kick.
  theGames.set(game.gameId, game);
  lobby.joinGame(game);
  say(moss, { kick: 1 });
  expect([lobby.game, theGames.all(NAME), alertText()]).toEqual([
    undefined,
    [],
    expect.stringContaining(string('errorGame403')),
  ]);
});

// The last column follows the check in `joinLounge`. An access 61,000 ms ago is over the limit of
// one minute. With `lock`, a game without `queue` fits. Without it, a game fits if it has `queue`
// or if its number of players is not 1, so two players fit and a single one in a private game does
// not.
test.each<[string, Partial<GameRecord> & { age?: number }, lock: boolean, taken: boolean]>([
  ['a private game', {}, true, true],
  ['an open game, although the player wants a private one', { queue: 1 }, true, false],
  ['a game with two players', { users: ['a', 'b'] }, false, true],
  ['an open game with one player', { queue: 1, users: ['a'] }, false, true],
  ['a private game with one player', { users: ['a'] }, false, false],
  ['an old game', { age: 61_000 }, true, false],
  ['a game of another kind', { game: 'chess' }, true, false],
])('a returning player rejoins only a suitable game: %s', async (_, { age = 0, ...known }, lock, taken) => {
  const lastAccess = new Date(Date.now() - age).toISOString();
  // `known` comes last so that a row can replace the defaults, for example the kind of game or its
  // players.
  theGames.set('old', { gameId: 'old', game: NAME, users: [], lastAccess, ...known });
  // Replaces only the search for an open game, which could otherwise end in waiting for an
  // opponent. With `lock`, the new game still comes from the server.
  vi.spyOn(lobby.user, 'joinGame').mockImplementation((game, success) =>
    success({ gameId: 'new', game, users: [] }),
  );
  const found = await new Promise<GameRecord>((done, fail) => joinLounge(lobby, { lock }, done, fail));
  expect(found.gameId === 'old').toBe(taken);
  expect([Wait.busy(), Boolean(theGames.getFromCache(found.gameId))]).toEqual([false, true]);
});

test('a player who waits for an opponent is asked to join as soon as there is one', async () => {
  const answered = vi.fn();
  // One mock serves as both callbacks: neither may run while the player waits, so its list of
  // calls must still be empty at the end.
  createGame(lobby, {}, answered, answered);
  await until(() => Wait.$div?.textContent?.includes(string('waitPlayers')));
  lobby.startTube();
  // Moss looks for the same kind of game, which gives Fern an opponent.
  const game = await ask<GameRecord>('POST', `/gc/kp/1/games/${NAME}`, {}, 'moss');
  await until(() => document.querySelector('.gc_popup')?.textContent?.includes('Moss has invited you'));
  tap(string('buttonJoin'));
  expect([lobby.game?.gameId, layers(), answered.mock.calls]).toEqual([game.gameId, 0, []]);
});

test('the wait ends if the player cancels it or declines the opponent that was found', async () => {
  const search = async (): Promise<void> => {
    createGame(lobby, {}, vi.fn(), vi.fn());
    await until(() => Wait.$div?.textContent?.includes(string('waitPlayers')));
  };
  await search();
  tap(string('buttonCancel'));
  expect(Wait.busy()).toBe(false);
  await search();
  // Calls the handler directly with a made-up game. The server need not know it, because the
  // player declines.
  lobby.onGameCreated({ ...from(moss, {}), game: { gameId: 'g', game: NAME } }, 'Farm', NAME, '/');
  const popup = await vi.waitUntil(() => document.querySelector<HTMLElement>('.gc_popup'));
  gc_popup.of(popup)?.cancel();
  expect([Wait.busy(), lobby.game]).toEqual([false, undefined]);
});

test('a failed search ends the wait', async () => {
  // Several failures, as an earlier test may still request its games.
  await ask('POST', '/local/fail', { path: '/games', status: 500, body: {}, times: 99 });
  // The two values lead to different requests, and each has to end the wait when it fails.
  for (const lock of [true, false]) {
    // Both callbacks resolve the promise with their first argument. Only a failure passes a
    // status, so 500 also proves that `success` did not run.
    const status = await new Promise((done) => createGame(lobby, { lock }, done, done));
    expect([status, Wait.busy()]).toEqual([500, false]);
  }
});

test('accepting an invitation joins the game and deletes the invitation', async () => {
  const { gameId } = await newGame();
  const code = await ask<string>('POST', '/1/icodes?silent=1', { game: NAME, data: { gameId } }, 'fern');
  // `icode` deletes the stored invitations whose `_game` is the lobby's game, so without this
  // field the message would stay.
  theMessages.add(fern, { ...from(moss, {}), _game: NAME });
  lobby.onGameInvited(from(moss, {}), 'Farm', NAME, `/fyn5/?icode=${code}`);
  await until(() => document.querySelector('.gc_popup'));
  // Only one question is shown at a time.
  lobby.onFriendRequest(from(reed, {}));
  // Once Reed's name is known, the friend request could have opened its question, so the count
  // below is meaningful.
  await new Promise((known) => theDisplays.get(reed, known));
  expect(layers()).toBe(1);
  tap(string('buttonJoin'));
  await until(() => lobby.game);
  theMessages.get(fern, (left) => expect([lobby.game?.gameId, left]).toEqual([gameId, []]));
  const failed = vi.fn();
  // Without a code there is no request and the result is `false`. With an unknown code the result
  // is `true`, as the failure comes later and `failed` runs when its alert is closed.
  expect([icode(lobby, undefined, failed), icode(lobby, 'old', failed)]).toEqual([false, true]);
  await until(alertText);
  Alert.stop();
  expect(failed).toHaveBeenCalledOnce();
});

test.each([
  ['buttonAccept', 'msgFriendRequestSuccess'],
  ['buttonIgnore', undefined],
] as const)('a friend request is deleted after "%s"', async (button, news) => {
  await ask('POST', `/1/contacts/${reed}/friends`, [{ userId: fern }], 'reed');
  const closed = vi.fn();
  const requests = (): number => theFRequests._storage[fern]?.msgs.length ?? 0;
  // Adds the `closed` callback to the call that the channel makes. It goes through the prototype
  // because `lobby.onFriendRequest` is now the spy and would call itself.
  vi.spyOn(lobby, 'onFriendRequest').mockImplementation((message) =>
    Lobby.prototype.onFriendRequest.call(lobby, message, closed),
  );
  lobby.startTube();
  await until(() => document.querySelector('.gc_popup'));
  expect(requests()).toBe(1);
  tap(string(button));
  await until(() => closed.mock.calls.length);
  expect(requests()).toBe(0);
  if (news) expect(alertText()).toContain(string(news, { name: 'Reed' }));
});

test.each([
  ['the current player', () => fern, {}, []],
  ['a friend', () => moss, {}, ['buttonAfkCheck']],
  ['a stranger', () => reed, {}, ['buttonAddFriend', 'buttonAfkCheck']],
  ['a stranger who cannot be poked', () => reed, { canPoke: false }, ['buttonAddFriend']],
] as const)('the player menu offers the right actions for %s', async (_, who, options, buttons) => {
  const card = playerMenu(lobby, who(), options).element;
  // The elements come in document order, the two scores before the buttons. As the whole list is
  // compared, an additional button fails the test too.
  const shown = (): unknown => [...card.querySelectorAll('dd, .footer button')].map((one) => one.textContent);
  await vi.waitFor(() => expect(shown()).toEqual(['0000', '0000', ...buttons.map((key) => string(key))]));
});

test('a failed friend request and a failed invitation show their own error texts', async () => {
  // The empty body leaves the status as the only information, so the text has to come from a key
  // such as `errorInvite404`.
  const fail = (path: string) => ask('POST', '/local/fail', { path, status: 404, body: {} });
  playerMenu(lobby, reed);
  // A card that is still loading ignores taps.
  await until(() => document.querySelector('.gc_popup .footer button') && !Wait.busy());
  await fail('/friends');
  tap(string('buttonAddFriend'));
  await until(alertText);
  expect(alertText()).toContain(string('errorInvite404'));
  Alert.stop();
  const done = vi.fn();
  // Without a game, `inviteFriend` returns before it sends anything, so `done` does not run.
  inviteFriend(lobby, { userId: reed }, done);
  expect(done).not.toHaveBeenCalled();
  lobby.joinGame(await newGame());
  await fail('/icodes');
  inviteFriend(lobby, { userId: reed }, done);
  await until(alertText);
  expect(alertText()).toContain(string('errorInvite404'));
  await vi.waitFor(() => expect(done).toHaveBeenCalledWith(expect.objectContaining({ status: 404 })));
  expect(Wait.busy()).toBe(false);
});

// In mode `zelv`, `playerAdd` passes no `onAddressBook`, which leaves the random invitation as the
// only other way.
test.each([
  ['zelvplay', 2],
  ['zelv', 1],
])('a player of mode "%s" can invite in %d ways besides friends', async (mode, ways) => {
  lobby.user.mode = mode;
  expect(playerAdd(lobby)).toBeUndefined();
  lobby.joinGame(await newGame());
  const { element } = playerAdd(lobby) ?? {};
  expect(element?.querySelectorAll('.footer button:not([hidden])')).toHaveLength(ways);
  await until(() => !Wait.busy());
  tap(string('buttonInviteRandom'));
  // Inviting a random player opens the game to strangers, which shows as `queue` 1.
  await until(() => lobby.game?.queue === 1);
});

test('an invitation by email contains a code for the game', async () => {
  const open = vi.spyOn(window, 'open').mockReturnValue(null);
  // Without a game this call does nothing; the letter comes from the second one.
  addressBook(lobby);
  lobby.joinGame(await newGame());
  addressBook(lobby);
  await until(() => open.mock.lastCall);
  const letter = new URL(String(open.mock.lastCall?.[0]));
  expect([letter.protocol, letter.searchParams.get('subject')]).toEqual(['mailto:', 'Fern invited you']);
  // Everything after `/inv/` is taken as the code, so the letter has to end with it. The server
  // then has to lead from this code to the lobby's game.
  const code = letter.searchParams.get('body')?.split('/inv/')[1];
  expect(await ask('GET', `/1/icodes/${code}`)).toMatchObject({ data: { gameId: lobby.game?.gameId } });
});
