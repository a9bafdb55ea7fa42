/*
 * Builds the client's view of a plot from the plot, its owner and the player who looks at it. The
 * plant's phase is worked out first, because the occupant, the status text, the input items and
 * the timer depend on it. Nothing is stored here, so the record is only valid for the moment and
 * the viewer it was made for.
 */
import type { Occupant, PlotCrd, PlotDetails, PlotRecord } from '../../src/fyn/api/records.ts';
import { barn } from '../barn/barn.ts';
import type { Answer } from '../game/answer.ts';
import { itemNamed } from '../items/catalogue.ts';
import { landNamed } from '../items/lands.ts';
import type { Player } from '../people/player.ts';
import { contestant, contestDetails } from './contest.ts';
import { lockOf, type Plot, plantOn } from './farm.ts';
import { isRipe, type Phase, type Plant, phaseOf } from './growth.ts';
import { harvestsOf } from './harvestCounts.ts';
import { allowed } from './rights.ts';

/** Converts plots to the records that the client expects. */

const STATUS: Record<Phase | 'open', string> = {
  open: '',
  build: 'needs_build',
  water: 'needs_water',
  food: 'needs_food',
  input: 'needs_input',
  bugs: 'has_bugs',
  harvest: 'has_harvest',
  growing: '',
};

/**
 * The viewer matters: two players can get different actions, progress and input items for the same
 * plot. Optional fields are spread in with a condition, and since spreading false or undefined
 * adds nothing, their keys are absent when they do not apply. The remaining time is rounded up, so
 * 1,500 milliseconds become 2 seconds and a wait is never shown as 0 too early.
 */
export function plotRecord(owner: Player, plot: Plot, viewer: Player): PlotRecord {
  const land = itemNamed(plot.land);
  const now = owner.world.now();
  const plant = plantOn(plot, owner.world);
  const phase = plant && shownPhase(plant, now);
  const plotLocked = lockOf(owner, plot);
  const { trade } = plot;
  return {
    type: landNamed(plot.land).type,
    land: { id: land.itemId, icon: plotLocked ? plot.wild : land.icon },
    occupant:
      plant && phase
        ? { ...occupant(plant, phase, viewer), ...contestant(owner, plot, viewer) }
        : { itemId: 0 },
    state: phase ?? '',
    actions: allowed(owner, plot, viewer),
    details: detailsOf(owner, plot),
    ...(trade && { tradeId: trade.id }),
    ...(plant && (phase === 'food' || phase === 'input') && { inputItems: inputsFrom(viewer, plant) }),
    ...(plotLocked && { plotLocked }),
    ...(plot.lock?.fwb && { premium: 'fwb' }),
    ...(plot.lock?.rent1 && { premium: 'rent1' }),
    ...(plant && plant.plantedBy !== owner.userId && { isFriend: 1 }),
    ...(plant &&
      phase === 'growing' && {
        timeRemainTillAction: { timeLeft: Math.ceil((plant.restsUntil - now) / 1000) },
      }),
  };
}

/**
 * Filters and converts in one pass: a stack that cannot feed the plant becomes an empty list,
 * which flatMap drops. An item without a feeding table gives an empty inventory.
 */
const inputsFrom = (player: Player, { item }: Plant): PlotRecord['inputItems'] => ({
  inventory: barn(player).stacks.flatMap(({ itemId, count }) =>
    item.fedByItemIds?.[itemId] ? [{ itemId, count }] : [],
  ),
});

/**
 * A contest plot is handled first, so its details never include a trade. For other plots the
 * fields are picked by hand, which leaves out the trade's cancel function.
 */
function detailsOf(owner: Player, plot: Plot): PlotDetails {
  if (plot.land === 'ContestPlot') return contestDetails(owner, plot);
  if (!plot.trade) return {};
  const { user1, user2, items, expiry } = plot.trade;
  return { trade: { user1, user2, items, expiry } };
}

/** Returns the phase that the client sees. Baskets and contestants are never ripe. */
function shownPhase(plant: Plant, now: number): Phase | 'open' {
  const phase = phaseOf(plant, now);
  // A plant in the harvest phase that is not ripe becomes "open", whose status text is empty.
  return phase === 'harvest' && !isRipe(plant, now) ? 'open' : phase;
}

/**
 * The food frequency is scaled by the plant's pace, so 4 at a pace of 0.5 is sent as 2. A missing
 * lifespan counts as 1 and sends no lifetimes. The super gift progress is the viewer's own, not
 * that of the plant's owner.
 */
function occupant(plant: Plant, phase: Phase | 'open', viewer: Player): Occupant {
  const { item, met, plantedBy, handled, harvests, pace } = plant;
  return {
    itemId: item.itemId,
    type: item.itemTypeName,
    itemType: item.itemTypeName,
    icon: item.icon,
    state: phase,
    status: STATUS[phase],
    owner: plantedBy,
    handled: Object.fromEntries([...handled].map(([id, { actions }]) => [id, { actions }])),
    waterAmount: met.water,
    foodAmount: met.food,
    buildAmount: met.build,
    inputAmount: met.input,
    ...(item.foodFrequency && { foodFrequency: item.foodFrequency * pace }),
    ...((item.minLifespan ?? 1) > 1 && { lifetimes: harvests }),
    ...(item.superGiftCycle && {
      superGiftCycle: item.superGiftCycle,
      superGiftProg: harvestsOf(viewer, item.itemId),
    }),
    ...(item.rarity && { heirloom: { result: 1 }, rarity: item.rarity }),
  };
}

/** Adds the current state of a plot to the response. */
export const addPlot = (answer: Answer, owner: Player, crd: PlotCrd, plot: Plot, viewer: Player): Answer =>
  answer.account(owner.userId, { sectors: { [`sector_${crd}`]: plotRecord(owner, plot, viewer) } });
