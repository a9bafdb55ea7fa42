import { GC } from '../core/gc.ts';
import type { ApiError, Fail, Headers } from '../core/http.ts';
import { parseUrl, urlToString } from '../core/url.ts';
import { escapeUrl, page, readUrl } from '../platform/address.ts';
import { readCookie, removeCookie, writeCookie } from '../platform/cookies.ts';
import type { Wrap } from '../platform/latest.ts';
import { callExternal } from '../platform/outside/callExternal.ts';
import { type KikUser, kik } from '../platform/outside/kik.ts';
import { settings } from '../platform/settings.ts';
import { clearPageCaches, privateCaches, saveNow } from './cache.ts';
import { forgetNewPhotos } from './caches/people.ts';
import { claimDevice, leaveDevice, ownsDevice, sessions } from './deviceOwner.ts';
import { api, http, type VodHttp } from './http.ts';
import { isRecord } from './merge.ts';
import type { MeReply, UserRecord } from './records.ts';
import { clearLocalStorage, localStorage } from './storage.ts';

export type SignedIn = (user: UserRecord) => void;
/** Many sign-in methods fail without an error. Then the next one is tried. */
export type Refused = (error?: ApiError) => void;
type SignInMethod = (success: SignedIn, fail: Refused) => void;

export interface AuthOptions {
  guest?: boolean;
  header?: boolean;
}

const KEY_COOKIE = 'ZelvAPIKey';
const KEY_DAYS = 7;
const TRY_LATER = [408, 429];
const UNAUTHORIZED: ApiError = { status: 401 };
/** Milliseconds. The messenger may have to ask the player for permission first. */
const CONSENT_TIMEOUT = 20_000;
/** Bit in `verified` for a confirmed email address. */
const EMAIL_VERIFIED = 2;

/**
 * The record of the signed-in player, stored in the local storage, with the API key also in a cookie. Also contains all
 * ways to sign in without asking the player.
 */
export class Users {
  readonly m_http: VodHttp;
  private record: UserRecord = {};
  /**
   * The stored API key when this page last read or wrote it. If a different one is stored now, another tab has signed
   * in since.
   */
  private key: string | null | undefined;

  constructor(http: VodHttp) {
    this.m_http = http;
  }

  init(): this {
    this.record = storedUser();
    this.key = this.record.apiKey;
    return this;
  }

  save(): this {
    if (!this.isCurrent()) return this;
    localStorage.setItem('user', this.record);
    this.key = this.record.apiKey;
    return this;
  }

  /**
   * Returns the stored record if another tab has signed in the same player again. The new API key has replaced this
   * page's.
   */
  newer(): UserRecord | undefined {
    const stored = storedUser();
    const renewed =
      ownsDevice() && stored.userId === this.userId && stored.apiKey && stored.apiKey !== this.key;
    return renewed ? stored : undefined;
  }

  /** Returns the live record. The next `save` also stores changes that callers make in it. */
  get(): UserRecord {
    return this.record;
  }

  /** Empty if no player is signed in. */
  get userId(): string {
    return this.record.userId ?? '';
  }

  /** Whether the player has confirmed the email address. */
  get hasConfirmedEmail(): boolean {
    const { email, verified = 0 } = this.record;
    return Boolean(email && Number(verified) & EMAIL_VERIFIED);
  }

  set(record: UserRecord): this {
    if (record.userId) this.claim(record.userId);
    if (record.userId !== this.userId) clearPageCaches();
    this.record = record;
    this.claimStoredRecord();
    if (record.apiKey !== undefined) this.rememberKey(record.apiKey);
    return this.save();
  }

  /** Changes the signed-in player's record. Unlike `set`, it does not overwrite a newer sign-in of another tab. */
  update(changes: UserRecord): UserRecord {
    Object.assign(this.record, changes);
    return this.save().record;
  }

  setTubeId(tubeId: string): void {
    this.record.tubeId = tubeId;
    this.save();
  }

  setApiKey(apiKey: string): void {
    this.record.apiKey = apiKey;
    this.claimStoredRecord();
    this.rememberKey(apiKey);
    this.save();
  }

  /** Signs out on this device. The email address is kept, so that the forms can offer it. */
  reset(): void {
    const current = this.isCurrent();
    forgetNewPhotos(this.userId);
    this.rememberKey(null);
    this.forgetAllButEmail();
    for (const cache of privateCaches()) current ? cache.reset() : cache.forget();
    if (current) leaveDevice();
  }

  /**
   * Tries to sign in without asking the player, in this order: an API key from the page's URL, from the cookie or from
   * the last visit, the device id, a guest account, the platform around the page, the request's own headers, and codes
   * in the URL. If a key cannot be checked, the error goes to `fail`, and the other ways are not tried: the player may
   * have an account.
   */
  auth(options: AuthOptions, success: SignedIn, fail: (error: ApiError) => void): void {
    const { href } = location;
    const { query } = parseUrl(href);
    const { signout } = query;
    const urlKey = textOf(query.apiKey);
    const icode = textOf(query.icode);
    const pin = textOf(query.pin);
    // Both must not take effect again when the page is reloaded.
    if (signout || urlKey) removeParameters('signout', 'apiKey');
    if (signout) {
      clearLocalStorage();
      forgetKey();
      this.init();
      return fail(UNAUTHORIZED);
    }
    const signedIn: SignedIn = (user) => {
      // After a sign-out and a reload, the pin would sign the player in again, or be reported as used.
      if (pin) removeParameters('pin');
      success(user);
    };
    const keys = [urlKey, readCookie(KEY_COOKIE), this.record.apiKey].filter(isKey);
    const methods: SignInMethod[] = [(ok, no) => this.deviceId(ok, no)];
    if (options.guest) methods.push((ok, no) => this.guest(ok, no));
    methods.push((ok, no) => (kik()?.enabled ? this.kik(ok, no) : no()));
    if (options.header) methods.push((ok, no) => this.me(undefined, ok, no));
    if (icode) methods.push((ok, no) => this.icode(icode, ok, no));
    const tryOtherMethods = (): void =>
      tryMethods(methods, signedIn, () => {
        if (!pin) return fail(UNAUTHORIZED);
        this.pin(pin, signedIn, (error = UNAUTHORIZED) => {
          // Only other failures are worth a retry, which needs the pin.
          if (!isRefusal(error)) return fail(error);
          removeParameters('pin');
          // The server rejects an invalid pin with various errors. All of them mean "not signed in".
          fail({ ...error, status: 401 });
        });
      });
    this.tryKeys(keys, signedIn, tryOtherMethods, (error) => {
      // Lets the next attempt find the key again.
      if (urlKey) history.replaceState(history.state, '', href);
      fail(error);
    });
  }

  /** Fetches the record that belongs to an API key, and follows the return address in the page's URL. */
  me(apiKey: string | undefined, success: SignedIn, fail: Refused): void {
    const headers: Headers | undefined = apiKey ? { 'api-key': apiKey } : undefined;
    this.m_http.request<MeReply | null>(
      'GET',
      api`/me?device=1`,
      headers,
      undefined,
      (reply) => {
        const { device, user: found } = reply ?? {};
        const user: UserRecord = {
          ...(found ?? reply),
          apiKey: device?.apiKey ?? apiKey ?? this.m_http.apiKey ?? undefined,
          app: device?.app ?? null,
          token: device?.token ?? null,
        };
        if (!user.userId) return fail({ status: 502 });
        this.set(user);
        if (!this.from(user)) success(user);
      },
      (status, error) => fail(status === 401 ? UNAUTHORIZED : { ...error, status }),
    );
  }

  /**
   * Opens the return address in the `from` parameter if it belongs to one of the operator's sites, with the API key
   * where the address asks for it. Returns whether the browser leaves the page.
   */
  from(user: UserRecord): boolean {
    const target = returnAddress(textOf(parseUrl(location.href).query.from), user.apiKey ?? '');
    if (target) page.go(target);
    return Boolean(target);
  }

  icode(code: string, success: SignedIn, fail: Refused): void {
    this.m_http.get<{ user?: { apiKey?: string } }>(
      api`/icodes/${code}`,
      (reply) => (reply?.user ? this.me(reply.user.apiKey, success, fail) : fail()),
      refuse(fail),
    );
  }

  pin(pin: string, success: SignedIn, fail: Refused): void {
    this.login({ pin }, success, refuse(fail));
  }

  login(credential: object, success: SignedIn, fail: Fail): void {
    this.signInOrUp('login', credential, success, fail);
  }

  register(credential: object, success: SignedIn, fail: Fail): void {
    this.signInOrUp('register', credential, success, fail);
  }

  signInOrUp(method: 'login' | 'register', credential: object, success: SignedIn, fail: Fail): void {
    const { count } = sessions;
    this.m_http.post<UserRecord | undefined>(
      api`/users/${method}`,
      credential,
      (user) => {
        // A response without a user is a failure. So is one that arrives after another sign-in or sign-out.
        if (!user?.userId || sessions.count !== count) return fail(502, { status: 502 });
        this.set(user);
        success(user);
      },
      fail,
    );
  }

  deviceId(success: SignedIn, fail: Refused): void {
    if (!GC.native.deviceId) return fail();
    const register = (deviceId: string): void => this.register({ deviceId }, success, refuse(fail));
    callExternal((answered) => GC.native.deviceId?.(answered(register), answered(fail)), fail);
  }

  /**
   * Creates a guest account. The device id is all that is needed to sign in to it, so it must be impossible to guess.
   */
  guest(success: SignedIn, fail: Refused): void {
    const letters = [...crypto.getRandomValues(new Uint32Array(32))].map((number) =>
      String.fromCharCode(65 + (number % 26)),
    );
    this.register({ deviceId: `${Date.now()}.${letters.join('')}` }, success, refuse(fail));
  }

  kik(success: SignedIn, fail: Refused): void {
    const platform = kik();
    const unknown = (): void => fail({ msg: 'kik user access denied' });
    const unsigned = (): void => fail({ msg: 'kik sign failed' });
    if (!platform) return unknown();
    const sign = (user?: KikUser): void => {
      if (!user) return unknown();
      const register = (signature?: string, username?: string, host?: string): void => {
        if (!signature) return unsigned();
        const credential = { kikId: username, kik: signature, display: user.fullName, host };
        this.register(credential, success, refuse(fail));
      };
      callExternal((answered) => platform.sign(user.username, answered(register)), unsigned);
    };
    callExternal((answered) => platform.getUser(answered(sign)), unknown, CONSENT_TIMEOUT);
  }

  /** Signs in if the portal's token belongs to the expected player; otherwise signs out. */
  zelvex(token: string, userId: string, apiKey: string, success: SignedIn, fail: Refused): void {
    this.m_http.get<string>(
      api`/zelv/${token}`,
      (owner) => {
        if (owner === userId) return this.me(apiKey, success, fail);
        this.reset();
        fail();
      },
      refuse(fail),
    );
  }

  zelv(token: string, success: SignedIn, fail: Refused): void {
    this.register(
      { zelv: token },
      (user) => {
        if (!this.from(user)) success(user);
      },
      (status, error) => (status === 404 ? fail() : fail({ status, msg: error?.msg })),
    );
  }

  /**
   * Tries the keys in turn until one is accepted. A failure other than a rejection stops the search, unless the same
   * key is listed twice: then it is tried again.
   */
  private tryKeys(
    [key, ...others]: string[],
    success: SignedIn,
    tryOtherMethods: () => void,
    fail: (error: ApiError) => void,
  ): void {
    if (!key) return tryOtherMethods();
    this.me(key, success, (error = UNAUTHORIZED) => {
      if (error.status === 401 && key === this.record.apiKey) this.forgetAllButEmail();
      if (isRefusal(error) || others[0] === key) this.tryKeys(others, success, tryOtherMethods, fail);
      else fail(error);
    });
  }

  private forgetAllButEmail(): void {
    const { email } = this.record;
    this.record = email ? { email } : {};
    this.save();
  }

  /** Removes the private data of another player from the caches, before this player can see them. */
  private claim(userId: string): void {
    saveNow();
    const owner = claimDevice(userId);
    if (owner === userId) return;
    for (const cache of privateCaches()) cache.changeOwner(owner, userId);
    if (owner) forgetNewPhotos(owner);
  }

  /** Allows this page to overwrite the stored record. */
  private claimStoredRecord(): void {
    this.key = storedUser().apiKey;
  }

  /** False once another tab has signed in: the record that it has stored is newer. */
  private isCurrent(): boolean {
    const { apiKey } = storedUser();
    return ownsDevice() && (!apiKey || apiKey === this.key);
  }

  private rememberKey(apiKey: string | null): void {
    if (!this.isCurrent()) return;
    if (apiKey === null) forgetKey();
    else keepKey(apiKey);
  }
}
export const theUser = new Users(http).init();

/** Wraps a callback so that it does nothing once another player has signed in: the result does not belong to them. */
export const forThisPlayer: Wrap = (callback) => {
  const { userId } = theUser;
  return (...found) => {
    if (theUser.userId === userId) callback(...found);
  };
};

/** Removes query parameters from the page's URL. */
function removeParameters(...names: string[]): void {
  const address = parseUrl(location.href);
  for (const name of names) delete address.query[name];
  history.replaceState(history.state, '', urlToString(address));
}

function storedUser(): UserRecord {
  const stored = localStorage.getItem('user');
  return isRecord(stored) ? stored : {};
}

/**
 * Returns the address to open after sign-in if it belongs to one of the operator's sites and keeps the API key safe.
 */
export function returnAddress(from: string | undefined, apiKey: string): string | undefined {
  const address = from ? decodeOnce(from) : '';
  const url = /^https?:\/\//i.test(address) && readUrl(address);
  if (!url) return undefined;
  const safe = url.protocol === 'https:' || (url.protocol === 'http:' && isLocal(url.hostname));
  const readable = safe || (url.protocol === 'http:' && !address.includes('{api}'));
  const ours = settings.redirectDomains.some((domain) => url.hostname.endsWith(domain));
  if (!readable || !ours || url.username || url.password || url.hostname.includes('{')) return undefined;
  return new URL(address.replaceAll('{api}', escapeUrl(apiKey))).href;
}

/**
 * Whether the server has rejected the request itself. Other errors are temporary problems of the connection or the
 * server.
 */
const isRefusal = ({ status = 0 }: ApiError): boolean =>
  status >= 400 && status < 500 && !TRY_LATER.includes(status);

const isLocal = (host: string): boolean =>
  host === 'localhost' || host.endsWith('.localhost') || host === '127.0.0.1';

function decodeOnce(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    return text;
  }
}

function tryMethods([method, ...others]: SignInMethod[], success: SignedIn, none: () => void): void {
  if (method) method(success, () => tryMethods(others, success, none));
  else none();
}

/**
 * An API key from a URL or a cookie may contain anything. With other characters, the browser could not send the header.
 */
const isKey = (text: string | null | undefined): text is string => /^[!-~]+$/.test(text ?? '');

/** Returns a parameter's text. A parameter without a value counts as missing. */
const textOf = (value: string | true | undefined): string | undefined =>
  typeof value === 'string' && value ? value : undefined;

const refuse =
  (fail: Refused): Fail =>
  (status, error) =>
    fail({ ...error, status });

function keepKey(apiKey: string): void {
  writeCookie(KEY_COOKIE, apiKey, KEY_DAYS, parentDomain());
  writeCookie(KEY_COOKIE, apiKey, KEY_DAYS);
}

function forgetKey(): void {
  removeCookie(KEY_COOKIE);
  removeCookie(KEY_COOKIE, parentDomain());
}

/** Returns the host name from its first dot on, or the whole name if it has none. */
function parentDomain(): string {
  const host = location.hostname;
  const dot = host.indexOf('.');
  return dot > 0 ? host.slice(dot) : host;
}
