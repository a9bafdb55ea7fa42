/*
 * Checks which requests the methods of User send, without a server: http.request is replaced, and
 * its arguments are compared. The table covers method, address and body, including encoding and
 * left-out query values. The last test is about order, so its assertions run inside the replaced
 * request.
 */
import { expect, test, vi } from 'vitest';
import { theGames } from '../vod/caches/games.ts';
import { theMessages } from '../vod/caches/messages.ts';
import { http } from '../vod/http.ts';
import { User } from './user.ts';

/**
 * Stands in for callbacks, which are not called here because the replaced request gives no answer.
 */
const nothing = (): void => {};

// Each row holds a name, the call, the expected method and address without the common prefix, and
// the body if there is one.
test.each<[string, (me: User) => void, string, unknown?]>([
  ['a level', (me) => me.getLevel('g', 3, {}, nothing, nothing), 'GET levels/g/3'],
  [
    'a level after a move',
    (me) => me.getLevel('g', 3, { move: 'a+b c' }, nothing, nothing),
    'GET levels/g/3?move=a%2Bb%20c',
  ],
  ['a word', (me) => me.define('c+', nothing, nothing), 'GET defines/c%2B'],
  [
    'players to remove',
    (me) => me.kickUser('g', '7', ['a', 'b'], nothing, nothing),
    'DELETE games/g/7/users/a,b',
  ],
  ['all feeds', (me) => me.feeds('x,mail', {}, nothing, nothing), 'GET feeds/me/x,mail?la=0'],
  [
    'marked feeds',
    (me) => me.feeds('x,mail', { since: 5, ass: true }, nothing, nothing),
    'GET feeds/me/x,mail?la=5&ass=1',
  ],
  [
    'texts',
    (me) => me.dictionaries('g', 'en', { noMerge: true }, nothing, nothing),
    'GET dictionaries/g/en?merge=0',
  ],
  [
    'a score',
    (me) => me.submitScore('g', 'k', 9, 'up', nothing, nothing),
    'POST leaders/g?size=51',
    { _k: 'k', score: 9, move: 'up' },
  ],
  [
    'a comment',
    (me) => me.postComment('wall', 'a', 'Hi', nothing, nothing),
    'POST comments/a/wall',
    { text: 'Hi' },
  ],
])('sends the right request for %s', (_, ask, expected, expectedBody) => {
  const request = vi.spyOn(http, 'request').mockReturnValue({ abort: nothing, header: () => null });
  const me = new User();
  me.userId = 'me';
  ask(me);
  const [method, url, , body] = request.mock.lastCall ?? [];
  expect(`${method} ${url}`.replace('/gc/kp/1/', '')).toBe(expected);
  // Without a body, this compares undefined with undefined, so a row that lists no body also
  // proves that none is sent.
  expect(body && JSON.parse(String(body))).toEqual(expectedBody);
  request.mockRestore();
});

test('leaving a game deletes it from the caches before the request is sent', () => {
  const me = new User();
  me.userId = 'me';
  theGames.set('7', { gameId: '7', game: 'g', users: [] });
  theMessages.add('7', { msgId: 'm', created: 0, gameId: '7' });
  const request = vi.spyOn(http, 'request').mockImplementation((method, url, headers) => {
    expect([method, url, headers]).toEqual(['DELETE', '/gc/kp/1/games/g/7/users/me', { sync: 1 }]);
    // Checked at the moment of sending. After leaveGame() has returned, the same check could not
    // show which came first.
    expect([theGames.getFromCache('7'), theMessages.getFromCache('7')]).toEqual([null, null]);
    return { abort: nothing, header: () => null };
  });
  me.leaveGame('g', '7', true);
  // Without a request, the assertions above would not run and the test would pass unnoticed.
  expect(request).toHaveBeenCalledOnce();
  request.mockRestore();
});
