/*
 * Checks how land is grouped and how a purchase reacts to changed offers. The first test calls
 * `categories` directly with made-up offers; the second taps through the dialogs of `pickLand`
 * while the API calls are replaced by mocks.
 */
import { expect, test, vi } from 'vitest';
import { raise } from '../../../../platform/events.ts';
import { theUser } from '../../../../vod/users.ts';
import { stage } from '../../../../widgets/testing.ts';
import type { LandOffer } from '../../../api/records.ts';
import { fyn } from '../../../fyn.ts';
import { theItem } from '../../../models/items.ts';
import { plotOf } from '../../testing.ts';
import '../texts.ts';
import { categories, pickLand } from './land.ts';

const land = (id: number, pool: string, more: Partial<LandOffer> = {}): LandOffer => ({
  id,
  itemId: id,
  icon: '',
  pool,
  categoryDisplay: pool,
  prices: { bb: 5 },
  ...more,
});

test('the last land of a category decides its position, and duplicates and land without a price are left out', () => {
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
  // Each row is the pool followed by the way to pay of each choice. Land in use has no cost, hence
  // the undefined for land 5.
  const read = found.map(({ pool, lands }) => [pool, ...lands.map(({ cost }) => cost?.payType)]);
  // Land 3 gives 'promoted' the order 2, then land 4 lowers it to 0. 'basic' also has 0 and comes
  // second because the sort is stable; 'winter' has 1 and 'usual' 2.
  expect(read).toEqual([
    ['promoted', 'bb', 'fc'],
    ['basic', undefined],
    ['winter', 'bb'],
    ['usual', 'bb', 'vc'],
  ]);
});

test('land that the plot already has is not bought again from an outdated list', async () => {
  stage();
  vi.spyOn(theItem, 'all').mockImplementation((_, found) => found([]));
  // The first list fills the dialogs, the second answers the price check after the confirmation.
  // In between, land 2 has come into use.
  const lists = [[land(2, 'usual')], [land(2, 'usual', { isBeingViewed: 1 })]];
  vi.spyOn(fyn.api, 'getLandBuyList').mockImplementation((_, found) => found(lists.shift() ?? []));
  const pay = vi.spyOn(fyn.api, 'doBuyLand');
  const tap = (selector: string): Promise<void> =>
    vi.waitFor(() => {
      // The dialogs appear with a delay. The error makes `waitFor` try again until the element
      // exists.
      const element = document.querySelector(selector);
      if (!element) throw new Error(`There is no ${selector}.`);
      raise(element, 'gc.drag.click');
    });
  pickLand(plotOf(theUser.userId));
  await tap('#farmBuyLand .item');
  await tap('#buyLand .item');
  await tap('#confirmModal .button');
  // Without this wait, the next check could pass merely because the second list had not been
  // requested yet.
  await vi.waitFor(() => expect(lists).toHaveLength(0));
  expect(pay).not.toHaveBeenCalled();
  await vi.waitFor(() => expect(document.querySelector('#buyLand .item')?.textContent).toContain('In use'));
});
