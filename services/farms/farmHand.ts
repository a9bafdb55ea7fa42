import type { Occupant } from '../../src/fyn/api/records.ts';
import { hasRoom, store } from '../barn/barn.ts';
import { Answer } from '../game/answer.ts';
import { game } from '../game/service.ts';
import { found, me, Refusal } from '../ground/router.ts';
import { stateOf } from '../ground/world.ts';
import { ITEMS, itemNamed } from '../items/catalogue.ts';
import { currencyOf, sell, showMoney } from '../money/purse.ts';
import type { Player } from '../people/player.ts';
import { offerOf } from '../store/offers.ts';
import { farmOf, type Plot, plantOn } from './farm.ts';
import { freeholds } from './freeholds.ts';
import { lives, meet, phaseOf, yieldOf } from './growth.ts';

/** The farm hand, who looks after a member's plots for a while and then has to rest. */

type Job = 'maintain' | 'bugs' | 'harvest';

const hand = stateOf((_: Player) => ({
  style: 'FarmHand',
  styles: ['FarmHand'],
  since: 0,
  done: { maintain: 0, bugs: 0, harvest: 0 } as Record<Job, number>,
}));

const isMember = (player: Player): boolean => farmOf(player).fwb > player.world.now();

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
    lastActiveTime: Math.floor(since / 1000),
    numBuilt: done.maintain,
    numDebug: done.bugs,
    numHarvest: done.harvest,
    numFertilize: 0,
    numPlant: 0,
  };
  return { key: style, occupant, idle: status === 'idle' };
}

game.on('GET', '/farmHand/activate', (call) => {
  const player = me(call);
  const answer = new Answer();
  if (statusOf(player) !== 'idle') answer.problem('errorFarmHandBusy');
  else {
    hand(player).since = call.world.now();
    for (const job of ['maintain', 'bugs', 'harvest'] as const) work(player, job);
  }
  return answer.account(player.userId, { freeholds: freeholds(player) });
});

/** Does a job on all plots, and again after a while, until it is time to rest. */
function work(player: Player, job: Job): void {
  if (statusOf(player) !== 'working') return;
  for (const plot of farmOf(player).plots.values()) if (JOBS[job](player, plot)) hand(player).done[job]++;
  const delay = itemNamed(hand(player).style).jobs?.[job]?.delay ?? 60;
  player.world.at(player.world.now() + delay * 1000, () => work(player, job));
}

/** Each tells whether there was something to do. */
const JOBS: Record<Job, (player: Player, plot: Plot) => boolean> = {
  maintain: ({ world }, plot) => {
    const plant = plantOn(plot, world);
    const phase = plant && phaseOf(plant, world.now());
    if (!plant || (phase !== 'water' && phase !== 'build')) return false;
    meet(plant, phase, world.now());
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
    if (!plant || plant.item.itemTypeName === 'collector' || phaseOf(plant, world.now()) !== 'harvest')
      return false;
    const { itemId, count, bonus } = yieldOf(plant);
    if (!hasRoom(player, itemId)) return false;
    store(player, itemId, count + bonus);
    if (!lives(plant)) plot.plant = undefined;
    return true;
  },
};

/** The looks that a player has already, and those that the store sells. */
game.on('GET', '/1/farmhand/styles', (call) => {
  const { styles } = hand(me(call));
  const all = ITEMS.filter(({ itemTypeName }) => itemTypeName === 'farmHand');
  const owned = all.filter(({ itemStringKey }) => styles.includes(itemStringKey));
  return { owned, store: all.filter((style) => !owned.includes(style)).map(offerOf) };
});
game.on('GET', '/farmHand/changeStyle/:id', (call) => {
  const player = me(call);
  const mine = hand(player);
  const style = found(ITEMS.find(({ itemId }) => String(itemId) === call.params.id));
  const { itemStringKey: key, itemTypeName, vcPrice = 0 } = style;
  if (itemTypeName !== 'farmHand') throw new Refusal(404, 'Not found');
  if (!mine.styles.includes(key)) {
    sell(player, currencyOf(call.query.get('payType')), vcPrice, () => mine.styles.push(key));
  }
  mine.style = key;
  return showMoney(new Answer().account(player.userId, { freeholds: freeholds(player) }), player);
});
