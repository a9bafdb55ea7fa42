/*
 * Checks that numeric strings become numbers at every depth of a record, including arrays, while
 * the listed name and id fields stay strings even when they look numeric.
 */
import { expect, test } from 'vitest';
import { readItem } from './readItem.ts';

test('an item can be counted with, whichever way the service has written it', () => {
  const written = {
    itemId: '47',
    isFriend: '0',
    sellPrice: '2.5',
    landRequiredIds: ['9'],
    heirloom: { spawn: '8' },
  };
  const texts = {
    id: '12',
    icon: '7',
    itemDisplayName: '1984',
    stringKey: 'Radio',
    itemDescription: '%1 days',
  };
  // The input has no itemStringKey, so the result takes it from stringKey.
  expect(readItem({ ...written, ...texts } as never)).toEqual({
    ...texts,
    itemId: 47,
    isFriend: 0,
    sellPrice: 2.5,
    landRequiredIds: [9],
    heirloom: { spawn: 8 },
    itemStringKey: 'Radio',
  });
});
