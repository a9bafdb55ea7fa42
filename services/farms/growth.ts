import type { GamesId, ItemId, ItemRecord, Seconds } from '../../src/fyn/api/records.ts';
import { between, seconds } from '../server/values.ts';

/**
 * The growth of plants, animals and machines: each has several needs, rests after each one, and can finally be
 * harvested.
 */

/** In the order in which they must be met. */
const NEEDS = ['build', 'water', 'food', 'input'] as const;
export type Need = (typeof NEEDS)[number];

export type Phase = Need | 'growing' | 'bugs' | 'harvest';

/** The crops that attract bugs after the first watering. */
const ATTRACTS_BUGS = new Set(['Lettuce', 'Tomato', 'Strawberry', 'Rose', 'Cherry']);

export interface Plant {
  item: ItemRecord;
  plantedBy: GamesId;
  /** How often each need has been met for the next harvest. */
  met: Record<Need, number>;
  /** It has no needs before this time. */
  restsUntil: number;
  bugs: boolean;
  harvests: number;
  wanded: boolean;
  /** Factor for the time between two needs. */
  pace: number;
  handled: Map<GamesId, { actions: string[]; time: Seconds }>;
}

export const createPlant = (item: ItemRecord, plantedBy: GamesId, now: number): Plant => ({
  item,
  plantedBy,
  met: { build: 0, water: 0, food: 0, input: 0 },
  // A basket can be opened only after a while.
  restsUntil: now + (item.restDuration ?? 0) * 1000,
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
  if (now < plant.restsUntil) return 'growing';
  if (plant.bugs) return 'bugs';
  return nextNeed(plant) ?? 'harvest';
}

/** Returns true if there is something to harvest. Baskets and contestants cannot be harvested. */
export const isRipe = (plant: Plant, now: number): boolean =>
  phaseOf(plant, now) === 'harvest' && !['collector', 'contest'].includes(plant.item.itemTypeName);

/** Meets a need of a plant, which then rests until the next one. */
export function satisfyNeed(plant: Plant, need: Need, now: number, amount = 1): void {
  const { item, met, pace } = plant;
  plant.bugs = need === 'water' && met.water === 0 && ATTRACTS_BUGS.has(item.itemStringKey);
  met[need] = Math.min(met[need] + amount, item[`${need}Required`] ?? 0);
  plant.restsUntil = now + (item[`${need}Frequency`] ?? 0) * 1000 * pace;
}

/** Returns how often fertilizer can be used until the harvest. Each use replaces one watering or one rest. */
export const stepsLeft = (plant: Plant, now: number): number =>
  left(plant, 'water') + (now < plant.restsUntil ? 1 : 0);

export function fertilize(plant: Plant, times: number, now: number): void {
  for (let i = 0; i < times; i++) {
    if (now >= plant.restsUntil) plant.met.water++;
    plant.restsUntil = now;
  }
}

/** Shortens the current rest and all following ones. */
export function shortenRests(plant: Plant, pace: number, now: number): void {
  plant.pace = pace;
  plant.restsUntil = now + (plant.restsUntil - now) * pace;
}

/** Returns what a harvest brings. A wand doubles it, and a full sanctuary adds a bonus. */
export function yieldOf(plant: Plant, boosted = false): { itemId: ItemId; count: number; bonus: number } {
  const { item, wanded } = plant;
  const { minProduced: least = 1, maxProduced: most = least } = item;
  const count = between(least, most);
  const isRare = Math.random() * 100 < (item.rarePercentage ?? 0);
  const product = isRare ? item.rareItemId : item.produces;
  return { itemId: product ?? item.itemId, count, bonus: (wanded ? count : 0) + (boosted ? 1 : 0) };
}

/** Prepares a plant for the next harvest, or returns false if this was the last one. Constructions are kept. */
export function startNextHarvest(plant: Plant): boolean {
  plant.harvests--;
  plant.met = { ...plant.met, water: 0, food: 0, input: 0 };
  plant.wanded = false;
  plant.handled.clear();
  return plant.harvests > 0;
}

export function recordHelper({ handled }: Plant, who: GamesId, action: string, now: number): void {
  const known = handled.get(who)?.actions ?? [];
  handled.set(who, { actions: [...known, action], time: seconds(now) });
}
