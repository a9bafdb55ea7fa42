/*
 * Keeps the friends and ignored players of each player, and the friend requests of each world, and
 * serves them to clients. A request starts in `requestFriends`, which resolves contact details to
 * players, and ends in `accept`, which hands the pair to `befriend`. Friendship is stored on both
 * sides, so changes must go through `befriend` and `unfriend` to keep the two lists in step.
 * Ignoring is one-sided, and the ignored player is not told.
 */
import { createHash } from 'node:crypto';
import { bodyFields, fields, found, HttpError, network, requireOwner, text } from '../server/router.ts';
import { DAY, newId } from '../server/values.ts';
import { stateOf, type World } from '../server/world.ts';
import { credential, findAccount } from './account.ts';
import { seededFriends } from './initialPlayers.ts';
import { byDisplay, findPlayer, type Player, players } from './player.ts';
import { send } from './sessions.ts';

/** Friends, friend requests, and players whom a player ignores. */

interface FriendRequest {
  rid: string;
  from: string;
  to: string;
  /**
   * World time at which the request expires. Expired entries stay in the list until the two become
   * friends, so readers must compare the time themselves.
   */
  until: number;
}

const requests = stateOf((_: World) => [] as FriendRequest[]);
/**
 * The initial players start as friends of each other, for example Fern with Moss and Reed.
 * Everyone else starts with empty lists.
 */
const contacts = stateOf(({ userId }: Player) => ({
  friends: seededFriends(userId),
  ignores: [] as string[],
}));

/**
 * Read this afresh rather than keeping it: `befriend` extends the array in place, but `unfriend`
 * replaces it, which leaves an older reference outdated.
 */
export const friendsOf = (player: Player): readonly string[] => contacts(player).friends;
export const areFriends = (player: Player, other: Player): boolean =>
  contacts(player).friends.includes(other.userId);
export const ignores = (player: Player, other: Player): boolean =>
  contacts(player).ignores.includes(other.userId);

/**
 * The digest is in lowercase hexadecimal and is compared exactly, so a client must hash the
 * address in its stored form.
 */
const sha1 = (value: string): string => createHash('sha1').update(value).digest('hex');

network.on('GET', '/1/contacts/:id/friends', ({ world, params }) =>
  friendsOf(found(players(world).get(params.id))),
);
network.on('POST', '/1/contacts/:owner/friends', (call) => {
  const player = requireOwner(call);
  const { rid } = bodyFields(call);
  // Passes on the raw body, since it may be a list of address book entries instead of a single
  // object.
  return rid ? accept(player, text(rid)) : requestFriends(player, call.body);
});
network.on('DELETE', '/1/contacts/:owner/friends/:id', (call) => {
  const player = requireOwner(call);
  unfriend(player, found(players(call.world).get(call.params.id)));
  return {};
});

/** The maker's portal has friend lists of its own. They are not available locally. */
network.on('GET', '/1/contacts/:owner/zelv', (call) => {
  requireOwner(call);
  return [];
});
network.on('POST', '/1/contacts/:owner/Zelv', (call) => {
  requireOwner(call);
  return {};
});

network.on('GET', '/1/contacts/:owner/ignores', (call) => contacts(requireOwner(call)).ignores);
network.on('POST', '/1/contacts/:owner/ignores', (call) => {
  const { ignores } = contacts(requireOwner(call));
  const { userId } = found(players(call.world).get(text(bodyFields(call).userId)));
  if (ignores.includes(userId)) throw new HttpError(304, 'You already ignore this player.');
  ignores.push(userId);
  return ignores;
});
network.on('DELETE', '/1/contacts/:owner/ignores/:id', (call) => {
  const mine = contacts(requireOwner(call));
  // Works without looking up the player, so an ID that is not in the list leaves it unchanged.
  mine.ignores = mine.ignores.filter((id) => id !== call.params.id);
  return mine.ignores;
});

/** Makes two players friends, notifies the second one, and removes all open requests between them. */
export function befriend(player: Player, friend: Player): void {
  const both = [player.userId, friend.userId];
  const open = requests(player.world);
  // A request goes only if both of its ends belong to this pair: those from A to B and from B to A
  // disappear, while one from A to C stays. The array is changed in place because it is the
  // world's shared state.
  open.splice(0, open.length, ...open.filter(({ from, to }) => !both.includes(from) || !both.includes(to)));
  if (!areFriends(player, friend)) {
    contacts(player).friends.push(friend.userId);
    contacts(friend).friends.push(player.userId);
  }
  // Sent even if the two were friends already; only the list entries are guarded against
  // duplicates.
  send(friend, { userId: player.userId, targetId: friend.userId, system: { friend: 1 } });
}

export function unfriend(player: Player, friend: Player): void {
  const leave = (one: Player, other: Player): void => {
    contacts(one).friends = contacts(one).friends.filter((id) => id !== other.userId);
  };
  leave(player, friend);
  leave(friend, player);
  send(friend, { userId: player.userId, system: { sync: 1 } });
}

/** Sends a friend request to one player, or to everyone from an address book who has an account. */
function requestFriends(player: Player, body: unknown): object {
  const entries: unknown[] = Array.isArray(body) ? body : [body];
  const known = entries.flatMap((entry) => byContact(player.world, entry) ?? []);
  // Counts the entries, not the matches, so a single unknown contact reports its 404. With several
  // entries, refusals are skipped silently. Each check runs just before its request, so two
  // entries for the same person produce only one.
  if (entries.length === 1) askFriend(player, known[0]);
  else for (const other of known) if (!requestError(player, other)) request(player, other);
  return {};
}

export function askFriend(player: Player, other: Player | undefined): void {
  const refusal = requestError(player, other);
  if (refusal) throw refusal;
  if (other) request(player, other);
}

/**
 * Checks nothing itself, so callers must consult `requestError` first.
 */
function request(player: Player, other: Player): void {
  const { world, userId } = player;
  const asked = { rid: newId(), from: userId, to: other.userId, until: world.now() + DAY };
  requests(world).push(asked);
  // The request is already stored by now. The sender therefore sees the usual behavior, including
  // the 409 on a second try, while the other player hears nothing.
  if (ignores(other, player)) return;
  send(other, { userId, targetId: other.userId, system: { frequest: 1, rid: asked.rid } });
}

/** Returns the reason why a player cannot send a friend request to another one, if any. */
function requestError(player: Player, other: Player | undefined): HttpError | undefined {
  if (!other) return new HttpError(404, 'This person does not have an account yet.');
  if (other === player) return new HttpError(405, 'Cannot send friend request to yourself!');
  if (areFriends(player, other)) return new HttpError(304, 'You are already friends.');
  if (!pending(player, other)) return undefined;
  return new HttpError(409, 'There is already a pending friend request.', { name: 'Outstanding' });
}

const pending = ({ world, userId }: Player, other: Player): boolean =>
  requests(world).some(
    ({ from, to, until }) => from === userId && to === other.userId && until > world.now(),
  );

/** Finds a player by the hash of an email address or phone number, by a credential, or by display name. */
function byContact(world: World, entry: unknown): Player | undefined {
  const given = fields(entry);
  if (!given.hash) {
    // Without a hash, the entry is tried as a credential first. If no account matches, the same
    // lowercase value is tried as a display name.
    const named = credential(given);
    return named && (findAccount(world, named) ?? byDisplay(world, named[1]));
  }
  return findPlayer(world, ({ email, phonenumber }) =>
    [email, phonenumber].some((contact) => contact && sha1(contact) === given.hash),
  );
}

function accept(player: Player, rid: string): string {
  const { world } = player;
  const open = requests(world);
  // Comparing `to` ensures that only the player who was asked can accept. An unknown `rid` and an
  // expired request give the same 404.
  const request = open.find((one) => one.rid === rid && one.to === player.userId);
  if (!request || request.until < world.now()) throw new HttpError(404, 'Sorry, the request is expired.');
  // The accepting player comes first, because `befriend` notifies its second argument, here the
  // sender. It also removes the request.
  befriend(player, found(players(world).get(request.from)));
  return request.from;
}
