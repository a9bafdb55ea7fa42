import type { TubeMessage, UserRecord } from '../../src/vod/records.ts';
import { newId, writeTime } from '../server/values.ts';
import { stateOf, type World } from '../server/world.ts';
import { Channel, type QueuedMessage } from './channel.ts';
import { SEEDED_IDS } from './initialPlayers.ts';
import { type Player, players } from './player.ts';

/** A device on which a player is signed in. Its API key authenticates the player. */
export interface Session {
  readonly player: Player;
  readonly channel: Channel;
  apiKey: string;
  tubeId: string;
  /** The previous key and channel. The device may still use them. */
  former?: { apiKey: string; tubeId: string };
  /** The token for push notifications. */
  token?: string;
  app?: string;
  /** When the device last contacted the server. */
  seen: number;
  /** False after the player has closed the game on this device. */
  present: boolean;
}

const sessions = stateOf((_: World) => new Map<string, Session>());
/** The time of a player's latest message, and the messages that arrived while no device was signed in. */
const mailbox = stateOf((_: Player) => ({ latest: 0, kept: [] as QueuedMessage[] }));

export const sessionsOf = (player: Player): Session[] =>
  [...sessions(player.world).values()].filter((session) => session.player === player);

export function openSession(player: Player, apiKey = newId()): Session {
  const { world } = player;
  const channel = new Channel();
  const session = { player, channel, apiKey, tubeId: newId(), seen: world.now(), present: false };
  sessions(world).set(apiKey, session);
  for (const letter of mailbox(player).kept.splice(0)) channel.send(letter);
  return session;
}

export function endSession(session: Session): void {
  const { player, channel, apiKey } = session;
  channel.close();
  sessions(player.world).delete(apiKey);
  if (!sessionsOf(player).length) mailbox(player).kept.push(...channel.unsent);
}

/** Returns the session of an API key. The keys of the initial players are always valid. */
export function sessionOf(world: World, apiKey: string | undefined): Session | undefined {
  if (!apiKey) return undefined;
  const known = sessions(world).get(apiKey);
  const initialPlayer = players(world).get(SEEDED_IDS.get(apiKey) ?? '');
  return known ?? (initialPlayer && openSession(initialPlayer, apiKey));
}

/** Gives a session a new key and channel. Requests with the old ones receive the new ones. */
export function renewSession(session: Session): void {
  const { apiKey, tubeId } = session;
  const all = sessions(session.player.world);
  all.delete(apiKey);
  Object.assign(session, { apiKey: newId(), tubeId: newId(), former: { apiKey, tubeId } });
  all.set(session.apiKey, session);
  session.channel.close();
}

export const renewedFrom = (world: World, apiKey: string | undefined, tubeId: string): Session | undefined =>
  [...sessions(world).values()].find(({ former }) => former?.tubeId === tubeId && former.apiKey === apiKey);

export function endAll(world: World): void {
  for (const { channel } of sessions(world).values()) channel.close();
  world.end();
}

/**
 * Sends a message to all devices of a player, or keeps it until the next sign-in. `from` is the device that caused the
 * message: it does not receive it.
 */
export function send(
  player: Player,
  content: Partial<TubeMessage>,
  time = player.world.now(),
  from?: Session,
): TubeMessage {
  const letters = mailbox(player);
  // Timestamps are unique, so that the timestamp of the last message tells exactly which ones have arrived.
  letters.latest = Math.max(time, letters.latest + 1);
  const message = { msgId: newId(), created: writeTime(letters.latest), ...content };
  const letter = { message, time: letters.latest };
  const devices = sessionsOf(player);
  for (const device of devices) if (device !== from) device.channel.send(letter);
  if (!devices.length) letters.kept.push(letter);
  return message;
}

/** Returns a player's own account data, as their device receives it. */
export function userRecord({ player, apiKey, tubeId }: Session): UserRecord {
  const { userId, email, phonenumber, deviceId, zelvId, verified, promo } = player;
  return {
    userId,
    apiKey,
    tubeId,
    email,
    phonenumber,
    deviceId,
    zelvId,
    verified,
    promo,
    pass: player.password && 1,
    display: player.profile.display,
    created: new Date(player.created).toISOString(),
  };
}
