import type { FarmAccount, GamesId, PlantingTrade, PlotCrd, PlotLock } from '../../src/fyn/api/records.ts';
import { levelOf } from '../goals/trophies.ts';
import { Refusal } from '../ground/router.ts';
import { DAY } from '../ground/values.ts';
import { stateOf, type World } from '../ground/world.ts';
import { itemById, itemNamed } from '../items/catalogue.ts';
import { areFriends } from '../people/friends.ts';
import { type Player, players } from '../people/player.ts';
import { villager } from '../people/village.ts';
import { type Plant, phaseOf, planted } from './growth.ts';
import { firstPlots } from './seeds.ts';

/** An exchange of plants that is still open. */
export interface Trade extends PlantingTrade {
  id: string;
  callOff: () => void;
}

export interface Plot {
  /** The string key of its land. */
  land: string;
  lock?: PlotLock;
  /** What its land looks like for as long as it is locked. */
  wild: string;
  plant?: Plant;
  trade?: Trade;
}

export interface Farm {
  plots: Map<PlotCrd, Plot>;
  /** How many plots have been unlocked with barn bucks. */
  unlocked: number;
  /** The string keys of all land that has been bought. */
  lands: string[];
  plantings: number;
  /** Until when a membership and a rental last. */
  fwb: number;
  rent1: number;
  vip: number;
  note: string;
  theme: string;
  /** The level of each emote, by its string key. */
  emotes: Record<string, number>;
  views: number;
  /** Who has helped here, the last one first. */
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

/** Whether a player is in the farm club. */
export const isMember = (player: Player): boolean => farmOf(player).fwb > player.world.now();
export const isVip = (player: Player): boolean => farmOf(player).vip > player.world.now();

/** Turns away who is no member. */
export function demandVip(player: Player): void {
  if (!isVip(player)) throw new Refusal(406, 'Only VIPs can do this.', { stringKey: 'bodyVipOnly' });
}

/** The owner of a farm that a request names. */
export function farmer(world: World, id: string): Player {
  const found = players(world).get(id);
  if (!found)
    throw new Refusal(404, 'Nobody has this farm.', { name: 'UserNotFound', stringKey: 'bodyUserNotFound' });
  return found;
}

export type Relationship = FarmAccount['relationship'];

export function relationship(owner: Player, viewer: Player): Relationship {
  if (owner === viewer) return 'self';
  return areFriends(owner, viewer) ? 'friend' : 'stranger';
}

/** What keeps a plot closed today. A membership, a rental or a level opens plots without a word. */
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

/** What stands on a plot now: the young may have grown up since somebody last looked. */
export function plantOn(plot: Plot, world: World): Plant | undefined {
  const { plant } = plot;
  const grown = plant?.item.maturesInto;
  if (plant && grown && phaseOf(plant, world.now()) === 'harvest') {
    plot.plant = planted(itemById(grown) ?? itemNamed('Cow'), plant.owner, plant.rests);
  }
  return plot.plant;
}
