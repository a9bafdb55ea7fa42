/*
 * Tests the barn in a real document against the local test world, from opening the screen to the
 * page of a stack. Most of the setup goes through the inventory model, which is filled by hand
 * where a test needs a particular stack. The last test holds back the server's answers to see what
 * the player gets while waiting.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { http } from '../../vod/http.ts';
import { ask, newWorld } from '../../vod/testing.ts';
import { theUser } from '../../vod/users.ts';
import { press } from '../../widgets/pressable.ts';
import { stage } from '../../widgets/testing.ts';
import { createApi } from '../api/fynAPI.ts';
import type { BarnStack } from '../api/records.ts';
import { fyn } from '../fyn.ts';
import { theInventory } from '../models/inventory.ts';
import { type Item, theItem } from '../models/items.ts';
import '../texts.ts';
import '../ui/texts.ts';
import { showZedo } from './zedoView.ts';

// The API is created anew for each test, which also drops the spy that the last test puts on it.
beforeEach(async () => {
  await newWorld('shelves');
  fyn.api = createApi();
  // Waits until the user is known, because the tests depend on whose barn is shown.
  await new Promise<void>((done, fail) => theUser.me('fern', () => done(), fail));
  http.apiKey = 'fern';
});

/** Opens the page of a calf, the only item in the barn. */
async function pageOf(more: Partial<BarnStack>): Promise<HTMLElement> {
  const calf = await new Promise<Item>((found) => theItem.one('WhiteCalf', found));
  // The overrides come last, so a test can replace any field of the calf.
  const stack = { ...calf, id: 'slot', count: 1, ...more };
  theInventory.update({ zedo: { itemHash: { slot: stack }, idList: ['slot'], maxSize: 20 } });
  stage(390, 600).id = 'main';
  showZedo();
  // The screen and the page appear asynchronously, so each element is awaited before it is used.
  const seen = (part: string): Promise<HTMLElement> =>
    vi.waitUntil(() => document.querySelector<HTMLElement>(part));
  press(await seen('.shelves .storeButton'));
  return seen('#zedoItemDetail .stackDetail');
}

test('the page of an animal in the barn shows how much it has eaten', async () => {
  expect((await pageOf({ foodAmount: 2, foodRequired: 5 })).textContent).toContain('2 of 5');
});

test('items without a price can also be sold', async () => {
  // Checks against null, since the template omits the button rather than hiding it.
  expect((await pageOf({ sellPrice: 0 })).querySelector('#sellItem')).not.toBeNull();
  expect((await pageOf({ canNotSell: 1 })).querySelector('#sellItem')).toBeNull();
});

test('on a slow connection, the cached barn is shown until the current one has loaded', async () => {
  // Fills the cache first. Without that, there would be no barn to show early.
  await new Promise<unknown>((done, fail) => theInventory.get(done, fail));
  theInventory.expireAll();
  const answers: (() => void)[] = [];
  const { getInventory } = fyn.api;
  // Collects the requests without sending them, until the test lets them go.
  vi.spyOn(fyn.api, 'getInventory').mockImplementation(
    (...question) => void answers.push(() => getInventory(...question)),
  );
  stage(390, 600).id = 'main';
  showZedo();
  const count = (): number => document.querySelectorAll('.shelves .storeButton').length;
  await vi.waitFor(() => expect(count()).toBeGreaterThan(1));
  // This count comes from the cached barn, as no request has been answered yet.
  const before = count();
  // Changes the barn on the server while the requests are held, so the late answer differs from
  // the cache by one stack.
  await ask('POST', '/local/give', { to: 'fern', items: { Butterfly: 1 } });
  for (const answer of answers) answer();
  await vi.waitFor(() => expect(count()).toBe(before + 1));
});
