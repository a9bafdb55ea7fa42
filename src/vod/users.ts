import { GC } from '../core/gc.ts';
import type { ApiError, Fail, Headers } from '../core/http.ts';
import { parseUrl, urlToString } from '../core/url.ts';
import { escapeUrl, page, readUrl } from '../platform/address.ts';
import { readCookie, removeCookie, writeCookie } from '../platform/cookies.ts';
import type { Wrap } from '../platform/latest.ts';
import { askOutside } from '../platform/outside/ask.ts';
import { type KikUser, kik } from '../platform/outside/kik.ts';
import { settings } from '../platform/settings.ts';
import { forgetPage, privateCaches, saveNow } from './cache.ts';
import { forgetNewPhotos } from './caches/people.ts';
import { api, http, type VodHttp } from './http.ts';
import { isRecord } from './merge.ts';
import { claimDevice, leaveDevice, ownsDevice, sessions } from './owner.ts';
import type { MeReply, UserRecord } from './records.ts';
import { clearLocalStorage, localStorage } from './storage.ts';

export type SignedIn = (user: UserRecord) => void;
/** Many ways in fail without a word: then the next one is tried. */
export type Refused = (error?: ApiError) => void;
type Way = (success: SignedIn, fail: Refused) => void;

export interface AuthOptions {
  guest?: boolean;
  header?: boolean;
}

const KEY_COOKIE = 'ZelvAPIKey';
const KEY_DAYS = 7;
const TRY_LATER = [408, 429];
const UNAUTHORIZED: ApiError = { status: 401 };
/** In milliseconds: the messenger may have to ask the player first. */
const CONSENT = 20_000;
/** Of what the service has confirmed of a player. */
const EMAIL = 2;

/**
 * Who uses this device: the record of the signed-in player, kept in the local storage and, with its key, in a
 * cookie; and the ways to find out who it is before anybody is asked.
 */
export class Users {
  readonly m_http: VodHttp;
  private record: UserRecord = {};
  /** The key that this page knows to be on the device: with another one there, another page has signed in since. */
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

  /** The record of the same player that another page has signed in anew, and whose key has taken this one's place. */
  newer(): UserRecord | undefined {
    const stored = storedUser();
    const renewed =
      ownsDevice() && stored.userId === this.userId && stored.apiKey && stored.apiKey !== this.key;
    return renewed ? stored : undefined;
  }

  /** The live record: what callers change in it is kept at the next save. */
  get(): UserRecord {
    return this.record;
  }

  /** Empty while nobody is signed in. */
  get userId(): string {
    return this.record.userId ?? '';
  }

  /** Somebody has opened the letter that went to the player's address. */
  get hasConfirmedEmail(): boolean {
    const { email, verified = 0 } = this.record;
    return Boolean(email && Number(verified) & EMAIL);
  }

  set(record: UserRecord): this {
    if (record.userId) this.claim(record.userId);
    if (record.userId !== this.userId) forgetPage();
    this.record = record;
    this.takeOver();
    if (record.apiKey !== undefined) this.rememberKey(record.apiKey);
    return this.save();
  }

  /** Changes the record of the player who is signed in here. It makes this page nobody's latest. */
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
    this.takeOver();
    this.rememberKey(apiKey);
    this.save();
  }

  /** Signs out on this device. The address stays, so that the forms can offer it. */
  reset(): void {
    const current = this.isCurrent();
    forgetNewPhotos(this.userId);
    this.rememberKey(null);
    this.forgetAllButEmail();
    for (const cache of privateCaches()) current ? cache.reset() : cache.forget();
    if (current) leaveDevice();
  }

  /**
   * Tries every way to know the player without asking: a key in the page's address, in the cookie and from the last
   * visit, the device, a guest account, the platform around the page, the request alone, and codes in the address.
   * Where a key cannot be tried, nobody is taken for a stranger: the trouble goes to `fail`.
   */
  auth(options: AuthOptions, success: SignedIn, fail: (error: ApiError) => void): void {
    const { href } = location;
    const address = parseUrl(href);
    const { query } = address;
    const { signout } = query;
    const given = word(query.apiKey);
    const icode = word(query.icode);
    const pin = word(query.pin);
    if (signout || given) {
      // Neither counts once more when the page is read anew.
      delete query.signout;
      delete query.apiKey;
      history.replaceState(history.state, '', urlToString(address));
    }
    if (signout) {
      clearLocalStorage();
      forgetKey();
      this.init();
      return fail(UNAUTHORIZED);
    }
    const keys = [given, readCookie(KEY_COOKIE), this.record.apiKey].filter(isKey);
    const ways: Way[] = [(ok, no) => this.deviceId(ok, no)];
    if (options.guest) ways.push((ok, no) => this.guest(ok, no));
    ways.push((ok, no) => (kik()?.enabled ? this.kik(ok, no) : no()));
    if (options.header) ways.push((ok, no) => this.me(undefined, ok, no));
    if (icode) ways.push((ok, no) => this.icode(icode, ok, no));
    const stranger = (): void =>
      inTurn(ways, success, () => {
        if (!pin) return fail(UNAUTHORIZED);
        // A code that is refused signs nobody in, whatever the service calls it. Only trouble is worth another try.
        const entered: SignedIn = (user) => {
          // Once it is used, the page read anew would call it a dead link.
          delete query.pin;
          history.replaceState(history.state, '', urlToString(address));
          success(user);
        };
        this.pin(pin, entered, (error = UNAUTHORIZED) =>
          fail(isRefusal(error) ? { ...error, status: 401 } : error),
        );
      });
    this.tryKeys(keys, success, stranger, (trouble) => {
      // The next try finds the key again.
      if (given) history.replaceState(history.state, '', href);
      fail(trouble);
    });
  }

  /** Reads the record that belongs to a key, and goes where the page's address sends the player after sign-in. */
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
   * Follows the `from` of the page's address to one of the operator's own sites, with the player's key where the
   * address asks for it. Tells whether the browser is on its way.
   */
  from(user: UserRecord): boolean {
    const target = returnAddress(word(parseUrl(location.href).query.from), user.apiKey ?? '');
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
        // An answer about nobody signs nobody in. Who has come in another way meanwhile goes on with that.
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
    askOutside((answered) => GC.native.deviceId?.(answered(register), answered(fail)), fail);
  }

  /** The id of a guest is all that it takes to sign in as that guest: it must not be guessed. */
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
      askOutside((answered) => platform.sign(user.username, answered(register)), unsigned);
    };
    askOutside((answered) => platform.getUser(answered(sign)), unknown, CONSENT);
  }

  /** Signs in with a token of the portal, when it belongs to the player expected; else signs out. */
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

  /** The next key counts where the one before has been refused. One that could not be tried may be tried again. */
  private tryKeys(
    [key, ...others]: string[],
    success: SignedIn,
    stranger: () => void,
    fail: (trouble: ApiError) => void,
  ): void {
    if (!key) return stranger();
    this.me(key, success, (error = UNAUTHORIZED) => {
      if (error.status === 401 && key === this.record.apiKey) this.forgetAllButEmail();
      if (isRefusal(error) || others[0] === key) this.tryKeys(others, success, stranger, fail);
      else fail(error);
    });
  }

  private forgetAllButEmail(): void {
    const { email } = this.record;
    this.record = email ? { email } : {};
    this.save();
  }

  /** What another player has left on this device goes before the next one can see it. */
  private claim(userId: string): void {
    saveNow();
    const owner = claimDevice(userId);
    if (owner === userId) return;
    for (const cache of privateCaches()) cache.changeOwner(owner, userId);
    if (owner) forgetNewPhotos(owner);
  }

  /** From now on, this page's record is the one that counts. */
  private takeOver(): void {
    this.key = storedUser().apiKey;
  }

  /** False once another page of this browser has signed somebody in: what that page has written is newer. */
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

/** The same callback, silent once another player has signed in: what is found then is none of theirs. */
export const forThisPlayer: Wrap = (callback) => {
  const { userId } = theUser;
  return (...found) => {
    if (theUser.userId === userId) callback(...found);
  };
};

function storedUser(): UserRecord {
  const stored = localStorage.getItem('user');
  return isRecord(stored) ? stored : {};
}

/** The address to return to after sign-in, when it lies on one of the operator's sites and keeps the key safe. */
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

/** Whether the service has looked at what it was given. Else there is trouble on the way, or behind it. */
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

function inTurn(ways: Way[], success: SignedIn, none: () => void): void {
  const [way, ...others] = ways;
  if (way) way(success, () => inTurn(others, success, none));
  else none();
}

/** Whatever else an address or a cookie holds cannot travel as a key: the browser would send nothing at all. */
const isKey = (text: string | null | undefined): text is string => /^[!-~]+$/.test(text ?? '');

/** A parameter's text; one without a value counts as not given. */
const word = (value: string | true | undefined): string | undefined =>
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

/** The host name from its first dot on; one without a dot, whole. */
function parentDomain(): string {
  const host = location.hostname;
  const dot = host.indexOf('.');
  return dot > 0 ? host.slice(dot) : host;
}
