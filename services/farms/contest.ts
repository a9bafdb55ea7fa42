/*
 * Runs one contest a day in each world. Creating a world's contest state opens the first day, and
 * an event at the end of each day gives the prizes, clears the plots and opens the next. An entry
 * ties a plot to its weight, toxicity and visitors, and the other functions find it through the
 * plot. Toxicity is stored as of the last treatment and its decline calculated when needed, so no
 * event has to lower it.
 */
import type { AllowedActions, Occupant, PlotDetails } from '../../src/fyn/api/records.ts';
import { forceIntoBarn } from '../barn/barn.ts';
import type { Answer } from '../game/answer.ts';
import { itemNamed } from '../items/catalogue.ts';
import type { Player } from '../people/player.ts';
import { HttpError } from '../server/router.ts';
import { DAY, seconds } from '../server/values.ts';
import { stateOf, type World } from '../server/world.ts';
import type { Plot } from './farm.ts';
import type { Plant } from './growth.ts';

/** The daily contest for the heaviest cockerel. Growth hormones make it heavier, but may also make it burst. */

const HALF_LIFE = 1800;
/**
 * The highest toxicity without risk: exactly 25 is still safe.
 */
const SAFE = 25;
const MOST_SPIES = 3;
/**
 * The toxicity that a single rub takes away.
 */
const RUB = 5;

/**
 * `toxicity` is the value at the time `lastHormone`, in milliseconds, and not the current one.
 * `rubs` holds the visitors since the last treatment, while `spies` lasts for the whole contest.
 */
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
  // Closes one day and opens the next. The first call has no entries, so it gives no prizes. On
  // day 5, the end is set to 6 * DAY, where this runs again.
  const begin = (): void => {
    finish(running.entries);
    running.entries = [];
    running.end = (world.day() + 1) * DAY;
    world.scheduleAt(running.end, begin);
  };
  begin();
  return running;
});

export const PRIZES = { winner: ['GoldenCorn', 'UberFeed'], runnerups: ['MagicWand', 'SuperFeed'] };

/** Gives prizes to the three heaviest. */
function finish(entries: Entry[]): void {
  // Burst animals win nothing. With equal weights, the earlier entry ranks higher, because the
  // sort is stable.
  const ranked = entries.filter(({ burst }) => !burst).toSorted((a, b) => b.weight - a.weight);
  ranked.slice(0, 3).forEach(({ owner }, place) => {
    // Place 0 is falsy and gets the winner's prizes. The second and the third each receive the
    // full set for runners-up.
    for (const key of place ? PRIZES.runnerups : PRIZES.winner)
      forceIntoBarn(owner, itemNamed(key).itemId, 1);
  });
  // All plots are cleared, including those of burst and unplaced animals, since their entries end
  // with the day.
  for (const { plot } of entries) plot.plant = undefined;
}

/**
 * Compares the plot objects themselves, so a copy of a plot would not be found.
 */
const entryOf = ({ world }: Player, plot: Plot): Entry | undefined =>
  contest(world).entries.find((entry) => entry.plot === plot);

export const isContest = ({ item }: Plant): boolean => item.itemTypeName === 'contest';

export function enter(owner: Player, plot: Plot): void {
  const begun = { weight: 1, toxicity: 0, lastHormone: 0, burst: false, rubs: [], spies: [] };
  contest(owner.world).entries.push({ owner, plot, ...begun });
}

/** Returns the current toxicity. It halves after each half-life, and each rub reduces it further. */
function toxicity({ toxicity: had, lastHormone, rubs }: Entry, now: number): number {
  // For example, 40 falls to 10 after an hour, which is two half-lives, and one rub brings it to
  // 5. It does not go below 0.
  return Math.max(had / 2 ** ((now - lastHormone) / 1000 / HALF_LIFE) - rubs.length * RUB, 0);
}

/**
 * A burst animal can no longer be treated, but its owner can still quit. A visitor can rub once
 * between two treatments, as each treatment clears the list.
 */
export function contestActions(owner: Player, plot: Plot, viewer: Player): AllowedActions {
  const entry = entryOf(owner, plot);
  if (!entry) return {};
  if (owner === viewer) return { ...(!entry.burst && { cultivates: 1, detoxifies: 1 }), quitContest: 1 };
  return {
    ...(!entry.rubs.includes(viewer.userId) && { rub: 1 }),
    ...(entry.spies.length < MOST_SPIES && { spy: 1 }),
  };
}

/**
 * Also works for a plot without an entry, which has no rubs, no risk and all spies remaining. The
 * 20 is a percentage and must match the chance of 0.2 in `cultivate`.
 */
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

/** Returns the contestant as a player sees it. Only the owner and the spies see its weight. */
export function contestant(owner: Player, plot: Plot, viewer: Player): Partial<Occupant> {
  const entry = entryOf(owner, plot);
  if (!entry) return {};
  const knows = owner === viewer || entry.spies.includes(viewer.userId);
  const isSafe = !entry.burst && toxicity(entry, owner.world.now()) <= SAFE;
  // The status uses the current toxicity, but the stored one is sent with its time. The half-life
  // and the rub reduction in `contestDetails` complete the values from which the decline follows.
  return {
    ...(knows && { weight: entry.weight }),
    status: isSafe ? 'safe' : '',
    toxicity: entry.toxicity,
    lastHormoneTime: seconds(entry.lastHormone),
    ...(entry.burst && { burstReason: 'toxicity', state: 'burst' }),
  };
}

/** Gives a cockerel growth hormones or an antidote. */
export function cultivate(answer: Answer, owner: Player, plot: Plot, key: string): void {
  const entry = entryOf(owner, plot);
  if (!entry) return;
  const now = owner.world.now();
  // This must come before the reset below, because the calculation reads both the rubs and the old
  // time.
  const left = toxicity(entry, now);
  Object.assign(entry, { rubs: [], lastHormone: now });
  // Any key other than the hormone acts as an antidote and halves what is left: a remaining 20
  // becomes 10. Weight and rank stay as they are.
  if (key !== 'GrowthHormone') {
    entry.toxicity = left / 2;
    return;
  }
  const gain = 1 + Math.floor(Math.random() * 3);
  entry.toxicity = left + (itemNamed(key).toxicity ?? 0);
  // The new dose counts at once: 20 left and a dose of 10 make 30, which is over the limit and
  // bursts the animal in one of five cases.
  entry.burst = entry.toxicity > SAFE && Math.random() < 0.2;
  entry.weight += gain;
  answer.misc({
    deltaWeight: gain,
    itemGrowth: gain > 2 ? 'high' : gain > 1 ? 'medium' : 'low',
    ...(!entry.burst && { position: rank(entry) }),
  });
}

/**
 * Equal weights share a rank: weights of 9, 7, 7 and 4 give ranks 1, 2, 2 and 4.
 */
const rank = (entry: Entry): number =>
  contest(entry.owner.world).entries.filter(({ weight }) => weight > entry.weight).length + 1;

/** Records that a player has rubbed a contestant or spied on it. */
export const noteVisitor = (owner: Player, plot: Plot, list: 'rubs' | 'spies', { userId }: Player): void => {
  // Without an entry on the plot, nothing is recorded.
  entryOf(owner, plot)?.[list].push(userId);
};

/**
 * Gives up the contestant without a prize and frees the plot. The list is replaced on the shared
 * state object, so later lookups no longer find the entry.
 */
export function quit(owner: Player, plot: Plot): void {
  const running = contest(owner.world);
  const entry = entryOf(owner, plot);
  if (!entry) throw new HttpError(406, 'This plot has no contestant.', { stringKey: 'errorPlotEmpty' });
  running.entries = running.entries.filter((one) => one !== entry);
  plot.plant = undefined;
}
