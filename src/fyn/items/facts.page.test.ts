/*
 * Checks how an item's facts are worked out and how the pedia search reacts to responses that
 * arrive out of order. Each test puts made-up items straight into the item cache, replaces loot,
 * promotions or API calls with mocks that answer at once or when told to, and then compares the
 * rendered text. The cache entries are not removed between tests, so a test uses item ids of its
 * own or overwrites the entry it needs.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { html } from '../../platform/markup.ts';
import { press } from '../../widgets/pressable.ts';
import { createApi } from '../api/fynAPI.ts';
import type { ItemRecord } from '../api/records.ts';
import { fyn } from '../fyn.ts';
import { type Item, theItem } from '../models/items.ts';
import { theLootTable } from '../models/loot.ts';
import { theNamedPromos } from '../models/prices.ts';
import '../texts.ts';
import { comesFrom, type Fact, getItemInfoQuestsRequired, getLeaderboardGain, produces } from './facts.ts';
import { showPedia } from './pedia.ts';
import './texts.ts';

/**
 * The largest safe integer serves as the expiry of the cached entries, so no test has to think
 * about time.
 */
const _expire = Number.MAX_SAFE_INTEGER;

/** Adds an item to the cached catalogue. */
function item(itemId: number, more: Partial<Item> = {}): Item {
  // The cast lets a test give just the fields that matter to it. Fields in `more` come last and so
  // override the defaults.
  const one = { itemId, itemDisplayName: `Item ${itemId}`, itemImgUrl: '', isFriend: 0, ...more } as Item;
  theItem.set(String(itemId), { item: one, _expire });
  return one;
}

/**
 * Renders each fact's text and reads it back as plain text. A line break has no text content, so
 * it becomes a space first; otherwise the words on both sides of it would run together.
 */
const texts = (facts: Fact[]): string[] =>
  facts.map(({ text }) => {
    const place = document.createElement('p');
    place.innerHTML = String(html`${text}`).replaceAll('<br>', ' ');
    return place.textContent.replace(/\s+/g, ' ');
  });

beforeEach(() => {
  vi.restoreAllMocks();
  fyn.api = createApi();
});

// With a young animal bought for 300, an adult sold for 500 gains 500 - 300 = 200, and a friend's
// gains half of that, 100. A friend's tree gains 501 / 2 = 250.5. Without `maturesFrom` the
// function returns before the halving, so a friend's item keeps 500.
test.each([
  ['an adult animal counts its price minus that of the young one', 500, { itemTypeName: 'livestock' }, 200],
  ["a friend's animal counts half as much", 500, { itemTypeName: 'livestock', isFriend: 1 }, 100],
  [
    "a friend's tree counts half its price, without such a deduction",
    501,
    { itemTypeName: 'tree', isFriend: 1 },
    250.5,
  ],
  [
    'an item that has not grown from another one counts its full price',
    500,
    { isFriend: 1, maturesFrom: undefined },
    500,
  ],
] as const)('on the leaderboards, %s', async (_, sellPrice, more, gain) => {
  item(1, { buyPrice: 300 });
  const one = item(2, { maturesFrom: 1, leaderboards: [1], sellPrice, ...more });
  expect(await getLeaderboardGain(one)).toBe(gain);
});

// Ten loot entries are cut to six. With an heirloom, five of them remain and the heirloom takes
// the last place, so the total stays six.
test('the loot preview always includes the heirloom, with its chance', async () => {
  const loots = Array.from({ length: 10 }, (_, i) => ({ ...item(20 + i), percentage: 10 + i }));
  vi.spyOn(theLootTable, 'get').mockImplementation((_, success) => success(loots));
  const lootTables = { harvest: 'CornHarvest' };
  expect(texts(await produces(item(10, { lootTables })))).toHaveLength(6);
  item(11);
  // The second case has both `percentage` and `std`, which shows that `percentage` wins.
  const chances = [
    [{ std: 2, vip: 4 }, '2%/4%(VIP)'],
    [{ percentage: 3, std: 2 }, '3%'],
  ] as const;
  for (const [chance, expected] of chances) {
    const found = texts(await produces(item(10, { lootTables, heirloom: { spawn: 11, ...chance } })));
    expect(found).toHaveLength(6);
    expect(found.at(-1)).toBe(`Item 11 (${expected})`);
  }
});

test('if the loot cannot be loaded, an item still lists what it produces', async () => {
  vi.spyOn(theLootTable, 'get').mockImplementation((_, __, fail) => fail({ status: 500 }));
  item(31, { sellPrice: 7 });
  const one = item(30, { produces: 31, minProduced: 1, maxProduced: 2, lootTables: { harvest: 'x' } });
  expect(texts(await produces(one))).toEqual(['Item 31 1 - 2 7 each']);
});

test('an item comes from other items, from spins, and from offers whose names are known', async () => {
  const promos = vi.spyOn(theNamedPromos, 'get');
  promos.mockImplementation((_, success) =>
    success([{ _id: 'a' }, { _id: 'b', name: 'Spring pack', items: [] }]),
  );
  // Being sold in the store is no source here, and without promotions the lookup must not even
  // start.
  expect(await comesFrom(item(40, { availability: { store: 1 } }))).toEqual([]);
  expect(promos).not.toHaveBeenCalled();
  item(41);
  // Promotion `a` has no name in the mocked answer, so it is expected to be missing from the list.
  const availability = { harvest: { 41: 1 }, spins: { daily: 1 }, promos: { a: 1, b: 1 } };
  expect(texts(await comesFrom(item(42, { availability })))).toEqual([
    'Item 41',
    'Daily spin',
    'Spring pack',
  ]);
  // When the promotions fail to load, the other sources must still be listed.
  promos.mockImplementation((_, __, fail) => fail({ status: 500 }));
  expect(texts(await comesFrom(item(42, { availability })))).toEqual(['Item 41', 'Daily spin']);
});

test('a trophy lists its quests, if they need items', async () => {
  for (const id of [50, 51]) item(id);
  const quest = { trophyQuestRequirementCount: 20, trophyQuestStringTemplateId: 2 };
  // The ids are given in descending order on purpose: the expected text names item 50 first. Quest
  // 61 needs no items and must add no entry.
  item(60, { ...quest, trophyQuestRequirementItemIds: [51, 50] });
  item(61, { ...quest, trophyQuestRequirementItemIds: [] });
  const trophy = item(62, { itemTypeName: 'trophy', trophyQuests: [61, 60] });
  expect(texts(await getItemInfoQuestsRequired(trophy))).toEqual(['Sell Item 50,Item 51 ×20']);
});

test('items that quests need are highlighted, and a late response does not bring back an earlier search', async () => {
  fyn.user.isVIP = true;
  for (const id of [71, 72, 73]) item(id);
  const found: Record<string, ItemRecord[]> = { corn: [item(71), item(72)], egg: [item(72), item(73)] };
  vi.spyOn(fyn.api, 'getItemsBySearchKeyword').mockImplementation((word, _, success) =>
    success(found[word] ?? []),
  );
  // Keeps the success callbacks instead of calling them, so that the test decides in which order
  // the two searches are answered.
  const wanted: ((quests: Record<string, 1>) => void)[] = [];
  vi.spyOn(fyn.api, 'getQuestsRequiredByItemIds').mockImplementation((_, success) => wanted.push(success));
  showPedia('corn');
  const field = document.querySelector<HTMLInputElement>('#pedia input');
  if (!field) throw new Error('There is no field to search in.');
  field.value = 'egg';
  press(document.querySelector('#pedia .searchBar .button') ?? field);
  expect(wanted).toHaveLength(2);
  // The later search is answered first. The answer to the first one, which would highlight item
  // 71, comes afterwards and must change nothing.
  wanted[1]?.({ 73: 1 });
  wanted[0]?.({ 71: 1 });
  const shown = (part: string): (string | undefined)[] =>
    [...document.querySelectorAll<HTMLElement>(`#pedia .storeButton${part}`)].map(
      ({ dataset }) => dataset.itemid,
    );
  // Item 73 is needed by a quest, so it is expected ahead of 72 although the search returned it
  // second.
  await vi.waitFor(() => expect(shown('')).toEqual(['73', '72']));
  expect(shown('.rbq')).toEqual(['73']);
  expect(document.querySelector('#pedia .foundCount')?.textContent).toContain('egg');
});
