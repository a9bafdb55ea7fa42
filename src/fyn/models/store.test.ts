/*
 * Checks which ways to pay costsOf returns and with what amounts. It reads crop coins and VIP
 * status from the shared fyn.user, so a test whose result depends on them assigns that object
 * first.
 */
import { expect, test } from 'vitest';
import { fyn } from '../fyn.ts';
import { costsOf } from './store.ts';

const crop = {
  prices: { bb: 40, vc: 20, fc: 20 },
  bundles: { reg: { 1: { discount: 0 } }, vip: { 1: { discount: 5 } } },
};

// The VIP discount of 5 percent turns 40 into 38 and 20 into 19, so 19 crop coins suffice. The
// bundles have no entry for quantity 2, so two items cost the full 40 coins, more than the 30
// held.
test.each([
  ['one item, with enough crop coins', 1, { cropCoins: 20 }, { bb: 40, fc: 20, vc: 20 }],
  ['one item, with too few crop coins', 1, { cropCoins: 19 }, { bb: 40, vc: 20 }],
  [
    'one item, with enough crop coins after the VIP discount',
    1,
    { cropCoins: 19, isVIP: true },
    { bb: 38, fc: 19, vc: 19 },
  ],
  ['two items, with crop coins for one', 2, { cropCoins: 30 }, { bb: 80, vc: 40 }],
])('the ways to pay for %s', (_, quantity, user, expected) => {
  fyn.user = user;
  const costs = costsOf(crop, quantity).map(({ payType, amount }) => [payType, amount]);
  expect(Object.fromEntries(costs)).toEqual(expected);
});

// With 5 coins, coinsFirst drops the credits; with 4, the coin price is never added.
test('an older offer has one price, payable in crop coins if there are enough', () => {
  const paid = [5, 4].map((cropCoins) => {
    fyn.user = { cropCoins };
    return costsOf({ vcPrice: 5 }).map(({ payType }) => payType);
  });
  expect(paid).toEqual([['fc'], ['vc']]);
});

test('VIP players pay the full price if an offer has no discount for them', () => {
  fyn.user = { isVIP: true };
  const bundles = { reg: { 1: { discount: 5 } } };
  expect(costsOf({ prices: { bb: 40 }, bundles })).toEqual([{ payType: 'bb', amount: 40 }]);
});

test('a free offer has a price, too', () => {
  expect(costsOf({ prices: { free: 0 } })).toEqual([{ payType: 'free', amount: 0 }]);
});
