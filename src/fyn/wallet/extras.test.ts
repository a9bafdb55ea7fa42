import { expect, test } from 'vitest';
import { extrasOf } from './extras.ts';

const promo = (_id: string, itemId: number, count: number, properties = {}) => ({
  _id,
  items: [{ itemId, count }],
  properties,
});

test('a pack of credits brings what its promotions say, and nothing of those for others', () => {
  const promos = {
    PP_4: [
      promo('wand', 5, 2),
      promo('more', 760, 100),
      promo('start', 6, 1, { isStartupPackage: 1 }),
      promo('today', 7, 3, { dailyVipSpecial: 1 }),
      promo('few', 9, 1, { exclusive: 1 }),
      { ...promo('over', 10, 1), endTime: 1 },
    ],
    PP_9: promo('alone', 8, 1),
  };
  expect(extrasOf(promos, 'PP_4')).toEqual({
    promoId: 'wand',
    bonusCredits: 100,
    items: [{ itemId: 5, count: 2 }],
  });
  expect(extrasOf(promos, 'PP_4', true)).toMatchObject({ promoId: 'today', items: [{ itemId: 7 }] });
  expect(extrasOf(promos, 'PP_9').promoId).toBe('alone');
  expect(extrasOf(promos, 'toString').items).toEqual([]);
});
