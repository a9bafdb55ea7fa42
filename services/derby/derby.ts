import type {
  DerbyLogEntry,
  DerbyMessage,
  DerbyRound,
  Energy,
  Fish,
  Ranked,
} from '../../src/fyn/api/derbyRecords.ts';
import type { ItemId } from '../../src/fyn/api/records.ts';
import { ITEMS } from '../items/catalogue.ts';
import type { Player } from '../people/player.ts';
import { anyOf, seconds } from '../server/values.ts';
import { stateOf, type World } from '../server/world.ts';
import { reward } from './rewards.ts';
import { statistics } from './statistics.ts';

/**
 * The fishing derby, a game of several players in rounds. After each round, those with the lightest catch are
 * eliminated: about a third of the players.
 */

/** Seconds that it takes to regain one unit of energy. In the last light, it takes half as long. */
export const RECHARGE = 4;
/** Seconds before a round starts, of the round itself, and of the "last light" after it. */
const PAUSE = 10;
const DAYLIGHT = 20;
const LAST_LIGHT = 10;

const FULL = 5;
const HAND = 4;
const DECK = ITEMS.filter(({ itemTypeName }) => itemTypeName === 'derbyCard').map(({ itemId }) => itemId);

export interface Fisher {
  player: Player;
  /** True if no player controls this fisher. The server then plays the cards. */
  guest: boolean;
  catch: Fish[];
  blocks: number;
  hand: ItemId[];
  energy: Energy;
  /** The round in which the fisher was eliminated, 0 while still in play. */
  out: number;
  /** The player who stole from this fisher most recently. */
  offender?: string;
}

/** The connection of a player or a spectator. */
export interface DerbyConnection {
  player: Player;
  send: (message: DerbyMessage) => void;
}

export interface Derby {
  id: string;
  world: World;
  level: number;
  state: 'PENDING' | 'ACTIVE' | 'CLOSED';
  created: number;
  ended?: number;
  fishers: Fisher[];
  round?: { number: number; start: number; duration: number };
  /** The player who is being pointed at, and until when. */
  pointer?: { userId: string; until: number };
  connections: Set<DerbyConnection>;
  log: DerbyLogEntry[];
}

export const derbies = stateOf((_: World) => new Map<string, Derby>());

/** Returns the current time in seconds, with fractions. */
export const clock = (world: World): number => world.now() / 1000;
export const weigh = (fishes: Fish[]): number => fishes.reduce((sum, { weight }) => sum + weight, 0);
export const inPlay = ({ fishers }: Derby): Fisher[] => fishers.filter(({ out }) => !out);
export const fisherOf = ({ fishers }: Derby, player: Player): Fisher | undefined =>
  fishers.find((fisher) => fisher.player === player && !fisher.guest);

const lastRoundOf = ({ out }: Fisher): number => out || Number.MAX_SAFE_INTEGER;
/** Returns all fishers, the best first. Those who were eliminated earlier rank lower. */
export const ranking = ({ fishers }: Derby): Fisher[] =>
  [...fishers].sort((a, b) => lastRoundOf(b) - lastRoundOf(a) || weigh(b.catch) - weigh(a.catch));

/** Returns the current energy of a fisher. It rises from the start of the round. */
export function energyNow({ world, round }: Derby, { energy }: Fisher): Energy {
  const time = clock(world);
  if (!round || time < energy.time) return energy;
  const dusk = round.start + round.duration;
  const late = Math.max(0, time - Math.max(dusk, energy.time));
  return { level: Math.min(FULL, energy.level + (time - energy.time + late) / RECHARGE), time };
}

/** Returns a random card that is not in the hand yet. */
export function draw(hand: ItemId[]): ItemId {
  return anyOf(DECK.filter((card) => !hand.includes(card))) ?? 0;
}

export function openRound(derby: Derby, number: number): { start: number } {
  const { world } = derby;
  const start = Math.ceil(clock(world)) + PAUSE;
  derby.round = { number, start, duration: DAYLIGHT };
  for (const fisher of inPlay(derby)) {
    fisher.energy = { level: 2, time: start };
    fisher.hand = [];
    while (fisher.hand.length < HAND) fisher.hand.push(draw(fisher.hand));
  }
  sendRound(derby);
  world.scheduleAt(start * 1000, () => logRoundChange(derby, { newRound: true, prevRound: number - 1 }));
  world.scheduleAt((start + DAYLIGHT + LAST_LIGHT) * 1000, () => closeRound(derby, number));
  return { start };
}

function closeRound(derby: Derby, number: number): void {
  const places = ranking(derby).filter(({ out }) => !out);
  for (const last of places.slice(-Math.max(Math.round(places.length / 3), 1))) last.out = number;
  if (inPlay(derby).length > 1) {
    openRound(derby, number + 1);
    return;
  }
  derby.state = 'CLOSED';
  derby.ended = derby.world.now();
  derby.round = undefined;
  logRoundChange(derby, { newRound: false, prevRound: number });
  for (const [i, { player, guest }] of ranking(derby).entries()) {
    if (!guest) reward(player, derby.level, i + 1);
  }
  sendRound(derby);
}

function logRoundChange({ log, world, fishers }: Derby, details: DerbyLogEntry['details']): void {
  const userIds = fishers.map(({ player }) => player.userId);
  log.push({ ts: seconds(world.now()), type: 'roundUpdate', userIds, details });
}

function sendRound(derby: Derby): void {
  for (const { player, send } of derby.connections)
    send({ derbyRoundUpdate: 1, data: roundFor(derby, player) });
}

/** Returns the round as a player sees it. The catches of others stay hidden while they are in play. */
export function roundFor(derby: Derby, player: Player): DerbyRound {
  const { id, round } = derby;
  const fisher = fisherOf(derby, player);
  const lb = standings(derby);
  const places = lb.map(({ userId }) => userId);
  const common = { id, round, lb, ...(!round && { stats: statistics(derby.log, places) }) };
  if (!fisher) return { ...common, status: 'SPECTATE' };
  const score = weigh(fisher.catch);
  if (fisher.out) return { ...common, score, status: 'ELIMINATED' };
  return { ...common, score, status: 'ACTIVE', cards: fisher.hand, energy: energyNow(derby, fisher) };
}

export const standings = (derby: Derby): Ranked[] =>
  ranking(derby).map(({ player, out, catch: fishes }) => ({
    userId: player.userId,
    score: derby.state === 'CLOSED' || out ? weigh(fishes) : -1,
    status: out ? 'ELIMINATED' : 'ACTIVE',
  }));
