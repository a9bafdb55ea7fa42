import type { GamesId, ItemId, ItemRecord, Seconds } from '../../src/fyn/api/records.ts';
import { between, seconds } from '../ground/values.ts';

/** How things grow: each asks for what it needs, rests, asks again, and is ripe in the end. */

/** In the order in which they are asked for. */
const NEEDS = ['build', 'water', 'food', 'input'] as const;
export type Need = (typeof NEEDS)[number];

export type Phase = Need | 'growing' | 'bugs' | 'harvest';

/** What draws bugs once it has been watered. */
const TASTY = new Set(['Lettuce', 'Tomato', 'Strawberry', 'Rose', 'Cherry']);

export interface Plant {
  item: ItemRecord;
  /** Who has put it there. */
  owner: GamesId;
  /** How often each need has been met for the next harvest. */
  met: Record<Need, number>;
  /** It asks for nothing before. */
  rests: number;
  bugs: boolean;
  harvests: number;
  wanded: boolean;
  /** In parts of the usual time between two needs. */
  pace: number;
  handled: Map<GamesId, { actions: string[]; time: Seconds }>;
}

export const planted = (item: ItemRecord, owner: GamesId, now: number): Plant => ({
  item,
  owner,
  met: { build: 0, water: 0, food: 0, input: 0 },
  // A basket can be opened only after a while.
  rests: now + (item.restDuration ?? 0) * 1000,
  bugs: false,
  harvests: item.minLifespan ?? 1,
  wanded: false,
  pace: 1,
  handled: new Map(),
});

const left = ({ item, met }: Plant, need: Need): number =>
  Math.max((item[`${need}Required`] ?? 0) - met[need], 0);
const nextNeed = (plant: Plant): Need | undefined => NEEDS.find((need) => left(plant, need) > 0);

export function phaseOf(plant: Plant, now: number): Phase {
  if (now < plant.rests) return 'growing';
  if (plant.bugs) return 'bugs';
  return nextNeed(plant) ?? 'harvest';
}

/** Baskets and contestants are no harvest. */
export const isRipe = (plant: Plant, now: number): boolean =>
  phaseOf(plant, now) === 'harvest' && !['collector', 'contest'].includes(plant.item.itemTypeName);

/** Gives a plant what it asks for. It rests until it asks again. */
export function meet(plant: Plant, need: Need, now: number, amount = 1): void {
  const { item, met, pace } = plant;
  plant.bugs = need === 'water' && met.water === 0 && TASTY.has(item.itemStringKey);
  met[need] = Math.min(met[need] + amount, item[`${need}Required`] ?? 0);
  plant.rests = now + (item[`${need}Frequency`] ?? 0) * 1000 * pace;
}

/** How often a fertilizer would help until the harvest: each time it spares one watering or one rest. */
export const stepsLeft = (plant: Plant, now: number): number =>
  left(plant, 'water') + (now < plant.rests ? 1 : 0);

export function fertilize(plant: Plant, times: number, now: number): void {
  for (let i = 0; i < times; i++) {
    if (now >= plant.rests) plant.met.water++;
    plant.rests = now;
  }
}

/** Shortens this rest and all that follow. */
export function hurry(plant: Plant, pace: number, now: number): void {
  plant.pace = pace;
  plant.rests = now + (plant.rests - now) * pace;
}

/** What a harvest brings. A wand doubles it, and a full sanctuary adds to it. */
export function yieldOf(plant: Plant, boosted = false): { itemId: ItemId; count: number; bonus: number } {
  const { item, wanded } = plant;
  const { minProduced: least = 1, maxProduced: most = least } = item;
  const count = between(least, most);
  const isRare = Math.random() * 100 < (item.rarePercentage ?? 0);
  const product = isRare ? item.rareItemId : item.produces;
  return { itemId: product ?? item.itemId, count, bonus: (wanded ? count : 0) + (boosted ? 1 : 0) };
}

/** Begins anew after a harvest, if the plant lives on. What was built stays. */
export function lives(plant: Plant): boolean {
  plant.harvests--;
  plant.met = { ...plant.met, water: 0, food: 0, input: 0 };
  plant.wanded = false;
  plant.handled.clear();
  return plant.harvests > 0;
}

export function remember({ handled }: Plant, who: GamesId, action: string, now: number): void {
  const known = handled.get(who)?.actions ?? [];
  handled.set(who, { actions: [...known, action], time: seconds(now) });
}
