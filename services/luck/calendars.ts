/*
 * Hands out rewards for dates and for stamps, and keeps both kinds of progress in one record per
 * player. Requests for the monthly calendar reach that record through `thisMonth`, which clears it
 * when the month changes, and `isOpen` then decides whether a day may be stamped. The stamp card
 * reads the record directly, because its count runs on across months. In both cases `reward`
 * computes the item from a number, so the overview and the payout agree without storing any
 * prizes.
 */
import { addBarn, addToBarn, stacksWith, takeFromBarn } from '../barn/barn.ts';
import { requireVip } from '../farms/farm.ts';
import { Answer } from '../game/answer.ts';
import { game } from '../game/service.ts';
import { itemNamed } from '../items/catalogue.ts';
import { addMoney, sellTo } from '../money/purse.ts';
import type { Player } from '../people/player.ts';
import { currentPlayer, found, HttpError } from '../server/router.ts';
import { stateOf } from '../server/world.ts';

/** The monthly calendar with rewards for each date, and the stamp card, whose rewards have a fixed order. */

const REWARDS = ['Carrot', 'Hay', 'Fertilizer', 'BugSpray', 'Corn', 'SuperFeed', 'AlarmClock'];
const VIP_REWARDS = ['Pumpkin', 'SuperFeed', 'MagicWand', 'Watermelon'];
const CARD = 20;

type Kind = 'vip' | 'nonVip';

/**
 * `month` tells which month `stamped` and `unlocked` belong to. Its initial value matches no
 * month, so the first use fills it in. `stamps` and `lastStamp` belong to the card.
 */
const progress = stateOf((_: Player) => ({
  month: '',
  stamped: {} as Record<string, Partial<Record<Kind, 1>>>,
  unlocked: {} as Record<string, 1>,
  stamps: 0,
  lastStamp: '',
}));

const date = ({ world }: Player): string => world.date().slice(0, 10);

/** Returns the player's progress in the current month. */
function thisMonth(player: Player): ReturnType<typeof progress> {
  const mine = progress(player);
  const month = date(player).slice(0, 7);
  // The stored object is changed in place, which makes the reset last and leaves the card's fields
  // alone. Read `stamped` and `unlocked` through this function, or last month's values may show
  // up.
  return mine.month === month ? mine : Object.assign(mine, { month, stamped: {}, unlocked: {} });
}

/**
 * Past days are closed too, unless they were unlocked. The day part is text such as "05", hence
 * the conversion to a number.
 */
const isOpen = (player: Player, day: number): boolean =>
  day === Number(date(player).slice(8)) || Boolean(thisMonth(player).unlocked[day]);

/**
 * Day 10 gives 10 % 7 = 3 in the normal list, so BugSpray, and 1 + 10 % 3 = 2 of them.
 */
const reward = (list: string[], day: number): { itemId: number; count: number } => ({
  itemId: itemNamed(list[day % list.length] ?? 'Hay').itemId,
  count: 1 + (day % 3),
});
const ofDay = (day: number, kind: Kind) => reward(kind === 'vip' ? VIP_REWARDS : REWARDS, day);

game.on('GET', '/2/calendar', (call) => {
  const player = currentPlayer(call);
  const [year = 0, month = 0] = date(player).split('-').map(Number);
  // `month` counts from 1 here but `Date.UTC` counts from 0, so this is day 0 of the following
  // month, which is the last day of the current one. For February 2024 it gives 29.
  const days = new Date(Date.UTC(year, month, 0)).getUTCDate();
  const { stamped, unlocked } = thisMonth(player);
  const calendar = Array.from({ length: days }, (_, i) => ({
    day: i + 1,
    items: { vip: [ofDay(i + 1, 'vip')], nonVip: [ofDay(i + 1, 'nonVip')] },
  }));
  return { calendar, userProgress: { stamped, unlocked, numStamps: Object.keys(stamped).length } };
});

game.on('POST', '/2/calendar', (call) => {
  const player = currentPlayer(call);
  const kind = call.query.get('type') === 'vip' ? 'vip' : 'nonVip';
  const day = Number(call.query.get('day'));
  const { stamped } = thisMonth(player);
  if (stamped[day]?.[kind]) throw new HttpError(400, 'This has its stamp already.');
  if (!isOpen(player, day)) throw new HttpError(406, 'This day is not open.');
  if (kind === 'vip') requireVip(player);
  const { itemId, count } = ofDay(day, kind);
  addToBarn(player, itemId, count);
  // The stamp is set after the reward is in the barn, so an error there leaves the day free for
  // another try. The spread keeps the stamp of the other kind.
  stamped[day] = { ...stamped[day], [kind]: 1 };
  return addBarn(new Answer(), player);
});

/** Opens another day for a token or for credits. A day that is already open costs nothing. */
game.on('POST', '/2/calendar/unlock', (call) => {
  const player = currentPlayer(call);
  const day = Number(call.query.get('day'));
  const token = itemNamed('CalendarToken');
  const open = (): void => {
    thisMonth(player).unlocked[day] = 1;
  };
  if (isOpen(player, day)) return new Answer();
  if (call.query.get('source') === 'inventory')
    takeFromBarn(player, stacksWith(player, token.itemId), 1, open);
  else sellTo(player, 'vc', token.vcPrice ?? 0, open);
  return addBarn(addMoney(new Answer(), player), player);
});

game.on('GET', '/1/calendar', (call) => {
  const player = currentPlayer(call);
  const { stamps, lastStamp } = progress(player);
  const calendar = Array.from({ length: CARD }, (_, i) => ({
    ...reward(REWARDS, i),
    ...((i + 1) % 5 === 0 && { special: 1 }),
  }));
  const stampedToday = lastStamp === date(player);
  return { calendar, userProgress: { numStamps: stamps, ...(stampedToday && { alreadStampedToday: 1 }) } };
});
game.on('POST', '/1/calendar', (call) => {
  const player = currentPlayer(call);
  const mine = progress(player);
  if (mine.lastStamp === date(player)) throw new HttpError(400, 'You can get only one stamp per day.');
  if (mine.stamps >= CARD) throw new HttpError(406, 'The card is full.');
  // The count before the increment is the index, which matches the order in the overview: the
  // first stamp pays entry 0, one Carrot.
  const { itemId, count } = found(reward(REWARDS, mine.stamps));
  addToBarn(player, itemId, count);
  mine.stamps++;
  mine.lastStamp = date(player);
  return addBarn(new Answer(), player);
});
