/*
 * Sells VIP memberships and loot boxes that renew on the world's clock. A purchase stores a
 * PENDING record and opens an order; approval makes it ACTIVE and runs renew, which delivers the
 * benefits and schedules itself for the next period. Cancelling an active one only changes its
 * status, which the next scheduled run notices. Records are changed in place, because order
 * callbacks and scheduled runs keep references to them.
 */
import { addToBarn, hasRoom } from '../barn/barn.ts';
import { farmOf, farmOwner } from '../farms/farm.ts';
import { game } from '../game/service.ts';
import { itemNamed } from '../items/catalogue.ts';
import { changeBalance } from '../money/purse.ts';
import { type Player, players } from '../people/player.ts';
import { bodyFields, currentPlayer, found, HttpError, text } from '../server/router.ts';
import { DAY, newId, writeTime } from '../server/values.ts';
import { stateOf, type World } from '../server/world.ts';
import { takeEffect } from '../store/use.ts';
import { chargeAgreement } from './agreements.ts';
import { addTransaction } from './credits.ts';
import { askForPayment } from './orders.ts';
import { keyOf } from './packs.ts';

/** VIP memberships and monthly loot boxes, which renew until the player cancels them. */

type Group = 'vip' | 'loot';

interface Price {
  id: string;
  group: Group;
  price: number;
  billPeriod: 'month' | 'year';
}

const MONTH = 4.99;
const PRICES: Price[] = [
  { id: 'vip_month', group: 'vip', price: MONTH, billPeriod: 'month' },
  { id: 'vip_year', group: 'vip', price: 49.99, billPeriod: 'year' },
  { id: 'loot_small', group: 'loot', price: 2.99, billPeriod: 'month' },
  { id: 'loot_middle', group: 'loot', price: 5.99, billPeriod: 'month' },
  { id: 'loot_large', group: 'loot', price: 9.99, billPeriod: 'month' },
];
/**
 * Days in a billing period. A month counts as 30 days, whatever the calendar says.
 */
const DAYS = { month: 30, year: 365 };
/**
 * Added to the vc balance at each delivery, for loot boxes as well as for VIP.
 */
const REWARD = 20;
const BENEFITS = [
  { imageKey: 'icon_credits', stringKey: 'vipCredits' },
  { imageKey: 'sales_40', stringKey: 'vipDiscounts' },
  { imageKey: 'auction_50', stringKey: 'vipAuctions' },
];

interface Subscription {
  id: string;
  group: Group;
  priceId: string;
  price: number;
  status: 'PENDING' | 'ACTIVE' | 'CANCELED';
  platform: 'PayPal';
  userId: string;
  payerId: string;
  createdAt: string;
  /**
   * Equals createdAt until the first delivery, then holds the end of the current period.
   */
  nextBillAt: string;
  numRetries: number;
}

const subscriptions = stateOf((_: World) => [] as Subscription[]);

game.on('GET', '/1/subscription', (call) => {
  const player = currentPlayer(call);
  const group = call.query.get('group') === 'loot' ? 'loot' : 'vip';
  // The operator || also replaces an empty userId with the current player's, which ?? would not.
  const member = call.query.get('userId') || player.userId;
  const all = subscriptions(call.world).filter((one) => one.group === group);
  const { itemId } = itemNamed('VipMonth');
  return {
    subscriptions: all.filter(({ userId }) => userId === member),
    gifts: all.filter(({ userId, payerId }) => payerId === player.userId && userId !== payerId),
    pricelist: PRICES.filter((price) => price.group === group),
    giftItems: group === 'vip' ? [{ key: 'PP_4_99_USD', itemId, subscriptionDuration: 1 }] : [],
    rewards: { vc: REWARD, items: [] },
    benefits: group === 'vip' ? BENEFITS : [],
  };
});
// Pending ones are included, so an entry here does not prove a payment.
game.on('GET', '/1/user/:owner/subscription', ({ world, params }) =>
  subscriptions(world).filter(({ userId, status }) => userId === params.owner && status !== 'CANCELED'),
);

game.on('POST', '/1/subscription/:price', (call) => {
  const payer = currentPlayer(call);
  const { id, group, price, billPeriod } = found(PRICES.find((one) => one.id === call.params.price));
  // The member receives the benefits, while the payer is the one who can change or cancel the
  // subscription.
  const member = farmOwner(call.world, call.query.get('userId') || payer.userId);
  const now = call.world.now();
  const made: Subscription = {
    id: newId(),
    group,
    priceId: id,
    price,
    status: 'PENDING',
    platform: 'PayPal',
    userId: member.userId,
    payerId: payer.userId,
    createdAt: writeTime(now),
    nextBillAt: writeTime(now),
    numRetries: 0,
  };
  subscriptions(call.world).push(made);
  const approve = (): void => {
    // The player may have cancelled it in the meantime.
    if (!subscriptions(call.world).includes(made)) return;
    // Must come before renew, which does nothing unless the status is ACTIVE.
    made.status = 'ACTIVE';
    renew(member, made);
  };
  const cancel = (): void => remove(call.world, made);
  const order = { what: 'a subscription', price: `${price} dollars each ${billPeriod}`, approve, cancel };
  return { redirect: askForPayment(call.world, order) };
});

/** Delivers the benefits of a subscription, now and after each billing period. */
function renew(member: Player, subscription: Subscription): void {
  const { world } = member;
  // Ends the chain after a cancellation: nothing is delivered and no further run is scheduled. The
  // VIP time already stored on the farm stays, so the paid period runs out normally.
  if (subscription.status !== 'ACTIVE') return;
  const { billPeriod } = found(PRICES.find(({ id }) => id === subscription.priceId));
  const next = world.now() + DAYS[billPeriod] * DAY;
  // Replaces the old end instead of adding to it: on day 30, a monthly plan moves it to day 60. A
  // loot box brings three UberFeed, or none if the barn has no room for them.
  if (subscription.group === 'vip') farmOf(member).vip = next;
  else if (hasRoom(member, itemNamed('UberFeed').itemId)) addToBarn(member, itemNamed('UberFeed').itemId, 3);
  changeBalance(member, 'vc', REWARD, { stringKey: 'labelVipSubscription' });
  subscription.nextBillAt = writeTime(next);
  // The next run falls on the moment at which this period ends, so the periods follow each other
  // without a gap.
  world.scheduleAt(next, () => renew(member, subscription));
}

function remove(world: World, gone: Subscription): void {
  const all = subscriptions(world);
  all.splice(all.indexOf(gone), 1);
}

/**
 * Matches the payer and not the receiver, so the receiver of a gift cannot change or cancel it.
 */
const payedBy = (player: Player, id: string): Subscription =>
  found(subscriptions(player.world).find((one) => one.id === id && one.payerId === player.userId));

game.on('POST', '/1/subscription/:id/change', (call) => {
  const changed = payedBy(currentPlayer(call), call.params.id);
  const { id, price } = found(
    PRICES.find((one) => one.id === bodyFields(call).priceId && one.group === changed.group),
  );
  // Only the plan changes now, and renew reads it at the next renewal. Switching from vip_month to
  // vip_year on day 10 leaves the current period ending on day 30, and 365 days follow from there.
  return { data: Object.assign(changed, { priceId: id, price }) };
});
/** A cancelled subscription continues until the end of the paid period. */
game.on('DELETE', '/1/subscription/:id', (call) => {
  const gone = payedBy(currentPlayer(call), call.params.id);
  // A pending one has delivered nothing, so its record goes at once, and a later approval finds it
  // missing and stops.
  if (gone.status === 'PENDING') remove(call.world, gone);
  else gone.status = 'CANCELED';
  return {};
});

/** Pays for a single VIP month with an existing agreement, for the player or as a gift. */
game.on('POST', '/1/subscription/purchase/:item', (call) => {
  const player = currentPlayer(call);
  // A missing or unknown targetId falls back to the player, who then receives the month.
  const receiver = players(call.world).get(text(bodyFields(call).targetId)) ?? player;
  const item = itemNamed('VipMonth');
  if (String(item.itemId) !== call.params.item) throw new HttpError(404, 'Not found');
  // Charged first, so that an exception here prevents both the transaction and the membership.
  chargeAgreement(player, MONTH);
  // The key becomes PPNP_4_99_USD.
  addTransaction(player, keyOf('PPNP', { dollars: MONTH })).response = 200;
  takeEffect(receiver, item, 1);
  return { stringKey: receiver === player ? 'bodyPurchaseSuccess' : 'bodyVIPGiftSuccess' };
});
