import { GC } from '../../core/gc.ts';
import type { ApiError, ChangeFail, ChangeOk, Fail, Ok, RequestHandle } from '../../core/http.ts';
import type { Path } from '../../core/path.ts';
import { files } from '../../platform/address.ts';
import { settings } from '../../platform/settings.ts';
import { Facebook } from '../facebook.ts';
import { api, http } from '../http.ts';
import type { ProfileConfig, UserRecord } from '../records.ts';
import { beginSession, endSession, renewSession, takeNewerKey } from '../session.ts';
import type { AuthOptions } from '../users.ts';
import { theUser } from '../users.ts';
import { setToken } from './pushToken.ts';

let currentUser: User | undefined;

/**
 * The signed-in player, and the client for requests to the social network in their name. The operations are in the
 * modules next to this one, by topic.
 */
export class User {
  photoUrl = `${settings.imageHost}/im/im/profile/{id}/{width}/{height}/1/1/{id}.png`;
  avatarUrl = `${settings.staticImageHost}/ZelvPlay/avatars/{avatarId}.png`;
  zelvUrl = `${settings.imageHost}/im/gtf/`;
  zelvCrop = 'jpg/90/90/256/1/90/1';
  zelvHost = settings.portalUrl;
  mode = 'zelvplay';
  /** Prefix for the addresses of files, set by the server. */
  rootUrl = '';
  /** Pictures, texts and links that the server has set for this client. */
  custom: ProfileConfig['custom'];
  isMod = false;

  userId = '';
  tubeId = '';
  /** The last registration for push notifications, as JSON: message channel, push token and app. */
  device = '';
  user: UserRecord | undefined;

  /** The instance that was created last. */
  static get instance(): User {
    if (!currentUser) throw new Error('The game has not started yet.');
    return currentUser;
  }

  constructor() {
    currentUser = this;
    http.renewKey = () => takeNewerKey(this);
    files.staticUrl = (url) => this.staticUrl(url);
  }

  /** Loads the server's settings for this client, then tries to sign the player in. */
  init(next: (error?: ApiError) => void, options: AuthOptions = {}): void {
    this.get<ProfileConfig>(
      api`/profileconfigs`,
      (config) => {
        this.configure(config ?? {});
        theUser.auth(
          options,
          (user) => {
            this.signedIn(user);
            next();
          },
          next,
        );
      },
      (status, error) => next({ ...error, status }),
    );
  }

  /** Starts the session of a player who has just signed in, and registers the device for push notifications. */
  signedIn(user: UserRecord): void {
    this.initUser(user);
    this.receiveNotices();
  }

  initUser(user: UserRecord): void {
    beginSession(this, user);
  }

  setUser(user: UserRecord | null): void {
    if (user) beginSession(this, user);
    else endSession(this);
  }

  reset(): void {
    this.setUser(null);
  }

  loggedIn(): boolean {
    return Boolean(this.user);
  }

  /** Adopts a new message channel, a new API key, or both. */
  renew(renewed: { tubeId?: string; apiKey?: string }): this {
    renewSession(this, renewed);
    if (renewed.tubeId) this.receiveNotices();
    return this;
  }

  setTubeId(tubeId: string): this {
    return this.renew({ tubeId });
  }

  setApiKey(apiKey: string): this {
    return this.renew({ apiKey });
  }

  /** Returns the address of one of the client's own files. */
  staticUrl(url: string): string {
    return url.startsWith('/') ? this.rootUrl + url : url;
  }

  /** In the phone app, the client's own files have addresses relative to the page. */
  nativePath(path: string): string {
    return GC.native.ready ? path.replace(/^\//, '') : path;
  }

  get<T>(url: Path, success: Ok<T>, fail: Fail): RequestHandle {
    return http.get(url, success, fail);
  }

  del<T>(url: Path, success: ChangeOk<T>, fail: ChangeFail): RequestHandle {
    return http.del(url, success, fail);
  }

  /** Always sends JSON, even if the body is a string. */
  post<T>(url: Path, body: unknown, success: ChangeOk<T>, fail: ChangeFail): RequestHandle {
    return http.post(url, JSON.stringify(body), success, fail);
  }

  put<T>(url: Path, body: unknown, success: ChangeOk<T>, fail: ChangeFail): RequestHandle {
    return http.put(url, JSON.stringify(body), success, fail);
  }

  private receiveNotices(): void {
    GC.registerDevice((token, app) => setToken(this, token, app));
  }

  private configure(config: ProfileConfig): void {
    if (config.facebookId) Facebook.appId = config.facebookId;
    // The server may send null for settings that are not set.
    Object.assign(this, Object.fromEntries(Object.entries(config).filter(([, value]) => value !== null)));
    this.photoUrl = this.photoUrl.replace('{category}', 'profile').replace('{type}', 'png');
  }
}
