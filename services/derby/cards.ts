/*
 * Resolves the cards that are played in a derby. A play is first checked against the round, the
 * hand, the energy and the target, then paid for, and only then does its handler change the
 * catches, blocks or pointer in place. The outcome is split by audience: the actor gets private
 * values, other connections get the public part plus what hit them, and the derby log keeps a
 * summary. Fishers without a player go through the same path with a randomly picked card.
 */
import type { DerbyResult, Fish, Outcome } from '../../src/fyn/api/derbyRecords.ts';
import type { CardAction, ItemId } from '../../src/fyn/api/records.ts';
import { itemById } from '../items/catalogue.ts';
import { found } from '../server/router.ts';
import { anyOf, between, seconds } from '../server/values.ts';
import {
  clock,
  type Derby,
  draw,
  energyNow,
  type Fisher,
  fisherOf,
  inPlay,
  ranking,
  weigh,
} from './derby.ts';

/** The effects of the cards in a derby. */

const POINTING = 5;
/** The minimum and maximum weight of a fish, by size. */
const WEIGHTS = { small: [1, 3], medium: [4, 8], big: [9, 15] } as const;
const SIZES = ['small', 'medium', 'big'] as const;

/** The outcome of a card: for the player who acts, for everyone, and for the players who are hit. */
interface Effect {
  /**
   * Merged only into the answer to the actor, so secrets such as the weight found by Reveal belong
   * here.
   */
  mine?: Partial<Outcome>;
  /**
   * Sent to the other connections and used for the log, so it must not contain anything that only
   * one player may know.
   */
  shown: Pick<Outcome, 'status'> & Partial<Outcome>;
  /**
   * Merged over the shown part for the fisher who is hit. A shark attack can thus be a "success"
   * for spectators but "blocked" for a protected player.
   */
  hit?: Map<Fisher, Partial<Outcome>>;
}

type CardHandler = (derby: Derby, actor: Fisher, card: CardAction, target: Fisher | undefined) => Effect;

const ACTIONS: Record<string, CardHandler> = {
  Fish: (_derby, actor, { size, numCatches = 1 }) => {
    const fishes = Array.from({ length: numCatches }, () => fish(size ?? anyOf(SIZES) ?? 'small'));
    actor.catch.push(...fishes);
    return { shown: { status: 'success', fishes } };
  },
  Steal: (_derby, actor, { count = 1 }, target) => {
    // This comes before the check for blocks, so a theft from an empty catch does not use up a
    // block.
    if (!target?.catch.length) return { shown: { status: 'noFish' } };
    if (target.blocks) {
      target.blocks--;
      return { shown: { status: 'blocked' }, hit: new Map([[target, { numBlocks: target.blocks }]]) };
    }
    // Takes the oldest fishes first. If the target has fewer than `count`, all of them go.
    const fishes = target.catch.splice(0, count);
    actor.catch.push(...fishes);
    // Only a successful theft gets here, so a blocked one does not make the actor a target for
    // "offender" cards.
    target.offender = actor.player.userId;
    return {
      shown: { status: 'success', fishes },
      hit: new Map([[target, { totalWeight: weigh(target.catch) }]]),
    };
  },
  Block: (_derby, actor, { count = 1 }) => {
    actor.blocks += count;
    return { shown: { status: 'success' }, mine: { numBlocks: actor.blocks } };
  },
  Point: (derby, _actor, _card, target) => {
    // Replaces any earlier pointer, so only one player is pointed at. Random cards follow it for
    // the next five seconds.
    if (target) derby.pointer = { userId: target.player.userId, until: clock(derby.world) + POINTING };
    return { shown: { status: 'success', duration: POINTING } };
  },
  Reveal: (_derby, _actor, _card, target) => ({
    shown: { status: 'success' },
    mine: { targetWeight: weigh(target?.catch ?? []) },
  }),
  /** All other players lose their first fish, unless a block protects it. */
  PirateSharkAttack: (derby, actor) => {
    const hit = new Map<Fisher, Partial<Outcome>>();
    for (const other of inPlay(derby)) {
      if (other === actor || !other.catch.length) continue;
      const targetId = other.player.userId;
      // The decrement comes first, so the player is told how many blocks remain: with 1 block,
      // numBlocks is 0.
      if (other.blocks) hit.set(other, { targetId, status: 'blocked', numBlocks: --other.blocks });
      else {
        const lostWeight = weigh(other.catch.splice(0, 1));
        hit.set(other, { targetId, lostWeight, totalWeight: weigh(other.catch) });
      }
    }
    return { shown: { status: 'success' }, hit };
  },
};

function fish(size: Fish['size']): Fish {
  const [least, most] = WEIGHTS[size];
  return { size, weight: between(least, most) };
}

/** Plays a card for a player, notifies all others, and returns the outcome for the player. */
export function play(derby: Derby, actor: Fisher, cardId: ItemId, chosen: string | null): DerbyResult {
  // A refusal is returned as data and leaves the derby unchanged, because all checks come before
  // the first assignment.
  const refuse = (stringKey: string, message: string): DerbyResult => ({
    error: { stringKey, message },
    cardId,
  });
  const item = itemById(cardId);
  const card = item?.actionDetails;
  // A round is opened with a start in the future, so cards are already dealt during the pause but
  // cannot be played yet.
  if (!derby.round || actor.out || clock(derby.world) < derby.round.start) {
    return refuse('bodyInvalidSelection', 'You cannot play a card now.');
  }
  if (!card || !actor.hand.includes(cardId)) return refuse('bodyInvalidSelection', 'You have no such card.');
  const energy = energyNow(derby, actor);
  const { energyRequired = 0 } = item;
  if (energy.level < energyRequired) return refuse('bodyDerbyInsuffEnergy', 'You need more energy.');
  // The target is settled before the payment, so a card without a possible target costs neither
  // energy nor its place in the hand.
  const target = card.target && findTarget(derby, actor, card.target.type, chosen);
  if (card.target && !target)
    return refuse('bodySelectDerbyTarget', 'Choose a player who is still in the game.');

  // Stores the level together with the time at which it was computed, because recharging counts on
  // from there. A level of 4.5 minus a cost of 2 leaves 2.5, which is 3.5 after four seconds of
  // daylight.
  actor.energy = { ...energy, level: energy.level - energyRequired };
  // Drawn while the played card is still in the hand, so the replacement differs from it and the
  // hand stays free of duplicates.
  const next = draw(actor.hand);
  actor.hand = actor.hand.map((one) => (one === cardId ? next : one));
  return { ...act(derby, actor, card, target), energy: actor.energy, replaceCard: [cardId, next] };
}

function act(derby: Derby, actor: Fisher, card: CardAction, target: Fisher | undefined): Outcome {
  // Handlers change the catch in place, so the weight must be taken before they run.
  const before = weigh(actor.catch);
  const { mine, shown, hit } = found(ACTIONS[card.name])(derby, actor, card, target);
  const deltaWeight = weigh(actor.catch) - before;
  // The leader after the card took effect. Fishers without a catch are left out, so there is no
  // head until somebody has a fish.
  const [head] = ranking(derby).filter((fisher) => fisher.catch.length);
  const outcome = {
    ...shown,
    actionName: card.name,
    ...(target && { targetId: target.player.userId }),
    ...(head && { head: { userId: head.player.userId, weight: weigh(head.catch) } }),
  };
  const gamesId = actor.player.userId;
  for (const { player, send } of derby.connections) {
    // Undefined for spectators, including a player whose account a guest fisher uses. They receive
    // the plain outcome.
    const fisher = fisherOf(derby, player);
    if (fisher !== actor) {
      send({ derbyActionNotify: 1, data: { ...outcome, ...(fisher && hit?.get(fisher)), gamesId } });
    }
  }
  log(derby, outcome, gamesId, deltaWeight);
  // A difference of 0 spreads to nothing, so the actor gets totalWeight only if the card changed
  // the catch.
  return { ...outcome, ...mine, ...(deltaWeight && { totalWeight: weigh(actor.catch) }) };
}

type Aim = NonNullable<CardAction['target']>['type'];

/** Returns the target of a card. A random card hits the player who is being pointed at, if any. */
function findTarget(derby: Derby, actor: Fisher, type: Aim, chosen: string | null): Fisher | undefined {
  // Excludes the actor and the eliminated, so none of the cases below can return them.
  const others = inPlay(derby).filter((other) => other !== actor);
  const find = (userId?: string | null): Fisher | undefined =>
    others.find(({ player }) => player.userId === userId);
  if (type === 'choose') return find(chosen);
  // If the actor leads, this is the next best fisher.
  if (type === 'top') return ranking(derby).find((fisher) => others.includes(fisher));
  if (type === 'offender') return find(actor.offender);
  const { pointer } = derby;
  // An expired pointer, or one at the actor, finds nobody, and the choice falls back to a random
  // opponent.
  return (pointer && pointer.until > clock(derby.world) && find(pointer.userId)) || anyOf(others);
}

function log(
  derby: Derby,
  { actionName, targetId, fishes = [] }: Outcome,
  gamesId: string,
  deltaWeight: number,
) {
  const mine = { [gamesId]: { deltaWeight, fishes: { in: fishes } } };
  derby.log.push({
    ts: seconds(derby.world.now()),
    type: actionName,
    userIds: targetId ? [gamesId, targetId] : [gamesId],
    details: { gamesId, fishers: targetId ? { ...mine, [targetId]: {} } : mine },
  });
}

/** Plays a random card that is possible, for a fisher whom no player controls. */
export function playRandomCard(derby: Derby, fisher: Fisher): void {
  const { level } = energyNow(derby, fisher);
  // Filters by energy in advance, since play would refuse a card that is too expensive. If none is
  // affordable, the fisher waits.
  const card = anyOf(fisher.hand.filter((id) => (itemById(id)?.energyRequired ?? 0) <= level));
  const other = anyOf(inPlay(derby).filter((one) => one !== fisher));
  if (card) play(derby, fisher, card, other?.player.userId ?? null);
}
