import { GC } from '../../../core/gc.ts';
import { Utils } from '../../../core/language.ts';
import { path } from '../../../core/path.ts';
import { string } from '../../../core/strings.ts';
import { withQuery } from '../../../core/url.ts';
import { theDisplays } from '../../../vod/caches/profiles.ts';
import { User } from '../../../vod/user/user.ts';
import { theUser } from '../../../vod/users.ts';
import '../texts.ts';

/** Seconds. An invitation is valid for five days. */
const LIFE = 5 * 24 * 3600;
/** Without letters that are easily confused with other letters or digits. */
const LETTERS = 'ABCDEFGHJKMNPQRSTUVWXY';
const SIGNS = `23456789${LETTERS}`;

type Callback<T> = (answer: T) => void;

/** Returns a random code for an invitation. */
export const pin = (): string =>
  randomCharacter(LETTERS) + Array.from({ length: 7 }, () => randomCharacter(SIGNS)).join('');

const randomCharacter = (from: string): string => from.charAt(Math.floor(Math.random() * from.length));

/** Registers an invitation for a number of friends. The response contains the token for its link. */
export function createToken(
  token: string | undefined,
  size: number,
  success: Callback<{ token: string }>,
  fail: (status: number) => void,
): void {
  const invitation = { inviterId: theUser.userId, expiry: LIFE, sourceApp: 'fyn', type: 'fyn5' };
  const named = token && { token, from: `/FYN5?token=${token}` };
  User.instance.post(path`/token/?size=${size}`, { ...invitation, ...named }, success, fail);
}

/** Shortens a link, or returns it unchanged if that fails. */
export function shortUrl(url: string, callback: Callback<string>): void {
  User.instance.post<string>(path`/1/surl`, { url }, callback, () => callback(url));
}

const site = (): string => (GC.native.host ? `https://${GC.native.host}` : location.origin);

/** The preview that other websites show for the link: the game, or a card with a picture. */
export type LinkKind = 'game' | 'card';

/** Creates a short link that brings new players into the game as the player's friends. */
export function makeLink(kind: LinkKind, success: Callback<string>, fail: (status: number) => void): void {
  const place = kind === 'game' ? '/' : path`/ejs/twitcard/fyn/${Utils.languageId()}`;
  createToken(
    pin(),
    0,
    ({ token }) => shortUrl(withQuery(site() + place, { token, theme: 'fyn', login: 1 }), success),
    fail,
  );
}

/** Where to download the game: on any device, from an email, or on an Apple device. */
export const downloadLink = (key: 'downloadUrl' | 'edownloadUrl' | 'idownloadUrl'): string =>
  new URL(string(key), site()).href;

/** Where to download the game on a device like the player's own. */
export const ownDownloadLink = (): string => downloadLink(GC.apple ? 'idownloadUrl' : 'downloadUrl');

/** Creates the text of an invitation. If a translation lacks the link, it is appended. */
export function inviteText(key: 'msgInvite' | 'msgEInvite', url: string, callback: Callback<string>): void {
  theDisplays.get(theUser.userId, ({ display = '' }) => {
    const text = string(key, { display, url });
    callback(text.includes(url) ? text : `${text} ${url}`);
  });
}
