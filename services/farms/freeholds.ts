import type { AllowedActions, Occupant, PlotRecord } from '../../src/fyn/api/records.ts';
import { barn } from '../barn/barn.ts';
import { itemNamed } from '../items/catalogue.ts';
import type { Player } from '../people/player.ts';
import { farmOf } from './farm.ts';

/** The fixed buildings beside the fields. */
export function freeholds(owner: Player): Record<string, PlotRecord> {
  const member = farmOf(owner).fwb > owner.world.now();
  const buildings = [
    building('FarmHand', 'farmHand', { status: member ? 'idle' : 'locked' }),
    building(barn(owner).style, 'zedo'),
    building('Sanctuary', 'sanctuary', { elves: 0 }),
    building('TrophyStand', 'bling', { itemId: 0 }),
  ];
  return Object.fromEntries(buildings.map((plot, i) => [`freehold_0_${i}`, plot]));
}

function building(
  key: string,
  type: string,
  more: Partial<Occupant> = {},
  actions: AllowedActions = {},
): PlotRecord {
  const { itemId, icon } = itemNamed(key);
  const land = itemNamed('FreeholdPlot');
  return {
    type: 'freeholdPlot',
    land: { id: land.itemId, icon: land.icon },
    occupant: { itemId, icon, type, itemType: type, ...more },
    state: '',
    actions,
    details: {},
  };
}
