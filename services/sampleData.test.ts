/*
 * Changes worlds through the /local routes and checks what players can then read from the ordinary
 * ones. Each test has a world of its own name, and asks for fern's userId early because later
 * paths contain it.
 */
import { expect, test } from 'vitest';
import type { Photo, TeamRecord } from '../src/vod/records.ts';
import { newMessages, serve, who, world } from './testing.ts';

serve();

test('a world with sample data has messages in chronological order, friends, a full team and several pages of leaderboards', async () => {
  const ask = world('life');
  await ask('POST', '/local/life', {});
  const { userId } = await who(ask, 'fern');
  const all = await newMessages(ask, 'fern');
  // Entries may carry system instead of msg, so they are left out before the types are compared;
  // the list may hold further types, in any order.
  const written = all.filter(({ msg }) => msg);
  expect(written.map(({ msg }) => msg?.type)).toEqual(
    expect.arrayContaining([101, 303, 304, 305, 306, 324, 325, 326, 327, 330]),
  );
  const times = all.map(({ created }) => String(created));
  expect(times).toEqual(times.toSorted());
  const { body: friends } = await ask<string[]>('GET', `/1/contacts/${userId}/friends`);
  expect(friends.length).toBeGreaterThan(20);

  const find = async (query: string) =>
    (await ask<TeamRecord[]>('GET', `/1/guilds/search/*?offset=0&size=99&pub=1&${query}`)).body;
  const [open, joinable] = [await find('maxLevel=null&members=10'), await find('maxLevel=1&members=9')];
  expect(open.length).toBeGreaterThan(15);
  // A team with c of 10 passes the search with members=10 but must be missing at members=9.
  expect([open.some(({ c }) => c === 10), joinable.some(({ c }) => c === 10)]).toEqual([true, false]);
  expect((await find('casual=2&focus=2')).map(({ name }) => name)).toEqual(['Salty Hooks', 'Low Tide']);

  const { body: boards } = await ask<{ ids: string[] }>('GET', '/gc/kp/1/configs/boards');
  // Takes the first board whose ID is 22_ and exactly eight digits; it needs more than 15 rows,
  // board 1 more than 40.
  const past = boards.ids.find((id) => /^22_\d{8}$/.test(id));
  for (const [board, least] of [
    [1, 40],
    [past, 15],
  ] as const) {
    const { body: rows } = await ask<object[]>('GET', `/gc/kp/1/gleaders/${board}?offset=0&size=99`);
    expect(rows.length).toBeGreaterThan(least);
  }
});

test('a new photo is hidden from other players until it is approved', async () => {
  const ask = world('photos');
  const { userId } = await who(ask, 'fern');
  const album = async (key = 'fern') =>
    (await ask<Photo[]>('GET', `/1/albums/${userId}`, undefined, key)).body;
  await ask('PUT', `/1/photos/profiles/${userId}`, 'data:image/jpeg;base64,AAAA', 'fern');
  const [photo] = await album();
  expect(photo).toMatchObject({ pending: 1 });
  expect(await album('moss')).toEqual([]);
  // Moss reads once before the approval, so the second read shows what the approval added at the
  // end.
  await newMessages(ask, 'moss');
  await ask('POST', '/local/approve', { to: 'fern' });
  expect(await album()).toEqual([{ pid: photo?.pid, pending: 0 }]);
  expect((await newMessages(ask, 'moss')).at(-1)?.system).toEqual({ pid: photo?.pid, pending: 0 });
});
