import type { AllowedActions, Occupant, PlotCrd, PlotRecord } from '../../src/fyn/api/records.ts';
import type { Answer } from '../game/answer.ts';
import { itemNamed } from '../items/catalogue.ts';
import { landNamed } from '../items/lands.ts';
import type { Player } from '../people/player.ts';
import { lockOf, type Plot, plantOn, relationship, type Trade } from './farm.ts';
import { giftsIn } from './gifts.ts';
import { type Need, type Phase, type Plant, phaseOf, stepsLeft } from './growth.ts';
import { harvestsOf } from './superGifts.ts';

/** What the client sees of a farm. What a player may do there depends on who is looking. */

/** What the client calls what a plant asks for. */
const CALLED: Record<Need | 'bugs' | 'harvest', keyof AllowedActions> = {
  build: 'build',
  water: 'water',
  food: 'input',
  input: 'input',
  bugs: 'killsBugs',
  harvest: 'harvest',
};
const STATUS: Record<Phase | 'open', string> = {
  open: '',
  build: 'needs_build',
  water: 'needs_water',
  food: 'needs_food',
  input: 'needs_input',
  bugs: 'has_bugs',
  harvest: 'has_harvest',
  growing: '',
  withered: '',
};

export function allowed(owner: Player, plot: Plot, viewer: Player): AllowedActions {
  const { world } = owner;
  if (lockOf(owner, plot)) return {};
  const who = relationship(owner, viewer);
  const own = who === 'self';
  const plant = plantOn(plot, world);
  if (plot.trade) return ofTrade(plot.trade, viewer);
  if (!plant) {
    const forFriends = who === 'friend' && plot.land === 'FriendPlot';
    return {
      ...((own || forFriends) && { plant: { store: true } }),
      ...(forFriends && { trade: 1 }),
      ...(own && { lands: 1, swap: 1 }),
    };
  }
  if (plant.item.itemTypeName === 'collector') return ofBasket(plant, own);
  const phase = phaseOf(plant, world.now());
  return {
    ...withPlant(plant, phase, world.now()),
    ...(own && ownActions(plant, phase)),
    ...(phase === 'harvest' && own && { harvest: 1 }),
  };
}

/** The owner may offer something in return, and agree once that is done. */
function ofTrade({ user1, user2, items }: Trade, { userId }: Player): AllowedActions {
  if (userId === user2) return { trade: 1, cancelTrade: 1 };
  return userId === user1 ? { trade: 1, ...(items[user1] && { acceptTrade: 1 }) } : {};
}

function ofBasket(basket: Plant, own: boolean): AllowedActions {
  const count = giftsIn(basket);
  if (!own) return { gift: 1 };
  return { ...(count ? { showGifts: count } : { move: 1 }), swap: 1 };
}

/** What everybody may do who may help at all. */
function withPlant(plant: Plant, phase: Phase, now: number): AllowedActions {
  const { itemTypeName } = plant.item;
  if (phase === 'withered' || phase === 'harvest') return {};
  if (phase !== 'growing' && phase !== 'water') return { [CALLED[phase]]: 1 };
  const grows = itemTypeName === 'crop' || itemTypeName === 'tree';
  return {
    ...(phase === 'water' && { water: 1 }),
    ...(grows && { fertilize: stepsLeft(plant, now) }),
    ...(grows && !plant.wanded && { wands: 1 }),
    ...(phase === 'growing' && { warpTime: 1 }),
    ...(phase === 'growing' && itemTypeName === 'livestock' && { expedites: 1 }),
  };
}

const ownActions = ({ item }: Plant, phase: Phase): AllowedActions => ({
  ...(item.itemTypeName === 'crop' ? { clear: 1 } : { move: 1 }),
  ...(phase !== 'harvest' && phase !== 'withered' && phase !== 'growing' && { help: 1 }),
  swap: 1,
  ...(item.lootTables && { loots: 1 }),
});

export function plotRecord(owner: Player, plot: Plot, viewer: Player): PlotRecord {
  const land = itemNamed(plot.land);
  const now = owner.world.now();
  const plant = plantOn(plot, owner.world);
  const phase = plant && seen(plant, now);
  const plotLocked = lockOf(owner, plot);
  const { trade } = plot;
  return {
    type: landNamed(plot.land).type,
    land: { id: land.itemId, icon: land.icon },
    occupant: plant && phase ? occupant(plant, phase, viewer) : { itemId: 0 },
    state: phase ?? '',
    actions: allowed(owner, plot, viewer),
    details: trade
      ? { trade: { user1: trade.user1, user2: trade.user2, items: trade.items, expiry: trade.expiry } }
      : {},
    ...(trade && { tradeId: trade.id }),
    ...(plotLocked && { plotLocked }),
    ...(plot.lock?.fwb && { premium: 'fwb' }),
    ...(plot.lock?.rent1 && { premium: 'rent1' }),
    ...(plant && plant.owner !== owner.userId && { isFriend: 1 }),
    ...(plant &&
      phase === 'growing' && { timeRemainTillAction: { timeLeft: Math.ceil((plant.rests - now) / 1000) } }),
  };
}

/** Nothing can be harvested from a basket. */
function seen(plant: Plant, now: number): Phase | 'open' {
  const phase = phaseOf(plant, now);
  return phase === 'harvest' && plant.item.itemTypeName === 'collector' ? 'open' : phase;
}

function occupant(plant: Plant, phase: Phase | 'open', viewer: Player): Occupant {
  const { item, met, owner, handled, harvests } = plant;
  return {
    itemId: item.itemId,
    type: item.itemTypeName,
    itemType: item.itemTypeName,
    icon: item.icon,
    state: phase,
    status: STATUS[phase],
    owner,
    handled: Object.fromEntries([...handled].map(([id, { actions }]) => [id, { actions }])),
    waterAmount: met.water,
    foodAmount: met.food,
    buildAmount: met.build,
    inputAmount: met.input,
    ...(item.minLifespan !== 1 && { lifetimes: harvests }),
    ...(item.superGiftCycle && {
      superGiftCycle: item.superGiftCycle,
      superGiftProg: harvestsOf(viewer, item.itemId),
    }),
    ...(item.rarity && { heirloom: { result: 1 }, rarity: item.rarity }),
  };
}

/** Shows a plot as it is now, in the answer to whoever has done something there. */
export const showPlot = (answer: Answer, owner: Player, crd: PlotCrd, plot: Plot, viewer: Player): Answer =>
  answer.account(owner.userId, { sectors: { [`sector_${crd}`]: plotRecord(owner, plot, viewer) } });
