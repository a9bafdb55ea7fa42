/*
 * Answers the requests about friends, friend requests and ignored players. A friendship is stored
 * in the lists of both players, and an ignored player only in the list of the one who ignores.
 * Open requests wait in world.requests for a day: ask adds them, and accept removes one and passes
 * both players to befriend. The other player learns of a change through world.send.
 */
import { createHash } from 'node:crypto';
import type { Player } from './player.ts';
import { byDisplay } from './profiles.ts';
import { fields, found, on, own, Refusal, record, text } from './router.ts';
import { credential, owner } from './session.ts';
import { DAY, newId } from './values.ts';
import type { World } from './world.ts';

/** Friends, those who ask to be, and those whom a player does not want to hear. */

const sha1 = (value: string): string => createHash('sha1').update(value).digest('hex');

on('GET', '/1/contacts/*/friends', ({ world, parts }) => found(world.players.get(parts[0] ?? '')).friends);
// One path serves two purposes: a body with a rid accepts that request, and a body without one
// asks for friendship. The raw body goes to ask because it may be an array.
on('POST', '/1/contacts/*/friends', (call) => {
  const player = own(call);
  const { rid } = record(call);
  return rid ? accept(call.world, player, text(rid)) : ask(call.world, player, call.body);
});
on('DELETE', '/1/contacts/*/friends/*', (call) => {
  const player = own(call);
  const friend = found(call.world.players.get(call.parts[1] ?? ''));
  // Both lists must change together, or the friendship would survive on one side.
  player.friends = player.friends.filter((id) => id !== friend.userId);
  friend.friends = friend.friends.filter((id) => id !== player.userId);
  call.world.send(friend, { userId: player.userId, system: { sync: 1 } });
  return {};
});

/** The portal, which knows further friends, is not part of this machine. */
on('GET', '/1/contacts/*/zelv', (call) => {
  own(call);
  return [];
});
on('POST', '/1/contacts/*/Zelv', (call) => {
  own(call);
  return {};
});

on('GET', '/1/contacts/*/ignores', (call) => own(call).ignores);
on('POST', '/1/contacts/*/ignores', (call) => {
  const { ignores } = own(call);
  const { userId } = found(call.world.players.get(text(record(call).userId)));
  // Refusing a repeated id keeps the list free of duplicates.
  if (ignores.includes(userId)) throw new Refusal(304, 'You do not hear this player already.');
  ignores.push(userId);
  return ignores;
});
on('DELETE', '/1/contacts/*/ignores/*', (call) => {
  const player = own(call);
  player.ignores = player.ignores.filter((id) => id !== call.parts[1]);
  return player.ignores;
});

/** Makes two players friends, and tells the one who waits for it. */
export function befriend(world: World, player: Player, friend: Player): void {
  // The sets keep an id from appearing twice if the two are friends already.
  player.friends = [...new Set([...player.friends, friend.userId])];
  friend.friends = [...new Set([...friend.friends, player.userId])];
  world.send(friend, { userId: player.userId, targetId: friend.userId, system: { friend: 1 } });
}

/** Asks one player, or all those of an address book who play. */
function ask(world: World, player: Player, body: unknown): object {
  const entries: unknown[] = Array.isArray(body) ? body : [body];
  // Entries that match no player vanish here, so known can be shorter than entries.
  const known = entries.flatMap((entry) => byContact(world, entry) ?? []);
  const [only] = known;
  // A single entry gets an error that says why it fails. With several entries, the loop below
  // skips the unsuitable ones silently. An array with one entry counts as single.
  if (entries.length === 1) checkRequest(world, player, only);
  world.requests = world.requests.filter(({ until }) => until > world.now());
  for (const other of known) {
    // The pending check also covers one person listed twice, say by mail and by phone: the second
    // entry meets the request that the first has just added.
    if (other === player || player.friends.includes(other.userId) || pending(world, player, other)) continue;
    const request = { rid: newId(), from: player.userId, to: other.userId, until: world.now() + DAY };
    world.requests.push(request);
    // The request is stored before this check, so an ignored player's request stays pending like
    // any other, but the one who ignores gets no message.
    if (other.ignores.includes(player.userId)) continue;
    const system = { frequest: 1 as const, rid: request.rid };
    world.send(other, { userId: player.userId, targetId: other.userId, system });
  }
  return {};
}

/**
 * The missing player has to be ruled out first, because the later checks read other's fields.
 */
function checkRequest(world: World, player: Player, other: Player | undefined): void {
  if (!other) throw new Refusal(404, 'Your friend does not play yet.');
  if (other === player) throw new Refusal(405, 'Cannot send friend request to yourself!');
  if (player.friends.includes(other.userId)) throw new Refusal(304, 'You are already friends.');
  if (pending(world, player, other)) throw new Refusal(409, 'There is already a pending friend request.');
}

/**
 * Looks in one direction only: a request from other to player does not count.
 */
const pending = (world: World, player: Player, other: Player): boolean =>
  world.requests.some(
    ({ from, to, until }) => from === player.userId && to === other.userId && until > world.now(),
  );

/** Finds a player by the hash of an address, or by id or name. */
function byContact(world: World, entry: unknown): Player | undefined {
  const given = fields(entry);
  if (!given.hash) {
    const named = credential(given);
    return named && (owner(world, named) ?? byDisplay(world, named[1]));
  }
  // The hash must be the lowercase hexadecimal SHA-1 of the address exactly as stored. Absent
  // contacts are passed over.
  return world.find(({ email, phonenumber }) =>
    [email, phonenumber].some((contact) => contact && sha1(contact) === given.hash),
  );
}

function accept(world: World, player: Player, rid: string): string {
  // The rid alone is not enough, as the request must also be addressed to this player. Expired
  // requests can still be in the list, since only ask clears them out, hence the check of the
  // time.
  const request = world.requests.find((open) => open.rid === rid && open.to === player.userId);
  if (!request || request.until < world.now()) throw new Refusal(404, 'Sorry, the request is expired.');
  // Once removed, the same rid cannot be accepted again.
  world.requests.splice(world.requests.indexOf(request), 1);
  befriend(world, player, found(world.players.get(request.from)));
  return request.from;
}
