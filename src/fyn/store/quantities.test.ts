import { beforeEach, expect, test } from 'vitest';
import { fyn } from '../fyn.ts';
import type { StoreItem } from '../models/store.ts';
import { saleQuantities } from './quantities.ts';
import { offer } from './testing.ts';

const bundles = { reg: { 1: { discount: 0 }, 10: { discount: 10 } }, vip: { 1: { discount: 10 } } };

beforeEach(() => Object.assign(fyn.user, { cropCoins: 30, isVIP: false }));

const ways = (fields: Partial<StoreItem>): string[] =>
  saleQuantities(offer(fields)).map(({ quantity, cost }) => `${quantity} for ${cost.amount} ${cost.payType}`);

test('an offer can be bought in bundles, and in crop coins if the player has enough', () => {
  expect(ways({ prices: { bb: 100, vc: 5, fc: 5 }, bundles })).toEqual([
    '1 for 100 bb',
    '1 for 5 vc',
    '1 for 5 fc',
    '10 for 900 bb',
    '10 for 45 vc',
  ]);
});

test.each([
  [
    'a half goes up',
    { prices: { bb: 5 }, bundles: { reg: { 1: { discount: 10 } }, vip: {} } },
    ['1 for 5 bb'],
  ],
  ['real money is never discounted', { prices: { pp: 4.99 }, bundles }, ['1 for 4.99 pp', '10 for 4.99 pp']],
  [
    'no more than there are',
    { prices: { bb: 1 }, bundles, unlimitedQty: 0, qtyAvailable: 5 },
    ['1 for 1 bb'],
  ],
  ['nothing that is sold out', { prices: { bb: 1 }, soldOut: true }, []],
  ['an older offer has one price', { vcPrice: 40 }, ['1 for 40 vc']],
  ['crop coins pay it as well', { vcPrice: 30 }, ['1 for 30 vc', '1 for 30 fc']],
  ['unless it takes credits alone', { vcPrice: 30, payType: 'vc' }, ['1 for 30 vc']],
  ['as many as one likes where no stock is named', { prices: { bb: 1 }, unlimitedQty: 0 }, ['1 for 1 bb']],
] as [string, Partial<StoreItem>, string[]][])('%s', (_, fields, expected) => {
  expect(ways(fields)).toEqual(expected);
});
