import { expect, test } from 'vitest';
import { packOf } from './startupOffer.ts';

const point = { purchaseKey: 'small', points: 500 };
const promo = (itemId: number, properties = {}) => ({ _id: '', items: [{ itemId, count: 100 }], properties });

test.each([
  ['promotions for new players', { isStartupPackage: 1 }, undefined, 'bonus'],
  ['general promotions', {}, undefined, 'gifts'],
  ['exclusive promotions', { exclusive: 1 }, undefined, undefined],
  ['today’s special for another pack', { dailyVipSpecial: 1 }, 'large', undefined],
  ['today’s special for this pack', { dailyVipSpecial: 1 }, 'small', 'gifts'],
])('the offer for new players lists gifts from %s correctly', (_, properties, special, place) => {
  const pack = packOf(point, { small: [promo(5, properties)] }, special);
  expect(pack).toMatchObject({
    gifts: [],
    bonus: [],
    ...(place && { [place]: [{ itemId: 5, count: 100 }] }),
  });
});

test('gifts are sorted by item, and each item is listed once', () => {
  const promos = { small: [promo(9), promo(5), promo(9)] };
  expect(packOf(point, promos).gifts.map(({ itemId }) => itemId)).toEqual([5, 9]);
});

test('credits among the gifts are added to the credits of the pack', () => {
  expect(packOf(point, { small: promo(760) })).toMatchObject({ credits: 600, gifts: [] });
});
