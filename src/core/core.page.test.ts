/*
 * Exercises the script and style loader in a real page, together with the replay of the phone
 * app's calls and the choice of language. Scripts come from `data:` URLs, so loading, execution
 * and the `onload` event are real but need no server. `Core` is one object shared by all tests, so
 * its sets of names are emptied before each test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Core } from './core.ts';
import { GC } from './gc.ts';
import { fixLanguage, Utils } from './language.ts';

/**
 * Encoding keeps characters such as `#` or `%` in the source from being read as parts of the URL.
 * The result serves as both name and address, since `_normalize` leaves it unchanged without a
 * prefix.
 */
const script = (source: string): string => `data:text/javascript,${encodeURIComponent(source)}`;

beforeEach(() => {
  Core._included.clear();
  Core._pending.clear();
  Core._executing.clear();
});
afterEach(() => {
  localStorage.clear();
  vi.restoreAllMocks();
});

test('scripts load once and call back when all are loaded', async () => {
  const name = script('window.loads = (window.loads ?? 0) + 1');
  // The repeated name finds the first one pending and only adds a waiter, so one script element
  // serves both. The second `include` finds the name loaded and calls back at once.
  await new Promise<void>((done) => Core.include(name, [name], done));
  await new Promise<void>((done) => Core.include(name, done));
  expect(Reflect.get(window, 'loads')).toBe(1);
});

test('a script that fails to load runs the failure callbacks, and the next include retries it', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  // Only the first request gets the missing path; the retry gets an empty script that loads.
  vi.spyOn(Core, '_normalize').mockReturnValueOnce('/missing/script.js').mockReturnValue(script(''));
  const [loaded, waiting] = [vi.fn(), vi.fn()];
  Core.include('sdk', waiting);
  // This call joins the load already under way. On the error its waiter is removed because it has
  // a failure callback, so `loaded` stays uncalled after the retry, while `waiting` remains and
  // runs then.
  await new Promise<void>((failed) => Core.include('sdk', loaded, failed));
  await new Promise<void>((done) => Core.include('sdk', done));
  expect(loaded).not.toHaveBeenCalled();
  expect(waiting).toHaveBeenCalledTimes(1);
});

test('a style sheet is added once, with the prefix of the phone app', () => {
  Core.init('app');
  for (const name of ['/a.css', '/a.css', 'http://localhost/b.css']) Core.style(name);
  // Clears the prefix, which would otherwise apply to later tests.
  Core.init();
  // The attribute holds the text as it was set; the `href` property would give an absolute URL.
  const added = [...document.querySelectorAll('body > link')].map((link) => link.getAttribute('href'));
  expect(added).toEqual(['app/a.css', 'http://localhost/b.css']);
});

test('all callbacks run when a bundle has been executed, even if one of them throws', () => {
  const report = vi.spyOn(window, 'reportError').mockImplementation(() => {});
  const done = vi.fn();
  // An announced bundle gets no script element, so `include` below only waits for `executed`.
  Core.executing('/bundle');
  Core.include('/bundle', () => {
    throw new Error('a waiter at fault');
  });
  Core.ready('/bundle', '/other', done);
  Core.executed('/other');
  expect(done).not.toHaveBeenCalled();
  Core.executed('/bundle');
  expect(done).toHaveBeenCalledTimes(1);
  expect(report).toHaveBeenCalledTimes(1);
});

test("the phone app's calls are kept for later listeners", () => {
  const [early, late] = [vi.fn(), vi.fn()];
  GC.registerDevice(early);
  GC.registerDevice(undefined, 'app');
  GC.registerDevice(late);
  expect([early, late].map((call) => call.mock.calls)).toEqual([[['', 'app']], [['', 'app']]]);
  GC.registerReady(early);
  GC.registerReady();
  GC.registerReady(late);
  // The counts include the one call that each mock received from `registerDevice`.
  expect([early, late].map((call) => call.mock.calls.length)).toEqual([2, 2]);
});

test('the stored language is used, unless it is invalid', () => {
  vi.spyOn(navigator, 'language', 'get').mockReturnValue('pt-BR');
  expect(Utils.languageId()).toBe('pt');
  Utils.languageId('de');
  expect(Utils.languageId()).toBe('de');
  // With `true`, the language is returned but not stored, so the next call still gives "de".
  expect(Utils.languageId('fr', true)).toBe('fr');
  expect(Utils.languageId()).toBe('de');
  // A path, a tag with too many parts, and half of a surrogate pair, which `encodeURIComponent`
  // would refuse with an exception.
  for (const odd of ['../../etc', 'en-us-us', '\ud83e']) {
    expect(Utils.languageId(odd)).toBe('de');
    localStorage.setItem('lang', odd);
    expect(Utils.languageId()).toBe('de');
    Utils.languageId('de');
  }
});

test('without local storage, a cookie stores the language', () => {
  // The methods of `localStorage` live on the prototype, so they are replaced there.
  vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('full', 'QuotaExceededError');
  });
  Utils.languageId('es');
  expect(Utils.languageId()).toBe('es');
});

test('a language chosen while the game runs applies from the next start', () => {
  Utils.languageId('en');
  fixLanguage();
  Utils.languageId('ar');
  expect([Utils.languageId(), localStorage.getItem('lang')]).toEqual(['en', 'ar']);
});
