import { expect, test } from 'vitest';
import { normalizeResponse } from './normalizeResponse.ts';

test('the id of an item gets one field name, whichever the services use', () => {
  const item = { itemDisplayName: 'Corn' };
  const sent = [{ itemId: 7, id: 'slot' }, { id: '7' }, { _id: 7 }].map((id) => ({ ...item, ...id }));
  normalizeResponse(sent);
  expect(sent.map((one) => 'itemId' in one && one.itemId)).toEqual([7, 7, 7]);
});

test('numeric strings in items become numbers, names and messages stay strings', () => {
  const texts = { id: '12', icon: '7', itemDisplayName: '1984', itemStringKey: 'Radio' };
  const item = { ...texts, itemId: '47', isFriend: '0', sellPrice: '2.5', rarity: null };
  const comment = { msg: '47', userId: '12' };
  const answer = {
    items: [{ ...item, landRequiredIds: ['9'], priceArray: [null, 5], heirloom: { spawn: '8' } }],
    comment,
  };
  normalizeResponse(answer);
  expect(answer).toEqual({
    items: [
      {
        ...texts,
        itemId: 47,
        isFriend: 0,
        sellPrice: 2.5,
        landRequiredIds: [9],
        priceArray: [null, 5],
        heirloom: { spawn: 8 },
      },
    ],
    comment,
  });
  expect(answer.items[0]).not.toHaveProperty('rarity');
});

test('null values are removed, also from lists', () => {
  const answer = { items: [null, { id: 1, list: [null] }, null, 0, ''], nothing: null };
  normalizeResponse(answer);
  expect(answer).toEqual({ items: [{ id: 1, list: [] }, 0, ''] });
  expect(answer).not.toHaveProperty('nothing');
});
