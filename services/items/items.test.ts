import { expect, test } from 'vitest';
import { itemPicture } from '../../art/items.ts';
import { isCrop } from '../../art/shapes/crops.ts';
import type { ItemRecord } from '../../src/fyn/api/records.ts';
import { serve, world } from '../testing.ts';
import { ITEMS } from './catalogue.ts';
import { translated } from './names.ts';

serve();

test('other languages have names of their own for all items', () => {
  const names = (language: string) =>
    (translated(ITEMS, language) as ItemRecord[]).map(({ itemDisplayName }) => itemDisplayName);
  const english = names('en');
  const missing = ['ar', 'ja'].flatMap((language) =>
    names(language).filter((name, i) => name === english[i]),
  );
  expect(missing).toEqual([]);
});

test('no two items share an id or a key, and each has a picture of its own', () => {
  expect(new Set(ITEMS.map(({ itemId }) => itemId)).size).toBe(ITEMS.length);
  expect(new Set(ITEMS.map(({ itemStringKey }) => itemStringKey)).size).toBe(ITEMS.length);
  const unknown = itemPicture('Nothing');
  expect(ITEMS.filter(({ icon }) => itemPicture(icon) === unknown).map(({ icon }) => icon)).toEqual([]);
});

test.each([
  ['carrot', 'en', ['Carrot', 'PurpleCarrot']],
  ['جزرة', 'ar', ['Carrot', 'PurpleCarrot']],
  ['ears of corn', 'en', []],
])('a player who looks for "%s" finds what is called so, and no tasks', async (word, language, keys) => {
  const path = `/fynapi/2/item/search/${encodeURIComponent(word)}?lang=${language}`;
  const { body } = await world('search')<ItemRecord[]>('GET', path, undefined, 'fern');
  expect(body.map(({ itemStringKey }) => itemStringKey)).toEqual(keys);
});

test('every crop can be told on its field while it is young', () => {
  expect(
    ITEMS.filter(
      ({ itemTypeName, icon }) => itemTypeName === 'crop' && !isCrop(String(icon).replace(/^Friend/, '')),
    ).map(({ icon }) => icon),
  ).toEqual([]);
});
