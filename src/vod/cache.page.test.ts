/*
 * Tests the caches of players, games, messages and invitations, together with storage, expiry and
 * sign-out. Most tests follow one pattern: `requests` collects the outgoing requests in the order
 * in which they are sent, and the test answers or refuses them by index, often in another order,
 * to imitate slow or failing connections. Others write to `localStorage` directly, as another tab
 * or an earlier visit would, and then let a cache load it with `init`. Time moves only through
 * `later`, or through entries that are created with a past date.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { setClock } from '../core/clock.ts';
import { Wait } from '../widgets/wait.ts';
import { theBuds, thePokes } from './buds.ts';
import { saveNow } from './cache.ts';
import { theGameConfigs, theGames } from './caches/games.ts';
import { theFRequests, theIMsgs } from './caches/messages.ts';
import { theCountries, theLanguages } from './caches/names.ts';
import { theFriends, theRecents, theStats } from './caches/people.ts';
import { theGInvites } from './caches/playerData.ts';
import { theDisplays, thePresence, theProfiles, validateDisplay } from './caches/profiles.ts';
import { Events } from './events.ts';
import type { TubeMessage } from './records.ts';
import { newWorld, requests } from './testing.ts';
import { theUser } from './users.ts';

const MINUTE = 60_000;
const DAY = 86_400_000;

beforeEach(() => newWorld('cache'));
// Undoes the false date that `later` sets and the spies, which would otherwise affect the next
// test.
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

/**
 * Stands in for a callback that must not run. A call throws at once, so the error points to the
 * place of the call.
 */
const never = (): void => expect.fail('This was not to be called.');

/**
 * Only `Date` is replaced, so timeouts and promises still work. Calls add up, because `Date.now()`
 * already returns the moved time: 11 seconds and then a minute make 71 seconds.
 */
const later = (ms: number): void => {
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + ms });
  setClock(Date.now());
};

/**
 * The id also serves as the text. Fields in `more` win over the defaults, such as an older
 * `created`.
 */
const message = (msgId: string, more: Partial<TubeMessage> = {}): TubeMessage => ({
  msgId,
  created: new Date(),
  msg: { text: msgId },
  ...more,
});

test('a player missing from the response is requested again after a minute, and sooner after a failed request', () => {
  const asked = requests();
  const ids = Array.from({ length: 45 }, (_, i) => `player${i}`);
  const progress: number[] = [];
  const found = vi.fn();
  theDisplays.onChunk((count) => progress.push(count)).get(ids, found);
  // Another request in between must not affect the progress of the first one.
  theDisplays.get([], () => {});
  // Each id in the URL is followed by a comma, so the number of commas is the number of players:
  // 45 are split into 20, 20 and 5.
  expect(asked.map(({ url }) => url.split(',').length - 1)).toEqual([20, 20, 5]);
  asked[2]?.answer();
  asked[0]?.answer({ player0: { display: 'Ada' }, player1: { display: '' } });
  expect(found).not.toHaveBeenCalled();
  asked[1]?.refuse(503, {});
  // Progress counts players in the order in which the groups finish: 5, then 5 + 20, then 20 more
  // for the refused group. A failed group counts as well, otherwise `found` would never be called.
  expect(progress).toEqual([5, 25, 45]);
  const names = Object.values<{ display: string }>(found.mock.calls[0]?.[0]).map(({ display }) => display);
  // The other 44 include `player1`, whose name is empty, those missing from the first response,
  // and all players of the two groups without data.
  expect(names).toEqual(['Ada', ...Array(44).fill('Someone')]);

  // After 11 seconds, `player20` from the refused group is requested again, but `player2`, who was
  // missing from a successful response, is not. After 71 seconds `player2` is due too, while
  // `player0` and `player1` are still cached.
  later(11_000);
  theDisplays.get(['player2', 'player20'], found);
  later(MINUTE);
  theDisplays.get(['player0', 'player1', 'player2'], found);
  expect(asked.slice(3).map(({ url }) => url)).toEqual([
    '/1/profiles/player20,/display',
    '/1/profiles/player2,/display',
  ]);
});

test('if a server rejects or cuts off large groups of players, they are requested in smaller ones', () => {
  const asked = requests();
  const found = vi.fn();
  const ids = Array.from({ length: 130 }, (_, i) => `player${i}`);
  const here = (players: string[]) => Object.fromEntries(players.map((id) => [id, { online: 1 }]));
  thePresence.get(ids, found);
  asked[0]?.refuse(414, {});
  // This response covers players 100 to 119 of the 30 requested, so the last ten follow in a group
  // of their own. The refused group of 100 is split into five groups of 20.
  asked[1]?.answer(here(ids.slice(100, 120)));
  expect(asked.map(({ url }) => url.split(',').length - 1)).toEqual([100, 30, 20, 20, 20, 20, 20, 10]);
  for (const { answer } of asked.slice(2)) answer(here(ids));
  expect(found).toHaveBeenCalledOnce();
  expect(found.mock.calls[0]?.[0]).toMatchObject(here(ids));
});

test('two equal requests both get their response, and the last response stays in the cache', () => {
  const asked = requests();
  const answers: string[][] = [];
  // Equal requests are not merged: both are sent, and each caller gets the response to its own.
  // The third call below is served from the cache.
  for (let i = 0; i < 2; i++) theFriends.get('me', (friends) => answers.push(friends), never);
  asked[1]?.answer(['a']);
  asked[0]?.answer(['b']);
  theFriends.get('me', (friends) => answers.push(friends), never);
  expect(answers).toEqual([['a'], ['b'], ['b']]);
  expect(asked).toHaveLength(2);
});

test('a response to an earlier request does not bring a deleted friend back', () => {
  const asked = requests();
  const answered = vi.fn();
  theFriends.get('me', answered, never);
  theFriends.delFriend('me', 'a').save();
  // This list was requested before the deletion and still contains `a`. It must not reach the
  // caller, who waits for the second response.
  asked[0]?.answer(['a', 'b']);
  asked[1]?.answer(['b']);
  expect(answered).toHaveBeenCalledExactlyOnceWith(['b']);
});

test('a response to a request from before a sign-out is not stored for the next player', () => {
  const asked = requests();
  const answered = vi.fn();
  theGames.get('g1', answered, never);
  theFriends.get('fern', answered, never);
  // The sign-out falls between request and response. The callers still get their answers, but
  // neither the memory nor the storage may keep them.
  theUser.reset();
  asked[0]?.answer({ g1: { gameId: 'g1', game: 'chess' } });
  asked[1]?.answer(['moss']);
  expect(answered).toHaveBeenCalledTimes(2);
  expect([theGames.all('chess'), theFriends.getFromCache('fern')]).toEqual([[], null]);
  expect([localStorage.getItem('games'), localStorage.getItem('friends')]).toEqual(['{}', '{}']);
});

test('two players in two tabs of one browser keep their conversations apart', () => {
  theUser.set({ userId: 'fern' });
  theIMsgs.add('reed', message('for fern'));
  // The other tab signs Moss in, and stores Moss's messages.
  localStorage.setItem('owner', '"moss"');
  localStorage.setItem('imsgs', '{}');
  theIMsgs.add('moss', message('for fern, too'));
  // While the stored owner is another player, new messages stay in the memory of this tab. Both
  // count as unread, but the storage of the other player is left as it was.
  expect([theIMsgs.count(), localStorage.getItem('imsgs')]).toEqual([2, '{}']);
  theUser.set({ userId: 'fern' });
  theIMsgs.add('reed', message('again'));
  expect(localStorage.getItem('imsgs')).toContain('again');
});

test('an unknown game is an error if requested alone, and null in a list', () => {
  const asked = requests();
  const outcome = vi.fn();
  theGames.get('gone', never, outcome);
  asked[0]?.answer({});
  expect(outcome).toHaveBeenLastCalledWith(404, { msg: 'Game does not exist' });
  // In a list, the failure callback is not used for an unknown game, so callers have to expect
  // `null` for single ids.
  theGames.get(['g1', 'gone'], outcome, never);
  asked[1]?.answer({ g1: { gameId: 'g1', game: 'chess' } });
  expect(outcome).toHaveBeenLastCalledWith({ g1: expect.objectContaining({ game: 'chess' }), gone: null });
});

test('a cache loads its stored entries, without expired and unreadable ones', () => {
  const store = (value: unknown): void => localStorage.setItem('gamestats', JSON.stringify(value));
  store({ fresh: { win: 1, _expire: Date.now() + 1000 }, stale: { win: 2, _expire: 1 } });
  theStats.init();
  expect(Object.keys(theStats._storage)).toEqual(['fresh']);
  // Comparing this `_expire` with a number throws, because an object whose `toString` is not a
  // function cannot be converted. One such entry must not stop the cache from loading.
  const odd = '{"entry":{"_expire":{"toString":1}}}';
  for (const broken of ['not JSON', '[1]', '"text"', 'null', '{"entry":7}', odd]) {
    localStorage.setItem('gamestats', broken);
    // The input is part of the comparison so that a failure shows which one caused it.
    expect([broken, Object.keys(theStats.init()._storage)]).toEqual([broken, []]);
  }
});

test('an outdated entry is fetched again even after a restart', () => {
  theProfiles.set('reed', { display: 'Reed' }).save();
  theProfiles.expire('reed');
  // The outdated state has to be in the storage before `init` reads it back.
  saveNow();
  expect(theProfiles.init().getFromCache('reed')).toBeNull();
});

test('an expired profile is fetched again, but still used while the connection is down', async () => {
  // The entry expired three days ago, yet `init` has to keep it: it is the only data left when the
  // server is unreachable. The result carries `_untold` as a mark.
  theProfiles.set('reed', { display: 'Reed', _expire: Date.now() - 3 * DAY }).save();
  theProfiles.init();
  const asked = requests();
  const found = new Promise((done) => theProfiles.get('reed', done));
  asked[0]?.refuse(503, { unreachable: true });
  expect(await found).toMatchObject({ display: 'Reed', _untold: 1 });
});

test('a friend list stored by an earlier version still works', async () => {
  theFriends.set('me', ['a', 'b']);
  // The entry was set as a bare array. The deletion turns it into an object with a `friends` list,
  // while `get` still returns just the array.
  theFriends.delFriend('me', 'a');
  expect(await new Promise((done) => theFriends.get('me', done, done))).toEqual(['b']);
  expect(JSON.parse(localStorage.getItem('friends') ?? '').me).toMatchObject({ friends: ['b'] });
});

test('countries are found by name and id in upper and lower case, and stored lists without dialling codes are replaced', async () => {
  // The stored country has no `code`, so the whole list is fetched anew and `Old` disappears.
  const names = { list: [{ id: 'CH', name: 'Old' }], id2name: { CH: 'Old' }, name2id: { old: 'CH' } };
  localStorage.setItem('countries', JSON.stringify({ _: names }));
  const name = await new Promise((done) => theCountries.name('ch', done, done));
  const id = await new Promise((done) => theCountries.id('SWITZERLAND', done, done));
  expect([name, id]).toEqual(['Switzerland', 'CH']);
  // Every plain object inherits a `constructor`, so a careless lookup would find a country of that
  // name. `done` serves as both callbacks, and 404 is the first argument of the failure.
  for (const nowhere of ['Nowhere', 'constructor'])
    expect(await new Promise((done) => theCountries.id(nowhere, done, done))).toBe(404);
});

test('invalid items in a list of games, countries or languages do not affect the others', () => {
  const asked = requests();
  const found = vi.fn();
  theGameConfigs.get('fyn', found, never);
  asked[0]?.answer({ chess: null, fyn: { url: '/fyn5/' } });
  expect(found).toHaveBeenLastCalledWith(expect.objectContaining({ url: '/fyn5/' }));
  theCountries.get(found, never);
  // Neither `null` nor an object without fields may end up in the list. The numeric code 41
  // becomes the string `41`.
  asked[1]?.answer([null, {}, { countryAbbr: 'CH', countryName: 'Switzerland', countryCode: 41 }]);
  expect(found).toHaveBeenLastCalledWith([{ id: 'CH', name: 'Switzerland', code: '41' }]);
  theLanguages.get(found, never);
  asked[2]?.answer([null, {}, { symbol: 'en', name: 'English' }]);
  expect(found).toHaveBeenLastCalledWith([{ id: 'en', name: 'English' }]);
});

test('a conversation keeps its last twenty messages for a week, without duplicates', () => {
  const add = (id: number, age = 0): void =>
    theIMsgs.add('peer', message(`${id}`, { created: new Date(Date.now() - age) }));
  for (let i = 0; i < 25; i++) add(i);
  add(24);
  // At eight days, this message is past the limit of a week when it arrives, so the count stays at
  // twenty.
  add(99, 8 * DAY);
  expect(theIMsgs.count('peer')).toBe(20);
  theIMsgs.read('peer');
  add(100);
  // Reading has brought the count to 0, so 1 stands for the new message alone.
  expect([theIMsgs.count('peer'), theIMsgs.actives()[0]?.last.msgId]).toEqual([1, '100']);

  const stored = JSON.parse(localStorage.getItem('imsgs') ?? '');
  // Ages the messages in the storage itself. When `init` has dropped them all, the conversation
  // goes too, instead of staying as an empty entry.
  for (const message of stored.peer.msgs) message.created = new Date(Date.now() - 8 * DAY);
  localStorage.setItem('imsgs', JSON.stringify(stored));
  theIMsgs.init();
  expect(theIMsgs._storage).toEqual({});
});

test('a read message stays read if another tab writes at the same moment', () => {
  theIMsgs.add('peer', message('seen'));
  const theirs = localStorage.getItem('imsgs') ?? '';
  theIMsgs.read('peer');
  // Puts back the state from before the reading, as a tab that had not yet noticed it would.
  // `catchUp` has to combine both states and store the mark again.
  localStorage.setItem('imsgs', theirs);
  theIMsgs.catchUp();
  expect(JSON.parse(localStorage.getItem('imsgs') ?? '').peer.msgs).toMatchObject([{ _read: 1 }]);
});

test('a letter that arrives out of order is unread, and sorted by time', () => {
  theIMsgs.add('peer', message('seen', { created: new Date(Date.now() - 3 * MINUTE) }));
  theIMsgs.add('peer', message('answer', { created: new Date(Date.now() - 2 * MINUTE), _read: 1 }));
  theIMsgs.read('peer');
  // At 2.5 minutes, the letter belongs between the two others, which are both read. It still
  // counts as unread, because the mark belongs to each message and not to a point in time.
  theIMsgs.add('peer', message('late', { created: new Date(Date.now() - 2.5 * MINUTE) }));
  expect([theIMsgs.count('peer'), theIMsgs._storage.peer?.msgs.map(({ msgId }) => msgId)]).toEqual([
    1,
    ['seen', 'late', 'answer'],
  ]);
});

test('conversations with unread messages come first, and removed messages are returned in order of time', async () => {
  const at = (minutes: number) => ({ created: new Date(Date.now() - minutes * MINUTE) });
  theIMsgs.add('seen', message('3', at(1)));
  theIMsgs.read('seen');
  theIMsgs.add('new', message('1', at(30)));
  theIMsgs.add('new', message('keep', at(20)));
  theIMsgs.add('newer', message('2', at(10)));
  // The conversation `seen` has the latest message, one minute old, but comes last because it is
  // read. Among the unread ones, the latest message decides: 10 minutes before 20.
  expect(theIMsgs.actives().map((chat) => [chat.targetId, chat.new])).toEqual([
    ['newer', 1],
    ['new', 2],
    ['seen', 0],
  ]);
  // The condition selects the messages to remove, across all conversations. Their ages are 30, 10
  // and 1 minutes, hence the order 1, 2, 3. Conversations that become empty disappear.
  const removed = await new Promise<TubeMessage[]>((done) =>
    theIMsgs.pullAll(({ msgId }) => msgId !== 'keep', done),
  );
  expect(removed.map(({ msgId }) => msgId)).toEqual(['1', '2', '3']);
  expect(theIMsgs.actives().map(({ targetId }) => targetId)).toEqual(['new']);
});

test('a second friend request from the same player replaces the first, and requests expire after a day', () => {
  const refused = vi.fn();
  theFRequests.add('me', message('1', { userId: 'moss' }), () => {}, never);
  theFRequests.add('me', message('2', { userId: 'moss' }), never, refused);
  expect(refused).toHaveBeenCalledOnce();
  // The older request may have been answered elsewhere, so the newer one replaces it.
  theFRequests.get('me', (open) => expect(open.map(({ msgId }) => msgId)).toEqual(['2']));
  // The request from `moss` ends up a day and one minute old, the one from `reed` only two
  // minutes.
  later(DAY - MINUTE);
  theFRequests.add('me', message('3', { userId: 'reed' }));
  later(2 * MINUTE);
  theFRequests.init();
  theFRequests.get('me', (left) => expect(left.map(({ userId }) => userId)).toEqual(['reed']));
});

test('team invitations are valid for five days, and none is lost while another one is answered', () => {
  theUser.set({ userId: 'me' });
  const invite = (userId: string, days = 0): TubeMessage =>
    message(userId, {
      userId,
      targetId: 'me',
      created: new Date(Date.now() - days * DAY),
      system: { guildId: `team of ${userId}` },
    });
  const senders = (): string[] => {
    const found = vi.fn();
    theGInvites.get(found);
    return Object.keys(found.mock.calls[0]?.[0]);
  };
  for (const one of [invite('old', 6), invite('moss'), invite('reed')]) theGInvites.add(one);
  expect(senders()).toEqual(['moss', 'reed']);

  const asked = requests();
  const failed = vi.fn();
  theGInvites.accept('old', never, failed);
  // The expired invitation fails without a request, so the first entry of `asked` belongs to
  // `moss`.
  expect(failed).toHaveBeenLastCalledWith(404, { msg: 'Not found', status: 404 });
  theGInvites.accept('moss', never, failed);
  theGInvites.ignore('reed', () => {}, never);
  theGInvites.add(invite('late'));
  asked[0]?.refuse(404, { msg: 'disbanded' });
  expect(failed).toHaveBeenLastCalledWith(404, { msg: 'disbanded' });
  // The refusal with 404 removes the invitation from `moss`. The one from `reed` stays until its
  // own request succeeds, and `late`, added in the meantime, is not overwritten.
  expect(senders()).toEqual(['reed', 'late']);
  // Same sender, but another team: ignoring that invitation must leave the current one from `late`
  // in place. Its request is then cut out of `asked`, so the next one gets index 2 again.
  theGInvites.ignore({ ...invite('late'), system: { guildId: 'their last team' } }, () => {}, never);
  asked.splice(2, 1)[0]?.answer();
  expect(senders()).toEqual(['reed', 'late']);
  asked[1]?.answer();
  expect(senders()).toEqual(['late']);

  theDisplays.set('me', { display: 'Me' });
  theGInvites.accept('late', () => {}, never);
  asked[2]?.answer({});
  // A further request fails here. That must undo neither the new team in the profile nor the name
  // that is already cached.
  asked[3]?.refuse(503, {});
  expect(senders()).toEqual([]);
  expect([theProfiles, theDisplays].map((cache) => cache.getFromCache('me'))).toMatchObject([
    { guildId: 'team of late' },
    { display: 'Me' },
  ]);
});

// The last row matters most: two players without a team have equal values, but are not team mates.
test.each([
  ['team', 'team', true],
  ['team', 'others', false],
  [undefined, undefined, false],
])('players with the teams %s and %s are team mates: %s', (mine, theirs, expected) => {
  theProfiles.set('me', { display: 'Me', guildId: mine });
  theProfiles.set('reed', { display: 'Reed', guildId: theirs });
  const answer = vi.fn();
  theProfiles.areTeamMates('me', 'reed', answer);
  expect(answer).toHaveBeenCalledExactlyOnceWith(expected);
});

test('friends and partners are listed once: online players first, then by name', async () => {
  const names = { a: 'bea', b: 'Abe', c: 'Zoe', d: 'Cy' };
  theFriends.set('me', { _expire: 0, friends: ['a', 'b', 'c'] });
  theRecents.set('me', [{ userId: 'b', game: 'chess' }]);
  // The same partner twice adds one entry, which makes two together with `b`. As `b` is also a
  // friend, the final list has four players, not five.
  theRecents.addBuds('me', [
    { userId: 'd', game: 'chess' },
    { userId: 'd', game: 'chess' },
  ]);
  expect(theRecents.getFromCache('me')).toHaveLength(2);
  for (const [id, display] of Object.entries(names)) theDisplays.set(id, { display });
  for (const id of ['a', 'b']) thePresence.set(id, { online: -5 });
  for (const id of ['c', 'd']) thePresence.set(id, { online: 1 });
  const listed = vi.fn();
  theBuds.get('me', listed, never);
  const order = listed.mock.calls[0]?.[0].map(({ display }: { display: string }) => display);
  expect(order).toEqual(['Cy', 'Zoe', 'Abe', 'bea']);
});

test('a player can be poked once a minute in each game', () => {
  const poke = (game: string): boolean => {
    // Works only because `poke` calls back before it returns.
    let answer = false;
    thePokes.poke(game, 'moss', (allowed) => {
      answer = allowed;
    });
    return answer;
  };
  expect([poke('chess'), poke('chess'), poke('ludo')]).toEqual([true, false, true]);
  // The extra second moves the time safely past the expiry. The poke that is then allowed starts a
  // new minute, so the next one is refused.
  later(MINUTE + 1000);
  expect([poke('chess'), poke('chess')]).toEqual([true, false]);
});

test('display names are trimmed, and misleading or invalid ones are rejected', () => {
  const names = ["  O'Neil_3 ", 'ab ', 'My SupPort', 'Zelvina', 'Zoë', '<b>x</b>', 12];
  // Trimming comes first, which leaves only two characters of `ab `. A value that is not a string,
  // such as 12, gives `null` instead of an error.
  expect(names.map(validateDisplay)).toEqual(["O'Neil_3", null, null, null, null, null, null]);
});

test('the busy indicator appears only if there is a message', () => {
  // The spy replaces `Wait.start`, so no indicator is shown, and only the message passed to it is
  // checked.
  const start = vi.spyOn(Wait, 'start').mockImplementation(() => {});
  Events.onStart();
  Events.start(Events.GetFriends);
  expect(start).not.toHaveBeenCalled();
  Events.start(Events.GetFriends, 'Fetching friends');
  expect(start).toHaveBeenCalledWith('Fetching friends');
});
