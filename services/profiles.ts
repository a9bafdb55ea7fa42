import type { Profile } from '../src/vod/records.ts';
import type { Player } from './player.ts';
import { found, ids, me, on, own, Refusal, record, text } from './router.ts';
import type { World } from './world.ts';

/** How players show themselves to others, and whether they are about. */

const ONLINE = 60_000;
const DISPLAY = /^[a-z\d_' -]{3,}$/i;
/** Names that would pass for the staff. */
const RESERVED = /zelv|support/i;
const TEXTS = ['avatarId', 'languageId', 'birthday', 'countryId'] as const;

on('GET', '/1/profiles/*/*', ({ world, parts }) => {
  const players = ids(parts[0]).flatMap((id) => world.players.get(id) ?? []);
  const view = (player: Player): object =>
    parts[1] === 'presence' ? { online: online(world, player) } : shown(player);
  return Object.fromEntries(players.map((player) => [player.userId, view(player)]));
});

on('POST', '/1/profiles/*/default', (call) => {
  const player = own(call);
  const changes = record(call);
  if (changes.display !== undefined) rename(call.world, player, text(changes.display).trim());
  for (const field of TEXTS) if (field in changes) player.profile[field] = text(changes[field]);
  if ('sex' in changes) player.profile.sex = Number(changes.sex) ? 1 : 0;
  // An avatar takes the place of the photo.
  if (changes.pic === 0) player.profile.pic = 0;
  return announce(call.world, player);
});

on('GET', '/1/displays', ({ world }) =>
  [...world.players.values()].flatMap(({ profile }) => profile.display ?? []),
);
on('GET', '/1/names/*', ({ world, parts }) => found(byDisplay(world, parts[0] ?? '')).userId);
on('GET', '/1/emails/*', ({ world, parts }) => found(world.find(({ email }) => email === parts[0])).userId);
on('GET', '/1/onlinenow', ({ world }) =>
  [...world.players.values()].filter((player) => online(world, player) === 1).map(({ userId }) => userId),
);

on('POST', '/1/headers/*', (call) => {
  own(call);
  return {};
});
/** The message comes as JSON inside a JSON text. */
on('PUT', '/1/reports/*', (call) => {
  const { userId } = found(call.world.players.get(call.parts[0] ?? ''));
  call.world.note('reports', { from: me(call).userId, userId, message: text(call.body) });
  return {};
});

/** Tells the player and all friends that the profile has changed. */
export function announce(world: World, player: Player): Profile {
  for (const id of [player.userId, ...player.friends]) {
    const friend = world.players.get(id);
    if (friend) world.send(friend, { userId: player.userId, system: { profile: 1 } });
  }
  return shown(player);
}

const shown = ({ userId, profile }: Player): Profile => ({ _id: userId, ...profile });

/** 1, or how long ago the player was here, as a negative number. */
function online(world: World, { present, channel, seen }: Player): number {
  const away = world.now() - seen;
  return present && (channel.open || away < ONLINE) ? 1 : -Math.max(away, 1);
}

/** Finds a player by the name that others see. */
export const byDisplay = (world: World, name: string): Player | undefined =>
  world.find(({ profile }) => profile.display?.toLowerCase() === name.toLowerCase());

/** A name is chosen once. */
function rename(world: World, player: Player, display: string): void {
  if (player.profile.display === display) return;
  if (player.profile.display) throw new Refusal(405, 'You can no longer change display name.');
  if (!DISPLAY.test(display) || RESERVED.test(display)) throw new Refusal(400, 'This name cannot be used.');
  if (byDisplay(world, display)) throw new Refusal(409, 'This display name is already taken.');
  player.profile.display = display;
}
