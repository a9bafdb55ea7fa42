import type { ChangeFail, ChangeOk, Fail, Ok } from '../../core/http.ts';
import { below, type Path, path } from '../../core/path.ts';
import { readUrl } from '../../platform/address.ts';
import { settings } from '../../platform/settings.ts';
import { theAlbums } from '../caches/people.ts';
import { theDisplays, theProfiles } from '../caches/profiles.ts';
import { api } from '../http.ts';
import type { AvatarParts, Photo, Profile } from '../records.ts';
import type { User } from './user.ts';

/**
 * Profiles, photos and account details. Each response is stored for the player who sent the request, even if another
 * one has signed in since.
 */

const MIN_PICTURE_SIZE = 100;
const ownProfile = (me: User): Path => api`/profiles/${me.userId}/default`;

export const profile = (userId: string, success: Ok<Profile>): void => theDisplays.get(userId, success);
export const profiles = (userIds: string[], success: Ok<Record<string, Profile>>): void =>
  theDisplays.get(userIds, success);

export function setProfile(me: User, changes: Profile, success: ChangeOk<Profile>, fail: ChangeFail): void {
  me.post(ownProfile(me), changes, changed(me.userId, success), fail);
}

/** A photo that awaits approval is already shown to the player. */
export function setPhoto(me: User, photoId: string, success: ChangeOk<Profile>, fail: ChangeFail): void {
  const { userId } = me;
  const pending: Fail = (status, error) => {
    if (status !== 202) return fail(status, error);
    theProfiles.get(userId, (mine) => {
      // `_untold` marks a failed request. A player without a name has a profile, too.
      if (mine._untold) fail(status, error);
      else keep(userId, Object.assign(mine, { pic: 1, photoId }), success);
    });
  };
  me.put(below(ownProfile(me))`/photoId`, photoId, changed(userId, success), pending);
}

/** Copies a picture from an address, which must be on the game's own picture host. */
export function usePhotoUrl(me: User, url: string, success: ChangeOk<unknown>, fail: ChangeFail): void {
  const allowed = readUrl(settings.staticImageHost || location.origin)?.origin;
  if (readUrl(url)?.origin !== allowed) return fail(400, { status: 400, msg: `Invalid filepath: ${url}` });
  me.put(api`/photos/${me.userId}`, url, success, fail);
}

/** Uploads a picture, given as a JPEG data URL, and makes it the player's photo. */
export function addPhoto(me: User, data: string, success: ChangeOk<Profile>, fail: ChangeFail): void {
  const { userId } = me;
  const added = (photo?: Photo): void => {
    if (!photo?.pid) return refetchProfile(userId, success);
    const useAsPortrait = (): void =>
      theDisplays.get(userId, (mine) => {
        theDisplays.set(userId, Object.assign(mine, { pic: 1, photoId: photo.pid })).save();
        success(mine);
      });
    const keepInAlbum = (album: Photo[]): void => {
      if (!album.some(({ pid }) => pid === photo.pid)) theAlbums.add(userId, [...album, photo]);
      useAsPortrait();
    };
    theAlbums.get(userId, keepInAlbum, useAsPortrait);
  };
  me.put<Photo>(api`/photos/profiles/${userId}`, data, added, fail);
}

export function delPhoto(me: User, photoId: string, success: ChangeOk<Photo[]>, fail: ChangeFail): void {
  const { userId } = me;
  const removed = (album?: Photo[]): void => {
    if (!album) return refetchProfile(userId, () => success([]));
    for (const cache of [theProfiles, theDisplays]) cache.del(userId);
    theAlbums.add(userId, album);
    success(album);
  };
  me.del<Photo[]>(api`/albums/${userId}/${photoId}`, removed, fail);
}

/** Escapes a picture's name. It may contain folders, but must not lead out of the picture host's folder. */
const inPath = (name: string): string =>
  name
    .split('/')
    .map((piece) => piece && path`/${piece}`.slice(1))
    .join('/');

/** Returns the address of a player's picture: the photo, else the avatar, else the default picture. */
export function photo(me: User, { pic, photoId, avatarId }: Profile, width = 0, height = 0): string {
  const w = String(Math.max(width, MIN_PICTURE_SIZE));
  const h = String(Math.max(height, MIN_PICTURE_SIZE));
  if (photoId && pic === 1) {
    const crop = `${me.zelvCrop.replace('90/90', `${w}/${h}`)}.jpg`;
    if (photoId.includes('{crop}')) return me.zelvUrl + inPath(photoId).replace(inPath('{crop}'), crop);
    return me.photoUrl.replaceAll('{id}', inPath(photoId)).replace('{width}', w).replace('{height}', h);
  }
  if (avatarId) return me.avatarUrl.replace('{avatarId}.png', `${inPath(avatarId)}_2.png`);
  return me.nativePath('/gc/kp/static/images/profile.png');
}

export function avatar(me: User, avatarId: string, type?: string): string {
  const url = me.avatarUrl.replace('{avatarId}', inPath(avatarId));
  return type ? url.replace('.png', `.${type}`) : url;
}

export const avatars = (me: User, success: Ok<AvatarParts>, fail: Fail): void =>
  void me.get(api`/avatars`, success, fail);

export const displays = (me: User, success: Ok<string[]>): void =>
  void me.get(api`/displays`, success, () => success([]));

/** Finds the id of the player with a display name. */
export const names = (me: User, name: string, success: Ok<string>, fail: Fail): void =>
  void me.get(api`/names/${name}`, success, fail);

export const email = (me: User, address: string, success: Ok<unknown>, fail: Fail): void =>
  void me.get(api`/emails/${address}`, success, fail);

/** Changes one detail of the player's account. */
const setDetail =
  (detail: 'email' | 'phonenumber' | 'password') =>
  (me: User, value: string, success: Ok<unknown>, fail: Fail): void =>
    void me.put(api`/users/${me.userId}/${detail}`, value, success, fail);

export const setEmail = setDetail('email');
export const setPhone = setDetail('phonenumber');
export const setPassword = setDetail('password');

export const countries = (me: User, success: Ok<unknown>, fail: Fail): void =>
  void me.get(api`/countries`, success, fail);

/** The server expects the message encoded as JSON twice. */
export const reportUser = (
  me: User,
  userId: string,
  message: string,
  success: ChangeOk<unknown>,
  fail: ChangeFail,
): void => void me.put(api`/reports/${userId}`, JSON.stringify(message), success, fail);

/** Wraps a callback to store the profile that the server returns after a change. */
const changed =
  (userId: string, success: Ok<Profile>): Ok<Profile | undefined> =>
  (profile) => {
    if (profile) keep(userId, theProfiles._construct(profile), success);
    else refetchProfile(userId, success);
  };

/** Fetches the profile again after a change that the server has confirmed with an empty response. */
function refetchProfile(userId: string, success: Ok<Profile>): void {
  for (const cache of [theProfiles, theDisplays, theAlbums]) cache.del(userId);
  theProfiles.get(userId, success);
}

function keep(userId: string, mine: Profile, success: Ok<Profile>): void {
  for (const cache of [theProfiles, theDisplays]) cache.set(userId, mine).save();
  success(mine);
}
