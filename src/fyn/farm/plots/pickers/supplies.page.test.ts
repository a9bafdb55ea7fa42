import { expect, test, vi } from 'vitest';
import type { StoreOffer } from '../../../api/records.ts';
import { fyn } from '../../../fyn.ts';
import { theInventory } from '../../../models/inventory.ts';
import { theStoreSummary } from '../../../models/store.ts';
import '../../../ui/texts.ts';
import { plotOf } from '../../testing.ts';
import { findSupplies, inBulk, plantableOffers, type Supply } from './supplies.ts';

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

test('one of the super specials that grow on a plot is offered at random', () => {
  const shopItems = { 5: [offer(1, 1), offer(2, 0), offer(3, 1), offer(4, 1)], 1: [offer(5, 0)] };
  vi.spyOn(fyn.api, 'getShopSummary').mockImplementation((_, success) =>
    success({ shopItems, nextSalesTime: 0 }),
  );
  const offered = [0, 0.5, 0.99].map((luck) => {
    vi.spyOn(Math, 'random').mockReturnValue(luck);
    let seen = '';
    plantableOffers(plotOf('fern', { land }), (offers, special) => {
      seen = [special, offers].map((list) => list.map(({ itemId }) => itemId).join()).join(' | ');
    });
    return seen;
  });
  expect(offered).toEqual(['1 | 2,5', '3 | 2,5', '4 | 2,5']);
});

test('completing all steps at once uses items with sufficient stock, at the price for that quantity', () => {
  const bundles = { reg: { 3: { discount: 50 } }, vip: {} };
  const shopItems = { 1: [{ ...offer(8, 0), prices: { bb: 10, fc: 1, vc: 1 }, bundles }] };
  vi.spyOn(fyn.api, 'getShopSummary').mockImplementation((_, success) =>
    success({ shopItems, nextSalesTime: 0 }),
  );
  theStoreSummary.forget();
  const stacks = [2, 3].map((count, i) => ({
    ...offer(6 + i, 0),
    rarity: undefined,
    itemName: '',
    id: String(i),
    count,
  }));
  const itemHash = Object.fromEntries(stacks.map((stack) => [stack.id, stack]));
  theInventory.update({ zedo: { itemHash, idList: ['0', '1'], maxSize: 9 } });
  fyn.user = { cropCoins: 1 };
  const seen: unknown[] = [];
  const take = (choices: Supply[]): void => {
    for (const { itemId, cost } of inBulk(choices, 3)) seen.push([itemId, cost?.payType, cost?.amount]);
  };
  findSupplies({ itemIds: [6, 7, 8], own: true }, take, () => expect.fail());
  expect(seen).toEqual([
    [7, undefined, undefined],
    [8, 'bb', 15],
    [8, 'vc', 2],
  ]);
});

test("if the barn cannot be read, the store's items are offered, and without any the request fails", () => {
  vi.spyOn(fyn.api, 'getShopSummary').mockImplementation((_, success) =>
    success({ shopItems: { 1: [offer(8, 0)] }, nextSalesTime: 0 }),
  );
  vi.spyOn(fyn.api, 'getInventory').mockImplementation((_, __, fail) => fail({ status: 503 }));
  theStoreSummary.forget();
  theInventory.forget();
  const take = vi.fn();
  const fail = vi.fn();
  findSupplies({ itemIds: [8], own: true }, take, fail);
  const source = { source: 'store', itemId: '8', payType: 'bb' };
  expect(take).toHaveBeenCalledExactlyOnceWith([expect.objectContaining({ itemId: 8, source })]);
  findSupplies({ itemIds: [9], own: true }, take, fail);
  expect([take.mock.calls.length, fail.mock.calls]).toEqual([1, [[{ status: 503 }]]]);
});
