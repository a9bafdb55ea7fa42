/*
 * Checks how plantableOffers splits the store's offers into ordinary ones and a single super
 * special. The shop request and Math.random are replaced, so the result depends only on the given
 * luck.
 */
import { expect, test, vi } from 'vitest';
import type { StoreOffer } from '../../../api/records.ts';
import { fyn } from '../../../fyn.ts';
import { preparePlot } from '../../../models/plots.ts';
import '../../../ui/texts.ts';
import { plantableOffers } from './choices.ts';

const land = { id: 1, icon: 'Soil' };
const offer = (itemId: number, isSuperSpecial: 0 | 1): StoreOffer => ({
  itemId,
  itemDisplayName: `Crop ${itemId}`,
  itemStringKey: `Crop${itemId}`,
  itemTypeName: 'veggie',
  icon: 'Crop',
  isFriend: 0,
  landRequiredIds: [land.id],
  prices: { bb: 5 },
  unlimitedQty: 1,
  isSuperSpecial,
});

test('of the super specials that grow on a plot, luck picks the one that is offered', () => {
  // Items 1, 3 and 4 are super specials, spread over the list to show that the ordinary offers 2
  // and 5 stay together.
  const shopItems = { 5: [offer(1, 1), offer(2, 0), offer(3, 1), offer(4, 1)], 1: [offer(5, 0)] };
  vi.spyOn(fyn.api, 'getShopSummary').mockImplementation((_, success) =>
    success({ shopItems, nextSalesTime: 0 }),
  );
  const record = { type: 'dirtPlot', land, occupant: { itemId: 0 }, state: '', actions: {}, details: {} };
  const plot = preparePlot({}, 'fern', record, { s_crd: '0_0', plotType: 'sector' });
  // With three specials, the index is the rounded-down luck times 3: 0 gives 0, 1.5 gives 1 and
  // 2.97 gives 2, hence items 1, 3 and 4.
  const offered = [0, 0.5, 0.99].map((luck) => {
    vi.spyOn(Math, 'random').mockReturnValue(luck);
    let seen = '';
    plantableOffers(plot, (offers, special) => {
      seen = [special, offers].map((list) => list.map(({ itemId }) => itemId).join()).join(' | ');
    });
    return seen;
  });
  expect(offered).toEqual(['1 | 2,5', '3 | 2,5', '4 | 2,5']);
});
