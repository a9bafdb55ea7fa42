/*
 * Runs the game inside a simulated phone app, and tests pauses, updates, faulty plug-ins, the Back
 * button, sign-in and invitations. `inApp` has to come before the page is opened, because its
 * script and its route only affect later loads; `inFaultyApp` builds on it and then breaks the
 * plug-ins. The tests steer the app through events on `document`, through requests that are held
 * or aborted, and through a simulated clock. Where a request is expected, the wait usually begins
 * before the action that causes it, since a request that has already passed is not seen.
 */
import type { Page, Route } from '@playwright/test';
import { expect, expectFarm, fastForwardTo, start, test } from './game.ts';

interface App {
  version?: string;
  referrer?: string;
  /** The server's information about updates of the app. */
  update?: { version: string; force?: 1; url?: string };
}

test.use({
  userAgent: 'Mozilla/5.0 (Linux; Android 15) AppleWebKit/537.36 Chrome/140.0 Mobile Safari/537.36',
});

/** Simulates the phone app around the page. The app registers itself before the game's modules run. */
async function inApp(page: Page, { version = '1.2.40', referrer, update }: App = {}): Promise<void> {
  // This function runs in the page and cannot see the variables around it, so the version and the
  // referrer are passed as an argument.
  await page.addInitScript(
    (app) => {
      Object.assign(window, {
        nativeRuntime: { isNative: true, platform: 'android' },
        nativeFacebook: { init: () => ({}) },
        GVod: { version: (success: (version?: string) => void) => success(app.version) },
      });
      // The setter catches the moment in which the framework assigns `GC`. It then replaces itself
      // with a plain property, which `configurable` permits, so that later reads find the object
      // and later assignments do not register the app again.
      Object.defineProperty(window, 'GC', {
        configurable: true,
        set(root) {
          Object.defineProperty(window, 'GC', {
            value: Object.assign(root, { Referrer: app.referrer }),
            writable: true,
          });
          // The host and the referrer are in place before the app registers, so that whatever
          // registration starts can already read them.
          root.native.host = location.host;
          root.registerReady();
        },
      });
    },
    { version, referrer },
  );
  if (!update) return;
  await page.route('**/1/gameconfigs?*', async (route) => {
    const response = await route.fetch();
    // Within `fyn`, only `android` is replaced, and the rest is what the server sent. Other keys
    // next to `fyn` are left out.
    const { fyn } = await response.json();
    await route.fulfill({ response, json: { fyn: { ...fyn, android: update } } });
  });
}

async function enter(page: Page): Promise<void> {
  await page.goto('/fyn5/?apiKey=fern');
  await page.locator('#FYN').waitFor();
}

/**
 * `void` drops the boolean that `dispatchEvent` returns.
 */
const dispatch = (page: Page, event: 'pause' | 'resume'): Promise<void> =>
  page.evaluate((name) => void document.dispatchEvent(new Event(name)), event);

/** The request that reports to the server that the player is away. */
const LEAVING = /\/1\/users\/logout/;

test('in the background, the app stops receiving messages, and after a long time it offers to reload the game @phone', async ({
  page,
}) => {
  await inApp(page);
  await enter(page);
  expect(page.url()).toContain('/fyn5cap/');
  // Each call waits for a new request, so it must be made before the step that should cause the
  // request.
  const listens = (): Promise<unknown> => page.waitForRequest(/\/tubes\/.*nt=1/);
  const first = listens();
  await page.evaluate('theGame.startTube()');
  await first;

  const away = page.waitForRequest('**/1/users/logout*');
  await dispatch(page, 'pause');
  await away;
  const again = listens();
  await dispatch(page, 'resume');
  await again;
  // Hardly any time has passed on the page's clock, so the app listens again without asking.
  await expect(page.locator('#confirm')).toHaveCount(0);

  const awayAgain = page.waitForRequest('**/1/users/logout*');
  await dispatch(page, 'pause');
  await awayAgain;
  // Puts the page's clock 3,700 seconds ahead, a little more than an hour, without a real wait.
  // Only the date is fixed; timers go on running.
  await page.clock.setFixedTime(Date.now() + 3_700_000);
  await dispatch(page, 'resume');
  // This wait begins while the question is still open, so it is declining the reload that has to
  // make the app listen again.
  const declined = listens();
  await page.locator('#confirm').getByRole('button', { name: 'Cancel' }).last().click();
  await declined;
});

test('if the app can show rewarded videos, a short pause does not count as leaving the game @phone', async ({
  page,
}) => {
  // The app is newer than the update that the server announces, so there is nothing to install.
  await inApp(page, { version: '1.2.47', update: { version: '1.2.40' } });
  await enter(page);
  const logouts: string[] = [];
  page.on('request', (request) => LEAVING.test(request.url()) && logouts.push(request.url()));
  await dispatch(page, 'pause');
  // The absence of a request cannot be awaited, so an unwanted one gets 100 milliseconds to show
  // up.
  await page.waitForTimeout(100);
  await dispatch(page, 'resume');
  expect(logouts).toEqual([]);
});

/** The script that checks the version of the app. */
const UPDATE_CHECK = '**/js/shell-*.js';

test('a mandatory update stops the start of the game, even if the connection fails for a moment @phone', async ({
  page,
  console,
}) => {
  await inApp(page, { update: { version: '1.3.0', force: 1, url: '/store' } });
  // Only the first request is aborted, so a second attempt gets through. This failure is the
  // source of the `ERR_FAILED` that the end of the test expects.
  await page.route(UPDATE_CHECK, (route) => route.abort(), { times: 1 });
  // `enter` would wait for `#FYN`, but here the game is supposed to stop before it starts.
  await page.goto('/fyn5/?apiKey=fern');
  const dialog = page.locator('#confirm');
  await expect(dialog).toContainText('Install it now!');
  await expect(dialog.getByRole('button')).toHaveText(['Ok']);
  // Neither the Escape key nor a click outside may close a mandatory update.
  await page.keyboard.press('Escape');
  await page.mouse.click(5, 5);
  await expect(dialog).toBeVisible();
  await page.evaluate(() => {
    // Replaces `window.open`: the arguments are kept in `opened`, and the returned event target is
    // kept in `store`, so that the test can later send `exit` as if the player had closed the
    // store.
    const open = (...opened: string[]): EventTarget =>
      Object.assign(window, { opened, store: new EventTarget() }).store;
    Object.assign(window, { open });
  });
  await dialog.getByRole('button').click();
  expect(await page.evaluate('opened')).toEqual(['/store', '_system']);
  const reloaded = page.waitForEvent('load');
  await page.evaluate("store.dispatchEvent(new Event('exit'))");
  await reloaded;
  // The simulated app still has its old version after the reload, so the question comes back.
  await expect(dialog).toBeVisible();
  // `splice(0)` also empties the list, so the expected error does not stay in it.
  expect(console.splice(0).join()).toContain('ERR_FAILED');
});

test('if the check for updates does not load, the game starts, and the player is asked later @phone', async ({
  page,
}) => {
  await inApp(page, { update: { version: '1.3.0', force: 1, url: '/store' } });
  const held: Route[] = [];
  // The requests are neither answered nor refused, so the check stays pending until the loop below
  // lets them continue.
  await page.route(UPDATE_CHECK, (route) => void held.push(route));
  // The clock is installed before the page is opened, so that the game's own timers use it and can
  // be skipped.
  await page.clock.install();
  await page.goto('/fyn5/?apiKey=fern');
  await fastForwardTo(page.locator('#menuBar'));
  for (const route of held) await route.continue();
  await expect(page.locator('#confirm')).toContainText('Install it now!');
});

/**
 * The words complete the title of the test, as in "each plug-in of the phone app never responds".
 */
type Behaviour = 'is missing' | 'never responds' | 'responds late' | 'fails' | 'responds twice';

/** Simulates an app whose plug-ins all misbehave in the same way. */
async function inFaultyApp(page: Page, behaviour: Behaviour): Promise<void> {
  await inApp(page);
  // An empty script takes the place of the real plug-in, so the `facebookPlugin` defined below is
  // not overwritten.
  await page.route('**/facebook-plugin.js', (route) =>
    route.fulfill({ body: '', contentType: 'text/javascript' }),
  );
  await page.addInitScript((behaviour) => {
    // All plug-ins answer through this function. `never responds` matches none of the branches, so
    // no callback is called. `fails` needs a second callback; `facebookPlugin` passes none, so in
    // that case it stays silent.
    const answer = (yes: () => void, no?: () => void): void => {
      if (behaviour === 'responds late') setTimeout(yes, 10_000);
      if (behaviour === 'fails') no?.();
      if (behaviour === 'responds twice') for (const say of [yes, yes]) say();
    };
    Object.assign(window, { GVod: undefined, nativeFacebook: undefined });
    if (behaviour === 'is missing') return;
    const nativeCall = (yes: (version: string) => void, no: () => void): void =>
      answer(() => yes('1.2.40'), no);
    const facebookPlugin = { init: (_: object, done: () => void) => answer(done) };
    Object.assign(window, { nativeCall, facebookPlugin });
    // `GC.native` does not exist yet when this script runs, so `deviceId` is added at the first
    // change of `readyState`. If `GC` were still missing then, the function would end up on a
    // temporary object and have no effect.
    document.addEventListener(
      'readystatechange',
      () => {
        const deviceId = (yes: (id: string) => void, no: () => void): void =>
          answer(() => yes('phone-1'), no);
        Object.assign(Reflect.get(window, 'GC')?.native ?? {}, { deviceId });
      },
      { once: true },
    );
  }, behaviour);
}

for (const behaviour of [
  'is missing',
  'never responds',
  'responds late',
  'fails',
  'responds twice',
] as const) {
  test(`the game starts even if each plug-in of the phone app ${behaviour} @phone`, async ({ page }) => {
    await inFaultyApp(page, behaviour);
    await page.clock.install();
    await start(page, '/fyn5cap/');
    // Only the app that answers twice gives its device ID without delay, and the player is signed
    // in with it. In the other cases, the game has to offer the sign-up instead of waiting
    // forever.
    const isIn = behaviour === 'responds twice';
    await fastForwardTo(isIn ? page.locator('#menuBar') : page.getByRole('button', { name: 'Sign up' }));
  });
}

test('if the app registers late, its splash screen is still hidden and its Back button works @phone', async ({
  page,
  console,
}) => {
  // The page is opened without `inApp`, so the game is already running when the app registers
  // below.
  await page.goto('/fyn5/?apiKey=fern#/');
  await expectFarm(page);
  await page.evaluate(() => {
    const { native, registerReady } = Reflect.get(window, 'GC');
    // The class on the body is a trace that the test can check from outside; `exitApp` leaves one
    // in the same way below.
    native.hideSplash = () => document.body.classList.add('splashed');
    Object.assign(window, { GVod: { version: (success: (version: string) => void) => success('1.2.40') } });
    registerReady();
    // Opens another page of the game, so that the Back button has somewhere to return from.
    location.hash = '#/friends';
  });
  await expect(page.locator('body')).toHaveClass(/splashed/);
  await expect.poll(() => page.evaluate('GC.native.version')).toBe('1.2.40');
  const back = (): Promise<void> => page.evaluate(() => void document.dispatchEvent(new Event('backbutton')));
  await back();
  await expect(page).toHaveURL(/#\/$/);

  // After signing out, the Back button closes the app on the first step of the sign-in. On any other step, it goes
  // back.
  await page.evaluate(() => {
    Reflect.get(window, 'GC').native.exitApp = () => document.body.classList.add('left');
    location.hash = '#/logout';
  });
  const first = page.getByRole('button', { name: 'Log in' });
  await first.click();
  // Once the button is gone, the sign-in is past its first step, so the next Back must not close
  // the app.
  await expect(first).toHaveCount(0);
  await back();
  await first.waitFor();
  await expect(page.locator('body')).not.toHaveClass(/left/);
  await back();
  await expect(page.locator('body')).toHaveClass(/left/);
  // The server refuses the requests of the farm that were still pending.
  expect(console.splice(0).filter((line) => !/ 40[19] /.test(line))).toEqual([]);
});

test('the player can postpone an optional update @phone', async ({ page }) => {
  await inApp(page, { update: { version: '1.3.0', url: '/store' } });
  await page.goto('/fyn5/?apiKey=fern');
  await page.locator('#confirm').getByRole('button', { name: 'Cancel' }).last().click();
  await page.locator('#FYN').waitFor();
});

test('the sister game can also sign players in through the phone’s own browser, and sends them back @phone', async ({
  page,
}) => {
  await inApp(page);
  await page.addInitScript(() => {
    // The call is noted in `localStorage` because it must outlive the page that makes it. The
    // arguments are joined with a space, so `open('/a?b', '_system')` is stored as `/a?b _system`.
    window.open = (...asked) => {
      localStorage.setItem('opened', asked.join(' '));
      return null;
    };
  });
  await enter(page);
  await expectFarm(page);
  await page.evaluate(() => location.assign('#/mhmarathon'));
  const signIn = page.getByRole('button', { name: 'Sign in' });
  await signIn.waitFor();
  const { pathname, search } = new URL(page.url());
  expect(await page.evaluate(() => localStorage.getItem('opened'))).toBe(`${pathname}${search} _system`);
  await signIn.click();
  await expect(page.getByRole('button', { name: 'Take the prizes' })).toBeVisible();
  expect(page.url()).toContain('/fyn5cap/');
});

test('a friend’s invitation is redeemed once the player is signed in @phone', async ({ page, console }) => {
  // The token `t1` from the referrer has to turn up in the path of the request that redeems the
  // invitation.
  await inApp(page, { referrer: 'utm_source=sms&token=t1' });
  const redeemed = page.waitForRequest('**/sa/api/ClodDale/redeem/t1*');
  await page.goto('/fyn5/?apiKey=fern');
  await redeemed;
  // The poll takes the messages out of the list, so the expected 404 does not stay in it.
  await expect.poll(() => console.splice(0).join()).toContain('404');
});

test('the app’s own scripts can wait until the framework and the game are loaded @phone', async ({
  page,
}) => {
  await inApp(page);
  await enter(page);
  // The promise resolves only when `ready` calls back. If one of the two modules never loaded, the
  // test would time out.
  const called = page.evaluate(
    (names) => new Promise((done) => Reflect.get(window, 'GC').Core.ready(...names, () => done('called'))),
    ['/gc/kp/static/widgets/widgets', '/gc/kp/static/games/fyn'],
  );
  expect(await called).toBe('called');
});

test('the style sheets contain the prefixed property that prevents iPhones from selecting text during a hold @phone', async ({
  page,
}) => {
  const sheets = await Promise.all(
    ['/gc/kp/static/css/fyn.css', '/fyn5/css/app.css'].map((sheet) => page.request.get(sheet)),
  );
  // The text is compared literally, so the style sheets must have no space after the colon.
  for (const sheet of sheets) expect(await sheet.text()).toContain('-webkit-user-select:none');
});
