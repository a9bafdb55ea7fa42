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
/** On a busy machine, the services take their time. */

/** A small game of the family, which notes its steps. */
class Game extends Kp {
  static languages: unknown;
  readonly steps: (string | undefined)[] = [];

  override _preLoad(next: Next): void {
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
    super.start();
    this.steps.push('started');
  }
}

const open = (query = ''): Game => {
  history.replaceState(null, '', address + query);
  return new Game('fyn');
};
const alertSaying = (text: string): Promise<HTMLElement> =>
  vi.waitUntil(() => Alert.$alert?.textContent?.includes(text) && Alert.$alert);
const closeAlert = (): void => void (Alert.$alert && gc_popup.of(Alert.$alert)?.close());
const started = (game: Game): Promise<unknown> => vi.waitUntil(() => game.steps.at(-1) === 'started');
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
  stage().id = 'main';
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

test('the start goes on with nobody signed in, and brings texts and data', async () => {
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

test('a failed start is told, and runs again without losing the player or the texts', async () => {
  writeCookie('ZelvAPIKey', 'fern', 1);
  await ask('POST', '/local/fail', { path: '/1/languages', status: 500, body: { msg: 'A hiccup' } });
  const game = open().load();
  await alertSaying('Try refreshing the page');
  expect(game.steps).toEqual(['preload']);
  closeAlert();
  expect(string('titleError')).toBe('Error');
  await started(game);
  expect(game.steps).toEqual(['preload', 'preload', 'start', 'started']);
  expect([game.user.user?.email, string('titleError')]).toEqual(['fern@farm.example', 'Error']);
  game.load();
  await vi.waitUntil(() => game.steps.length > 6);
  expect(document.querySelectorAll('.toast')).toHaveLength(1);
});

test('closed servers end the start', async () => {
  await ask('POST', '/local/fail', { path: '/1/profileconfigs', status: 502, body: {} });
  const game = open();
  game.$main.textContent = 'Half a screen';
  game.load();
  await alertSaying('under maintenance');
  expect([game.steps, game.$main.textContent]).toEqual([[], '']);
});

test('a lost connection is not taken for closed servers, and the start runs again', async () => {
  await ask('POST', '/local/fail', { path: '/1/profileconfigs', status: 0, times: 2 });
  const game = open().load();
  await vi.waitUntil(() => Alert.$alert);
  expect(Alert.$alert?.textContent).not.toContain('maintenance');
  closeAlert();
  await started(game);
});

test('a failure without a reason is told in words', () => {
  open().onError(400, {});
  expect(Alert.$alert?.textContent).toContain('Try refreshing the page');
});

test('a player from the portal goes back there instead', async () => {
  const go = vi.spyOn(page, 'go').mockImplementation(() => {});
  const game = open('#zelv').load();
  await vi.waitFor(() => expect(go).toHaveBeenCalledWith(expect.stringMatching(/^\/portal\/games\?from=/)));
  expect([game.steps, Alert.$alert]).toEqual([[], undefined]);
});

test('the language of the profile is kept on a device that knows none', async () => {
  const game = open();
  await signedIn(game, 'fern');
  await ask('POST', `/1/profiles/${game.user.userId}/default`, { languageId: 'es' }, 'fern');
  const dictionaries = vi.spyOn(game.user, 'dictionaries');
  await new Promise<void>((done) => game._loadStrings(() => done()));
  expect([dictionaries.mock.lastCall?.[1], readCookie('lang')]).toEqual(['es', 'es']);
});

test('an invitation signs in whom it is for; an expired one nobody', async () => {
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

test('leaving leads only where the player may go', () => {
  const go = vi.spyOn(page, 'go').mockImplementation(() => {});
  settings.returnHosts = ['friends.example'];
  const ways = [
    ['', undefined, '/'],
    ['', '/a?b', '/?from=%2Fa%3Fb'],
    ['?ret=/farm', undefined, '/farm'],
    ['?ret=https://friends.example/x', undefined, 'https://friends.example/x'],
    ['?ret=https://evil.example/', undefined, '/'],
    ['?ret=//evil.example/', undefined, '/'],
    ['?ret=javascript:alert(1)', undefined, '/'],
  ] as const;
  for (const [query, ret, target] of ways) {
    open(query).destroy(ret);
    expect([query, go.mock.lastCall?.[0]]).toEqual([query, target]);
  }
  settings.returnHosts = [];
});

test('only an address of the portal is remembered as the way back', () => {
  const remembered = (query: string): unknown => {
    theStaticVars.reset();
    open(query);
    return theStaticVars.getFromCache('zelv');
  };
  expect(remembered('?zelvRet=/portal/lobby')).toBe(`${location.origin}/portal/lobby`);
  expect(remembered('?zelvRet=https://evil.example/portal')).toBeNull();
});

test('a page that the browser keeps hears messages again once it is back', async () => {
  const game = open();
  game.startTube();
  expect(Tuber._started).toBe(false);
  await signedIn(game, 'fern');
  game.startTube();
  game.onPageHide(new PageTransitionEvent('pagehide', { persisted: false }));
  expect(Tuber._started).toBe(true);
  game.onPageHide(new PageTransitionEvent('pagehide', { persisted: true }));
  expect(Tuber._started).toBe(false);
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  game.onPageShow(new PageTransitionEvent('pageshow', { persisted: true }));
  vi.advanceTimersByTime(2000);
  expect(Tuber._started).toBe(true);
});

test('a refused key signs the player out before the notice, and the game hears of it afterwards', async () => {
  const game = open();
  const signOut = vi.spyOn(game, 'onSignOut');
  await signedIn(game, 'fern');
  game.onError(401, {});
  expect([game.user.loggedIn(), http.apiKey, signOut.mock.calls.length]).toEqual([false, null, 0]);
  closeAlert();
  expect(signOut).toHaveBeenCalledOnce();
});

test('messages that nobody took are shown with their senders’ names, as text', async () => {
  const game = open().load();
  await started(game);
  const moss = await ask<{ user: { userId: string } }>('GET', '/1/me?device=1', undefined, 'moss');
  const from = (userId: string, text?: string): TubeMessage => ({
    msgId: userId,
    created: 0,
    userId,
    msg: { text },
  });
  game.toast([from(moss.user.userId, '<b>Hello</b>'), from('nobody', 'there'), from('nobody')]);
  const toast = await vi.waitUntil(() => document.querySelector('.toast div')?.parentElement);
  expect([...toast.children].map((line) => [...line.children].map((part) => part.textContent))).toEqual([
    ['Moss', '<b>Hello</b>'],
    ['Someone', 'there'],
  ]);
});

test('the player decides whether to go on in a strange browser', () => {
  const game = open();
  const leave = vi.spyOn(game, 'destroy').mockImplementation(() => {});
  const next = vi.fn();
  GC.webkit = false;
  game._checkBrowser(next);
  const goOn = Alert.$alert?.querySelector('.footer button');
  if (goOn) raise(goOn, 'gc.drag.click');
  expect([next.mock.calls.length, leave.mock.calls.length, Alert.$alert]).toEqual([1, 0, undefined]);
  game._checkBrowser(next);
  closeAlert();
  expect([next.mock.calls.length, leave.mock.calls.length]).toEqual([1, 1]);
  GC.webkit = true;
});

test('in the phone app, files lie beside the page, and on its server when they are missing there', () => {
  const { native } = GC;
  const list = { a: '/gc/a.png', b: ['/gc/b.png', 'https://elsewhere.example/c.png'] };
  const game = open();
  expect(game.nativeRes(list)).toEqual(list);
  GC.native = { ready: 1, host: 'farm.example' };
  expect(game.nativeRes(list)).toEqual({
    a: 'gc/a.png',
    b: ['gc/b.png', 'https://elsewhere.example/c.png'],
  });
  expect(ResourceLoader.retry?.('gc/a.png')).toBe('https://farm.example/gc/a.png');
  ResourceLoader.retry = undefined;
  GC.native = native;
});
