import { beforeEach, expect, test } from 'vitest';
import { fyn } from '../fyn.ts';
import type { StoreItem } from '../models/store.ts';
import { saleQuantities } from './quantities.ts';
import { offer } from './testing.ts';

const bundles = { reg: { 1: { discount: 0 }, 10: { discount: 10 } }, vip: { 1: { discount: 10 } } };

beforeEach(() => Object.assign(fyn.user, { cropCoins: 30, isVIP: false }));

const listChoices = (fields: Partial<StoreItem>): string[] =>
  saleQuantities(offer(fields)).map(({ quantity, cost }) => `${quantity} for ${cost.amount} ${cost.payType}`);

test('an offer can be bought in bundles, and in crop coins if the player has enough', () => {
  expect(listChoices({ prices: { bb: 100, vc: 5, fc: 5 }, bundles })).toEqual([
    '1 for 100 bb',
    '1 for 5 vc',
    '1 for 5 fc',
    '10 for 900 bb',
    '10 for 45 vc',
  ]);
});

test.each([
  [
    'half a barn buck is rounded up',
    { prices: { bb: 5 }, bundles: { reg: { 1: { discount: 10 } }, vip: {} } },
    ['1 for 5 bb'],
  ],
  ['real money is never discounted', { prices: { pp: 4.99 }, bundles }, ['1 for 4.99 pp', '10 for 4.99 pp']],
  [
    'a bundle larger than the stock is not offered',
    { prices: { bb: 1 }, bundles, unlimitedQty: 0, qtyAvailable: 5 },
    ['1 for 1 bb'],
  ],
  ['a sold-out offer cannot be bought', { prices: { bb: 1 }, soldOut: true }, []],
  ['an older offer has a single price', { vcPrice: 40 }, ['1 for 40 vc']],
  [
    'an older offer in credits can also be paid in crop coins',
    { vcPrice: 30 },
    ['1 for 30 vc', '1 for 30 fc'],
  ],
  ['an offer for credits only cannot be paid in crop coins', { vcPrice: 30, payType: 'vc' }, ['1 for 30 vc']],
  [
    'without a stated stock, the quantity is not limited',
    { prices: { bb: 1 }, unlimitedQty: 0 },
    ['1 for 1 bb'],
  ],
] as [string, Partial<StoreItem>, string[]][])('%s', (_, fields, expected) => {
  expect(listChoices(fields)).toEqual(expected);
});
