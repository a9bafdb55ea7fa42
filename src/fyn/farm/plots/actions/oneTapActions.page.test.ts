import { beforeEach, expect, test, vi } from 'vitest';
import { createApi } from '../../../api/fynAPI.ts';
import { fyn } from '../../../fyn.ts';
import { type Stack, theInventory } from '../../../models/inventory.ts';
import { theItem } from '../../../models/items.ts';
import { theStoreSummary } from '../../../models/store.ts';
import { setStaticVar } from '../../../ui/screen/deviceSettings.ts';
import { plotOf } from '../../testing.ts';
import { feedAtOnce, sprayAtOnce } from './oneTapActions.ts';
import { pendingPlots } from './pendingPlots.ts';

const plot = plotOf('fern', { occupant: { itemId: 1 } });

beforeEach(() => {
  vi.restoreAllMocks();
  fyn.api = createApi();
});

const FEEDS = ['SuperFeed', 'UberFeed', 'Hay'];

test.each<[settings: string, barn: string, used: string, taps?: number]>([
  ['regularFeed superFeed', 'SuperFeed UberFeed Hay', 'Hay'],
  ['regularFeed', 'SuperFeed Hay', 'Hay'],
  ['superFeed', 'Hay SuperFeed', 'SuperFeed'],
  ['regularFeed superFeed', 'UberFeed SuperFeed', 'SuperFeed'],
  ['regularFeed', 'SuperFeed', 'their choice'],
  ['regularFeed superFeed', 'UberFeed', 'their choice'],
  ['', 'SuperFeed Hay', 'their choice'],
  ['regularFeed superFeed', 'Hay SuperFeed', 'Hay Hay SuperFeed SuperFeed their choice', 5],
])(
  'with the settings "%s" and two of %s in the barn, taps feed with: %s',
  (settings, barn, used, taps = 1) => {
    for (const key of ['regularFeed', 'superFeed'] as const)
      setStaticVar(key, settings.includes(key) ? 1 : 0);
    const stacks = barn.split(' ').map((itemStringKey) => {
      const itemId = FEEDS.indexOf(itemStringKey);
      return { itemId, itemStringKey, count: 2 } as Stack;
    });
    vi.spyOn(theItem, 'getInputs').mockImplementation((_, found) => found([0, 1, 2]));
    vi.spyOn(theInventory, 'get').mockImplementation((success) => success({ stacks, maxSize: 9 }));
    const given: unknown[] = [];
    vi.spyOn(fyn.api, 'doInput').mockImplementation(
      (_, _crd, { itemId = 0 }) => void given.push(FEEDS[Number(itemId)]),
    );
    for (let tap = 0; tap < taps; tap++)
      feedAtOnce({ ...plot, s_crd: `0_${tap}` }, () => given.push('their choice'));
    expect(given.join(' ')).toBe(used);
  },
);

const names = { itemName: '', itemDisplayName: '', itemStringKey: 'BugSpray', itemTypeName: '' };
const spray = { itemId: 7, isFriend: 0 as const, icon: '', itemImgUrl: '', ...names };

test('a spray is not bought without asking if the barn cannot be read', () => {
  vi.spyOn(theItem, 'one').mockImplementation((_, found) => found(spray));
  vi.spyOn(theInventory, 'get').mockImplementation((_, fail) => fail({ status: 503 }));
  const shop = vi.spyOn(fyn.api, 'getShopSummary');
  const instead = vi.fn();
  sprayAtOnce(plot, instead);
  expect(instead).toHaveBeenCalledOnce();
  expect(shop).not.toHaveBeenCalled();
});

test('a second tap while the item is still loading does not spray twice', () => {
  const answers: (() => void)[] = [];
  vi.spyOn(theItem, 'one').mockImplementation((_, found) => void answers.push(() => found(spray)));
  const barn = { stacks: [{ ...spray, count: 2 } as Stack], maxSize: 9 };
  vi.spyOn(theInventory, 'get').mockImplementation((success) => success(barn));
  const sprayed = vi.spyOn(fyn.api, 'doApplyItem').mockImplementation((...call) => call[4]({ Misc: {} }));
  for (let taps = 0; taps < 2; taps++) sprayAtOnce(plot, () => {});
  expect(pendingPlots('fern')).toHaveLength(1);
  for (const answer of answers) answer();
  expect(sprayed).toHaveBeenCalledOnce();
  expect(pendingPlots('fern')).toEqual([]);
});

test('with one spray in the barn, the second of two quick taps buys one, but not the next player', () => {
  vi.spyOn(theItem, 'one').mockImplementation((_, found) => found(spray));
  const barn = { stacks: [{ ...spray, count: 1 } as Stack], maxSize: 9 };
  vi.spyOn(theInventory, 'get').mockImplementation((success) => success(barn));
  vi.spyOn(theStoreSummary, 'byItems').mockImplementation((_, found) => found([]));
  const answers: (() => void)[] = [];
  const sprayed = vi
    .spyOn(fyn.api, 'doApplyItem')
    .mockImplementation((...call) => void answers.push(() => call[4]({ Misc: {} })));
  const spraySources = (): unknown[] => sprayed.mock.calls.map(([, , , { source }]) => source);
  for (const s_crd of ['0_0', '0_1'] as const) sprayAtOnce({ ...plot, s_crd }, () => {});
  expect(spraySources()).toEqual(['inventory', 'store']);

  const previous = fyn.api;
  fyn.api = createApi();
  const sprayedByNext = vi.spyOn(fyn.api, 'doApplyItem').mockImplementation(() => {});
  sprayAtOnce(plot, () => {});
  expect(sprayedByNext.mock.lastCall?.[3]).toMatchObject({ source: 'inventory' });
  fyn.api = previous;

  for (const answer of answers) answer();
  sprayAtOnce(plot, () => {});
  expect(spraySources()).toEqual(['inventory', 'store', 'inventory']);
  answers.at(-1)?.();
});
