/*
 * Checks the news cache and the reading of many farms at once against a new test world. Each test
 * starts with `fern` signed in, while `shout` broadcasts as `moss`. `texts` reduces the cached
 * entries to their text or type, so that order and duplicates can be compared.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { http } from '../../vod/http.ts';
import { ask, newWorld } from '../../vod/testing.ts';
import { theUser } from '../../vod/users.ts';
import { createApi } from '../api/fynAPI.ts';
import { fyn } from '../fyn.ts';
import { theFarmStatus } from './farmers.ts';
import { theFeeds } from './feeds.ts';

beforeEach(async () => {
  await newWorld('feeds');
  fyn.api = createApi();
  await new Promise<void>((done, fail) => theUser.me('fern', () => done(), fail));
  http.apiKey = 'fern';
});

const shout = (message: string): Promise<unknown> =>
  ask('POST', '/fynapi/user/broadcast', { message }, 'moss');
const texts = (): unknown[] => theFeeds.all().map(({ msg }) => msg.text ?? msg.feedType);

test('each news entry appears once, latest first, and only the last fifty are kept', async () => {
  const onNews = vi.fn();
  await shout('Hello');
  theFeeds.read(onNews);
  // This request may return "Hello" again. `read` then finds nothing newer than `last_access`, and
  // does not call `onNews` a second time.
  theFeeds.read(onNews);
  await vi.waitFor(() => expect(texts()).toEqual(['Hello']));
  theFeeds.add({ msg: { feedType: 'promoReward' } });
  await shout('Good night');
  theFeeds.read(onNews);
  await vi.waitFor(() => expect(texts()).toEqual(['Good night', 'promoReward', 'Hello']));
  expect(onNews).toHaveBeenCalledTimes(2);
  // With the three entries from before, this makes 63. The oldest 13 are dropped, so "10" to "59"
  // stay.
  for (let i = 0; i < 60; i++) theFeeds.add({ msg: { feedType: String(i) } });
  expect([texts().length, texts()[0]]).toEqual([50, '59']);
});

test('a long list of farms is requested in groups, and reports its progress', async () => {
  const strangers = Array.from({ length: 144 }, (_, i) => `nobody${i}`);
  const progress = vi.fn();
  const farms = await new Promise<Record<string, unknown>>((done) =>
    theFarmStatus.onChunk(progress).all([theUser.userId, ...strangers], done),
  );
  // The 144 strangers and the player's own farm make 145, the total in both reports.
  expect(progress.mock.calls.map(([, total]) => total)).toEqual([145, 145]);
  expect(progress).toHaveBeenLastCalledWith(145, 145);
  expect(farms[theUser.userId]).toMatchObject({ needsAttn: expect.any(Number) });
  expect(farms.nobody143).toEqual({ farmStatus: 'good', helpCounts: 0 });
});
