import { path } from '../../core/path.ts';
import { User } from '../../vod/user/user.ts';
import { theUser } from '../../vod/users.ts';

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
