import type { ItemRecord, Occupant } from '../../src/fyn/api/records.ts';
import { ITEMS, itemNamed } from '../items/catalogue.ts';
import type { Player } from '../people/player.ts';
import { HOUR } from '../server/values.ts';
import { stateOf } from '../server/world.ts';

/** The sanctuary. Once it is full of helpers, harvests get a bonus for an hour. Then the helpers leave. */

const BOOST = HOUR;

export const sanctuary = stateOf((_: Player) => ({
  size: 0,
  elves: 0,
  deployers: [] as string[],
  /** When the bonus ends. */
  boost: 0,
}));

export const sizes = (): ItemRecord[] => ITEMS.filter(({ itemTypeName }) => itemTypeName === 'sanctuary');
export const building = (player: Player): ItemRecord =>
  sizes()[sanctuary(player).size] ?? itemNamed('Sanctuary');

export const isBoosted = (player: Player): boolean => sanctuary(player).boost > player.world.now();
export const boostEnd = (player: Player): number => sanctuary(player).boost;
export const sanctuaryOf = (player: Player): { key: string; occupant: Partial<Occupant> } => ({
  key: building(player).itemStringKey,
  occupant: { elves: sanctuary(player).elves },
});

/** Starts the bonus. When it ends, the helpers leave. */
export function startBonus(owner: Player): void {
  const place = sanctuary(owner);
  place.boost = owner.world.now() + BOOST;
  owner.world.scheduleAt(place.boost, () => {
    place.elves = 0;
  });
}
