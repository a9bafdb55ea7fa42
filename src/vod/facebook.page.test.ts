import { afterEach, expect, test, vi } from 'vitest';
import { GC } from '../core/gc.ts';
import { handleRedirectedError } from '../platform/errors.ts';
import { settings } from '../platform/settings.ts';
import { Facebook, readAddressBook } from './facebook.ts';

const { facebookAppId, facebookSdkUrl } = settings;

afterEach(() => {
  Object.assign(settings, { facebookSdkUrl });
  Object.assign(Facebook, { appId: facebookAppId, _initialized: false });
  Object.assign(GC.native, { ready: 0, emails: undefined, phones: undefined });
  for (const name of ['FB', 'nativeFacebook', 'facebookPlugin', 'sdkLoads']) {
    Reflect.deleteProperty(window, name);
  }
  Reflect.deleteProperty(navigator, 'contacts');
});

/** Provides a fake Facebook script in which the player is signed in or not. */
function offerSdk(status: 'connected' | 'unknown'): void {
  const sdk = `{
    init() {},
    getLoginStatus(found) { found({ status: '${status}', authResponse: { accessToken: 'known', userID: '1' } }); },
    login(done) { done({ status: 'connected', authResponse: { accessToken: 'new' } }); },
    api(path, found) { found({ id: '2', email: 'ann@farm.example', name: 'Ann' }); },
  }`;
  const script = `window.sdkLoads = (window.sdkLoads ?? 0) + 1; window.FB = ${sdk};`;
  settings.facebookSdkUrl = `data:text/javascript,${encodeURIComponent(script)}`;
  Facebook.appId = '123';
}

const me = (): Promise<unknown[]> =>
  new Promise((done) =>
    Facebook.me(
      (...who) => done(who),
      (...reason) => done(['refused', ...reason]),
    ),
  );

test('a player is asked to sign in to Facebook only if not signed in there', async () => {
  offerSdk('connected');
  expect(await me()).toEqual(['known', '1']);
  expect(await me()).toEqual(['known', '1']);
  expect(Reflect.get(window, 'sdkLoads')).toBe(1);
  expect(document.querySelectorAll('#fb-root')).toHaveLength(1);
  Facebook._initialized = false;
  offerSdk('unknown');
  expect(await me()).toEqual(['new', '2', 'ann@farm.example', 'Ann']);
  expect(document.querySelectorAll('#fb-root')).toHaveLength(1);
});

test('the phone app uses its own Facebook object', async () => {
  GC.native.ready = 1;
  const answers = [{ status: 'connected', accessToken: 'app' }, null];
  const sdk = {
    login: (done: (answer: unknown) => void) => done(answers.shift()),
    api: (_: string, found: (user: object) => void) => found({ id: '2' }),
  };
  Reflect.set(window, 'nativeFacebook', { init: () => sdk });
  expect(await me()).toEqual(['app', '2', undefined, undefined]);
  expect(await me()).toEqual(['refused', null]);
});

test('an unreachable Facebook counts as a refusal, and the game reports its own errors again', async () => {
  offerSdk('connected');
  settings.facebookSdkUrl = '/no/such/script.js';
  const refused = me();
  expect(handleRedirectedError('theirs')).toBe(true);
  expect(await refused).toEqual(['refused']);
  expect(handleRedirectedError('ours')).toBe(false);

  // The phone app's plug-in may be missing, too.
  GC.native.ready = 1;
  expect(await me()).toEqual(['refused']);
  expect(handleRedirectedError('ours')).toBe(false);
});

test('the phone app’s plug-in reports when the player has signed out of Facebook', async () => {
  GC.native.ready = 1;
  const over = (done: () => void): void => done();
  Reflect.set(window, 'facebookPlugin', { init: (_: object, done: () => void) => done(), logout: over });
  await new Promise<void>((done, fail) => Facebook.initialize(done, fail));
  await new Promise<void>((done) => window.FB?.logout(done));
});

test('the phone’s address book returns contacts that have a name and an address', async () => {
  const all = [
    { name: { formatted: 'Ann' }, emails: [{ value: 'a@x.example' }, { value: '' }], phoneNumbers: null },
    { name: { formatted: 'Bob' }, emails: [{ value: '' }], phoneNumbers: [{ value: '1', type: 'home' }] },
    { emails: [{ value: 'nobody@x.example' }] },
  ];
  const refused = vi.fn();
  readAddressBook();
  GC.native.emails?.(() => {}, refused);
  expect(refused).toHaveBeenCalledWith(500, {});
  const find = (_: string[], found: (contacts: object[]) => void): void => found(all);
  Object.defineProperty(navigator, 'contacts', { value: { find }, configurable: true });
  const [emails, phones] = [vi.fn(), vi.fn()];
  GC.native.emails?.(emails, refused);
  GC.native.phones?.(phones, refused);
  expect(emails).toHaveBeenCalledWith([{ name: 'Ann', vals: ['a@x.example'] }]);
  expect(phones).toHaveBeenCalledWith([{ name: 'Bob', vals: [{ val: '1', type: 'home' }] }]);
});
