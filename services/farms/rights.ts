import type { AllowedActions } from '../../src/fyn/api/records.ts';
import type { Player } from '../people/player.ts';
import { giftsIn } from './basket.ts';
import { contestActions, isContest } from './contest.ts';
import { lockOf, type Plot, plantOn, relationship, type Trade } from './farm.ts';
import { type Need, type Phase, type Plant, phaseOf, stepsLeft } from './growth.ts';

/** The actions that the services allow on a plot. They depend on the player's relationship to its owner. */

/** The client's names for the needs of a plant. */
const CALLED: Record<Need | 'bugs' | 'harvest', keyof AllowedActions> = {
  build: 'build',
  water: 'water',
  food: 'input',
  input: 'input',
  bugs: 'killsBugs',
  harvest: 'harvest',
};

/** Returns what a player can do with a plot. */
export function allowed(owner: Player, plot: Plot, viewer: Player): AllowedActions {
  const { world } = owner;
  if (lockOf(owner, plot)) return {};
  const who = relationship(owner, viewer);
  const own = who === 'self';
  const plant = plantOn(plot, world);
  if (plot.trade) return ofTrade(plot.trade, viewer);
  if (!plant) {
    const isFriends = plot.land === 'FriendPlot';
    const forFriends = who === 'friend' && isFriends;
    return {
      ...((isFriends ? forFriends : own) && { plant: { store: true } }),
      ...(own && isFriends && { help: 1 }),
      ...(own && plot.land === 'ContestPlot' && { startContest: 1 }),
      ...(forFriends && { trade: 1 }),
      ...(own && { lands: 1, swap: 1 }),
    };
  }
  if (plant.item.itemTypeName === 'collector') return ofBasket(plant, own);
  if (isContest(plant)) return contestActions(owner, plot, viewer);
  const phase = phaseOf(plant, world.now());
  return {
    ...withPlant(plant, phase, world.now()),
    ...(own && ownActions(plant, phase)),
    ...(phase === 'harvest' && own && { harvest: 1 }),
  };
}

/** The owner can offer something in return, and can accept the trade after that. */
function ofTrade({ user1, user2, items }: Trade, { userId }: Player): AllowedActions {
  if (userId === user2) return { trade: 1, cancelTrade: 1 };
  return userId === user1 ? { trade: 1, ...(items[user1] && { acceptTrade: 1 }) } : {};
}

function ofBasket(basket: Plant, own: boolean): AllowedActions {
  const count = giftsIn(basket);
  if (!own) return { gift: 1 };
  return { ...(count ? { showGifts: count } : { move: 1 }), swap: 1 };
}

/** Returns the actions for everyone who is allowed to help. */
function withPlant(plant: Plant, phase: Phase, now: number): AllowedActions {
  const { itemTypeName } = plant.item;
  if (phase === 'harvest') return {};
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
  ...(phase !== 'harvest' && phase !== 'growing' && { help: 1 }),
  swap: 1,
  ...(item.lootTables && { loots: 1 }),
});
