import type { Profile } from '../../src/vod/records.ts';
import { note } from '../server/notes.ts';
import {
  bodyFields,
  currentPlayer,
  found,
  HttpError,
  ids,
  network,
  requireOwner,
  text,
} from '../server/router.ts';
import type { World } from '../server/world.ts';
import { friendsOf } from './friends.ts';
import { byDisplay, findPlayer, type Player, players } from './player.ts';
import { send, sessionsOf } from './sessions.ts';
import { lastOnline, villager } from './villagers.ts';

/** Public profiles of the players, and their online status. */

/** Milliseconds. A player counts as online for this time after their device has last contacted the server. */
const ONLINE_TIME = 60_000;
const NAME_FORMAT = /^[a-z\d_' -]{3,}$/i;
/** Names that could be mistaken for staff. */
const RESERVED = /zelv|support/i;
const TEXTS = ['avatarId', 'languageId', 'birthday', 'countryId'] as const;

network.on('GET', '/1/profiles/:ids/:view', ({ world, params, session }) => {
  const asked = ids(params.ids).flatMap((id) => players(world).get(id) ?? []);
  const view = (player: Player): object =>
    params.view === 'presence' ? { online: online(player) } : shown(player, session?.player);
  return Object.fromEntries(asked.map((player) => [player.userId, view(player)]));
});

network.on('POST', '/1/profiles/:owner/default', (call) => {
  const player = requireOwner(call);
  const changes = bodyFields(call);
  if (changes.display !== undefined) rename(player, text(changes.display).trim());
  for (const field of TEXTS) if (field in changes) player.profile[field] = text(changes[field]);
  if ('sex' in changes) player.profile.sex = Number(changes.sex) ? 1 : 0;
  // An avatar replaces the photo.
  if (changes.pic === 0) {
    player.profile.pic = 0;
    player.newPhoto = undefined;
  }
  return announce(player);
});

network.on('GET', '/1/displays', ({ world }) =>
  [...players(world).values()].flatMap(({ profile }) => profile.display ?? []),
);
network.on('GET', '/1/names/:name', ({ world, params }) => found(byDisplay(world, params.name)).userId);
network.on(
  'GET',
  '/1/emails/:address',
  ({ world, params }) => found(findPlayer(world, ({ email }) => email === params.address)).userId,
);
network.on('GET', '/1/onlinenow', ({ world }) => onlineNow(world));

network.on('POST', '/1/headers/:owner', (call) => {
  requireOwner(call);
  return {};
});
/** The message arrives as a JSON string that itself contains JSON. */
network.on('PUT', '/1/reports/:id', (call) => {
  const { userId } = found(players(call.world).get(call.params.id));
  note(call.world, 'reports', { from: currentPlayer(call).userId, userId, message: text(call.body) });
  return {};
});

/** Notifies the player and all friends of a change to the profile. */
export function announce(player: Player): Profile {
  for (const id of [player.userId, ...friendsOf(player)]) {
    const friend = players(player.world).get(id);
    if (friend) send(friend, { userId: player.userId, system: { profile: 1 } });
  }
  return shown(player);
}

const shown = (player: Player, viewer: Player | undefined = player): Profile => ({
  _id: player.userId,
  ...player.profile,
  ...(player.profile.display && { auto: 0 }),
  ...(player.newPhoto && viewer === player && { pic: 1, photoId: player.newPhoto }),
});

export const onlineNow = (world: World): string[] =>
  [...players(world).values()].filter((player) => online(player) === 1).map(({ userId }) => userId);

/** Returns 1 if the player is online, otherwise the milliseconds since they were last online, as a negative number. */
function online(player: Player): number {
  const { world, created, userId } = player;
  const neighbour = villager(userId);
  const seen = neighbour ? lastOnline(neighbour, world.now()) : created;
  const devices = sessionsOf(player);
  const here = devices.some(
    ({ present, channel, seen }) => present && (channel.open || world.now() - seen < ONLINE_TIME),
  );
  if (here || seen === world.now()) return 1;
  return -Math.max(world.now() - Math.max(seen, ...devices.map(({ seen }) => seen)), 1);
}

/** Sets the display name, which is possible only once. */
function rename(player: Player, display: string): void {
  if (player.profile.display === display) return;
  if (player.profile.display) throw new HttpError(405, 'You can no longer change display name.');
  checkName(player.world, display);
  player.profile.display = display;
}

/** Throws if a display name is taken or not allowed. */
export function checkName(world: World, display: string): void {
  if (!NAME_FORMAT.test(display) || RESERVED.test(display))
    throw new HttpError(400, 'This name cannot be used.', { stringKey: 'errorProfile400' });
  if (byDisplay(world, display))
    throw new HttpError(409, 'This display name is already taken.', { stringKey: 'errorProfile409' });
}
