import { expect, test } from 'vitest';
import { packOf } from './startupOffer.ts';

const point = { purchaseKey: 'small', points: 500 };
const promo = (itemId: number, properties = {}) => ({ _id: '', items: [{ itemId, count: 100 }], properties });

test.each([
  ['of the start', { isStartupPackage: 1 }, undefined, 'bonus'],
  ['usual', {}, undefined, 'gifts'],
  ['exclusive', { exclusive: 1 }, undefined, undefined],
  ['special for another pack today', { dailyVipSpecial: 1 }, 'large', undefined],
  ['special for this pack today', { dailyVipSpecial: 1 }, 'small', 'gifts'],
])('a gift that is %s', (_, properties, special, place) => {
  const pack = packOf(point, { small: [promo(5, properties)] }, special);
  expect(pack).toMatchObject({
    gifts: [],
    bonus: [],
    ...(place && { [place]: [{ itemId: 5, count: 100 }] }),
  });
});

test('credits among the gifts are added to the credits of the pack', () => {
  expect(packOf(point, { small: promo(760) })).toMatchObject({ credits: 600, gifts: [] });
});
