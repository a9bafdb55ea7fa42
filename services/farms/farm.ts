import type { FarmAccount, GamesId, PlantingTrade, PlotCrd, PlotLock } from '../../src/fyn/api/records.ts';
import { levelOf } from '../goals/trophies.ts';
import { itemById, itemNamed } from '../items/catalogue.ts';
import { areFriends } from '../people/friends.ts';
import { type Player, players } from '../people/player.ts';
import { villager } from '../people/villagers.ts';
import { HttpError } from '../server/router.ts';
import { DAY } from '../server/values.ts';
import { stateOf, type World } from '../server/world.ts';
import { createPlant, type Plant, phaseOf } from './growth.ts';
import { firstPlots } from './initialPlots.ts';

/** A planting trade that is still open. */
export interface Trade extends PlantingTrade {
  id: string;
  cancelExpiry: () => void;
}

export interface Plot {
  /** The string key of the plot's land. */
  land: string;
  lock?: PlotLock;
  /** The icon of the land while the plot is locked. */
  wild: string;
  plant?: Plant;
  trade?: Trade;
}

export interface Farm {
  plots: Map<PlotCrd, Plot>;
  /** The number of plots unlocked with barn bucks. */
  unlocked: number;
  /** The string keys of all purchased lands. */
  lands: string[];
  plantings: number;
  /** When the farm club membership, the plot rental and the VIP membership expire. */
  fwb: number;
  rent1: number;
  vip: number;
  note: string;
  theme: string;
  /** The level of each emote, by its string key. */
  emotes: Record<string, number>;
  views: number;
  /** The players who have helped here, the latest first. */
  helpers: { sourceGamesId: GamesId; action: string; time: number }[];
}

export const farmOf = stateOf(
  (player: Player): Farm => ({
    plots: firstPlots(player),
    unlocked: 0,
    lands: [],
    plantings: 10,
    fwb: 0,
    rent1: 0,
    vip: villager(player.userId)?.isVip ? player.world.now() + 30 * DAY : 0,
    note: villager(player.userId)?.note ?? '',
    theme: '',
    emotes: {},
    views: 0,
    helpers: [],
  }),
);

/** True for members of the farm club. */
export const isMember = (player: Player): boolean => farmOf(player).fwb > player.world.now();
export const isVip = (player: Player): boolean => farmOf(player).vip > player.world.now();

/** Throws if the player is not a VIP. */
export function requireVip(player: Player): void {
  if (!isVip(player)) throw new HttpError(406, 'Only VIPs can do this.', { stringKey: 'bodyVipOnly' });
}

/** Returns the owner of the farm that a request names. */
export function farmOwner(world: World, id: string): Player {
  const found = players(world).get(id);
  if (!found)
    throw new HttpError(404, 'Unknown player.', {
      name: 'UserNotFound',
      stringKey: 'bodyUserNotFound',
    });
  return found;
}

export type Relationship = FarmAccount['relationship'];

export function relationship(owner: Player, viewer: Player): Relationship {
  if (owner === viewer) return 'self';
  return areFriends(owner, viewer) ? 'friend' : 'stranger';
}

/** Returns the lock of a plot, unless a membership, a rental or the player's level opens it. */
export function lockOf(owner: Player, { lock }: Plot): PlotLock | undefined {
  const { fwb, rent1 } = farmOf(owner);
  const now = owner.world.now();
  const opened = lock?.fwb
    ? fwb > now
    : lock?.rent1
      ? rent1 > now
      : (lock?.level ?? Infinity) <= levelOf(owner);
  return opened ? undefined : lock;
}

/** Returns what is on a plot. An animal that has grown up in the meantime is replaced by the adult one. */
export function plantOn(plot: Plot, world: World): Plant | undefined {
  const { plant } = plot;
  const grown = plant?.item.maturesInto;
  if (plant && grown && phaseOf(plant, world.now()) === 'harvest') {
    plot.plant = createPlant(itemById(grown) ?? itemNamed('Cow'), plant.plantedBy, plant.restsUntil);
  }
  return plot.plant;
}
