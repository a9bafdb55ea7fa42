/*
 * Tests the trophy dialog and the shelves of trophies in a page, with answers from a test world
 * that is set up again before each test. Single answers are replaced through `/local/fail`, which
 * serves for failures as well as for prepared bodies. As the screens load their data
 * asynchronously, the tests wait for an element or a text before they check anything.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { partOf } from '../../platform/dom.ts';
import { http } from '../../vod/http.ts';
import { ask, newWorld } from '../../vod/testing.ts';
import { theUser } from '../../vod/users.ts';
import { press } from '../../widgets/pressable.ts';
import { stage } from '../../widgets/testing.ts';
import { createApi } from '../api/fynAPI.ts';
import { fyn } from '../fyn.ts';
import { theItem } from '../models/items.ts';
import { clearTrophyCache } from '../models/trophies.ts';
import '../texts.ts';
import '../ui/texts.ts';
import { showBlings } from './blingView.ts';
import { viewTrophy } from './trophy.ts';

beforeEach(async () => {
  await newWorld('trophies');
  fyn.api = createApi();
  await new Promise<void>((done, fail) => theUser.me('fern', () => done(), fail));
  http.apiKey = 'fern';
});

test('only a trophy that the player has won can be shown on the farm', async () => {
  const moss = await ask<string>('GET', '/1/names/Moss');
  const offers = async (userId: string, key: string): Promise<boolean> => {
    const { itemId, itemDisplayName } = await new Promise<{ itemId: number; itemDisplayName: string }>(
      (found) => theItem.one(key, found),
    );
    // With the previous dialog gone, the title awaited below can only belong to the one opened
    // next.
    document.getElementById('viewTrophy')?.remove();
    viewTrophy(userId, itemId);
    await vi.waitFor(() =>
      expect(document.querySelector('#viewTrophy .title')?.textContent).toBe(itemDisplayName),
    );
    // Title and button are part of the same markup, so once the title is there, a missing button
    // is final.
    return Boolean(document.querySelector('#viewTrophy .setBling'));
  };
  expect(await offers(theUser.userId, 'FirstFruits')).toBe(true);
  expect(await offers(theUser.userId, 'GreenThumb')).toBe(false);
  expect(await offers(moss, 'FirstFruits')).toBe(false);
  // The server may not send the quests of a hidden trophy.
  const body = { isHiddenTrophy: 1, numQuests: 2, numCompletedQuests: 1 };
  // Without quests there are no lines to check, and the counts decide: 1 of 2 is not enough.
  // `every` alone would accept the empty list.
  await ask('POST', '/local/fail', { path: '/bling/trophy/', status: 200, body });
  expect(await offers(theUser.userId, 'NightOwl')).toBe(false);
});

test('a shelf that could not be loaded has a button to try again', async () => {
  const place = stage();
  place.id = 'main';
  await ask('POST', '/local/fail', { path: '/tInProgress', status: 500 });
  showBlings(theUser.userId);
  // The button only appears after the failed request, and the text for an empty shelf only after a
  // second one that succeeds.
  press(await vi.waitUntil(() => place.querySelector<HTMLElement>('.progress > .button')));
  await vi.waitFor(() =>
    expect(place.querySelector('.progress')?.textContent).toBe('There is nothing here yet.'),
  );
});

test('a shelf without trophies does not scroll, since the keyboard could not reach its end', async () => {
  const place = stage(280, 600);
  place.id = 'main';
  showBlings(theUser.userId);
  await vi.waitUntil(() => place.querySelector('.progress > .vacant'));
  // `scrollWidth` exceeds `clientWidth` as soon as the content overflows sideways.
  const { scrollWidth, clientWidth } = partOf(place, 'progress', HTMLElement);
  expect(scrollWidth).toBe(clientWidth);
});

test('when a trophy changes, its shelf is updated and nothing scrolls back', async () => {
  const place = stage(280, 300);
  place.id = 'main';
  showBlings(theUser.userId);
  // Both shelves must have content before the scroll position is set, or a late answer could still
  // change the height.
  await vi.waitUntil(
    () => place.querySelector('.progress > .vacant') && place.querySelector('.categories > *'),
  );
  const view = partOf(place, 'blings', HTMLElement);
  // Without a limited height and its own overflow, the view could not scroll and `scrollTop` would
  // stay 0.
  Object.assign(view.style, { height: '300px', overflow: 'auto' });
  view.scrollTop = 50;
  const { itemId } = await new Promise<{ itemId: number }>((found) => theItem.one('GreenThumb', found));
  await ask('POST', '/local/fail', { path: '/tInProgress', status: 200, body: { [itemId]: 1 } });
  clearTrophyCache();
  await vi.waitUntil(() => place.querySelector('.progress > .storeButton'));
  // A view that was drawn anew would leave the old element disconnected, even if the new one
  // looked the same.
  expect([view.isConnected, view.scrollTop]).toEqual([true, 50]);
});
