import type { Occupant } from '../../src/fyn/api/records.ts';
import { addToBarn, hasRoom } from '../barn/barn.ts';
import { itemNamed } from '../items/catalogue.ts';
import type { Player } from '../people/player.ts';
import { seconds } from '../server/values.ts';
import { stateOf } from '../server/world.ts';
import { farmOf, isMember, type Plot, plantOn } from './farm.ts';
import { isRipe, phaseOf, satisfyNeed, startNextHarvest, yieldOf } from './growth.ts';

/** The farm hand, who takes care of a member's plots for a while and then has to rest. */

type Job = 'maintain' | 'bugs' | 'harvest';

export const hand = stateOf((_: Player) => ({
  style: 'FarmHand',
  styles: ['FarmHand'],
  since: 0,
  done: { maintain: 0, bugs: 0, harvest: 0 } as Record<Job, number>,
}));

function statusOf(player: Player): 'locked' | 'working' | 'resting' | 'idle' {
  if (!isMember(player)) return 'locked';
  const { since, style } = hand(player);
  const { workDuration = 0, restDuration = 0 } = itemNamed(style);
  const busy = player.world.now() - since;
  if (busy < workDuration * 1000) return 'working';
  return busy < (workDuration + restDuration) * 1000 ? 'resting' : 'idle';
}

export function farmHand(player: Player): { key: string; occupant: Partial<Occupant>; idle: boolean } {
  const { style, since, done } = hand(player);
  const status = statusOf(player);
  const occupant = {
    status,
    lastActiveTime: seconds(since),
    numBuilt: done.maintain,
    numDebug: done.bugs,
    numHarvest: done.harvest,
    numFertilize: 0,
    numPlant: 0,
  };
  return { key: style, occupant, idle: status === 'idle' };
}

export function setToWork(player: Player): void {
  hand(player).since = player.world.now();
  for (const job of ['maintain', 'bugs', 'harvest'] as const) work(player, job);
}

/** Does a job on all plots, and repeats it until the farm hand has to rest. */
function work(player: Player, job: Job): void {
  if (statusOf(player) !== 'working') return;
  for (const plot of farmOf(player).plots.values()) if (JOBS[job](player, plot)) hand(player).done[job]++;
  const delay = itemNamed(hand(player).style).jobs?.[job]?.delay ?? 60;
  player.world.scheduleAt(player.world.now() + delay * 1000, () => work(player, job));
}

/** Each function returns whether there was something to do. */
const JOBS: Record<Job, (player: Player, plot: Plot) => boolean> = {
  maintain: ({ world }, plot) => {
    const plant = plantOn(plot, world);
    const phase = plant && phaseOf(plant, world.now());
    if (!plant || (phase !== 'water' && phase !== 'build')) return false;
    satisfyNeed(plant, phase, world.now());
    return true;
  },
  bugs: ({ world }, plot) => {
    const plant = plantOn(plot, world);
    if (!plant || phaseOf(plant, world.now()) !== 'bugs') return false;
    plant.bugs = false;
    return true;
  },
  harvest: (player, plot) => {
    const { world } = player;
    const plant = plantOn(plot, world);
    if (!plant || !isRipe(plant, world.now())) return false;
    const { itemId, count, bonus } = yieldOf(plant);
    if (!hasRoom(player, itemId)) return false;
    addToBarn(player, itemId, count + bonus);
    if (!startNextHarvest(plant)) plot.plant = undefined;
    return true;
  },
};
