/*
 * Takes the base class of the games through its start, its failures and its ways out, in a real
 * page with a local test server. A small subclass records the steps it reaches, so a test can tell
 * how far a start came and whether it ran again. Some tests run the whole chain with load, others
 * call one step or hook directly after signing a player in. Player, alert, address and message
 * connection are shared by the page, so they are reset around each test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { Next } from '../../core/flow.ts';
import { GC } from '../../core/gc.ts';
import { path } from '../../core/path.ts';
import { string } from '../../core/strings.ts';
import { page } from '../../platform/address.ts';
import { readCookie, writeCookie } from '../../platform/cookies.ts';
import { raise } from '../../platform/events.ts';
import { settings } from '../../platform/settings.ts';
import { theDisplays } from '../../vod/caches/profiles.ts';
import { http } from '../../vod/http.ts';
import type { TubeMessage } from '../../vod/records.ts';
import { theStaticVars } from '../../vod/staticVars.ts';
import { ask, newWorld } from '../../vod/testing.ts';
import { Tuber } from '../../vod/tuber.ts';
import { theUser } from '../../vod/users.ts';
import { Alert } from '../../widgets/alert.ts';
import { gc_popup } from '../../widgets/popup.ts';
import { stage } from '../../widgets/testing.ts';
import type { Assets } from '../pictures.ts';
import { ResourceLoader } from '../resourceLoader.ts';
import { GameData } from './gameData.ts';
import { Kp } from './kp.ts';

const address = location.pathname;

/** A minimal game that records its steps. */
class Game extends Kp {
  /**
   * Static, so a test can read the loaded data without holding the game that requested it.
   */
  static languages: unknown;
  readonly steps: (string | undefined)[] = [];

  override _preLoad(next: Next): void {
    // The load method writes the step's name to this global just before it runs the step, so the
    // recorded value shows which step called the hook.
    this.steps.push(window.g_step);
    next();
  }
  override _data(): GameData[] {
    return [
      new GameData(path`/1/languages`, (languages) => {
        Game.languages = languages;
      }),
    ];
  }
  override _resources(): Assets {
    return {};
  }
  override _templates(): Record<string, string> {
    return {};
  }
  override _onStart(next: Next): void {
    this.steps.push(window.g_step);
    next();
  }
  protected override start(): void {
    // The marker comes after the base method, so a test that sees it knows that the toast is bound
    // and the waiting message has been stopped.
    super.start();
    this.steps.push('started');
  }
}

const open = (query = ''): Game => {
  // The query has to be in place before the game is built: Kp parses the page's URL in a field
  // initializer, and its constructor already stores the way back to the portal.
  history.replaceState(null, '', address + query);
  return new Game('fyn');
};
/**
 * Resolves to the alert element itself, because waitUntil returns the first truthy value.
 */
const alertSaying = (text: string): Promise<HTMLElement> =>
  vi.waitUntil(() => Alert.$alert?.textContent?.includes(text) && Alert.$alert);
const closeAlert = (): void => void (Alert.$alert && gc_popup.of(Alert.$alert)?.close());
const started = (game: Game): Promise<unknown> => vi.waitUntil(() => game.steps.at(-1) === 'started');
/**
 * Signs a player in without running the start, for tests that call a single step or hook.
 */
const signedIn = async (game: Game, key: string): Promise<void> => {
  await new Promise<void>((done, fail) =>
    theUser.me(
      key,
      (user) => {
        game.user.initUser(user);
        done();
      },
      fail,
    ),
  );
};

beforeEach(async () => {
  await newWorld('kp');
  // Kp looks up this id in its constructor and would otherwise use the whole body as its main
  // element.
  stage().id = 'main';
  // An alert left from the previous test would satisfy the next wait for an alert too early.
  Alert.$alert = undefined;
  http.apiKey = null;
  theUser.init();
  theDisplays.reset();
});
afterEach(() => {
  Tuber.stop();
  history.replaceState(null, '', address);
  vi.restoreAllMocks();
  vi.useRealTimers();
});

test('the game starts without a signed-in player, and loads texts and data', async () => {
  const game = open().load();
  await started(game);
  expect(game.steps).toEqual(['preload', 'start', 'started']);
  expect([game.user.loggedIn(), string('titleError'), string('msgSentSms')]).toEqual([
    false,
    'Error',
    'Message sent',
  ]);
  expect(Game.languages).toContainEqual({ symbol: 'en', name: 'English' });
});

test('a failed start shows an error and runs again, without losing the player or the texts', async () => {
  writeCookie('ZelvAPIKey', 'fern', 1);
  // This request belongs to the game's own data, which loads after the preload step. The first run
  // therefore records one step before it fails.
  await ask('POST', '/local/fail', { path: '/1/languages', status: 500, body: { msg: 'A hiccup' } });
  const game = open().load();
  await alertSaying('Try refreshing the page');
  expect(game.steps).toEqual(['preload']);
  // Closing the error alert is what calls load again.
  closeAlert();
  expect(string('titleError')).toBe('Error');
  await started(game);
  expect(game.steps).toEqual(['preload', 'preload', 'start', 'started']);
  expect([game.user.user?.email, string('titleError')]).toEqual(['fern@farm.example', 'Error']);
  // A third run brings the record from four entries to seven. There is still one toast, because
  // binding is skipped once the toast exists.
  game.load();
  await vi.waitUntil(() => game.steps.length > 6);
  expect(document.querySelectorAll('.toast')).toHaveLength(1);
});

test('the start ends if the servers are under maintenance', async () => {
  // Status 502 is above 500 and is not one of those that mean "not signed in", so the chain ends
  // in its first step, before preload, and the main element is emptied.
  await ask('POST', '/local/fail', { path: '/1/profileconfigs', status: 502, body: {} });
  const game = open();
  game.$main.textContent = 'Half a screen';
  game.load();
  await alertSaying('under maintenance');
  expect([game.steps, game.$main.textContent]).toEqual([[], '']);
});

test('a lost connection does not count as maintenance, and the start runs again', async () => {
  // Status 0 is not above 500, so the ordinary error alert appears, and closing it starts the game
  // again.
  await ask('POST', '/local/fail', { path: '/1/profileconfigs', status: 0, times: 2 });
  const game = open().load();
  await vi.waitUntil(() => Alert.$alert);
  expect(Alert.$alert?.textContent).not.toContain('maintenance');
  closeAlert();
  await started(game);
});

test('a failure without a message shows a general error text', () => {
  open().onError(400, {});
  expect(Alert.$alert?.textContent).toContain('Try refreshing the page');
});

test('a player who came from the portal is sent back there', async () => {
  // Replaced by a stub, as real navigation would unload the test page.
  const go = vi.spyOn(page, 'go').mockImplementation(() => {});
  const game = open('#zelv').load();
  await vi.waitFor(() => expect(go).toHaveBeenCalledWith(expect.stringMatching(/^\/portal\/games\?from=/)));
  // With this fragment the first step goes to the portal and does not call next, so no hook runs.
  expect([game.steps, Alert.$alert]).toEqual([[], undefined]);
});

test('the language of the profile is stored on a device that has none', async () => {
  const game = open();
  await signedIn(game, 'fern');
  await ask('POST', `/1/profiles/${game.user.userId}/default`, { languageId: 'es' }, 'fern');
  const dictionaries = vi.spyOn(game.user, 'dictionaries');
  await new Promise<void>((done) => game._loadStrings(() => done()));
  // The second argument of the dictionary request is the language; the cookie must hold the same
  // one.
  expect([dictionaries.mock.lastCall?.[1], readCookie('lang')]).toEqual(['es', 'es']);
});

test('an invitation signs in its recipient; an expired one signs in no one', async () => {
  await ask('POST', '/1/icodes', { game: 'fyn', email: 'new@farm.example' }, 'fern');
  const [mail] = await ask<{ text: string }[]>('GET', '/local/mails');
  for (const [query, email] of [
    ['?icode=old', undefined],
    [mail?.text.slice(mail.text.indexOf('?')), 'new@farm.example'],
  ]) {
    const game = open(query);
    await new Promise<void>((done) => game._loadIcode(() => done()));
    expect(game.user.user?.email).toBe(email);
  }
});

test('leaving the game opens only allowed addresses', () => {
  const go = vi.spyOn(page, 'go').mockImplementation(() => {});
  settings.returnHosts = ['friends.example'];
  // Query, argument of destroy, and expected target. A refused return address falls through to the
  // start page: two leading slashes name another host, and a javascript address is neither http
  // nor https.
  const cases = [
    ['', undefined, '/'],
    ['', '/a?b', '/?from=%2Fa%3Fb'],
    ['?ret=/farm', undefined, '/farm'],
    ['?ret=https://friends.example/x', undefined, 'https://friends.example/x'],
    ['?ret=https://evil.example/', undefined, '/'],
    ['?ret=//evil.example/', undefined, '/'],
    ['?ret=javascript:alert(1)', undefined, '/'],
  ] as const;
  for (const [query, ret, target] of cases) {
    open(query).destroy(ret);
    expect([query, go.mock.lastCall?.[0]]).toEqual([query, target]);
  }
  settings.returnHosts = [];
});

test('only an address on the portal is stored as the way back', () => {
  const remembered = (query: string): unknown => {
    // Clears the value stored by the previous case, so that null proves that nothing was written.
    theStaticVars.reset();
    open(query);
    return theStaticVars.getFromCache('zelv');
  };
  expect(remembered('?zelvRet=/portal/lobby')).toBe(`${location.origin}/portal/lobby`);
  expect(remembered('?zelvRet=https://evil.example/portal')).toBeNull();
});

test('a page that the browser restores from memory receives messages again', async () => {
  const game = open();
  game.startTube();
  // Without a signed-in player, startTube returns before it connects.
  expect(Tuber._started).toBe(false);
  await signedIn(game, 'fern');
  game.startTube();
  // An event that is not persisted changes nothing; a persisted one stops the messages and notes
  // that they were running.
  game.onPageHide(new PageTransitionEvent('pagehide', { persisted: false }));
  expect(Tuber._started).toBe(true);
  game.onPageHide(new PageTransitionEvent('pagehide', { persisted: true }));
  expect(Tuber._started).toBe(false);
  // The messages resume after a delay of 2000 milliseconds. The timer must be faked before
  // onPageShow sets it, or advancing the clock would not reach it.
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  game.onPageShow(new PageTransitionEvent('pageshow', { persisted: true }));
  vi.advanceTimersByTime(2000);
  expect(Tuber._started).toBe(true);
});

test('a rejected API key signs the player out at once, and the game is informed after the message is closed', async () => {
  const game = open();
  const signOut = vi.spyOn(game, 'onSignOut');
  await signedIn(game, 'fern');
  game.onError(401, {});
  // Player and key are gone while the message is still open; the hook has not been called yet.
  expect([game.user.loggedIn(), http.apiKey, signOut.mock.calls.length]).toEqual([false, null, 0]);
  closeAlert();
  expect(signOut).toHaveBeenCalledOnce();
});

test('unhandled messages are shown with their senders’ names, as plain text', async () => {
  const game = open().load();
  await started(game);
  const moss = await ask<{ user: { userId: string } }>('GET', '/1/me?device=1', undefined, 'moss');
  const from = (userId: string, text?: string): TubeMessage => ({
    msgId: userId,
    created: 0,
    userId,
    msg: { text },
  });
  // The third message has no text and so yields no line. The second sender has no profile and gets
  // the general name.
  game.toast([from(moss.user.userId, '<b>Hello</b>'), from('nobody', 'there'), from('nobody')]);
  const toast = await vi.waitUntil(() => document.querySelector('.toast div')?.parentElement);
  expect([...toast.children].map((line) => [...line.children].map((part) => part.textContent))).toEqual([
    ['Moss', '<b>Hello</b>'],
    ['Someone', 'there'],
  ]);
});

test('the player decides whether to continue in an unsupported browser', () => {
  const game = open();
  const leave = vi.spyOn(game, 'destroy').mockImplementation(() => {});
  const next = vi.fn();
  GC.webkit = false;
  game._checkBrowser(next);
  const goOn = Alert.$alert?.querySelector('.footer button');
  if (goOn) raise(goOn, 'gc.drag.click');
  // Continuing closes the alert without running its leave handler. Closing the second alert in the
  // normal way does run it, so next stays at one call.
  expect([next.mock.calls.length, leave.mock.calls.length, Alert.$alert]).toEqual([1, 0, undefined]);
  game._checkBrowser(next);
  closeAlert();
  expect([next.mock.calls.length, leave.mock.calls.length]).toEqual([1, 1]);
  GC.webkit = true;
});

test('the phone app uses its own files, and loads missing ones from its server', () => {
  const { native } = GC;
  const list = { a: '/gc/a.png', b: ['/gc/b.png', 'https://elsewhere.example/c.png'] };
  const game = open();
  // Until the app reports that it is ready, the list comes back unchanged.
  expect(game.nativeRes(list)).toEqual(list);
  GC.native = { ready: 1, host: 'farm.example' };
  expect(game.nativeRes(list)).toEqual({
    a: 'gc/a.png',
    b: ['gc/b.png', 'https://elsewhere.example/c.png'],
  });
  // A file that is missing locally is requested under the same relative path from the app's host.
  expect(ResourceLoader.retry?.('gc/a.png')).toBe('https://farm.example/gc/a.png');
  // The retry function is shared by all loads, so it is removed again along with the app's
  // settings.
  ResourceLoader.retry = undefined;
  GC.native = native;
});
