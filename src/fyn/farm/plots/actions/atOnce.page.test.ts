import { expect, test, vi } from 'vitest';
import { fyn } from '../../../fyn.ts';
import { theInventory } from '../../../models/inventory.ts';
import { theItem } from '../../../models/items.ts';
import { preparePlot } from '../../../models/plots.ts';
import { sprayAtOnce } from './atOnce.ts';

test('nobody pays for a spray unasked while the barn, which may hold one, cannot be read', () => {
  const land = { id: 1, icon: 'Soil' };
  const record = { type: 'dirtPlot', land, occupant: { itemId: 1 }, state: '', actions: {}, details: {} };
  const plot = preparePlot({}, 'fern', record, { s_crd: '0_0', plotType: 'sector' });
  const names = { itemName: '', itemDisplayName: '', itemStringKey: 'BugSpray', itemTypeName: '' };
  const spray = { itemId: 7, isFriend: 0 as const, icon: '', itemImgUrl: '', ...names };
  vi.spyOn(theItem, 'one').mockImplementation((_, found) => found(spray));
  vi.spyOn(theInventory, 'get').mockImplementation((_, fail) => fail({ status: 503 }));
  const shop = vi.spyOn(fyn.api, 'getShopSummary');
  const instead = vi.fn();
  sprayAtOnce(plot, instead);
  expect(instead).toHaveBeenCalledOnce();
  expect(shop).not.toHaveBeenCalled();
});
