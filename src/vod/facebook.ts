import { Core } from '../core/core.ts';
import { GC } from '../core/gc.ts';
import type { Fail } from '../core/http.ts';
import { make } from '../platform/dom.ts';
import { setAsideErrors } from '../platform/errors.ts';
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
    /** Shows a line to somebody who is looking for a fault. */
    zelvDebug?: (message: string) => void;
  }
}

type SignedIn = (accessToken: string, facebookId: string, email?: string, name?: string) => void;
type Refused = (reason?: unknown) => void;

const PLUGIN = '/gc/kp/static/libs/facebook-plugin.js';
const LOAD_TIMEOUT = 4000;

/** Facebook's SDK, the same on the web and in the phone app. */
export const Facebook = {
  appId: settings.facebookAppId,
  _initialized: false,

  initialize(success: () => void, fail: Refused): void {
    if (Facebook._initialized) return success();
    if (!document.getElementById('fb-root')) addRoot();
    if (GC.native.ready || GC.native.inline) return initializeNative(success, fail);
    // An operator without an account at Facebook offers no sign-in there.
    if (!settings.facebookSdkUrl || !Facebook.appId) return fail();
    loadSdk((sdk) => {
      if (!sdk) return fail();
      const options = {
        appId: Facebook.appId,
        version: 'v3.0',
        cookie: true,
        status: true,
        xfbml: true,
        oauth: true,
      };
      sdk.init?.(options);
      Facebook._initialized = true;
      success();
    });
  },

  /** Asks the player to sign in there, and who that is. */
  login(success: SignedIn, fail: Refused): void {
    const sdk = facebookSdk();
    if (!sdk) return fail();
    const takeErrors = setAsideErrors((message) => window.zelvDebug?.(`FB Login error: ${message}`));
    sdk.login(
      (response) => {
        takeErrors();
        const token = accessToken(response);
        if (!token)
          return fail(typeof response === 'object' && !GC.native.ready ? response.status : response);
        sdk.api<FacebookUser>('/me', ({ id, email, name }) => success(token, id, email, name));
      },
      { scope: '' },
    );
  },

  /** The current token, without asking where the player is signed in there already. */
  me(success: SignedIn, fail: Refused, refresh = false): void {
    Facebook.initialize(() => {
      const sdk = facebookSdk();
      if (GC.native.ready || !sdk?.getLoginStatus) return Facebook.login(success, fail);
      sdk.getLoginStatus(({ status, authResponse }) => {
        const { accessToken: token, userID } = authResponse ?? {};
        if (status === 'connected' && token && userID) success(token, userID);
        else Facebook.login(success, fail);
      }, refresh);
    }, fail);
  },

  parse(): void {
    facebookSdk()?.XFBML?.parse();
  },
};

function accessToken(response: FacebookLogin | string): string | undefined {
  if (typeof response !== 'object') return undefined;
  // A login that the player breaks off may answer with nothing at all in the phone app.
  if (GC.native.ready) return response?.accessToken;
  return response.status === 'connected' ? response.authResponse?.accessToken : undefined;
}

/** The SDK places its dialogs against this element. */
function addRoot(): void {
  const root = Object.assign(make('div'), { id: 'fb-root' });
  Object.assign(root.style, { position: 'absolute', top: '0', left: '0' });
  document.body.append(root);
}

function initializeNative(success: () => void, fail: Refused): void {
  if (window.nativeFacebook) {
    window.FB = window.nativeFacebook.init(Facebook.appId);
    return success();
  }
  const takeErrors = setAsideErrors();
  const begin = (): void => {
    takeErrors();
    const plugin = window.facebookPlugin;
    if (!plugin) return fail();
    plugin.init({ appId: Facebook.appId }, () => {
      window.FB = adapt(plugin);
      Facebook._initialized = true;
      success();
    });
  };
  const unavailable = (): void => {
    takeErrors();
    fail();
  };
  Core.include(PLUGIN, begin, unavailable);
}

/** The phone app's plug-in behind the operations of the SDK. */
function adapt(plugin: FacebookPlugin): FacebookSdk {
  return {
    api: (...args: unknown[]) => plugin.graphCall(...args),
    login: (callback, params) =>
      plugin.login({ appId: Facebook.appId, permissions: params.scope.split(','), ...params }, callback),
    ui: (options, callback) => plugin.dialog(options.method, options, callback),
    logout: () => plugin.logout(() => {}),
  };
}

/** Loads the SDK, but does not wait for it longer than a player would. */
function loadSdk(callback: (sdk: FacebookSdk | undefined) => void): void {
  const script = make('script');
  const takeErrors = setAsideErrors();
  let called = false;
  const done = (): void => {
    clearTimeout(timer);
    takeErrors();
    if (!called) callback(facebookSdk());
    called = true;
  };
  const timer = setTimeout(done, LOAD_TIMEOUT);
  Object.assign(script, { src: settings.facebookSdkUrl, onload: done, onerror: done });
  document.head.append(script);
}

/** Gives the phone app's record its two readers of the address book. */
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
  plugin.find(['name', field], take, () => fail(500, {}), { multiple: true });
}
