import { expect, test } from 'vitest';
import type { FarmAccount } from '../../../api/records.ts';
import type { Farm } from '../../../models/account.ts';
import '../../../ui/texts.ts';
import { plotOf } from '../../testing.ts';
import '../texts.ts';
import { extraPlotDetails } from './extras.ts';
import { NOTHING_KNOWN } from './facts.ts';

test("the weight of a friend's contestant shows only after spying", () => {
  const farm: Farm = { ...({} as FarmAccount), gamesId: 'moss', sectors: {}, freeholds: {} };
  const read = (weight?: number): string => {
    const plot = plotOf('moss', {
      type: 'contestPlot',
      occupant: { itemId: 3, weight },
      actions: { spy: 1 },
      details: { numSpiesRemaining: 2 },
    });
    const details = extraPlotDetails({ plot, known: NOTHING_KNOWN, farm, own: false });
    return String(details)
      .replace(/<[^>]*>|\s+/g, ' ')
      .trim();
  };
  expect(read()).toBe('Spying left: 2');
  expect(read(7)).toMatch(/^7 kg\s+Spying left/);
});
