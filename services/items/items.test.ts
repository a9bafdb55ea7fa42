import { expect, test } from 'vitest';
import { itemPicture } from '../../art/items.ts';
import { isCrop } from '../../art/shapes/crops.ts';
import type { ItemRecord } from '../../src/fyn/api/records.ts';
import { serve, world } from '../testing.ts';
import { ITEMS } from './catalogue.ts';
import { translated } from './names.ts';

serve();

test('all items have translated names', () => {
  const missing = ['ar', 'ja'].flatMap((language) =>
    (translated(ITEMS, language) as ItemRecord[])
      .filter(({ itemDisplayName }, i) => itemDisplayName === ITEMS[i]?.itemDisplayName)
      .map(({ itemStringKey }) => `${itemStringKey} in services/dictionaries/items.${language}.json`),
  );
  expect(missing).toEqual([]);
});

test('item IDs and keys are unique, and every item has a picture', () => {
  expect(new Set(ITEMS.map(({ itemId }) => itemId)).size).toBe(ITEMS.length);
  expect(new Set(ITEMS.map(({ itemStringKey }) => itemStringKey)).size).toBe(ITEMS.length);
  const unknown = itemPicture('Nothing');
  expect(ITEMS.filter(({ icon }) => itemPicture(icon) === unknown).map(({ icon }) => icon)).toEqual([]);
});

test.each([
  ['carrot', 'en', ['Carrot', 'PurpleCarrot']],
  ['جزرة', 'ar', ['Carrot', 'PurpleCarrot']],
  ['ears of corn', 'en', []],
])('searching for "%s" finds the items with this name, but no quests', async (word, language, keys) => {
  const path = `/fynapi/2/item/search/${encodeURIComponent(word)}?lang=${language}`;
  const { body } = await world('search')<ItemRecord[]>('GET', path, undefined, 'fern');
  expect(body.map(({ itemStringKey }) => itemStringKey)).toEqual(keys);
});

test('young crops have a recognisable picture for each kind', () => {
  expect(
    ITEMS.filter(
      ({ itemTypeName, icon }) => itemTypeName === 'crop' && !isCrop(String(icon).replace(/^Friend/, '')),
    ).map(({ icon }) => icon),
  ).toEqual([]);
});
