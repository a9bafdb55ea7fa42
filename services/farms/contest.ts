import type { AllowedActions, Occupant, PlotDetails } from '../../src/fyn/api/records.ts';
import { giveBack } from '../barn/barn.ts';
import { Answer } from '../game/answer.ts';
import { game } from '../game/service.ts';
import { Refusal } from '../ground/router.ts';
import { DAY } from '../ground/values.ts';
import { stateOf, type World } from '../ground/world.ts';
import { itemNamed } from '../items/catalogue.ts';
import type { Player } from '../people/player.ts';
import type { Plot } from './farm.ts';
import type { Plant } from './growth.ts';
import { tellOwner } from './help.ts';
import { outcome, visit } from './plots.ts';

/** The daily contest for the heaviest cockerel. What makes it grow may also make it burst. */

const HALF_LIFE = 1800;
const SAFE = 25;
const MOST_SPIES = 3;
const RUB = 5;

interface Entry {
  owner: Player;
  plot: Plot;
  weight: number;
  toxicity: number;
  lastHormone: number;
  burst: boolean;
  rubs: string[];
  spies: string[];
}

const contest = stateOf((world: World) => {
  const running = { end: 0, entries: [] as Entry[] };
  const begin = (): void => {
    finish(running.entries);
    running.entries = [];
    running.end = (Math.floor(world.now() / DAY) + 1) * DAY;
    world.at(running.end, begin);
  };
  begin();
  return running;
});

const PRIZES = { winner: ['GoldenCorn', 'UberFeed'], runnerups: ['MagicWand', 'SuperFeed'] };

/** The heaviest wins, and the next two get something as well. */
function finish(entries: Entry[]): void {
  const ranked = entries.filter(({ burst }) => !burst).toSorted((a, b) => b.weight - a.weight);
  ranked.slice(0, 3).forEach(({ owner }, place) => {
    for (const key of place ? PRIZES.runnerups : PRIZES.winner) giveBack(owner, itemNamed(key).itemId, 1);
  });
  for (const { plot } of entries) plot.plant = undefined;
}

const entryOf = ({ world }: Player, plot: Plot): Entry | undefined =>
  contest(world).entries.find((entry) => entry.plot === plot);

export const isContest = ({ item }: Plant): boolean => item.itemTypeName === 'contest';

export function enter(owner: Player, plot: Plot): void {
  const begun = { weight: 1, toxicity: 0, lastHormone: 0, burst: false, rubs: [], spies: [] };
  contest(owner.world).entries.push({ owner, plot, ...begun });
}

/** Half of what it has had is gone after each half-life, and rubbing helps. */
function toxicity({ toxicity: had, lastHormone, rubs }: Entry, now: number): number {
  return Math.max(had / 2 ** ((now - lastHormone) / 1000 / HALF_LIFE) - rubs.length * RUB, 0);
}

export function contestActions(owner: Player, plot: Plot, viewer: Player): AllowedActions {
  const entry = entryOf(owner, plot);
  if (!entry) return {};
  if (owner === viewer) return { ...(!entry.burst && { cultivates: 1, detoxifies: 1 }), quitContest: 1 };
  return {
    ...(!entry.rubs.includes(viewer.userId) && { rub: 1 }),
    ...(entry.spies.length < MOST_SPIES && { spy: 1 }),
  };
}

export function contestDetails(owner: Player, plot: Plot): PlotDetails {
  const { end } = contest(owner.world);
  const entry = entryOf(owner, plot);
  return {
    contest: { start: (end - DAY) / 1000, end: end / 1000, type: 'cockerel' },
    toxicityThreshold: SAFE,
    halfLife: HALF_LIFE,
    rubReduction: (entry?.rubs.length ?? 0) * RUB,
    burstProb: entry && toxicity(entry, owner.world.now()) > SAFE ? 20 : 0,
    numSpiesRemaining: MOST_SPIES - (entry?.spies.length ?? 0),
  };
}

/** The weight is the owner's secret, and that of the spies. */
export function contestant(owner: Player, plot: Plot, viewer: Player): Partial<Occupant> {
  const entry = entryOf(owner, plot);
  if (!entry) return {};
  const knows = owner === viewer || entry.spies.includes(viewer.userId);
  return {
    ...(knows && { weight: entry.weight }),
    toxicity: entry.toxicity,
    lastHormoneTime: Math.floor(entry.lastHormone / 1000),
    ...(entry.burst && { burstReason: 'toxicity' }),
  };
}

/** Feeds hormones to a cockerel, or something against them. */
export function cultivate(answer: Answer, owner: Player, plot: Plot, key: string): void {
  const entry = entryOf(owner, plot);
  if (!entry) return;
  const now = owner.world.now();
  const left = toxicity(entry, now);
  Object.assign(entry, { rubs: [], lastHormone: now });
  if (key !== 'GrowthHormone') {
    entry.toxicity = left / 2;
    return;
  }
  const gain = 1 + Math.floor(Math.random() * 3);
  entry.toxicity = left + (itemNamed(key).toxicity ?? 0);
  entry.burst = entry.toxicity > SAFE && Math.random() < 0.2;
  entry.weight += gain;
  answer.misc({
    deltaWeight: gain,
    itemGrowth: gain > 2 ? 'high' : gain > 1 ? 'medium' : 'low',
    position: rank(entry),
  });
}

const rank = (entry: Entry): number =>
  contest(entry.owner.world).entries.filter(({ weight }) => weight > entry.weight).length + 1;

game.on('POST', '/1/user/:owner/plot/:crd/rub', (call) => visitContestant(call, 'rubs'));
game.on('POST', '/1/user/:owner/plot/:crd/spy', (call) => visitContestant(call, 'spies'));

function visitContestant(call: Parameters<typeof visit>[0], list: 'rubs' | 'spies'): Answer {
  const at = visit(call);
  const { owner, plot, player, crd } = at;
  const action = list === 'rubs' ? 'rub' : 'spy';
  if (!contestActions(owner, plot, player)[action])
    return outcome(at, new Answer().problem('errorDoesNotNeedHelp'));
  entryOf(owner, plot)?.[list].push(player.userId);
  if (list === 'rubs') tellOwner(owner, player, crd, action);
  return outcome(at);
}

game.on('GET', '/plot/:crd/quit', (call) => {
  const at = visit(call);
  const running = contest(call.world);
  const entry = entryOf(at.owner, at.plot);
  if (!entry) throw new Refusal(406, 'Nobody takes part here.', { stringKey: 'errorPlotEmpty' });
  running.entries = running.entries.filter((one) => one !== entry);
  at.plot.plant = undefined;
  return outcome(at);
});

game.on('GET', '/contest/prizeList', () => {
  const prizes = (keys: string[]): object[] => keys.map((key) => ({ itemId: itemNamed(key).itemId }));
  return { winner: prizes(PRIZES.winner), runnerups: prizes(PRIZES.runnerups) };
});
