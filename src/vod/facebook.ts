import { Core } from '../core/core.ts';
import { GC } from '../core/gc.ts';
import type { Fail } from '../core/http.ts';
import { make } from '../platform/dom.ts';
import { redirectErrors } from '../platform/errors.ts';
import { callExternal, PLAYER_TIMEOUT } from '../platform/outside/callExternal.ts';
import {
  type FacebookLogin,
  type FacebookPlugin,
  type FacebookSdk,
  type FacebookUser,
  facebookSdk,
} from '../platform/outside/facebook.ts';
import { type Contact, contactsPlugin, type Phone, type PhoneContact } from '../platform/outside/native.ts';
import { settings } from '../platform/settings.ts';

declare global {
  interface Window {
    /** Shows a line of text for debugging. */
    zelvDebug?: (message: string) => void;
  }
}

type SignedIn = (accessToken: string, facebookId: string, email?: string, name?: string) => void;
type Refused = (reason?: unknown) => void;

const PLUGIN = '/gc/kp/static/libs/facebook-plugin.js';
const UNREACHABLE = 503;

/** Facebook's SDK, used in the same way on the web and in the phone app. */
export const Facebook = {
  appId: settings.facebookAppId,
  _initialized: false,

  initialize(success: () => void, fail: Refused): void {
    if (Facebook._initialized) return success();
    if (!document.getElementById('fb-root')) addRoot();
    if (GC.native.ready || GC.native.inline) return initializeNative(success, fail);
    // The operator has switched Facebook off.
    if (!settings.facebookSdkUrl || !Facebook.appId) return fail();
    load(settings.facebookSdkUrl, () => {
      const sdk = facebookSdk();
      if (!sdk) return fail();
      const options = {
        appId: Facebook.appId,
        version: 'v3.0',
        cookie: true,
        status: true,
        xfbml: true,
        oauth: true,
      };
      const init = (done: () => void): void => {
        sdk.init?.(options);
        done();
      };
      begin(init, success, fail);
    });
  },

  /**
   * Asks the player to sign in to Facebook, and fetches their profile. A failure without a status means that the player
   * has cancelled.
   */
  login(success: SignedIn, fail: Refused): void {
    const sdk = facebookSdk();
    if (!sdk) return fail(UNREACHABLE);
    const stopRedirecting = redirectErrors((message) => window.zelvDebug?.(`FB Login error: ${message}`));
    const unreachable = (): void => fail(UNREACHABLE);
    const onLogin = (response: FacebookLogin | string): void => {
      stopRedirecting();
      const token = accessToken(response);
      if (!token) return fail(typeof response === 'object' && !GC.native.ready ? response?.status : response);
      const onUser = (user?: FacebookUser): void =>
        user?.id ? success(token, user.id, user.email, user.name) : unreachable();
      callExternal((answered) => sdk.api('/me', answered(onUser)), unreachable);
    };
    const onTimeout = (): void => {
      stopRedirecting();
      fail();
    };
    callExternal((answered) => sdk.login(answered(onLogin), { scope: '' }), onTimeout, PLAYER_TIMEOUT);
  },

  /** Passes on the current access token. Asks the player to sign in only if necessary. */
  me(success: SignedIn, fail: Refused, refresh = false): void {
    Facebook.initialize(() => {
      const sdk = facebookSdk();
      const login = (): void => Facebook.login(success, fail);
      if (GC.native.ready || !sdk?.getLoginStatus) return login();
      const take = ({ status, authResponse }: FacebookLogin): void => {
        const { accessToken: token, userID } = authResponse ?? {};
        if (status === 'connected' && token && userID) success(token, userID);
        else login();
      };
      callExternal((answered) => sdk.getLoginStatus?.(answered(take), refresh), login);
    }, fail);
  },

  parse(): void {
    facebookSdk()?.XFBML?.parse();
  },
};

function accessToken(response: FacebookLogin | string): string | undefined {
  if (typeof response !== 'object') return undefined;
  // In the phone app, the response may be null if the player cancels.
  if (GC.native.ready) return response?.accessToken;
  return response?.status === 'connected' ? response.authResponse?.accessToken : undefined;
}

/** The SDK positions its dialogs relative to this element. */
function addRoot(): void {
  const root = Object.assign(make('div'), { id: 'fb-root' });
  Object.assign(root.style, { position: 'absolute', top: '0', left: '0' });
  document.body.append(root);
}

function initializeNative(success: () => void, fail: Refused): void {
  const { nativeFacebook } = window;
  if (nativeFacebook) {
    const obtain = (done: () => void): void => {
      window.FB = nativeFacebook.init(Facebook.appId);
      done();
    };
    return callExternal((answered) => obtain(answered(success)), fail);
  }
  load(PLUGIN, () => {
    const plugin = window.facebookPlugin;
    if (!plugin) return fail();
    const init = (done: () => void): void =>
      plugin.init({ appId: Facebook.appId }, () => {
        window.FB = adapt(plugin);
        done();
      });
    begin(init, success, fail);
  });
}

/** Initializes the SDK, which is necessary only once. */
function begin(init: (done: () => void) => void, success: () => void, fail: Refused): void {
  const begun = (): void => {
    Facebook._initialized = true;
    success();
  };
  callExternal((answered) => init(answered(begun)), fail);
}

/** Loads one of Facebook's scripts. Errors in it are not reported as errors of the game. */
function load(script: string, loaded: () => void): void {
  const stopRedirecting = redirectErrors();
  const end = (): void => {
    stopRedirecting();
    loaded();
  };
  callExternal((answered) => Core.include(script, answered(end), answered(end)), end);
}

/** Gives the phone app's plug-in the interface of the SDK. */
function adapt(plugin: FacebookPlugin): FacebookSdk {
  return {
    api: (...args: unknown[]) => plugin.graphCall(...args),
    login: (callback, params) =>
      plugin.login({ appId: Facebook.appId, permissions: params.scope.split(','), ...params }, callback),
    ui: (options, callback) => plugin.dialog(options.method, options, callback),
    logout: (over = () => {}) => plugin.logout(over),
  };
}

/** Adds the two functions that read the phone's address book to `GC.native`. */
export function readAddressBook(): void {
  const native = GC.native;
  native.emails = (success, fail) => contacts('emails', (address) => address, success, fail);
  native.phones = (success, fail) =>
    contacts('phoneNumbers', (val, type): Phone => ({ val, type }), success, fail);
}

function contacts<V>(
  field: 'emails' | 'phoneNumbers',
  read: (value: string, type?: string) => V,
  success: (found: Contact<V>[]) => void,
  fail: Fail,
): void {
  const plugin = contactsPlugin();
  if (!plugin) return fail(500, {});
  const take = (all: PhoneContact[]): void => {
    const found = all.map((contact) => ({
      name: contact.name?.formatted ?? '',
      vals: (contact[field] ?? []).flatMap(({ value, type }) => (value ? [read(value, type)] : [])),
    }));
    success(found.filter(({ name, vals }) => name && vals.length));
  };
  const refused = (): void => fail(500, {});
  callExternal(
    (answered) => plugin.find(['name', field], answered(take), answered(refused), { multiple: true }),
    refused,
    PLAYER_TIMEOUT,
  );
}
