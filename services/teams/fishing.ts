/*
 * Lets team members fish and turns each catch into scores, quest progress and rewards. A cast
 * draws a fish with bite, swaps bait for fish in the barn and goes to recordCatch, which stores
 * and scores it and lets complete reward the quests that have reached their target. The stored
 * casts are the one source for the daily limit, the weekly list and the quests, which differ in
 * the casts they select. goFishing uses the same path without barn, money or limits.
 */
import type { ItemId, ItemRecord } from '../../src/fyn/api/records.ts';
import type { TeamRecord } from '../../src/vod/records.ts';
import { addToBarn, barn, hasRoom, takeFromBarn } from '../barn/barn.ts';
import { BOARD, score, scoreBest } from '../boards/boards.ts';
import { itemById, itemNamed } from '../items/catalogue.ts';
import { FISH } from '../items/fishing.ts';
import { changeBalance, coinsOrCredits, sellTo } from '../money/purse.ts';
import type { Player } from '../people/player.ts';
import { send } from '../people/sessions.ts';
import { bodyFields, type Call, found, HttpError, network, requireOwner, text } from '../server/router.ts';
import { between, DAY } from '../server/values.ts';
import { stateOf, type World } from '../server/world.ts';
import { membersOf, teamOf, teams } from './teams.ts';

/** The weekly fishing contest. Each member of a team can fish a few times a day, with bait from the barn. */

const FREE = 3;
/**
 * Free and paid casts share this total: after 3 free ones, 7 more can be paid for.
 */
const MAX_CATCHES = 10;
const PRICE = 1;
/** The contest begins on Tuesday. */
const WEEKDAY = 2;
/** With bait of at least this price, the player gets the better of two catches. */
const GOOD_BAIT = 20;

interface Cast {
  time: number;
  id: ItemId;
  w: number;
  /** The sell price of the bait. */
  bait: number;
}

interface Quest {
  name: string;
  item?: ItemId;
  target: number;
  /** The minimum weight of a fish. */
  value?: number;
  /** "sum" adds up the weight, the others count the fish. */
  type: 'count' | 'ge' | 'sum';
  /** The rewards: `vc` for every member, `points` for the team. */
  vc: number;
  points: number;
  icon?: string;
}

const QUESTS: Quest[] = [
  { name: 'fishCount10', target: 10, type: 'count', vc: 1, points: 10 },
  { name: 'fishHeavy', target: 3, value: 5, type: 'ge', vc: 2, points: 20 },
  {
    name: 'fishShark',
    item: itemNamed('Shark').itemId,
    target: 1,
    value: 30,
    type: 'ge',
    vc: 3,
    points: 30,
    icon: 'Shark',
  },
  { name: 'fish2000', target: 2000, type: 'sum', vc: 5, points: 50 },
];

const casts = stateOf((_: Player) => [] as Cast[]);
/**
 * Names of the finished quests. They are kept apart from the progress, which can fall when a
 * member leaves.
 */
const completed = stateOf((_: TeamRecord) => new Set<string>());

/** Returns the midnight at which this week's contest began. */
function begun(world: World): number {
  // Counts back the days since Tuesday. For day 4, a Monday, (4 + 4 - 2) % 7 is 6, which gives day
  // -2. Day 5 is a Tuesday, gives 0 and so begins a new week.
  const today = world.day();
  // Day 0 of Unix time was a Thursday.
  return (today - ((today + 4 - WEEKDAY) % 7)) * DAY;
}

const ofToday = (player: Player): Cast[] => {
  const today = player.world.day();
  return casts(player).filter(({ time }) => Math.floor(time / DAY) === today);
};
const catches = (player: Player): { id: ItemId; w: number }[] =>
  casts(player)
    .filter(({ time }) => time >= begun(player.world))
    .map(({ id, w }) => ({ id, w }));

/**
 * The key of the count holds the day of the month in UTC: two casts on the 15th give c15: 2.
 */
const shown = (player: Player) => ({
  catches: catches(player),
  [`c${new Date(player.world.now()).getUTCDate()}`]: ofToday(player).length,
});

network.on('GET', '/1/fishconfigs', () => ({
  dailyMax: FREE,
  payMax: MAX_CATCHES,
  fishCost: PRICE,
  dow: WEEKDAY,
}));
network.on('GET', '/1/fishs/:owner', (call) => shown(requireOwner(call)));
network.on('POST', '/1/fishs/:owner', (call) => {
  const player = requireOwner(call);
  const team = found(teamOf(player));
  const { stackId } = bodyFields(call);
  const paid = bodyFields(call).pay === 1;
  if (ofToday(player).length >= (paid ? MAX_CATCHES : FREE)) throw new HttpError(404, 'Come back tomorrow.');
  const stack = found(barn(player).stacks.find(({ id }) => id === text(stackId)));
  // The fish is drawn first because the check for room needs its ID. A full barn thus costs
  // neither bait nor money.
  const last = bite(found(itemById(stack.itemId)));
  if (!hasRoom(player, last.id)) throw new HttpError(410, 'The barn is full.');
  const cast = (): void => takeFromBarn(player, stack, 1, () => addToBarn(player, last.id, 1));
  if (paid) sellTo(player, coinsOrCredits(player, PRICE), PRICE, cast);
  else cast();
  // Comes last, so that a failed payment or exchange leaves no catch behind.
  recordCatch(player, team, last);
  return { ...shown(player), last: { id: last.id, w: last.w } };
});

/** Records a catch for the player and the team. */
function recordCatch(player: Player, team: TeamRecord, fish: Omit<Cast, 'time'>): void {
  const { world, userId } = player;
  // The cast must be stored before complete runs, since quest progress is worked out from the
  // casts.
  casts(player).push({ ...fish, time: world.now() });
  score(world, BOARD.teamFishing, team._id, fish.w);
  score(world, BOARD.fisher, userId, fish.w);
  scoreBest(world, BOARD.catch, userId, fish.w);
  complete(world, team);
}

/** Makes a member fish several times, without bait from the barn. */
export function goFishing(player: Player, times: number): void {
  // Without a team nothing happens. These casts add to the player's daily total, but the limit is
  // not checked here.
  const team = teamOf(player);
  if (!team) return;
  for (let i = 0; i < times; i++) recordCatch(player, team, bite(itemNamed('Hay')));
}

/**
 * Draws a row of FISH, then a weight between the bounds of that row. With bait worth 20, draws of
 * 2 and 6 give row 6; with bait worth 19, a single draw decides. Bait without a sell price counts
 * as 0.
 */
function bite({ sellPrice = 0 }: ItemRecord): Omit<Cast, 'time'> {
  const any = (): number => between(0, FISH.length - 1);
  const place = sellPrice >= GOOD_BAIT ? Math.max(any(), any()) : any();
  const [key, least, most] = found(FISH[place]);
  return { id: itemNamed(key).itemId, w: between(least, most), bait: sellPrice };
}

/**
 * Goes through all stored casts, not just this week's. For weights of 4, 5 and 9, fishHeavy counts
 * 2 and fish2000 adds up 18.
 */
function progress(player: Player, { item, type, value = 0 }: Quest): number {
  const counted = casts(player).filter(({ id, w }) => (!item || id === item) && w >= value);
  return type === 'sum' ? counted.reduce((sum, { w }) => sum + w, 0) : counted.length;
}

const teamProgress = (world: World, team: TeamRecord, quest: Quest): number =>
  membersOf(world, team).reduce((sum, player) => sum + progress(player, quest), 0);

function complete(world: World, team: TeamRecord): void {
  for (const quest of QUESTS) {
    // A finished quest is skipped from then on, so a team is rewarded once. All current members
    // are paid, including those who have not fished.
    if (completed(team).has(quest.name) || teamProgress(world, team, quest) < quest.target) continue;
    completed(team).add(quest.name);
    team.points = (team.points ?? 0) + quest.points;
    for (const member of membersOf(world, team)) {
      changeBalance(member, 'fc', quest.vc);
      const system = { fynUpdate: 'cropCoin', data: { quantity: quest.vc } };
      send(member, { userId: member.userId, targetId: member.userId, system });
    }
  }
}

const named = (call: Call<{ team: string }>): TeamRecord => found(teams(call.world).get(call.params.team));

network.on('GET', '/1/trophyconfigs', () => QUESTS);
network.on('GET', '/1/trophys/:team', (call) => {
  const team = named(call);
  return Object.fromEntries(
    QUESTS.map((quest) => {
      // p is not capped at the target, and c appears only on a finished quest.
      const p = teamProgress(call.world, team, quest);
      return [quest.name, completed(team).has(quest.name) ? { p, c: 1 } : { p }];
    }),
  );
});
/** Returns what each member has contributed to the team. */
network.on('GET', '/1/mtrophys/:team', (call) =>
  Object.fromEntries(
    membersOf(call.world, named(call)).map((player) => [
      player.userId,
      {
        catches: catches(player),
        trophies: Object.fromEntries(QUESTS.map((quest) => [quest.name, { p: progress(player, quest) }])),
        baits: casts(player).reduce((sum, { bait }) => sum + bait, 0),
      },
    ]),
  ),
);
