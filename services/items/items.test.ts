import { expect, test } from 'vitest';
import { itemPicture } from '../../art/items.ts';
import { ITEMS } from './catalogue.ts';

test('no two items share an id or a key, and each has a picture of its own', () => {
  expect(new Set(ITEMS.map(({ itemId }) => itemId)).size).toBe(ITEMS.length);
  expect(new Set(ITEMS.map(({ itemStringKey }) => itemStringKey)).size).toBe(ITEMS.length);
  const unknown = itemPicture('Nothing');
  expect(ITEMS.filter(({ icon }) => itemPicture(icon) === unknown).map(({ icon }) => icon)).toEqual([]);
});
