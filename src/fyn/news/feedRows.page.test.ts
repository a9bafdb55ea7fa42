/*
 * Checks how feed records become rows of news, and how the panel and shared auctions show them.
 * Before each test, a new world is set up with a signed-in player, because both the rows and the
 * panel depend on who that is. The helpers rowsOf and idOf wrap callbacks in promises, so that
 * tests can await them. Tests that render use a stage and poll with vi.waitFor, since the content
 * may appear after the call has returned.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { string } from '../../core/strings.ts';
import { make } from '../../platform/dom.ts';
import { http } from '../../vod/http.ts';
import { newWorld } from '../../vod/testing.ts';
import { User } from '../../vod/user/user.ts';
import { theUser } from '../../vod/users.ts';
import { stage } from '../../widgets/testing.ts';
import { createApi } from '../api/fynAPI.ts';
import type { Feed } from '../api/records.ts';
import { fyn } from '../fyn.ts';
import { theFeeds } from '../models/feeds.ts';
import { theItem } from '../models/items.ts';
import '../market/texts.ts';
import '../texts.ts';
import '../../kp/texts.ts';
import { type FeedRow, fetchFeeds } from './feedRows.ts';
import { showFeeds } from './feedsPanel.ts';
import { showSharedAuctions } from './sharedAuctions.ts';

beforeEach(async () => {
  await newWorld('news');
  fyn.api = createApi();
  // Waits for the user, because tests read theUser straight away. A failure rejects the promise
  // and so fails the test here.
  await new Promise<void>((done, fail) => theUser.me('fern', () => done(), fail));
  http.apiKey = 'fern';
});

/**
 * Supplies the required fields, so that a test names just those it is about. The spread is
 * shallow: a given msg replaces the default one entirely and needs its own feedType.
 */
const rowsOf = (...feeds: Partial<Feed>[]): Promise<FeedRow[]> =>
  new Promise((done) =>
    fetchFeeds(
      feeds.map((feed) => ({ created: 1, msg: { feedType: '' }, ...feed })),
      done,
    ),
  );
const idOf = (key: string): Promise<number> =>
  new Promise((done) => theItem.one(key, ({ itemId }) => done(itemId)));

test('news contain the names of items and players, lead to their subject, and are not repeated', async () => {
  const [corn, honey] = await Promise.all([idOf('Corn'), idOf('Honey')]);
  // Eight records lead to five rows. The second differs from the first only in syncId and counts
  // as a repeat; the fertilized record with an unknown item and the one with an empty feedType
  // give no row. In itemApplied, a single unknown item is enough to turn both names into Unknown,
  // although Corn exists.
  const rows = await rowsOf(
    { userId: 'a', msg: { feedType: 'needsHelp', plotType: 'Pumpkin' } },
    { userId: 'a', msg: { feedType: 'needsHelp', plotType: 'Pumpkin', syncId: 2 } },
    { userId: 'b', msg: { feedType: 'needsHelp', plotType: 'greenhouse' } },
    { userId: 'a', msg: { feedType: 'itemApplied', itemId: corn, targetItem: { itemId: honey } } },
    { userId: 'a', msg: { feedType: 'itemApplied', itemId: corn, targetItem: { itemId: 999999 } } },
    { userId: 'a', msg: { feedType: 'fertilized', itemId: 999999 } },
    { userId: 'a', targetId: 'c', msg: { feedType: 'giftedItem' } },
    { userId: 'a', msg: { feedType: '' } },
  );
  expect(rows.map(({ text }) => make('p', '', text).textContent)).toEqual([
    'Someone could use some help with Pumpkin.',
    'Someone could use some help with greenhouse.',
    'Someone has used Corn on Honey.',
    'Someone has used Unknown on Unknown.',
    'Someone has a gift for Someone.',
  ]);
  // A gift leads to the farm of its receiver, c, not to that of the giver, a.
  expect(rows.at(-1)?.goal).toEqual({ kind: 'farm', userId: 'c' });
});

test('if a friend recommends a farmer, the news are marked as personal and show the farmer’s picture', async () => {
  const [row] = await rowsOf({
    userId: 'a',
    targetId: theUser.userId,
    msg: { feedType: 'shareFarmer', farmerId: 'c' },
  });
  // The row is about the player because targetId is their own id, while its goal is the
  // recommended farmer, not the friend who sent it.
  expect([row?.about, row?.goal]).toEqual(['me', { kind: 'farm', userId: 'c' }]);
  expect(String(row?.image)).toContain('data-userid="c"');
});

test('a shared auction shows its current state, if it still exists', async () => {
  const share = (lstngd: number): Partial<Feed> => ({
    userId: 'a',
    msg: { feedType: 'shareAuction', text: 'Cheap!', callback: { CGI: { lstngd } } },
  });
  const rows = await rowsOf(share(1001), share(999999));
  // Elements match the rows by index. The message paragraph and the thing span are the places
  // where the auction's text and picture are expected.
  const elements = rows.map(({ text }) => make('li', '', make('p', 'message', text), make('span', 'thing')));
  stage().append(...elements);
  showSharedAuctions(rows, elements);
  // The price and bids appear later, so this has to poll. Once they are there, the missing auction
  // is expected to have kept its general sentence.
  await vi.waitFor(() => expect(elements[0]?.textContent).toMatch(/“Cheap!”\s*40\s*Bids: 0/));
  expect(elements[0]?.querySelector('.thing img')).not.toBeNull();
  expect(elements[1]?.textContent).toBe('“Cheap!”An auction that may be for you.');
});

test('only a player without news is led to other farmers', async () => {
  new User().initUser(theUser.get());
  const place = stage();
  const rows = async (): Promise<number> => {
    showFeeds(place);
    await vi.waitFor(() => expect(place.querySelector('.feeds')).not.toBeNull());
    return place.querySelectorAll('.feedsBlock').length;
  };
  const others = (): boolean =>
    [...place.querySelectorAll('button')].some(
      ({ textContent }) => textContent === string('labelFindNewFrd'),
    );
  vi.spyOn(theFeeds, 'all').mockReturnValue([]);
  // Array elements are evaluated in order, so others() looks for the button only after rows() has
  // waited for the panel.
  expect([await rows(), others()]).toEqual([0, true]);
  vi.mocked(theFeeds.all).mockReturnValue([{ created: 1, userId: 'a', msg: { feedType: 'needsHelp' } }]);
  expect([await rows(), others()]).toEqual([1, false]);
});

test('a friend’s broadcast is a single button, even if it mentions a player', async () => {
  new User().initUser(theUser.get());
  const msg = { feedType: 'broadcast', text: 'Hello @Moss, come over!' };
  vi.spyOn(theFeeds, 'all').mockReturnValue([{ created: 1, userId: 'a', msg }]);
  const place = stage();
  showFeeds(place);
  await vi.waitFor(() => expect(place.querySelector('button.message')?.textContent).toContain('come over!'));
});
