import { expect, test } from 'vitest';
import type { LandOffer } from '../../../api/records.ts';
import { fyn } from '../../../fyn.ts';
import { categories } from './land.ts';

const land = (id: number, pool: string, more: Partial<LandOffer> = {}): LandOffer => ({
  id,
  itemId: id,
  icon: '',
  pool,
  categoryDisplay: pool,
  prices: { bb: 5 },
  ...more,
});

test('the last land of each kind decides its place, and nothing comes twice or without a price', () => {
  fyn.user = { cropCoins: 3 };
  const found = categories(
    [
      land(1, 'usual', { prices: { bb: 5, vc: 2 } }),
      land(1, 'usual'),
      land(2, 'winter', { isSeasonal: 1 }),
      land(3, 'promoted'),
      land(4, 'promoted', { priorityPlacement: 1, prices: { fc: 3, vc: 3 } }),
      land(5, 'basic', { isBeingViewed: 1 }),
      land(6, 'gone', { prices: {} }),
    ],
    [],
  );
  const read = found.map(({ pool, lands }) => [pool, ...lands.map(({ cost }) => cost?.payType)]);
  expect(read).toEqual([
    ['promoted', 'bb', 'fc'],
    ['basic', undefined],
    ['winter', 'bb'],
    ['usual', 'bb', 'vc'],
  ]);
});
