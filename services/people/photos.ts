/*
 * Stores the players' photos and serves them over HTTP, holding uploads back for a minute before
 * others can see them. `photos` maps the photo IDs of a world to pictures, while `album` keeps
 * each player's list of IDs with their pending flags. New pictures go through `add`, which fills
 * both and passes the photo to `useAsPortrait`; that updates the profile, or `newPhoto` while
 * approval is pending, and announces the change. `approve` later completes what an upload started.
 */
import { itemAt } from '../../art/items.ts';
import type { Photo, Profile } from '../../src/vod/records.ts';
import { type Call, found, HttpError, network, Raw, requireOwner, text } from '../server/router.ts';
import { MINUTE, remember } from '../server/values.ts';
import { stateOf, type World } from '../server/world.ts';
import { avatar, pngResponse } from './avatars.ts';
import { friendsOf } from './friends.ts';
import { PHOTOS } from './initialPlayers.ts';
import { type Player, players } from './player.ts';
import { announce } from './profiles.ts';
import { send } from './sessions.ts';

/** The players' photos. */

/** All photos by ID: uploads as received, others as an SVG drawing. */
const photos = stateOf(
  (_: World) =>
    new Map<string, Raw | string>([...PHOTOS].map(([name, avatarId]) => [name, avatar(avatarId)])),
);
/**
 * An initial player with an entry in `PHOTOS` starts with one approved photo. Its ID is the user
 * name, the same key under which `photos` holds the drawing.
 */
const album = stateOf(({ userName = '' }: Player): { photos: Photo[] } => ({
  photos: PHOTOS.has(userName) ? [{ pid: userName, pending: 0 }] : [],
}));

const JPEG = 'data:image/jpeg;base64,';
const AVATARS = '/ZelvPlay/avatars/';

network.on('PUT', '/1/photos/profiles/:owner', (call) => {
  const player = requireOwner(call);
  const data = text(call.body);
  if (!data.startsWith(JPEG)) throw new HttpError(400, 'The photo must be a JPEG.');
  const photo = add(player, new Raw('image/jpeg', Buffer.from(data.slice(JPEG.length), 'base64')), 1);
  // The approval covers all photos that are pending at that time, so the run for a later upload
  // may find nothing left to do.
  player.world.scheduleAt(player.world.now() + MINUTE, () => approve(player));
  return photo;
});

/** Adds a built-in avatar, or the picture of an item, to the player's photos. */
network.on('PUT', '/1/photos/:owner', (call) => {
  const player = requireOwner(call);
  const url = text(call.body);
  // The ID is what follows the avatar path: '/ZelvPlay/avatars/f-nice-04_2.png' gives
  // 'f-nice-04_2.png'. For other URLs it is undefined, and the item decides.
  const [, id] = url.split(AVATARS);
  const item = itemAt(url);
  if (id) return add(player, avatar(id));
  if (item) return add(player, item);
  throw new HttpError(400, `Invalid filepath: ${url}`);
});

network.on('PUT', '/1/profiles/:owner/default/photoId', (call) => {
  const player = requireOwner(call);
  const chosen = found(album(player).photos.find((photo) => photo.pid === call.body));
  // The choice is recorded before the 202 is thrown. A pending photo thus becomes `newPhoto`, and
  // `approve` makes it the portrait later.
  const profile = useAsPortrait(player, chosen);
  if (chosen.pending) throw new HttpError(202, 'This photo has not been approved yet.');
  return profile;
});

network.on('GET', '/1/albums/:id', ({ world, params, session }) => {
  const player = found(players(world).get(params.id));
  // Pending photos are listed only for their owner.
  return album(player).photos.filter(({ pending }) => !pending || session?.player === player);
});
network.on('DELETE', '/1/albums/:owner/:pid', (call) => {
  const player = requireOwner(call);
  const { pid } = call.params;
  const mine = album(player);
  // `photos` is shared by the whole world, so the picture is deleted only if the ID is in the
  // player's own album.
  if (mine.photos.some((photo) => photo.pid === pid)) photos(call.world).delete(pid);
  mine.photos = mine.photos.filter((photo) => photo.pid !== pid);
  // Deleting a photo that awaits approval leaves the current portrait in place. If the photo is
  // neither waiting nor in use, the profile stays the same and nobody is notified.
  if (player.newPhoto === pid) player.newPhoto = undefined;
  else if (player.profile.photoId === pid) Object.assign(player.profile, { pic: 0, photoId: undefined });
  else return mine.photos;
  announce(player);
  return mine.photos;
});

/** The URLs of the full photo and of a resized one. Both return the original, which the browser scales. */
network.on('GET', '/im/im/profile/:id/:width/:height/1/1/:file', photo);
network.on('GET', '/im/gtf/:id/jpg/:width/:height/256/1/90/1.jpg', photo);

function photo({ world, params }: Call<{ id: string }>): Raw | Promise<Raw> {
  const picture = found(photos(world).get(params.id));
  // Drawings are stored as SVG text and converted to PNG when requested; uploads go out unchanged.
  return typeof picture === 'string' ? pngResponse(picture) : picture;
}

/** Approves a player's new photos, which makes them visible to others. */
export function approve(player: Player): void {
  const { userId } = player;
  for (const photo of album(player).photos) {
    if (!photo.pending) continue;
    // Must come before `useAsPortrait`, which would otherwise treat the photo as still pending.
    photo.pending = 0;
    // A player who has chosen another photo in the meantime keeps that one.
    if (player.newPhoto === photo.pid) useAsPortrait(player, photo);
    for (const id of [userId, ...friendsOf(player)]) {
      const reader = players(player.world).get(id);
      if (reader) send(reader, { userId, targetId: userId, system: { pid: photo.pid, pending: 0 } });
    }
  }
}

function add(player: Player, picture: Raw | string, pending: 0 | 1 = 0): Photo {
  const photo: Photo = { pid: remember(photos(player.world), picture), pending };
  album(player).photos.push(photo);
  useAsPortrait(player, photo);
  return photo;
}

/**
 * An approved photo goes into the public profile and clears `newPhoto`. A pending one leaves the
 * old portrait visible to others.
 */
function useAsPortrait(player: Player, { pid, pending }: Photo): Profile {
  if (!pending) Object.assign(player.profile, { pic: 1, photoId: pid });
  player.newPhoto = pending ? pid : undefined;
  return announce(player);
}
