/*
 * Tests messages, friendships, profiles, photos, forums and matchmaking by sending HTTP requests
 * to a served test server. Each test opens a world under its own name and gets an `ask` function
 * for it, so players and messages of one test stay out of the others. Players act through keys
 * such as 'fern' and 'moss', and `poll` reads what has arrived for one of them. Within a test the
 * order of requests matters, because later expectations build on the state that earlier requests
 * left behind.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { Profile, Subject, Topic, TubeMessage } from '../../src/vod/records.ts';
import { type Ask, serve, who, world } from '../testing.ts';

/**
 * The address is read through a function call inside the tests. Only requests that bypass `ask`,
 * because they set their own cookies or load images, need it.
 */
const origin = serve();
// With a frozen clock, the next request always counts as immediate, even on a busy machine.
beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'] }));
// Restoring the real clock keeps a time set with `setSystemTime` from leaking into the next test.
// Only `Date` is replaced, so timers and network waits run normally throughout.
afterEach(() => void vi.useRealTimers());

/**
 * Looks up the player's current channel ID on each call, then reads that channel. The mark is the
 * time of the last message that the client has stored; without one, or with 0 or NaN, the request
 * carries no `la` parameter.
 */
const poll = async (ask: Ask, key: string, mark?: number): Promise<TubeMessage[]> => {
  const { tubeId } = await who(ask, key);
  return (await ask<TubeMessage[]>('GET', `/1/tubes/${tubeId}${mark ? `?la=${mark}` : ''}`, undefined, key))
    .body;
};
/**
 * A message without text yields undefined instead of being skipped, so an unexpected system
 * message makes a comparison fail.
 */
const words = (messages: TubeMessage[]): unknown[] => messages.map(({ msg }) => msg?.text);
/**
 * The appended Z makes the timestamp count as UTC; otherwise the result would depend on the time
 * zone of the machine. A missing message gives NaN, which `poll` treats as no mark.
 */
const timeOf = (message: TubeMessage | undefined): number => Date.parse(`${message?.created}Z`);

test('a message reaches its recipient, but no player in another world', async () => {
  const ask = world('messages');
  const moss = await who(ask, 'moss');
  // Not awaited yet: the poll has to be under way while the message is sent, and awaiting it here
  // would ask for a message that nobody has sent.
  const waiting = poll(ask, 'moss');
  const text = { text: 'Hello', type: 101, _echo: 1 };
  const { body: sent } = await ask<TubeMessage>('POST', `/1/imsgs/${moss.userId}`, text, 'fern');
  const [received] = await waiting;
  expect(received).toMatchObject({ msgId: sent.msgId, targetId: moss.userId, msg: { text: 'Hello' } });
  // The sender's own channel carries the message as well, here sent with `_echo: 1`.
  expect(words(await poll(ask, 'fern'))).toEqual(['Hello']);
  const elsewhere = world('elsewhere');
  // The channel ID comes from the first world, so the same key is refused with it in the second
  // one.
  expect((await elsewhere('GET', `/1/tubes/${moss.tubeId}`, undefined, 'moss')).status).toBe(409);
});

test('messages are sent again until the client has stored them, and never after that', async () => {
  const ask = world('again');
  const send = (text: string) => ask('POST', '/local/message', { to: 'moss', message: { msg: { text } } });
  // Two seconds are enough for the next request to no longer count as immediate, so that only its
  // mark tells what has arrived.
  const later = (): unknown => vi.setSystemTime(Date.now() + 2000);

  await send('one');
  // The next poll fails without a response. The message 'one' must therefore still be waiting for
  // the poll after it.
  await ask('POST', '/local/fail', { path: '/1/tubes/', status: 0 });
  await expect(poll(ask, 'moss')).rejects.toThrow();
  const first = await poll(ask, 'moss');
  await send('two');
  // An immediate request proves that the last response has arrived, although it still has the old mark.
  expect([words(first), words(await poll(ask, 'moss'))]).toEqual([['one'], ['two']]);
  later();
  // The mark is the time of 'one', which confirms that message but not 'two'. As the request is
  // not immediate, 'two' is sent a second time.
  const again = await poll(ask, 'moss', timeOf(first[0]));
  expect(words(again)).toEqual(['two']);
  later();
  await send('three');
  // Now the mark confirms 'two' as well, so only the message sent since then is left.
  expect(words(await poll(ask, 'moss', timeOf(again[0])))).toEqual(['three']);
});

test('if two pages of one player wait for messages, only the newer one receives them', async () => {
  const ask = world('pages');
  const { tubeId } = await who(ask, 'moss');
  const older = ask('GET', `/1/tubes/${tubeId}`, undefined, 'moss');
  const newer = ask<TubeMessage[]>('GET', `/1/tubes/${tubeId}`, undefined, 'moss');
  // No message has been sent yet, so the first request to finish is the one that was displaced,
  // with status 410.
  expect((await Promise.race([older, newer])).status).toBe(410);
  await ask('POST', '/local/message', { to: 'moss', message: { msg: { text: 'Hello' } } });
  // Sorting makes the check independent of which of the two requests reached the server first.
  expect((await Promise.all([older, newer])).map(({ status }) => status).sort()).toEqual([200, 410]);
});

test('players send and accept friend requests, which expire after a day', async () => {
  const ask = world('friends');
  const [fern, moss] = [await who(ask, 'fern'), await who(ask, 'moss')];
  const request = (userId: string) => ask('POST', `/1/contacts/${fern.userId}/friends`, [{ userId }], 'fern');
  // Sends the requests one after another, because the status of each can depend on the one before
  // it.
  const statuses = async (...ids: string[]): Promise<number[]> => {
    const found: number[] = [];
    for (const id of ids) found.push((await request(id)).status);
    return found;
  };
  // Fern and moss start as friends, hence 304. Asking oneself gives 405, and an unknown ID gives
  // 404.
  expect(await statuses(fern.userId, moss.userId, 'nobody')).toEqual([405, 304, 404]);
  // Ending the friendship makes real requests possible. Moss learns of it through a `sync`
  // message, which is read first so that the next poll starts with the request.
  await ask('DELETE', `/1/contacts/${fern.userId}/friends/${moss.userId}`, undefined, 'fern');
  expect((await poll(ask, 'moss'))[0]?.system).toEqual({ sync: 1 });
  // The second request meets the first, which is still open.
  expect(await statuses(moss.userId, moss.userId)).toEqual([200, 409]);

  const [asked] = await poll(ask, 'moss');
  // 25 hours are 90,000,000 milliseconds, one hour more than the request is valid.
  await ask('POST', '/local/clock', { advance: 25 * 3_600_000 });
  const accept = (rid: unknown) => ask('POST', `/1/contacts/${moss.userId}/friends`, { rid }, 'moss');
  expect((await accept(asked?.system?.rid)).status).toBe(404);
  // The expired request no longer blocks a new one. Moss then asks too, so that each player has an
  // open request when moss accepts.
  await request(moss.userId);
  await ask('POST', `/1/contacts/${moss.userId}/friends`, [{ userId: fern.userId }], 'moss');
  const [renewed] = await poll(ask, 'moss');
  expect(await accept(renewed?.system?.rid)).toEqual({ status: 200, body: fern.userId });
  // Fern's channel also holds earlier messages, such as the request from moss, so only the last
  // one is compared.
  expect((await poll(ask, 'fern')).at(-1)).toMatchObject({ userId: moss.userId, system: { friend: 1 } });
  expect((await ask('GET', `/1/contacts/${fern.userId}/friends`)).body).toContain(moss.userId);
  // The friendship has removed the requests of both players.
  await ask('DELETE', `/1/contacts/${fern.userId}/friends/${moss.userId}`, undefined, 'fern');
  // A leftover request would give 409 here, as it did above.
  expect(await statuses(moss.userId)).toEqual([200]);
});

test('the first player to sign up after opening a friend’s link becomes a friend of that player', async () => {
  const ask = world('links');
  const { userId } = await who(ask, 'fern');
  const { body: link } = await ask<{ token: string }>('POST', '/token/', { expiry: 60 }, 'fern');
  // Sent without `ask`, because the cookie has to name both the world and the invitation.
  const response = await fetch(`${origin()}/1/users/register`, {
    method: 'POST',
    headers: { cookie: `world=links; invitation=${link.token}` },
    body: JSON.stringify({ email: 'new@farm.example', password: 'melons' }),
  });
  const made: { userId: string } = await response.json();
  expect((await ask('GET', `/1/contacts/${userId}/friends`)).body).toContain(made.userId);
  // The browser forgets the invitation.
  expect(response.headers.get('set-cookie')).toMatch(/^invitation=;.*Max-Age=0/);
});

test('a display name can be set only once, and every player has a picture', async () => {
  const ask = world('profiles');
  const { body: guest } = await ask<{ userId: string; apiKey: string }>('POST', '/1/users/register', {
    deviceId: 'phone-2',
  });
  const rename = async (display: string) =>
    (await ask('POST', `/1/profiles/${guest.userId}/default`, { display }, guest.apiKey)).status;
  const statuses = [];
  for (const name of ['Jo', 'Zelv staff', '<b>Joan</b>', 'fern', 'Joan', 'Joan B'])
    statuses.push(await rename(name));
  // 'Jo' is shorter than three characters, 'Zelv staff' contains a reserved word, the angle
  // brackets are not allowed, and 'fern' is taken. 'Joan' is accepted, after which even a valid
  // name is refused with 405. The order therefore matters: after the first success, the other
  // errors could no longer appear.
  expect(statuses).toEqual([400, 400, 400, 409, 200, 405]);

  // Four bytes are enough, because the server keeps an upload as received and does not decode the
  // image. The download can then be compared byte by byte.
  const jpeg = Buffer.from([0xff, 0xd8, 0xff, 0xd9]);
  const upload = `data:image/jpeg;base64,${jpeg.toString('base64')}`;
  await ask('PUT', `/1/photos/profiles/${guest.userId}`, upload, guest.apiKey);
  const { body: profiles } = await ask<Record<string, Profile>>(
    'GET',
    `/1/profiles/${guest.userId},/display`,
  );
  const id = profiles[guest.userId]?.photoId;
  const headers = { cookie: 'world=profiles' };
  const photo = await fetch(`${origin()}/im/im/profile/${id}/100/100/1/1/${id}.png`, { headers });
  expect(Buffer.from(await photo.arrayBuffer())).toEqual(jpeg);
  const avatar = await fetch(`${origin()}/ZelvPlay/avatars/f-nice-04_2.png`);
  expect(avatar.headers.get('content-type')).toBe('image/png');
});

test('players write in the forums, and a moderator can lock threads and ban players', async () => {
  const ask = world('forums');
  const fern = await who(ask, 'fern');
  const { body: categories } = await ask<{ _id: string }[]>('GET', '/1/forums/categories');
  const { body: topics } = await ask<Topic[]>('GET', `/1/forums/topics/${categories[0]?._id}`);
  const topic = `/1/forums/subjects/${topics[0]?._id}`;
  const { body: thread } = await ask<Subject>('POST', topic, { subject: 'Rain' }, 'fern');
  const posts = `/1/forums/posts/${thread._id}`;
  const write = async (text: string) => (await ask('POST', posts, { text }, 'fern')).status;
  // The limit is 400 characters, so 401 are too many, and a text of only spaces counts as empty.
  expect([await write('At last'), await write(' '), await write('x'.repeat(401))]).toEqual([200, 400, 413]);
  // Only the accepted post is counted; the two refused ones leave no trace in the thread.
  expect((await ask<Subject[]>('GET', `${topic}?offset=0&size=3`)).body).toMatchObject([{ count: 1 }]);
  const lounge = topics.find(({ mreq }) => mreq === 'vip')?._id;
  expect((await ask('POST', `/1/forums/subjects/${lounge}`, { subject: 'Hi' }, 'fern')).status).toBe(405);

  expect((await ask('PUT', `${topic}/${thread._id}/lock`, true, 'moss')).status).toBe(403);
  await ask('POST', '/local/player', { to: 'moss', isMod: true });
  expect((await ask('PUT', `${topic}/${thread._id}/lock`, true, 'moss')).body).toMatchObject({ lock: 1 });
  expect(await write('More')).toBe(406);
  const ban = { userId: fern.userId, duration: 5, reason: 'Shouting' };
  await ask('POST', '/1/forums/bans', ban, 'moss');
  // The thread is still locked, yet the status is 403 and not 406: a ban is reported before a
  // lock.
  expect(await ask('POST', posts, { text: 'More' }, 'fern')).toMatchObject({
    status: 403,
    body: { reason: 'Shouting', duration: expect.any(Number) },
  });
});

test('two players who search for the same game are matched', async () => {
  const ask = world('lobby');
  const look = (key: string) => ask<{ gameId: string }>('POST', '/gc/kp/1/games/chess', {}, key);
  // With nobody to play against, the first search only leaves fern waiting. The second search gets
  // the game in its response, while fern learns of it through the channel.
  expect((await look('fern')).status).toBe(202);
  const { body: game } = await look('moss');
  expect((await poll(ask, 'fern'))[0]).toMatchObject({ gameId: game.gameId, game: { game: 'chess' } });
  await ask('POST', `/1/games/${game.gameId}/messages`, { text: 'Your turn' }, 'moss');
  // The start of the game is not repeated, because an immediate second poll confirms the first
  // one.
  expect(words(await poll(ask, 'fern'))).toEqual(['Your turn']);
  // Reed is not one of the two players of this game.
  expect((await ask('POST', `/1/games/${game.gameId}/messages`, { text: 'Hi' }, 'reed')).status).toBe(403);
});
