import { expect, test } from 'vitest';
import type { FarmComment, FarmerProfile } from '../../src/fyn/api/records.ts';
import { farmClient, newMessages, serve, world } from '../testing.ts';

serve();

test('the owner is notified of a comment and can delete all comments, other players only their own', async () => {
  const ask = world('comments');
  const [fern, moss] = [await farmClient(ask, 'fern'), await farmClient(ask, 'moss', 'fern')];
  const path = `/1/user/${fern.me}/comments`;
  const read = async () =>
    (
      await ask<{ comments: FarmComment[]; count: number }>(
        'GET',
        `/fynapi${path}?offset=0&size=1`,
        undefined,
        'fern',
      )
    ).body;
  await moss.act('POST', path, { msg: ' Nice corn ' });
  await fern.act('POST', path, { msg: 'Thanks' });
  const { comments, count } = await read();
  expect([comments.map(({ msg }) => msg), count]).toEqual([['Thanks'], 2]);
  const [letter] = await newMessages(ask, 'fern');
  expect(letter?.system).toMatchObject({ fynUpdate: 'comment', data: { comment: 'Nice corn' } });

  expect((await moss.act('DELETE', `${path}/${comments[0]?._id}?type=message`)).status).toBe(403);
  expect((await moss.act('DELETE', path)).status).toBe(403);
  await fern.act('DELETE', path);
  expect((await read()).count).toBe(0);
});

test('friends see requests for help, and load only the new entries of the feed', async () => {
  const ask = world('feeds');
  const [fern, moss] = [await farmClient(ask, 'fern'), await farmClient(ask, 'moss')];
  const news = async (since: number) => {
    const path = `/gc/kp/1/feeds/${moss.me}/cloddale,mail?la=${since}&ass=1`;
    return (await ask<{ feeds: { created: number; msg: object }[] }>('GET', path, undefined, 'moss')).body
      .feeds;
  };
  await fern.act('GET', '/plot/0_1/help');
  await fern.act('POST', '/user/broadcast', { message: 'Rain!' });
  const feeds = await news(0);
  expect(feeds.map(({ msg }) => msg)).toMatchObject([
    { feedType: 'needsHelp', crd: '0_1', plotType: 'Carrot' },
    { feedType: 'broadcast', text: 'Rain!' },
  ]);
  expect(await news(feeds[0]?.created ?? 0)).toHaveLength(1);
  expect(await news(feeds[1]?.created ?? 0)).toEqual([]);
});

test('a farmer can be rated, marked as a favourite, and renamed for a price that rises each time', async () => {
  const ask = world('farmers');
  const [fern, moss] = [await farmClient(ask, 'fern'), await farmClient(ask, 'moss')];
  await moss.act('POST', `/1/user/${fern.me}/farmerRating/1`, {});
  const { body } = await ask<{ users: Record<string, FarmerProfile> }>(
    'GET',
    `/fynapi/1/profiles/${fern.me}`,
    undefined,
    'moss',
  );
  expect(body.users[fern.me]).toMatchObject({ farmerRating: 1, numCompletedTrophies: 1 });
  expect((await moss.act('POST', `/1/friends/fav/${fern.me}`, {})).body).toEqual([fern.me]);
  expect((await moss.act('DELETE', `/1/friends/fav/${fern.me}`)).body).toEqual([]);

  const rename = async (display: string) =>
    (await fern.act('PUT', `/1/user/${fern.me}/display`, { display })).status;
  expect([await rename('Moss'), await rename('Fernanda'), await rename('Fernie')]).toEqual([409, 200, 200]);
  expect((await moss.act('GET', `/1/user/${fern.me}/display`)).body).toMatchObject({
    history: ['Fernanda', 'Fern'],
  });
  expect((await fern.act('GET', '/user')).Wallet).toEqual({ points: 70 });
});
