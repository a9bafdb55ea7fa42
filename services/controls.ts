import type { TubeMessage } from '../src/vod/records.ts';
import { addToBarn } from './barn/barn.ts';
import { farmOf } from './farms/farm.ts';
import { createPlant } from './farms/growth.ts';
import { standing } from './forums/forums.ts';
import { renumber } from './game/service.ts';
import { findByKey, itemNamed } from './items/catalogue.ts';
import { controlAuction } from './market/auctions.ts';
import { purse } from './money/purse.ts';
import { gameConfig } from './outside/configs.ts';
import { befriend } from './people/friends.ts';
import { approve } from './people/photos.ts';
import { addPlayer, type Player } from './people/player.ts';
import { renewSession, type Session, send, sessionOf } from './people/sessions.ts';
import { VILLAGERS } from './people/villagers.ts';
import { wallet } from './people/wallet.ts';
import { addSampleData } from './sampleData.ts';
import { cut, cutAfter } from './server/connections.ts';
import { bodyFields, type Call, fields, found, HttpError, network, text } from './server/router.ts';
import { MINUTE } from './server/values.ts';
import { stateOf, type World } from './server/world.ts';
import { news } from './social/feeds.ts';
import { teamOf } from './teams/teams.ts';

/**
 * Endpoints with which tests control a world. `/local/reset` is part of the plugin: it replaces the world with an empty
 * one.
 */

/** A failure that a test has set up for the next requests. */
interface Failure {
  path: string;
  status: number;
  body: unknown;
  times: number;
  /** Milliseconds: the service waits for `delay` before it processes the request, and for `late` before it responds. */
  delay: number;
  late: number;
  silent: boolean;
}

const failures = stateOf((_: World) => [] as Failure[]);

/** Returns the failure that a test has set up for a path, if any, and counts it as used. */
export function takeFailure(world: World, path: string): Failure | undefined {
  const open = failures(world);
  const failure = open.find((one) => path.includes(one.path));
  if (failure && --failure.times <= 0) open.splice(open.indexOf(failure), 1);
  return failure;
}

/** Advances the clock by some milliseconds. With "stop", only such requests move it from then on. */
network.on('POST', '/local/clock', (call) => {
  const { advance = 0, stop } = bodyFields(call);
  if (typeof advance !== 'number') throw new HttpError(400, '"advance" must be a number of milliseconds.');
  if (stop) call.world.stop();
  call.world.advance(advance);
  return { now: call.world.now() };
});

/** Sends one or several messages to a player. */
network.on('POST', '/local/message', (call) => {
  const { player } = addressee(call);
  const { message, messages } = bodyFields(call);
  const sent = (Array.isArray(messages) ? messages : [message]).map((one: Partial<TubeMessage>) =>
    send(player, fields(one)),
  );
  return messages ? sent : sent[0];
});

/**
 * Changes data that players cannot change themselves, such as credits (`points`), barn bucks (`bb`), or the points of
 * their team (`team`).
 */
network.on('POST', '/local/player', (call) => {
  const { player } = addressee(call);
  const { points, bb, fc, isMod, verified, created, team: earned } = bodyFields(call);
  const team = teamOf(player);
  if (team && typeof earned === 'number') team.points = earned;
  if (typeof points === 'number') wallet(player).points = points;
  if (typeof bb === 'number') purse(player).bb = bb;
  if (typeof fc === 'number') purse(player).fc = fc;
  if (typeof isMod === 'boolean') standing(player).isMod = isMod;
  if (typeof verified === 'number') player.verified = verified;
  if (typeof created === 'number') player.created = created;
  return {};
});

/** Adds items to a player's barn: {to, items: {Corn: 5}}. */
network.on('POST', '/local/give', (call) => {
  const { player } = addressee(call);
  for (const [key, count] of Object.entries(fields(bodyFields(call).items))) {
    const item = findByKey(key);
    if (!item) throw new HttpError(400, `There is no item called ${key}.`);
    addToBarn(player, item.itemId, Number(count));
  }
  return {};
});

/**
 * Puts the same crop or animal on a player's first plots, hungry and thirsty, and optionally with bugs:
 * {to, item: 'Cow', count: 10}.
 */
network.on('POST', '/local/plant', (call) => {
  const { player } = addressee(call);
  const { item, count, bugs } = bodyFields(call);
  for (const plot of [...farmOf(player).plots.values()].slice(0, Number(count))) {
    plot.plant = { ...createPlant(itemNamed(text(item)), player.userId, 0), bugs: Boolean(bugs) };
  }
  return {};
});

/**
 * Ends an auction after some milliseconds, or makes a player outbid all others up to an amount:
 * {listing: 1001, endsIn: 10000, rival: 'reed', most: 80}.
 */
network.on('POST', '/local/auction', (call) => {
  const { listing, endsIn, rival, most } = bodyFields(call);
  controlAuction(call.world, Number(listing), {
    endsIn: endsIn === undefined ? undefined : Number(endsIn),
    rival: rival ? { player: playerWith(call, text(rival)), most: Number(most) } : undefined,
  });
  return {};
});

/** Adds friends, messages and invitations. Worlds that no test has reset have them from the start. */
network.on('POST', '/local/life', ({ world }) => {
  addSampleData(world);
  return {};
});

/** Adds friends to a player. Each was last online one minute before the previous one. */
network.on('POST', '/local/friends', (call) => {
  const { player } = addressee(call);
  const { world } = player;
  for (let number = 1; number <= Number(bodyFields(call).count); number++) {
    const { profile } = found(VILLAGERS[number % VILLAGERS.length]);
    const created = world.now() - number * MINUTE;
    befriend(player, addPlayer(world, { created, profile: { ...profile, display: `Farmer ${number}` } }));
  }
  return {};
});

/** Approves a player's new photos immediately. Otherwise, this takes a minute. */
network.on('POST', '/local/approve', (call) => {
  approve(addressee(call).player);
  return {};
});

/** Gives a device a new API key and channel. Requests with the old ones receive the new ones. */
network.on('POST', '/local/rekey', (call) => {
  renewSession(addressee(call));
  return {};
});

/**
 * Makes the game service forget the sequence numbers of a player's device, as after a restart: {to: 'fern'}. With
 * "once", each number is then valid for only one request that changes data.
 */
network.on('POST', '/local/numbers', (call) => {
  renumber(addressee(call), Boolean(bodyFields(call).once));
  return {};
});

/** Changes the configuration that the game loads at startup, for example which screens exist. */
network.on('POST', '/local/config', (call) => Object.assign(gameConfig(call.world), bodyFields(call)));

/** Sends an announcement to all players. */
network.on('POST', '/local/news', (call) => {
  news(call.world).push(call.body);
  return {};
});

/**
 * Makes requests fail. Status 0 breaks the connection in the middle of the response or, with "silent", before its first
 * byte: browsers then repeat the request by themselves. Status 200 without a body only delays the response.
 */
network.on('POST', '/local/fail', (call) => {
  const { path, status, body, times, delay, late, silent } = bodyFields(call);
  if (!text(path)) throw new HttpError(400, '"path" must contain a path or a part of one.');
  failures(call.world).push({
    path: text(path),
    status: Number(status ?? 500),
    body,
    times: Number(times ?? 1),
    delay: Number(delay ?? 0),
    late: Number(late ?? 0),
    silent: Boolean(silent),
  });
  return {};
});

/**
 * Cuts all connections for some milliseconds, like a ride in a lift: {for: 4000}. With a path, the cut happens after
 * the next matching request was processed. Only `/local/` stays reachable.
 */
network.on('POST', '/local/cut', (call) => {
  const { path, for: span } = bodyFields(call);
  if (path) cutAfter(call.world, { path: text(path), span: Number(span) });
  else cut(call.world, Number(span));
  return {};
});

const addressee = (call: Call): Session => sessionWith(call, text(bodyFields(call).to));

const playerWith = (call: Call, key: string): Player => sessionWith(call, key).player;

function sessionWith({ world }: Call, key: string): Session {
  const session = sessionOf(world, key);
  if (!session) throw new HttpError(400, 'Unknown API key.');
  return session;
}
