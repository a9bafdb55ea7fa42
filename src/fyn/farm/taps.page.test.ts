import { expect, test, vi } from 'vitest';
import { stage } from '../../widgets/testing.ts';
import type { PlotLock } from '../api/records.ts';
import { buyMembership, buyPlot, rentPlots } from '../doors.ts';
import type { FarmView } from './farmView.ts';
import { tapBuilding, tapPlot } from './taps.ts';
import { plotOf } from './testing.ts';
import './plots/texts.ts';
import './texts.ts';

vi.mock('../doors.ts', { spy: true });

type Offer = 'membership' | 'rental' | 'plot' | 'level' | undefined;

test.each<[lock: PlotLock, own: Offer, others: Offer]>([
  [{ bbs: 1 }, 'plot', undefined],
  [{ rent1: 1 }, 'rental', 'rental'],
  [{ fwb: 1 }, 'membership', 'membership'],
  [{ fwb: 1, rent1: 1, bbs: 1 }, 'membership', 'membership'],
  [{ rent1: 1, bbs: 1 }, 'rental', 'rental'],
  [{ level: 3 }, 'level', undefined],
  [{ level: 3, fwb: 1 }, 'level', 'membership'],
])(
  'a plot that is locked by %o offers %s on the player’s own farm, and %s on a friend’s',
  (plotLocked, ...offers) => {
    for (const [i, offer] of offers.entries()) {
      stage();
      const userId = i ? 'moss' : 'fern';
      const sold: [Offer, ...unknown[]][] = [];
      const note =
        (what: Offer) =>
        async (...args: unknown[]): Promise<void> =>
          void sold.push([what, ...args]);
      vi.mocked(buyMembership).mockImplementation(note('membership'));
      vi.mocked(rentPlots).mockImplementation(note('rental'));
      vi.mocked(buyPlot).mockImplementation(note('plot'));
      const plot = plotOf(userId, { plotLocked });
      tapPlot({ userId, isOwn: !i } as FarmView, plot);
      if (document.body.textContent.includes('opens at level 3')) sold.push(['level', userId]);
      expect(sold).toEqual(offer ? [[offer, offer === 'plot' ? plot : userId]] : []);
    }
  },
);

test.each([
  ['fern', true, '#/blings'],
  ['moss', false, '#/blings/moss'],
])('the trophy stand of %s opens the trophies of its owner', (userId, isOwn, address) => {
  tapBuilding({ userId, isOwn, building: () => undefined } as Partial<FarmView> as FarmView, 'bling');
  expect(location.hash).toBe(address);
});
