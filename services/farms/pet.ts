/*
 * Runs the pet on each farm and the illness that all pets in a world share. Two states work
 * together: one per player for the pet's health, clothing and last petting, and one per world for
 * donations, daily tests, recoveries and news. Treating a pet changes the owner's pet and often
 * the world's totals too, while the item comes from the acting player. Responses are built after
 * the changes, so petPlot reports the new state.
 */
import type { ItemId, Occupant, PlotRecord } from '../../src/fyn/api/records.ts';
import { addBarn, barn, takeFromBarn } from '../barn/barn.ts';
import { Answer } from '../game/answer.ts';
import { game } from '../game/service.ts';
import { itemById, itemNamed } from '../items/catalogue.ts';
import { addMoney } from '../money/purse.ts';
import type { Player } from '../people/player.ts';
import { currentPlayer, found, page } from '../server/router.ts';
import { DAY, HOUR, seconds, writeTime } from '../server/values.ts';
import { stateOf, type World } from '../server/world.ts';
import { choice, unusableItemError } from '../store/choice.ts';
import { farmOwner } from './farm.ts';
import { rewardHelper } from './help.ts';

/** Every farm has a pet. An illness spreads among them, and all players together donate to end it. */

export const PET = '0_4';
const ILLNESS = 1;
/**
 * This is only sent to the client next to the amount raised. Donations continue to add up beyond
 * it.
 */
const GOAL = 1000;

/**
 * Times are in milliseconds, and 0 means not yet. Nothing in this file sets sick back to true, so
 * a pet recovers at most once.
 */
const pet = stateOf((_: Player) => ({
  sick: true,
  tested: 0,
  /** The item that the pet wears, and until when. */
  mask: { id: 0, until: 0 },
  hat: { id: 0, until: 0 },
  petted: 0,
}));

interface Illness {
  /**
   * The sum of the sell prices of all donated items, across all farms of the world.
   */
  raised: number;
  /** By date, in the format that the client sends. */
  days: Map<string, { healthtest: number; positive: number }>;
  recovered: number;
  /**
   * The newest message comes first, which is the order in which the feed is paged.
   */
  events: string[];
}
const illness = stateOf((_: World): Illness => ({ raised: 0, days: new Map(), recovered: 0, events: [] }));

/**
 * The result is the key of the days map, so a date in a stats request must have exactly this form
 * to find its entry.
 */
const day = (world: World): string => writeTime(world.now()).slice(0, 10);

/** Returns the pet's plot. The client expects these short field names. */
export function petPlot(owner: Player): PlotRecord {
  const { world } = owner;
  const { sick, tested, mask, hat } = pet(owner);
  const land = itemNamed('FreeholdPlot');
  const { itemId, icon } = itemNamed('FarmPet');
  const worn = ({ id, until }: { id: ItemId; until: number }) => ({ id, ex: seconds(until) });
  // Optional fields are left out entirely: testTime until the first test, and pt and vn once the
  // mask or hat has expired. Expiry is checked only on reading, so nothing has to clear old items.
  const occupant: Occupant = {
    itemId,
    icon,
    type: 'Pandemic',
    itemType: 'Pandemic',
    state: sick ? 'sick' : 'well',
    dId: ILLNESS,
    phase: 1,
    ...(tested && { testTime: seconds(tested) }),
    ...(mask.until > world.now() && { pt: worn(mask) }),
    ...(hat.until > world.now() && { vn: worn(hat) }),
  };
  return {
    type: 'freeholdPlot',
    pandemic: 1,
    land: { id: land.itemId, icon: land.icon },
    occupant,
    state: '',
    actions: { pet: 1, test: 1, protect: 1, vanity: 1, donate: 1, stats: 1, leaders: 5 },
    details: { phase: { context: 'sellPrice', list: { all: { value: illness(world).raised, goal: GOAL } } } },
  };
}

/**
 * The pet is sent under freeholds and not among the ordinary plots, because an ordinary plot 0_4
 * exists as well.
 */
const shown = (owner: Player, answer = new Answer()): Answer =>
  answer.account(owner.userId, { freeholds: { [`freehold_${PET}`]: petPlot(owner) } });

/** Uses an item on a pet: a test shows whether it is ill, a mask heals and protects it, and a hat is just for fun. */
export function treat(player: Player, owner: Player, id: string, body: Record<string, unknown>): Answer {
  const { world } = owner;
  const { item, use } = choice(player, id, body);
  // The effects apply to the owner's pet, even when a visitor supplies the item.
  const mine = pet(owner);
  const answer = new Answer();
  const until = world.now() + DAY;
  const effects: Record<string, () => void> = {
    petTest: () => {
      mine.tested = world.now();
      // A day's entry is created by its first test. If it holds 4 tests with 1 positive, testing a
      // sick pet makes that 5 and 2.
      const today = illness(world).days.get(day(world)) ?? { healthtest: 0, positive: 0 };
      illness(world).days.set(day(world), {
        healthtest: today.healthtest + 1,
        positive: today.positive + (mine.sick ? 1 : 0),
      });
      answer.misc({ testResult: mine.sick ? 'sick' : 'well' });
    },
    petMask: () => {
      mine.mask = { id: item.itemId, until };
      // A mask on a healthy pet only renews the protection time. The check keeps recoveries and
      // news from being counted again.
      if (mine.sick) heal(owner);
    },
    petHat: () => {
      mine.hat = { id: item.itemId, until };
    },
  };
  // The own-property check keeps an inherited name such as toString from being taken for an
  // effect.
  const effect = Object.hasOwn(effects, item.itemTypeName) ? effects[item.itemTypeName] : undefined;
  if (!effect) throw unusableItemError();
  // The effect runs through use, after the type check above, so an unsuitable item is refused
  // before it is spent.
  use(1, effect);
  return addBarn(addMoney(shown(owner, answer), player), player);
}

function heal(owner: Player): void {
  const { world, profile } = owner;
  pet(owner).sick = false;
  illness(world).recovered++;
  illness(world).events.unshift(`The pet of ${profile.display ?? 'a farmer'} is well again.`);
}

/** A pet can be petted once an hour. */
game.on('POST', '/1/user/:owner/plot/:crd/pet', (call) => {
  const player = currentPlayer(call);
  const owner = farmOwner(call.world, call.params.owner);
  const answer = new Answer();
  const now = call.world.now();
  // The hour belongs to the pet, not to the visitor. After a petting at 10:00, everyone is refused
  // until 11:00, when it is allowed again.
  if (now < pet(owner).petted + HOUR) answer.problem('errorDoesNotNeedHelp');
  else {
    pet(owner).petted = now;
    // Owners who pet their own pet start the waiting time too, but get no reward.
    if (owner !== player) rewardHelper(answer, owner, player, PET, 'pet');
  }
  return shown(owner, answer);
});

/** Donated items count with their sell price. */
game.on('POST', '/1/user/:owner/plot/:crd/donate/:slot/use/:count', (call) => {
  const player = currentPlayer(call);
  const { owner, slot, count } = call.params;
  // The slot can be a stack's ID or an item ID. With an item ID, the first matching stack is used.
  const stack = found(barn(player).stacks.find(({ id, itemId }) => id === slot || String(itemId) === slot));
  const { sellPrice = 0 } = found(itemById(stack.itemId));
  takeFromBarn(player, stack, Number(count), () => {
    // Five items with a sell price of 20 add 100. The owner in the route only determines whose pet
    // is shown in the response.
    illness(call.world).raised += sellPrice * Number(count);
  });
  return addBarn(shown(farmOwner(call.world, owner)), player);
});

game.on('GET', '/2/disease/stats', ({ world, query }) => {
  const { days, recovered } = illness(world);
  // A date without tests gives zeros. The recovered total below covers the whole time, not just
  // this date.
  const counted = days.get(query.get('date') ?? day(world)) ?? { healthtest: 0, positive: 0 };
  return { ...counted, total: { recovered, mutated: 0 } };
});
game.on('GET', '/2/disease/:id/feed', (call) =>
  page(call, illness(call.world).events).map((en) => ({ dId: ILLNESS, feed: { en } })),
);
