import { afterEach, expect, test, vi } from 'vitest';
import { DAY } from '../../core/dates.ts';
import type { PreApproval, Promotion } from '../api/endpoints/store.ts';
import { blocksOf, type WalletOffers } from './listing.ts';
import { offersOf } from './offers.ts';

const promo = (_id: string, itemId: number, count: number, properties = {}): Promotion => ({
  _id,
  items: [{ itemId, count }],
  properties,
});

afterEach(() => void vi.useRealTimers());

test.each<[string, Promotion[], object]>([
  [
    'all general gifts and credits, under the id of the first promotion',
    [promo('wand', 5, 2), promo('more', 760, 100), promo('start', 6, 1, { isStartupPackage: 1 })],
    { default: { promoId: 'wand', bonusCredits: 0, gifts: [{ itemId: 5 }, { itemId: 760, count: 100 }] } },
  ],
  [
    'the credits of special offers as bonus credits',
    [promo('few', 760, 40, { exclusive: 1 }), promo('today', 760, 50, { dailyVipSpecial: 1 })],
    { exclusive: { promoId: 'few', bonusCredits: 40 }, dailyVipSpecial: { bonusCredits: 50, gifts: [] } },
  ],
  [
    'the gifts of a promotion of two kinds only once',
    [promo('both', 5, 1, { exclusive: 1, dailyVipSpecial: 1 })],
    { exclusive: { gifts: [] }, dailyVipSpecial: { gifts: [{ itemId: 5 }] } },
  ],
  ['nothing from expired promotions', [{ ...promo('over', 5, 1), endTime: 1 }], {}],
])('a pack includes %s', (_, promotions, offers) => {
  const found = offersOf({ PP_4: promotions }, 'PP_4');
  expect(found).toMatchObject(offers);
  expect(Object.keys(found)).toEqual(Object.keys(offers));
});

const pack = (purchaseKey: string, net: number) => ({ purchaseKey, points: net * 10, net });
const agreement: PreApproval = {
  _id: 'a',
  status: 'ACTIVE',
  cur_payments: 0,
  max_amount_per_payment: 10,
};
const listing: WalletOffers = {
  packs: [pack('PP_5', 5), pack('PP_10', 10)],
  refills: [pack('PPAP_5', 5), pack('PPAP_50', 50)],
  items: [],
  special: { cur: 'PP_10', next: 'PP_5' },
};

test('today’s special comes first, the next one stays locked, and exclusive packs are listed until they end', () => {
  vi.useFakeTimers({ now: 10 * DAY + 1 });
  const endTime = 10 * DAY + 5000;
  const promotions = {
    PP_5: [promo('next', 5, 1, { dailyVipSpecial: 1 }), { ...promo('few', 5, 1, { exclusive: 1 }), endTime }],
    PP_10: promo('today', 5, 1, { dailyVipSpecial: 1 }),
  };
  const shown = () =>
    blocksOf({ ...listing, refills: [], promotions }).map(({ name, endsAt, rows }) => [
      name,
      endsAt,
      rows.map(({ point, closed }) => `${point.purchaseKey}${closed ? ' closed' : ''}`),
    ]);
  const always = ['PP', undefined, ['PP_5', 'PP_10']];
  const today = ['PPdailySpecial', 11 * DAY, ['PP_10', 'PP_5 closed']];
  expect(shown()).toEqual([today, ['PP', endTime, ['PP_5']], always]);
  vi.setSystemTime(endTime);
  expect(shown()).toEqual([today, always]);
});

test.each([
  ['none without an agreement', undefined, [true, true]],
  ['none before the agreement is approved', { ...agreement, status: 'PENDING' as const }, [true, true]],
  ['those up to the agreed amount', agreement, [false, true]],
])('the refills that can be bought are %s', (_, made, closed) => {
  const [, refills] = blocksOf({ ...listing, agreement: made });
  expect(refills?.rows.map((row) => row.closed)).toEqual(closed);
});
