import type { AllowedActions, Occupant, PlotRecord } from '../../src/fyn/api/records.ts';
import { barn } from '../barn/barn.ts';
import { itemById, itemNamed } from '../items/catalogue.ts';
import type { Player } from '../people/player.ts';
import { farmHand } from './farmHand.ts';
import { PET, petPlot } from './pet.ts';
import { sanctuaryOf } from './sanctuary.ts';
import { mainTrophy } from './trophyStand.ts';

/** Returns the fixed buildings next to the fields: farm hand, barn, sanctuary, main trophy and pet. */
export function freeholds(owner: Player, viewer = owner): Record<string, PlotRecord> {
  const hand = farmHand(owner);
  const sanctuary = sanctuaryOf(owner);
  const { trophy: id, mhId } = mainTrophy(owner);
  const trophy = itemById(id)?.itemStringKey;
  const buildings = [
    building(hand.key, 'farmHand', hand.occupant, { farmhands: 1, ...(hand.idle && { activate: 1 }) }),
    building(barn(owner).style, 'zedo'),
    building(sanctuary.key, 'sanctuary', sanctuary.occupant, {
      cupid: 1,
      ...(viewer === owner && { upgrade: 1 }),
    }),
    building(trophy ?? 'TrophyStand', 'bling', trophy ? { mhId } : { itemId: 0 }, { blings: 1 }),
  ];
  return {
    ...Object.fromEntries(buildings.map((plot, i) => [`freehold_0_${i}`, plot])),
    [`freehold_${PET}`]: petPlot(owner),
  };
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
