import { GC } from '../../core/gc.ts';
import type { ApiError, Fail, Ok } from '../../core/http.ts';
import { parseQuery, parseUrl, type Query, withQuery } from '../../core/url.ts';
import { page as browser, escapeUrl, readUrl } from '../../platform/address.ts';
import type { Wrap } from '../../platform/latest.ts';
import { callExternal, PLAYER_TIMEOUT } from '../../platform/outside/callExternal.ts';
import { facebookSdk } from '../../platform/outside/facebook.ts';
import { theDisplays, theProfiles } from '../caches/profiles.ts';
import { sessions } from '../deviceOwner.ts';
import { Facebook } from '../facebook.ts';
import { api, http } from '../http.ts';
import type { UserRecord } from '../records.ts';
import { Tuber } from '../tuber.ts';
import type { SignedIn } from '../users.ts';
import { theUser } from '../users.ts';
import type { User } from './user.ts';

/** Sign-in, registration, linked accounts and sign-out. */

export type Credential =
  { userId: string } | { phonenumber: string } | { userName: string } | { email: string };
type Method = 'login' | 'register';

/** Path of the page at which the Twitter sign-in ends in the phone app. */
const TWITTER_RETURN_PATH = '/ejs/twitcb';
const nothing = (): void => {};

/** Recognises a user id, phone number, user name or email address in a typed text. */
export function credential(id: unknown): Credential | undefined {
  if (typeof id === 'object' && id !== null) return id as Credential;
  if (typeof id !== 'string') return undefined;
  if (/^[\da-f]{32}$/i.test(id)) return { userId: id };
  if (/^\d{7,}$/.test(id)) return { phonenumber: id.length === 10 ? `1${id}` : id };
  if (/^[\w-]+$/.test(id)) return { userName: id };
  const email = id.replace(/\s/g, '');
  return /^.+@.+\..+$/.test(email) ? { email } : undefined;
}

export const register = (me: User, id: string, password: string, success: SignedIn, fail: Fail): void =>
  _signin(me, 'register', id, password, success, fail);

export const login = (me: User, id: string, password: string, success: SignedIn, fail: Fail): void =>
  _signin(me, 'login', id, password, success, fail);

function _signin(
  me: User,
  method: Method,
  id: string,
  password: string,
  success: SignedIn,
  fail: Fail,
): void {
  const named = credential(id);
  if (!named) return fail(400, {});
  const query = parseUrl(location.href).query;
  const data = { ...named, password, promo: query.promo || GC.native.referrer, theme: GC.theme };
  // With a user name, `register` signs in to the existing account. It never creates one.
  theUser.signInOrUp('userName' in named ? 'register' : method, data, adopt(me, success), fail);
}

/** Asks the server to send the player a password reminder. */
export function password(me: User, id: string, success: Ok<unknown>, fail: Fail): void {
  const named = credential(id);
  if (!named) return fail(400, {});
  me.post(api`/users/password`, { ...named, theme: GC.theme }, success, fail);
}

export function tango(
  me: User,
  tangoId: string,
  accessToken: string,
  display: string,
  success: SignedIn,
  fail: Fail,
): void {
  if (!me.loggedIn()) return theUser.register({ tangoId, accessToken, display }, adopt(me, success), fail);
  const url = api`/users/${me.userId}/tangoId`;
  const linked: SignedIn = (user) => {
    if (user.userId === me.userId) me.initUser({ ...user, apiKey: http.apiKey });
    success(user);
  };
  me.put(url, accessToken, linked, fail);
}

/**
 * Signs in through Facebook, or registers if `login` is 0. Inside another site's frame, opens the server's page for it
 * instead.
 */
export function facebook(
  me: User,
  login: 0 | 1,
  success: () => void,
  fail: (status?: unknown, error?: ApiError) => void,
): void {
  if (framed()) return leaveForFacebook(me.loggedIn() ? 'profile' : 'login');
  const { count } = sessions;
  const withFacebook = (accessToken: string, facebookId: string, email?: string, display?: string): void => {
    // The player has signed in another way meanwhile.
    if (sessions.count !== count) return fail();
    const data = { accessToken, facebookId, email, display, theme: GC.theme };
    const adopted = adopt(me, () => success());
    theUser.signInOrUp(login ? 'login' : 'register', data, adopted, fail);
  };
  // Without a status, the failure would mean that the player has cancelled.
  const unreachable = (): void => fail(503);
  Facebook.initialize(() => Facebook.login(withFacebook, fail), unreachable);
}

export function setFacebook(me: User, success: SignedIn, fail: Fail): void {
  if (framed()) return leaveForFacebook(me.loggedIn() ? 'profile' : 'login');
  const refused = (): void => fail(500, {});
  const link = (accessToken: string): void => setFacebookId(me, accessToken, success, fail);
  Facebook.initialize(() => Facebook.login(link, refused), refused);
}

export function setFacebookId(me: User, accessToken: string, success: SignedIn, fail: Fail): void {
  const { userId } = me;
  const linked: SignedIn = (user) => {
    forgetProfile(userId);
    keepAccount(me, user, success);
  };
  me.put(api`/users/${userId}/facebookId`, accessToken, linked, fail);
}

export function delFacebookId(me: User, success: Ok<unknown>, fail: Fail): void {
  const { userId } = me;
  const unlinked: Ok<unknown> = (reply) => {
    forgetProfile(userId);
    success(reply);
  };
  me.del(api`/users/${userId}/facebookId`, unlinked, fail);
}

/** Links the player's account on the publisher's portal, or creates one there. */
export function setZelvId(
  me: User,
  userName: string,
  password: string,
  create: 0 | 1,
  success: SignedIn,
  fail: Fail,
): void {
  const body = { userName, password, create };
  const linked: Ok<UserRecord | null> = (user) => keepAccount(me, user, success);
  me.post(api`/users/${me.userId}`, body, linked, fail);
}

export interface TwitterPage {
  message?: string | object;
  /** Address to return to. Default: the current page. */
  path?: string;
  target?: string;
  action?: string;
}

type TwitterFail = (status?: string | number, error?: object) => void;

/** Opens the server's Twitter sign-in page. On the web, that page completes the sign-in itself. */
export function twitter(
  me: User,
  success: SignedIn,
  fail: TwitterFail,
  { message, path, target = '_self', action }: TwitterPage = {},
): void {
  const { native, theme } = GC;
  const signInPage = (from: string): string =>
    withQuery(`/ejs/twitlogin?from=${from}`, {
      action,
      msg: typeof message === 'object' ? JSON.stringify(message) : message,
      theme,
      apiKey: me.loggedIn() && theUser.get().apiKey,
    });
  if (!native.ready) {
    const from = path?.startsWith('/') ? path : escapeUrl(location.pathname);
    window.open(signInPage(from), target);
    return;
  }
  const url = `https://${native.host}${signInPage(escapeUrl(TWITTER_RETURN_PATH))}`;
  const refused = (): void => fail(401, { status: 401, msg: 'Twitter login failed' });
  // A failure without a status means that the player has cancelled.
  const left = (): void => fail();
  const { count } = sessions;
  const take = ({ error, msg, a: apiKey, new: isNew }: Query): void => {
    if (error) return fail(String(error), { status: error, msg });
    if (typeof apiKey !== 'string') return refused();
    // The player has signed in another way meanwhile.
    if (sessions.count !== count) return left();
    const enter = (user: UserRecord): void => {
      if (isNew) user.isNew = 1;
      me.signedIn(user);
      success(user);
    };
    theUser.me(apiKey, enter, (refusal) => fail(refusal?.status ?? 401, refusal ?? {}));
  };
  const ask = (answered: Wrap): void => {
    const opened = window.open(url, '_blank', 'enableViewportScale=yes,location=no');
    if (!opened) return answered(refused)();
    opened.addEventListener('exit', answered(left));
    const taken = answered(take);
    opened.addEventListener('loadstop', (event) => {
      const page = readUrl(event.url);
      if (page?.host !== native.host || page?.pathname !== TWITTER_RETURN_PATH) return;
      taken(parseQuery(page.search.slice(1)));
      opened.close();
    });
  };
  callExternal(ask, left, PLAYER_TIMEOUT);
}

/** Posts a tweet in the player's name. The player may have to sign in to Twitter first. */
export function tweet(
  me: User,
  message: string | object,
  success: Ok<unknown> = nothing,
  fail: TwitterFail = nothing,
  page: TwitterPage = {},
): void {
  if (!theUser.get().twitterId) return twitter(me, success, fail, { ...page, message });
  const body = typeof message === 'string' ? { status: message } : message;
  me.post(api`/twitter/tweets/${me.userId}`, body, success, fail);
}

/**
 * Signs out here at once, without waiting for the server. `done` runs after Facebook has signed the player out as well:
 * until then, its button would sign in the same player again.
 */
export function logout(me: User, done = nothing): void {
  if (!me.loggedIn()) return done();
  Tuber.stop();
  const facebook = theUser.get().facebookId && facebookSdk();
  me.del(api`/devices/${me.tubeId}`, nothing, nothing);
  me.setUser(null);
  if (facebook) callExternal((answered) => facebook.logout(answered(done)), done);
  else done();
}

/** Shows the player as offline to others. */
export function offline(me: User, success: Ok<unknown> = nothing, fail: Fail = nothing): void {
  if (me.loggedIn()) me.post(api`/users/logout`, {}, success, fail);
}

const adopt =
  (me: User, success: SignedIn): SignedIn =>
  (user) => {
    me.signedIn(user);
    success(user);
  };

/**
 * Adopts the server's record after an account was linked. The record has no API key, so the current one is kept.
 * Skipped if the player has signed out since.
 */
function keepAccount(me: User, user: UserRecord | null | undefined, success: SignedIn): void {
  if (user?.userId !== me.userId) return success(user ?? {});
  success(theUser.update({ ...user, apiKey: http.apiKey }));
}

function forgetProfile(userId: string): void {
  for (const cache of [theProfiles, theDisplays]) cache.del(userId);
}

export const framed = (): boolean => window.parent !== window;

export function leaveForFacebook(action: 'login' | 'profile' | 'friend'): void {
  const theme = GC.theme ? `&theme=${GC.theme}` : '';
  const from = http.escape(location.pathname + location.search);
  browser.go(`/ejs/facebook?action=${action}&from=${from}${theme}`);
}
