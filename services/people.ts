/*
 * Answers the requests about profiles, photos, friends, ignored players and instant messages.
 * Handlers change the player objects held in the world directly and then use send to tell the
 * players concerned. A friendship takes two steps: invite stores a request in world.requests, and
 * accept consumes it and enters each player in the other's list. Failures are thrown as a Refusal
 * with an HTTP status.
 */
import { createHash } from 'node:crypto';
import type { Profile } from '../src/vod/records.ts';
import { newId, type Player } from './player.ts';
import { ids, me, on, Refusal, record, text } from './router.ts';
import { own } from './session.ts';
import { send } from './tube.ts';
import type { World } from './world.ts';

/** Profiles, friends, photos and who is about. */

const ONLINE = 60_000;
/**
 * At least three letters, digits, underscores, apostrophes, spaces or hyphens, with no upper
 * limit.
 */
const DISPLAY = /^[a-z\d_' -]{3,}$/i;
/**
 * The fields that a client may change. Others in the request are ignored, so photoId, for example,
 * cannot be set along with them.
 */
const FIELDS = ['display', 'avatarId', 'languageId', 'sex', 'birthday', 'countryId'] as const;
const sha1 = (value: string): string => createHash('sha1').update(value).digest('hex');

on('GET', '/1/profiles/*/*', ({ world, parts }) => {
  // Unknown IDs are left out of the answer instead of failing the whole request.
  const found = ids(parts[0]).flatMap((id) => {
    const player = world.players.get(id);
    return player ? [[id, parts[1] === 'presence' ? { online: online(world, player) } : player.profile]] : [];
  });
  return Object.fromEntries(found);
});

on('POST', '/1/profiles/*/default', (call) => {
  const player = own(call);
  const changes = record(call);
  const display = text(changes.display);
  // Checked before the loop, so a refused name leaves the other fields unchanged too.
  if (changes.display !== undefined) checkDisplay(call.world, player, display);
  for (const field of FIELDS)
    if (field in changes) Object.assign(player.profile, { [field]: changes[field] });
  return announce(call.world, player);
});

on('PUT', '/1/profiles/*/default/photoId', (call) => {
  const player = own(call);
  Object.assign(player.profile, { pic: 1, photoId: text(call.body) });
  return announce(call.world, player);
});

on('PUT', '/1/photos/profiles/*', (call) => {
  const player = own(call);
  const data = text(call.body);
  // The prefix is required because the code below takes everything after the first comma as base64
  // data.
  if (!data.startsWith('data:image/jpeg;base64,')) throw new Refusal(400, 'This is no picture.');
  const pid = newId();
  // The bytes are stored in the world under the new ID, while the album and the profile only refer
  // to it.
  call.world.photos.set(pid, Buffer.from(data.slice(data.indexOf(',') + 1), 'base64'));
  player.album.push({ pid });
  Object.assign(player.profile, { pic: 1, photoId: pid });
  announce(call.world, player);
  return { pid };
});

on('PUT', '/1/photos/*', (call) => {
  Object.assign(own(call).profile, { pic: 1, photoId: text(call.body) });
  return {};
});

on('GET', '/1/albums/*', ({ world, parts }) => world.players.get(parts[0] ?? '')?.album ?? []);
on('DELETE', '/1/albums/*/*', (call) => {
  const player = own(call);
  player.album = player.album.filter(({ pid }) => pid !== call.parts[1]);
  return player.album;
});

// Players without an avatar add nothing to the list, so the limit of 12 counts actual avatars.
on('GET', '/1/avatars', ({ world }) =>
  [...world.players.values()].flatMap(({ profile }) => profile.avatarId ?? []).slice(0, 12),
);
on('GET', '/1/displays', ({ world }) =>
  [...world.players.values()].flatMap(({ profile }) => profile.display ?? []),
);
on('GET', '/1/names/*', ({ world, parts }) => found(byDisplay(world, parts[0] ?? '')).userId);
on('GET', '/1/emails/*', ({ world, parts }) => found(world.find(({ email }) => email === parts[0])).userId);

on('GET', '/1/contacts/*/friends', ({ world, parts }) => found(world.players.get(parts[0] ?? '')).friends);
// A body with a rid accepts that request. Without one, the body describes the players to invite.
on('POST', '/1/contacts/*/friends', (call) => {
  const player = own(call);
  const { rid } = record(call);
  return rid ? accept(call.world, player, text(rid)) : invite(call.world, player, call.body);
});
on('DELETE', '/1/contacts/*/friends/*', (call) => {
  const player = own(call);
  const friend = call.world.players.get(call.parts[1] ?? '');
  // An unknown friend gives undefined here, which equals no ID, so the list keeps its entries.
  player.friends = player.friends.filter((id) => id !== friend?.userId);
  if (!friend) return {};
  // Friendship is stored on both sides, so both lists must lose their entry.
  friend.friends = friend.friends.filter((id) => id !== player.userId);
  send(call.world, friend, { userId: player.userId, system: { sync: 1 } });
  return {};
});

on('GET', '/1/contacts/*/zelv', () => []);
on('POST', '/1/contacts/*/Zelv', () => ({}));
on('GET', '/1/contacts/*/ignores', (call) => own(call).ignores);
on('POST', '/1/contacts/*/ignores', (call) => {
  const player = own(call);
  // The set prevents duplicates, and the filter drops the empty string that a missing userId may
  // leave.
  player.ignores = [...new Set([...player.ignores, text(record(call).userId)])].filter(Boolean);
  return player.ignores;
});
on('DELETE', '/1/contacts/*/ignores/*', (call) => {
  const player = own(call);
  player.ignores = player.ignores.filter((id) => id !== call.parts[1]);
  return player.ignores;
});

on('GET', '/1/gamebuds/*', () => []);
on('GET', '/1/flags/*/enable', ({ parts }) => Object.fromEntries(ids(parts[0]).map((id) => [id, 0])));
on('PUT', '/1/reports/*', (call) => {
  me(call);
  return {};
});

on('POST', '/1/imsgs/*', (call) => {
  const { world, parts } = call;
  const player = me(call);
  const target = found(world.players.get(parts[0] ?? ''));
  // The field is renamed to words because the name text would hide the helper that is used below.
  const { text: words, type = 101 } = record(call);
  if (!text(words)) throw new Refusal(400, 'There is nothing to send.');
  const content = {
    userId: player.userId,
    targetId: target.userId,
    msg: { text: text(words), type: Number(type) },
  };
  const message = send(world, player, content);
  // The sender gets the message and the same reply even when the target ignores them, so nothing
  // in the answer reveals it.
  if (!target.ignores.includes(player.userId)) send(world, target, message);
  return message;
});

/**
 * Returns 1 for a player with an open poll or one seen less than a minute ago. Otherwise the
 * result is the negative time since then in milliseconds: 90 seconds away gives -90000.
 */
function online(world: World, player: Player): number {
  const away = world.now() - player.seen;
  return world.polls.has(player.tubeId) || away < ONLINE ? 1 : -away;
}

/**
 * Only undefined counts as missing. Zero, null and an empty string pass through.
 */
function found<T>(value: T | undefined): T {
  if (value === undefined) throw new Refusal(404, 'Not found');
  return value;
}

const byDisplay = (world: World, name: string): Player | undefined =>
  world.find(({ profile }) => profile.display?.toLowerCase() === name.toLowerCase());

function checkDisplay(world: World, player: Player, display: string): void {
  if (!DISPLAY.test(display)) throw new Refusal(400, 'This name cannot be used.');
  // The comparison ignores case, so "Fern" and "fern" are one name. Its owner may still change the
  // capitals, because a match with the same player is allowed.
  const owner = byDisplay(world, display);
  if (owner && owner !== player) throw new Refusal(409, 'This display name is already taken.');
}

/** Tells the player's friends that the profile has changed. */
function announce(world: World, player: Player): Profile {
  // The player is included, so their own client hears of the change as well.
  for (const id of [player.userId, ...player.friends]) {
    const friend = world.players.get(id);
    if (friend) send(world, friend, { userId: player.userId, system: { profile: 1 } });
  }
  return player.profile;
}

function invite(world: World, player: Player, body: unknown): object {
  const entries = (Array.isArray(body) ? body : [body]) as {
    hash?: string;
    userId?: string;
    userName?: string;
  }[];
  // Entries that match no player disappear here. The request fails only if none is left.
  const known = entries.flatMap((entry) => byContact(world, entry) ?? []);
  const [friend] = known;
  if (!friend) throw new Refusal(404, 'Your friend does not play yet.');
  // A single invitation gets a precise error. In a longer list, the player and existing friends
  // are skipped silently by the loop instead, so that the others still receive their requests.
  if (entries.length === 1) checkInvitation(world, player, friend);
  for (const { userId } of known) {
    if (userId === player.userId || player.friends.includes(userId)) continue;
    const request = { rid: newId(), from: player.userId, to: userId };
    world.requests.push(request);
    const other = world.players.get(userId);
    if (other)
      send(world, other, {
        userId: player.userId,
        targetId: userId,
        system: { frequest: 1, rid: request.rid },
      });
  }
  return {};
}

function checkInvitation(world: World, player: Player, friend: Player): void {
  if (friend === player) throw new Refusal(405, 'Cannot send friend request to yourself!');
  if (player.friends.includes(friend.userId)) throw new Refusal(304, 'You are already friends.');
  if (world.requests.some(({ from, to }) => from === player.userId && to === friend.userId)) {
    throw new Refusal(409, 'There is already a pending friend request.');
  }
}

function byContact(
  world: World,
  { hash, userId, userName }: { hash?: string; userId?: string; userName?: string },
) {
  if (userId) return world.players.get(userId);
  // A hash is compared with the e-mail address and the phone number, and takes precedence over a
  // name. Missing contacts are skipped because sha1 needs a string. The Boolean test matters too:
  // an undefined userName would otherwise match the first player without a display name.
  return world.find((player) =>
    hash
      ? [player.email, player.phonenumber].some((contact) => contact && sha1(contact) === hash)
      : Boolean(userName) && [player.userName, player.profile.display].includes(userName),
  );
}

function accept(world: World, player: Player, rid: string): string {
  // The request must be addressed to this player, so knowing the rid of somebody else's is not
  // enough.
  const index = world.requests.findIndex((request) => request.rid === rid && request.to === player.userId);
  // The index is tested first because splice(-1, 1) would remove the last request in the list.
  // Taking the request out means that it can be accepted only once.
  const [request] = index < 0 ? [] : world.requests.splice(index, 1);
  const friend = request && world.players.get(request.from);
  if (!friend) throw new Refusal(404, 'Sorry, the request is expired.');
  // The sets keep each ID unique if the two are already friends, for example after inviting each
  // other.
  player.friends = [...new Set([...player.friends, friend.userId])];
  friend.friends = [...new Set([...friend.friends, player.userId])];
  send(world, friend, { userId: player.userId, targetId: friend.userId, system: { friend: 1 } });
  return friend.userId;
}
