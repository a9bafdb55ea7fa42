/*
 * Stores pictures in `world.photos` and lists their pids in the players' albums. Uploads and
 * adopted avatars both end in `add`, which also makes the new picture the profile photo. Changes
 * go through `own`, while the routes that read do not check who asks.
 */
import type { Photo } from '../src/vod/records.ts';
import { avatar } from './avatars.ts';
import type { Player } from './player.ts';
import { announce } from './profiles.ts';
import { type Call, found, on, own, Raw, Refusal, text } from './router.ts';
import { remember } from './values.ts';

/** The players' own photos. */

const JPEG = 'data:image/jpeg;base64,';
const AVATARS = '/ZelvPlay/avatars/';

on('PUT', '/1/photos/profiles/*', (call) => {
  const player = own(call);
  const data = text(call.body);
  if (!data.startsWith(JPEG)) throw new Refusal(400, 'This is no picture.');
  return add(call, player, new Raw('image/jpeg', Buffer.from(data.slice(JPEG.length), 'base64')));
});

/** Takes a stock avatar over as a photo. */
on('PUT', '/1/photos/*', (call) => {
  const player = own(call);
  const url = text(call.body);
  // The text before the prefix is dropped: '/ZelvPlay/avatars/ab12.jpg' yields 'ab12.jpg', and a
  // text without the prefix yields no id.
  const [, id] = url.split(AVATARS);
  if (!id) throw new Refusal(400, `Invalid filepath: ${url}`);
  return add(call, player, avatar(id));
});

on('PUT', '/1/profiles/*/default/photoId', (call) => {
  const player = own(call);
  // A pid outside the player's own album ends in a 404.
  const photo = found(player.album.find(({ pid }) => pid === call.body));
  Object.assign(player.profile, { pic: 1, photoId: photo.pid });
  return announce(call.world, player);
});

on('GET', '/1/albums/*', ({ world, parts }) => found(world.players.get(parts[0] ?? '')).album);
on('DELETE', '/1/albums/*/*', (call) => {
  const player = own(call);
  const pid = call.parts[1] ?? '';
  // Must run before the album is filtered: `world.photos` holds the pictures of all players, and
  // only a pid from this album may be deleted there.
  if (player.album.some((photo) => photo.pid === pid)) call.world.photos.delete(pid);
  player.album = player.album.filter((photo) => photo.pid !== pid);
  // Friends hear of a deletion only if it was the photo on show.
  if (player.profile.photoId === pid) {
    Object.assign(player.profile, { pic: 0, photoId: undefined });
    announce(call.world, player);
  }
  return player.album;
});

/** The address of a whole photo, and that of one cut to a size. The browser scales both. */
on('GET', '/im/im/profile/*/*/*/1/1/*', ({ world, parts }) => found(world.photos.get(parts[0] ?? '')));
on('GET', '/im/gtf/*/jpg/*/*/256/1/90/1.jpg', ({ world, parts }) => found(world.photos.get(parts[0] ?? '')));

function add({ world }: Call, player: Player, picture: Raw): Photo {
  const photo: Photo = { pid: remember(world.photos, picture), pending: 0 };
  player.album.push(photo);
  Object.assign(player.profile, { pic: 1, photoId: photo.pid });
  announce(world, player);
  return photo;
}
