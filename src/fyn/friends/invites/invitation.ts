import { GC } from '../../../core/gc.ts';
import { Utils } from '../../../core/language.ts';
import { path } from '../../../core/path.ts';
import { string } from '../../../core/strings.ts';
import { withQuery } from '../../../core/url.ts';
import { theDisplays } from '../../../vod/caches/profiles.ts';
import { User } from '../../../vod/user/user.ts';
import { theUser } from '../../../vod/users.ts';
import '../texts.ts';

/** In seconds: an invitation is good for five days. */
const LIFE = 5 * 24 * 3600;
/** None of them is taken for another one. */
const LETTERS = 'ABCDEFGHJKMNPQRSTUVWXY';
const SIGNS = `23456789${LETTERS}`;

type Heard<T> = (answer: T) => void;

/** A fresh code for an invitation. */
export const pin = (): string => draw(LETTERS) + Array.from({ length: 7 }, () => draw(SIGNS)).join('');

const draw = (from: string): string => from.charAt(Math.floor(Math.random() * from.length));

/** Has the service remember an invitation for a number of friends. The answer is what its link carries. */
export function createToken(
  token: string | undefined,
  size: number,
  success: Heard<{ token: string }>,
  fail: (status: number) => void,
): void {
  const invitation = { inviterId: theUser.userId, expiry: LIFE, sourceApp: 'fyn', type: 'fyn5' };
  const named = token && { token, from: `/FYN5?token=${token}` };
  User.instance.post(path`/token/?size=${size}`, { ...invitation, ...named }, success, fail);
}

/** Gives a short form of a link, or the link itself where there is none. */
export function shortUrl(url: string, callback: Heard<string>): void {
  User.instance.post<string>(path`/1/surl`, { url }, callback, () => callback(url));
}

/** Where the game lives. */
const site = (): string => (GC.native.host ? `https://${GC.native.host}` : location.origin);

/** What a link says for itself where it is shown: the game, or a card with its picture. */
export type LinkKind = 'game' | 'card';

/** Makes a short link that brings newcomers into the game as the player's friends. */
export function makeLink(kind: LinkKind, success: Heard<string>, fail: (status: number) => void): void {
  const place = kind === 'game' ? '/' : path`/ejs/twitcard/fyn/${Utils.languageId()}`;
  createToken(
    pin(),
    0,
    ({ token }) => shortUrl(withQuery(site() + place, { token, theme: 'fyn', login: 1 }), success),
    fail,
  );
}

/** Where the game can be had: by any device, from a letter, or by an Apple device. */
export const downloadLink = (key: 'downloadUrl' | 'edownloadUrl' | 'idownloadUrl'): string =>
  new URL(string(key), site()).href;

/** The same for devices like the player's own. */
export const ownDownloadLink = (): string => downloadLink(GC.apple ? 'idownloadUrl' : 'downloadUrl');

/** The words that go with a link. It is in them, whatever the dictionaries say. */
export function inviteText(key: 'msgInvite' | 'msgEInvite', url: string, callback: Heard<string>): void {
  theDisplays.get(theUser.userId, ({ display = '' }) => {
    const text = string(key, { display, url });
    callback(text.includes(url) ? text : `${text} ${url}`);
  });
}
