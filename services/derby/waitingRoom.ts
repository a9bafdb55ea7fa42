/*
 * Takes a derby from the ticket to its running rounds, and lists derbies and their logs. A paid
 * ticket enters the player in a waiting derby of the same level, or in a new one. Events on the
 * world's clock then add one simulated player at a time until the seats are taken, which makes the
 * derby active and opens the first round. A second chain of events plays cards for the simulated
 * players. Neither chain is cancelled from outside: each event checks the derby's state when it
 * fires.
 */
import type { ArchivedDerby, RunningDerby } from '../../src/fyn/api/derbyRecords.ts';
import type { ItemRecord, StoreOffer } from '../../src/fyn/api/records.ts';
import type { SystemNotice } from '../../src/vod/records.ts';
import { barn, forceIntoBarn, shown, stacksWith, takeFromBarn } from '../barn/barn.ts';
import { game } from '../game/service.ts';
import { ITEMS } from '../items/catalogue.ts';
import { currencyOf } from '../money/purse.ts';
import { MASCOT, SEEDED_IDS } from '../people/initialPlayers.ts';
import { type Player, players } from '../people/player.ts';
import { send } from '../people/sessions.ts';
import { VILLAGERS } from '../people/villagers.ts';
import { bodyFields, currentPlayer, found, HttpError, ids, page } from '../server/router.ts';
import { newId, remember, seconds } from '../server/values.ts';
import type { World } from '../server/world.ts';
import { addFeedForFriends } from '../social/feeds.ts';
import { buy, offerOf } from '../store/offers.ts';
import { playRandomCard } from './cards.ts';
import { type Derby, derbies, fisherOf, inPlay, openRound, RECHARGE, standings, weigh } from './derby.ts';
import { seats } from './rewards.ts';

/** The waiting room: players join a derby with a ticket and wait until it is full. */

/** The simulated players who join one after another while players are missing. */
const GUESTS = [
  SEEDED_IDS.get('moss'),
  SEEDED_IDS.get('reed'),
  MASCOT,
  ...VILLAGERS.map(({ userId }) => userId),
];
/** Milliseconds until a derby is full, regardless of its size. */
const FILL_TIME = 10_000;
/** Milliseconds after which a simulated player plays the next card. */
const CARD_INTERVAL = 4000;
/** The address of the socket server, and the seconds to regain one unit of energy. */
export const SOCKET_SERVER = { host: 'localhost', port: 10001, er: RECHARGE };

const tickets = ITEMS.filter(({ itemTypeName }) => itemTypeName === 'derbyTicket');

/** Returns the derby in which a player is waiting or still in play. */
const current = (player: Player): Derby | undefined =>
  [...derbies(player.world).values()].find(
    (derby) => derby.state !== 'CLOSED' && fisherOf(derby, player)?.out === 0,
  );

/**
 * `playersReqd` is the total number of seats, not the number still free: with two of four seats
 * taken, the client gets 2 and 4.
 */
const progress = ({ id, fishers, level }: Derby) => ({
  id,
  numPlayers: fishers.length,
  playersReqd: seats(level),
});

/** Notifies the players of a derby, without the simulated ones. */
function notifyPlayers({ fishers }: Derby, system: SystemNotice): void {
  for (const { player, guest } of fishers) if (!guest) send(player, { targetId: player.userId, system });
}

// The answer has three forms: progress while waiting, the socket address once the derby runs, and
// otherwise the ticket shop with the player's own tickets. An eliminated player gets the shop even
// while the derby goes on.
game.on('GET', '/1/derby', (call) => {
  const player = currentPlayer(call);
  const derby = current(player);
  if (derby) {
    const { id: derbyId, state } = derby;
    return { state, derbyId, ...(state === 'PENDING' ? progress(derby) : SOCKET_SERVER) };
  }
  const mine = barn(player).stacks.filter((stack) => tickets.some(({ itemId }) => itemId === stack.itemId));
  return { store: tickets.map(ticketOffer), inventory: mine.map(shown) };
});

/** Returns the offer for a ticket in the older format, which has a single price. */
function ticketOffer(ticket: ItemRecord): StoreOffer {
  const { buyPrice, vcPrice } = ticket;
  return { ...offerOf(ticket), prices: undefined, bundles: undefined, buyPrice, vcPrice };
}

game.on('POST', '/1/derby', (call) => {
  const player = currentPlayer(call);
  const { itemId, source, payType } = bodyFields(call);
  const ticket = found(tickets.find((one) => String(one.itemId) === String(itemId)));
  // This check comes before the payment, so a player who is already in a derby keeps the ticket.
  if (current(player)) throw new HttpError(406, 'You are already in a derby.');
  // Entering is handed to the payment as a callback and not done here. The waiting derby is looked
  // up inside it, so the choice is made at the moment of entering.
  const join = (): void => {
    const { world } = player;
    const level = ticket.level ?? 1;
    const waiting = [...derbies(world).values()].find(
      (one) => one.state === 'PENDING' && one.level === level,
    );
    enter(waiting ?? open(world, level), player);
  };
  if (source === 'inventory') takeFromBarn(player, stacksWith(player, ticket.itemId), 1, join);
  else buy(player, { offer: offerOf(ticket), currency: currencyOf(payType), count: 1 }, join);
  return {};
});

/** Players who stop waiting get their ticket back. */
game.on('DELETE', '/1/derby', (call) => {
  const player = currentPlayer(call);
  const derby = current(player);
  // Once the derby has begun, leaving is refused and no ticket is returned.
  if (derby?.state !== 'PENDING') throw new HttpError(405, 'You are not waiting for a derby.');
  const { id, level } = derby;
  derby.fishers = derby.fishers.filter((fisher) => fisher.player !== player);
  const ticket = tickets.find((one) => one.level === level);
  if (ticket) forceIntoBarn(player, ticket.itemId, 1);
  send(player, { targetId: player.userId, system: { derbyDelete: 1, data: { id } } });
  // `every` is also true for an empty list, so a derby with only simulated players, or with
  // nobody, is removed. Its next scheduled invitation then finds it missing and stops the chain.
  if (derby.fishers.every(({ guest }) => guest)) derbies(call.world).delete(id);
  else notifyPlayers(derby, { derbyProgress: 1, data: progress(derby) });
  return {};
});

/**
 * Registers a derby without fishers. The caller must enter the first player, and the first
 * simulated one comes later by schedule.
 */
function open(world: World, level: number): Derby {
  const derby: Derby = {
    id: newId(),
    world,
    level,
    state: 'PENDING',
    created: world.now(),
    fishers: [],
    connections: new Set(),
    log: [],
  };
  remember(derbies(world), derby, derby.id);
  scheduleGuest(derby);
  return derby;
}

/**
 * One seat belongs to the player who opened the derby, so the time is divided among the others:
 * with five seats, a guest comes every 10000 / 4 = 2500 ms. A level needs at least two seats, or
 * this would divide by zero.
 */
const scheduleGuest = (derby: Derby): void =>
  void derby.world.scheduleAt(derby.world.now() + FILL_TIME / (seats(derby.level) - 1), () => invite(derby));

function invite(derby: Derby): void {
  const { world, fishers } = derby;
  // The event may fire after the derby has begun or been deleted. Returning without a new schedule
  // ends the chain.
  if (derby.state !== 'PENDING' || !derbies(world).has(derby.id)) return;
  // Takes the first guest in the list who has an account in this world and no seat in this derby
  // yet. If there is none, the next event tries again.
  const guest = GUESTS.map((id) => players(world).get(id ?? '')).find(
    (one) => one && !fishers.some(({ player }) => player === one),
  );
  if (guest) enter(derby, guest, true);
  scheduleGuest(derby);
}

/**
 * Seats a player and starts the derby when the last seat is taken. The player who fills it
 * triggers the start message instead of one about progress. If three are seated and one of them is
 * the simulated form of the joining player, there are still three afterwards.
 */
function enter(derby: Derby, player: Player, guest = false): void {
  const energy = { level: 0, time: 0 };
  // A player who joins replaces the simulated player with the same account.
  const others = derby.fishers.filter((fisher) => fisher.player !== player);
  derby.fishers = [...others, { player, guest, catch: [], blocks: 0, hand: [], energy, out: 0 }];
  if (derby.fishers.length < seats(derby.level))
    notifyPlayers(derby, { derbyProgress: 1, data: progress(derby) });
  else begin(derby);
}

function begin(derby: Derby): void {
  // From here on, new tickets no longer find this derby, because joining looks only for pending
  // ones. The round must open before the message goes out, since the message carries its start.
  derby.state = 'ACTIVE';
  const { start } = openRound(derby, 1);
  notifyPlayers(derby, {
    derbyStart: 1,
    ...SOCKET_SERVER,
    data: { id: derby.id, start, lb: standings(derby) },
  });
  const { world } = derby;
  // The simulated players take turns.
  let turn = 0;
  // Plays one card and schedules itself again. The interval is shared, so four simulated players
  // act every 1000 ms and each has a turn about every 4 seconds. When some are eliminated, `turn`
  // runs on and wraps around the shorter list. With none left, the index is NaN and no card is
  // played, but the events continue until the derby closes.
  const fish = (): void => {
    if (derby.state === 'CLOSED') return;
    const guests = inPlay(derby).filter(({ guest }) => guest);
    const next = guests[turn++ % guests.length];
    if (next) playRandomCard(derby, next);
    world.scheduleAt(world.now() + CARD_INTERVAL / Math.max(guests.length, 1), fish);
  };
  // `start` is in seconds and the world's clock in milliseconds. The first card follows two
  // seconds after the start.
  world.scheduleAt(start * 1000 + CARD_INTERVAL / 2, fish);
}

game.on('POST', '/1/feed/fishingDerbyInvite', (call) => {
  addFeedForFriends(currentPlayer(call), { feedType: 'fishingDerbyInvite' });
  return {};
});

// `views` counts connections of players who have no seat, so a spectator with two open sockets
// counts twice.
game.on('GET', '/1/derby/:state', ({ world, params }): RunningDerby[] =>
  [...derbies(world).values()]
    .filter(({ state }) => state === params.state)
    .map((derby) => ({
      id: derby.id,
      level: derby.level,
      host: SOCKET_SERVER.host,
      port: SOCKET_SERVER.port,
      views: [...derby.connections].filter(({ player }) => !fisherOf(derby, player)).length,
      users: derby.fishers.map(({ player }) => player.userId),
    })),
);

game.on('GET', '/1/derby/:id/archive', ({ world, params }): ArchivedDerby => {
  // Until a derby has ended, its creation time stands in for the end. The start is the time of the
  // first log entry, so it is undefined while the log is empty.
  const { id, state, created, ended = created, fishers, log } = found(derbies(world).get(params.id));
  return {
    _id: id,
    state,
    createTime: seconds(created),
    startTime: log[0]?.ts,
    endTime: seconds(ended),
    lastUpdate: seconds(ended),
    users: Object.fromEntries(
      fishers.map(({ player, catch: fishes, out }) => [
        player.userId,
        { totalWeight: weigh(fishes), status: out ? 'ELIMINATED' : 'WINNER' },
      ]),
    ),
  };
});

/** Returns the whole log, or only the entries that involve certain players. */
game.on('GET', '/1/derby/:id/logs', (call) => {
  const { log } = found(derbies(call.world).get(call.params.id));
  const targets = ids(call.query.get('targets') ?? '');
  // One match is enough: with targets 3 and 7, an entry that involves only 7 is included.
  return page(
    call,
    log.filter(({ userIds }) => !targets.length || targets.some((id) => userIds.includes(id))),
  );
});
